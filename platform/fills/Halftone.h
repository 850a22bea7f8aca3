// Halftone screens: the shapes of their dots, and how a tint looks when it is broken up by one.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "colour/Conversion.h"
#include "fills/Fill.h"

namespace fills {

struct DotShape {
  /// What users call it is the text "screen.NAME".
  std::string_view name;
  /// From -1 to 1 in both directions. Ink begins where it is highest.
  double (*height)(double x, double y);
  /// The same for printers: as a procedure of PostScript, and by its name in PDF.
  std::string_view procedure;
  std::string_view nameInPdf;
};

/// Dots, lines, and then the functions from number 1.
std::span<const DotShape> dotShapes();
/// Its place among them; -1 for the printer's own screen and for functions that are not known.
int placeOfShape(const Screen& screen);
void setShape(Screen& screen, int place);
/// Null where the printer chooses.
const DotShape* shapeOf(const Screen& screen);

/// Only inks of their own have screens of their own: process inks need an angle each.
bool canBeScreened(const Fill& fill);
/// The screen that counts for a colour, or for a fill; the standard one where none does.
Screen screenInUse(const Screen& screen, const colour::Colour& colour);
Screen screenInUse(const Fill& fill);

/// Breaks painted tints of one ink up into its dots.
class Halftoning {
 public:
  /// None for the printer's own screen, and where the dots are too small to be seen.
  static std::optional<Halftoning> of(const Screen& screen, const colour::Colour& ink,
                                      const Matrix& pageToPixels,
                                      const colour::Conversion& conversion);
  /// None also for fills of several inks.
  static std::optional<Halftoning> of(const Fill& fill, const Matrix& pageToPixels,
                                      const colour::Conversion& conversion);

  /// Opaque pixels, as shadings give them.
  void row(int x, int y, int count, std::uint32_t* pixels) const;

 private:
  Halftoning() = default;

  const std::vector<std::uint8_t>* thresholds_ = nullptr;
  Matrix toCells_;
  colour::Rgb ink_;
};

}  // namespace fills

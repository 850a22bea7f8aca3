// Colours, gradients and pictures in the colour spaces of PDF.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "filters/foreign/PdfWriter.h"
#include "filters/foreign/pdf/Content.h"
#include "filters/foreign/pdf/File.h"

namespace foreign::pdf {

/// A colour as numbers in a colour space.
struct Tone {
  std::string space;  ///< text of the colour space, such as "/DeviceRGB"
  int count = 0;
  std::array<double, 4> parts{};

  /// With a space that the page knows by itself: the operator that chooses the colour. Empty for
  /// others.
  std::string_view device(bool forLines) const;
  std::string text() const;
};

/// For pages in PDF and in PostScript, which tell colours in the same words.
class Colours {
 public:
  /// Gradients are told in PostScript where there is no file to put their functions in.
  explicit Colours(const PdfOptions& options, File* file = nullptr)
      : options_(options), file_(file) {}

  /// What prints over others is told in inks, and in PostScript in those alone that it has of: all
  /// else would cover what lies below.
  Tone tone(const colour::Colour& colour, bool overprints = false) const;
  /// The shading of a gradient along its x axis or around its centre, as the text of a dictionary.
  std::string shading(const Gradient& gradient) const;
  /// The same in grey: white where the gradient is opaque.
  std::string opacityShading(const Gradient& gradient) const;

  /// What is printed at one place: colours, and how much of each.
  using Mix = std::vector<std::pair<colour::Colour, double>>;
  /// One space for several mixes, and each of them in it.
  struct Common {
    std::string space;
    std::vector<std::vector<double>> tones;
  };
  /// Nothing where no inks of their own are among them, unless `needsNone`, or these can't be kept.
  std::optional<Common> withInks(const std::vector<Mix>& mixes, bool needsNone = false) const;

 private:
  /// Of red, green and blue: those of the drawing, which may have a profile.
  std::string lightSpace() const;

  const PdfOptions& options_;
  File* const file_;
};

}  // namespace foreign::pdf

// Places and lengths of a drawing as the user reads them: in the units of its rulers, from their
// zero point, at its scale and with as many decimals as the user wants.
#pragma once

#include <cstdint>
#include <string>

#include "base/Geometry.h"
#include "base/Units.h"

class WPrefsDoc;

namespace document {
class Version;
}

/// How many decimals of a length the user wants in fields, where there is less room than in the
/// status bar. A drawing may be smaller than what it shows, by its scale.
int decimalsInFields(Unit unit, double scale = 1);

class Measures {
 public:
  /// What is drawn has the drawing's scale; paper is as large as it is.
  enum class Of : std::uint8_t { drawing, paper };

  explicit Measures(const document::Version& version, Of of = Of::drawing);

  /// "40 mm"
  std::string across(double length) const;
  /// The same in the unit of the drawing's scale.
  std::string inWorld(double length) const;
  /// "40 × 20 mm"
  std::string size(double width, double height) const;
  /// "168.5, 115 mm"
  std::string place(RealPoint point) const;
  /// "X 168.50  Y 115.00 mm", which keeps its length while the pointer moves.
  std::string pointer(RealPoint point) const;
  std::string angle(double degrees) const;

  /// Lengths that differ by less are the same to the user.
  double smallestStep() const;

 private:
  /// The first has the name of its unit only where that differs from the second one's.
  std::pair<std::string, std::string> pair(RealPoint lengths, units::Format format) const;
  RealPoint fromOrigin(RealPoint point) const;

  const document::Version& version_;
  const WPrefsDoc& preferences_;
  double scale_;
  int decimals_;
};

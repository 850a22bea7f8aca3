// The ink of a pen drawn along a path, as a path to be filled.
#pragma once

#include <cstdint>
#include <vector>

#include "geometry/Path.h"

namespace geometry {

enum class Cap : std::uint8_t { flat, round, square };
enum class Join : std::uint8_t { mitred, round, bevelled };

/// Lengths are document units, angles degrees.
struct Pen {
  double width = 0;
  /// The nib is as wide as the pen along its angle, and this part of it across: 1 is a round nib.
  double nibStretch = 1;
  double nibAngle = 0;
  Cap cap = Cap::flat;
  Join join = Join::mitred;
  /// Corners sharper than this are bevelled, or their points would reach far out.
  double sharpestMitre = 10;
  /// Lengths of dashes and gaps in turn; empty for an unbroken line.
  std::vector<double> dashes{};
  /// How far into the pattern the line begins.
  double dashOffset = 0;

  friend bool operator==(const Pen&, const Pen&) = default;
  /// How far the ink may reach from the line at most.
  double reach() const;
};

/// The inked area, to be filled by the non-zero rule. Its curves keep within the tolerance, so that
/// it can be kept and drawn at any size. Quick, but its parts may overlap: unite them (Areas.h)
/// where each line of the result will be seen, as when an outline becomes an object.
Path stroke(const Path& path, const Pen& pen, double tolerance = 5);

/// Only the dashes of the pen, as open subpaths.
Path dashed(const Path& path, const std::vector<double>& dashes, double offset = 0);

}  // namespace geometry

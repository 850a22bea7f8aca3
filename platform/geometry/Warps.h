// Paths taken through smooth maps of the plane, with few Bézier curves as the result: what
// perspective, envelope, twist and brush strokes have in common.
#pragma once

#include <array>
#include <vector>

#include "geometry/Ruler.h"
#include "geometry/Segment.h"

namespace geometry {

/// A place, and how fast it moves with the parameter of its curve. A map takes one to another.
struct Moving {
  RealPoint place;
  RealPoint speed;
};

/// x' = (a x + b y + c) / (g x + h y + i), and y' likewise. Lines stay lines.
struct Projection {
  static constexpr bool keepsLines = true;
  Matrix upper;
  RealPoint lower;
  double lowerRest = 1;

  /// Corners from the bottom left one clockwise. They must make a convex figure, or the horizon
  /// runs through it.
  static Projection onto(const Rect& box, const std::array<RealPoint, 4>& corners);

  Moving operator()(const Moving& p) const;
  RealPoint operator()(RealPoint p) const { return (*this)(Moving{p, {}}).place; }
};

/// Whether four corners in turn make a convex figure that is no mere line.
bool isConvex(const std::array<RealPoint, 4>& corners);

/// The box is stretched between four sides (a Coons patch).
struct Envelope {
  static constexpr bool keepsLines = false;
  /// Curves with the fraction of the box's side at which each one ends.
  struct Side {
    std::vector<Segment> curves;
    std::vector<double> ends;

    /// Curves that share the side by their lengths.
    static Side of(std::vector<Segment> curves);
    Moving at(double s) const;
  };
  Rect box;
  /// From left to right, and from bottom to top.
  Side bottom, top, left, right;
  /// Places can follow it in one direction alone.
  bool movesX = true;
  bool movesY = true;

  Moving operator()(const Moving& p) const;
  /// Where a node of a side makes the map kink: parameters on a curve, unsorted.
  void kinks(const Segment& curve, std::vector<double>& found) const;
};

/// Turns by an angle that falls from the centre to nothing at the radius, and goes on beyond.
struct Twist {
  static constexpr bool keepsLines = false;
  RealPoint centre;
  double radius = 1;
  double radians = 0;

  Moving operator()(const Moving& p) const;
};

/// The x axis becomes a path: x counts along it, y to its left.
struct Along {
  static constexpr bool keepsLines = false;
  explicit Along(const Path& path) : ruler(path) {}
  Ruler ruler;

  Moving operator()(const Moving& p) const;
};

/// Curves keep within the tolerance of the true image. With `onlyNodes` lines stay lines between
/// the images of their ends.
template <class Map>
Path warped(const Path& path, const Map& map, double tolerance, bool onlyNodes = false);
/// Goes on from the path's last point.
void appendImage(Path& path, const Segment& curve, const Projection& map, double tolerance);

extern template Path warped(const Path&, const Projection&, double, bool);
extern template Path warped(const Path&, const Envelope&, double, bool);
extern template Path warped(const Path&, const Twist&, double, bool);
extern template Path warped(const Path&, const Along&, double, bool);

}  // namespace geometry

// Outlines at a distance from those of a shape.
#pragma once

#include "geometry/Path.h"
#include "geometry/Stroke.h"

namespace geometry {

enum class ContourCorners : std::uint8_t { pointed, round };

/// The shape grown by a distance, or shrunk when it is negative; empty when nothing is left.
/// Corners of less than 10 degrees are always rounded.
Path contour(const Path& shape, double distance, ContourCorners corners = ContourCorners::pointed,
             FillRule rule = FillRule::evenOdd);

/// A row of contours at rising distances, each made from the one before it and in hops that at most
/// double the distance reached. In one leap the line beside small details crosses itself so often
/// that the time grows with nearly the fourth power of the distance; after a short hop those
/// details are gone.
class ContourSteps {
 public:
  struct Shape {
    bool isInwards = false;
    ContourCorners corners = ContourCorners::pointed;
    double tolerance = 5;
  };
  /// `outlines` neither cross nor overlap (geometry::cleaned).
  ContourSteps(Path outlines, const Shape& shape);

  /// Distances must rise from call to call. Empty when nothing is left.
  const Path& at(double distance);

 private:
  /// A corner of the shape itself, and where its tip goes for each unit of distance. Only these are
  /// mitred: a crumb that clipping has left would grow into a spike.
  struct Corner {
    RealPoint node;
    RealPoint way;
  };

  Path turned() const;
  void findCorners();
  RealPoint tipOf(const Corner& corner) const;
  void sortCorners();
  const Corner* cornerAt(RealPoint place) const;
  double sizeOfDetails() const;
  void hop(double distance);

  Path now_;
  Shape shape_;
  std::vector<Corner> corners_;
  std::vector<std::size_t> fromLeft_;
  double reached_ = 0;
};

}  // namespace geometry

// A plane that is seen at a slant: things are drawn flat, and projected onto it about an origin.
#pragma once

#include <span>

#include "base/Geometry.h"

class CDrawingPlane {
 public:
  /// The page itself.
  CDrawingPlane() = default;
  /// From the directions of its two axes on the page, and how long lengths along them are shown.
  CDrawingPlane(Angle xAxis, Angle yAxis, double xScale, double yScale);

  /// Maps flat distances onto the page; planes have no place.
  const Matrix& GetMatrix() const { return matrix_; }
  const Matrix& GetInverseMatrix() const { return inverse_; }
  /// Its axes don't lie on one line, nor is a scale 0. Other planes map nothing.
  bool isValid() const { return matrix_.isInvertible(); }
  bool IsIdentity() const { return matrix_.isIdentity(); }

  /// First `matrix`, then the projection about an origin. Objects are projected by transforming
  /// them with it.
  Matrix ComposePlaneMatrix(const Matrix& matrix, RealPoint origin) const;
  Matrix ComposeInverseMatrix(const Matrix& matrix, RealPoint origin) const;

  void TransformPointsByPlane(std::span<Point> points, Point origin) const;
  void TransformPointsByInverse(std::span<Point> points, Point origin) const;

  /// Where a flat direction points on the page, and back.
  Angle TransformAngleByPlane(Angle flat) const;
  Angle TransformAngleByInverse(Angle onPage) const;

 private:
  /// The identity for a plane that is not valid.
  Matrix about(const Matrix& map, RealPoint origin) const;

  Matrix matrix_;
  Matrix inverse_;
};

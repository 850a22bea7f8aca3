// How a drawing shows depth: three axes projected onto the page, and the planes between them on
// which things are drawn.
#pragma once

#include <string>

#include "document/CDrawingPlane.h"

enum class EDrawingPlane { flat, xy, zy, xz };

struct CDrawingProfile {
  /// Empty for the usual one.
  std::string name;
  /// Directions of the axes on the page.
  Angle xAxis = 330 * angleUnitsPerDegree;
  Angle yAxis = 90 * angleUnitsPerDegree;
  Angle zAxis = 210 * angleUnitsPerDegree;
  /// How long lengths along them are shown.
  double xScale = 0.8165;
  double yScale = 0.8165;
  double zScale = 0.8165;

  friend bool operator==(const CDrawingProfile&, const CDrawingProfile&) = default;

  CDrawingPlane planeOf(EDrawingPlane plane) const;
  Matrix matrixOf(EDrawingPlane plane) const { return planeOf(plane).GetMatrix(); }
  /// No two axes may lie on one line, nor may a scale be 0: such a plane could not be drawn on.
  bool isValid() const;
};

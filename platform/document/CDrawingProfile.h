// How a drawing shows depth: three axes projected onto the page, and the planes between them on
// which things are drawn.
#pragma once

#include <array>
#include <string>

#include "base/Result.h"
#include "document/CDrawingPlane.h"

enum class EDrawingPlane { flat, xy, zy, xz };
/// In the order in which macros number them.
constexpr std::array slantingPlanes = {EDrawingPlane::xy, EDrawingPlane::zy, EDrawingPlane::xz};

/// All that makes a profile, as presets and dialogs pass it on.
struct DrawingProfileParams {
  /// Directions of the axes on the page.
  Angle xAxis = 330 * angleUnitsPerDegree;
  Angle yAxis = 90 * angleUnitsPerDegree;
  Angle zAxis = 210 * angleUnitsPerDegree;
  /// How long lengths along them are shown.
  double xScale = 0.8165;
  double yScale = 0.8165;
  double zScale = 0.8165;
  /// Empty for the usual one, whose name depends on the user's language.
  std::string name;

  friend bool operator==(const DrawingProfileParams&, const DrawingProfileParams&) = default;
};

struct CDrawingProfile : DrawingProfileParams {
  CDrawingProfile() = default;
  explicit CDrawingProfile(DrawingProfileParams params) : DrawingProfileParams(std::move(params)) {}

  /// What the user reads.
  std::string GetName() const;
  void SetName(std::string text) { name = std::move(text); }
  /// With the name that the user reads.
  DrawingProfileParams GetProfileParams() const;
  /// Angles and scales that would make no planes are refused, and all stays as it was.
  Result SetParameters(const DrawingProfileParams& values);

  CDrawingPlane GetPlaneXY() const { return planeOf(EDrawingPlane::xy); }
  CDrawingPlane GetPlaneZY() const { return planeOf(EDrawingPlane::zy); }
  CDrawingPlane GetPlaneXZ() const { return planeOf(EDrawingPlane::xz); }
  CDrawingPlane planeOf(EDrawingPlane plane) const;
  Matrix matrixOf(EDrawingPlane plane) const { return planeOf(plane).GetMatrix(); }
  /// How lengths of 1 across, up and to the viewer are seen on the page.
  std::array<RealPoint, 3> axes() const;
  RealPoint wayToViewer() const { return axes()[2]; }
  /// No two axes may lie on one line, nor may a scale be 0: such a plane could not be drawn on.
  bool isValid() const;
};

/// Values and name. Refused values leave the profile as it was, its name too.
Result AssignProfileParams(CDrawingProfile& profile, const DrawingProfileParams& params);

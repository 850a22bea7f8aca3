#include "document/CDrawingProfile.h"

CDrawingPlane CDrawingProfile::planeOf(EDrawingPlane plane) const {
  switch (plane) {
    case EDrawingPlane::xy:
      return {xAxis, yAxis, xScale, yScale};
    // The z axis comes towards the viewer: flat drawings run against it, so that they are read from
    // outside.
    case EDrawingPlane::zy:
      return {zAxis, yAxis, -zScale, yScale};
    case EDrawingPlane::xz:
      return {xAxis, zAxis, xScale, -zScale};
    default:
      return {};
  }
}

bool CDrawingProfile::isValid() const {
  return planeOf(EDrawingPlane::xy).isValid() && planeOf(EDrawingPlane::zy).isValid() &&
         planeOf(EDrawingPlane::xz).isValid();
}

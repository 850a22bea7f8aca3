#include "document/CDrawingProfile.h"

#include "base/Strings.h"
#include "names/texts/technical.h"

std::string CDrawingProfile::GetName() const {
  return name.empty() ? loadString(texts::isometricView) : name;
}

DrawingProfileParams CDrawingProfile::GetProfileParams() const {
  DrawingProfileParams params = *this;
  params.name = GetName();
  return params;
}

Result CDrawingProfile::SetParameters(const DrawingProfileParams& values) {
  CDrawingProfile changed(values);
  if (!changed.isValid()) return Result::failure(texts::profileNoPlanes);
  changed.name = std::move(name);
  *this = std::move(changed);
  return {};
}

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
  return GetPlaneXY().isValid() && GetPlaneZY().isValid() && GetPlaneXZ().isValid();
}

Result AssignProfileParams(CDrawingProfile& profile, const DrawingProfileParams& params) {
  Result changed = profile.SetParameters(params);
  if (changed) profile.SetName(params.name);
  return changed;
}

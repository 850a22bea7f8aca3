/*
 * Turns three axis directions and scales into planes, anew on each request, so that none is
 * outdated after a change. New values are tried in a separate profile and adopted only if all
 * three planes are valid.
 */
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
  // The current name stays, whatever the values hold. Moved before the check, it would be lost on
  // a refusal.
  changed.name = std::move(name);
  *this = std::move(changed);
  return {};
}

CDrawingPlane CDrawingProfile::planeOf(EDrawingPlane plane) const {
  // The z axis comes towards the viewer: flat drawings run against it, so that they are read from
  // outside. Seen from the left or from below, they run along it.
  const auto legible = [this](const auto& withScale) {
    // Negating the scale flips the sign of the determinant, so a valid plane is mirrored in just
    // one of both ways. For zy with the default values, 0.8165 gives about -0.577 and -0.8165
    // gives 0.577, so the latter is kept.
    const CDrawingPlane against = withScale(-zScale);
    return against.GetMatrix().determinant() < 0 ? withScale(zScale) : against;
  };
  switch (plane) {
    case EDrawingPlane::xy:
      return {xAxis, yAxis, xScale, yScale};
    case EDrawingPlane::zy:
      return legible([this](double z) { return CDrawingPlane(zAxis, yAxis, z, yScale); });
    case EDrawingPlane::xz:
      return legible([this](double z) { return CDrawingPlane(xAxis, zAxis, xScale, z); });
    default:
      return {};
  }
}

std::array<RealPoint, 3> CDrawingProfile::axes() const {
  const Matrix front = matrixOf(EDrawingPlane::xy);
  // Not taken from planeOf, whose zy plane may run against the z axis: the third vector would then
  // point away from the viewer.
  const Matrix side = CDrawingPlane(zAxis, yAxis, zScale, yScale).GetMatrix();
  return {front.mapVector({1, 0}), front.mapVector({0, 1}), side.mapVector({1, 0})};
}

bool CDrawingProfile::isValid() const {
  return GetPlaneXY().isValid() && GetPlaneZY().isValid() && GetPlaneXZ().isValid();
}

Result AssignProfileParams(CDrawingProfile& profile, const DrawingProfileParams& params) {
  Result changed = profile.SetParameters(params);
  if (changed) profile.SetName(params.name);
  return changed;
}

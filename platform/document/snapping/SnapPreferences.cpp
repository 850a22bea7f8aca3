#include "document/snapping/SnapPreferences.h"

#include "document/preferences/WPrefsApp.h"
#include "document/preferences/WPrefsDoc.h"

namespace document {

namespace {

struct Switch {
  SnapKind kind;
  bool (WPrefsApp2::*isOn)() const;
};

constexpr Switch switches[] = {
    {SnapKind::node, &WPrefsApp2::GetExertGravityOnObjectNode},
    {SnapKind::crossing, &WPrefsApp2::GetExertGravityOnIntersection},
    {SnapKind::midpoint, &WPrefsApp2::GetExertGravityOnMidPoint},
    {SnapKind::edge, &WPrefsApp2::GetExertGravityOnEdge},
    {SnapKind::centre, &WPrefsApp2::GetExertGravityOnCenter},
    {SnapKind::tangent, &WPrefsApp2::GetExertGravityOnTangent},
    {SnapKind::quadrant, &WPrefsApp2::GetExertGravityOnQuadrant},
    {SnapKind::perpendicular, &WPrefsApp2::GetExertGravityOnPerpendicular},
    {SnapKind::baseline, &WPrefsApp2::GetExertGravityOnTextBaseline},
    {SnapKind::lineEnd, &WPrefsApp2::GetExertGravityOnTextBaseline},
};

/// So many lines to a unit.
double stepOf(double frequency, Unit unit) {
  return units::toBase(1, units::isLength(unit) ? unit : Unit::millimetre) / frequency;
}

}  // namespace

DocumentGrid gridOf(const WPrefsDoc& drawing) {
  return {drawing.GetDrawingOrigin(),
          {stepOf(drawing.GetXGridFreq(), drawing.GetXRulerUnits()),
           stepOf(drawing.GetYGridFreq(), drawing.GetYRulerUnits())}};
}

SnapSettings snapSettings(const WPrefsApp2& program, const WPrefsDoc& drawing) {
  SnapSettings settings{
      .radius = double(program.GetGravityRadius()),
      .ofObjects = {},
      .ofGuidelines = {},
      .showsGuides = program.GetDynamicGuideOn(),
      .prolongsLines = program.GetExtendDynamicGuideAlongSegment(),
      .tickSpacing = program.GetUseDynamicTicks() ? program.GetTicksSpacing() : 0.0};
  const bool isOn = program.GetGravityOn();
  // Guides begin at points of objects, so they need them.
  if ((isOn && program.GetSnapToObject()) || settings.showsGuides) {
    for (const Switch& each : switches) {
      if ((program.*each.isOn)()) settings.ofObjects.add(each.kind);
    }
  }
  if (isOn && drawing.GetSnapToGuide() && drawing.GetGuideVisible()) {
    settings.ofGuidelines = {SnapKind::edge, SnapKind::crossing};
  }
  if (isOn && drawing.GetSnapToGrid()) settings.grid = gridOf(drawing);
  return settings;
}

}  // namespace document

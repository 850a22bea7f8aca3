/*
 * Turns the preferences of the program and of the drawing into what the snapping code works with:
 * grid steps and sets of kinds to snap to. The grid functions join the rulers' zero point to a
 * step that is worked out for each axis on its own. snapSettings() follows the switches, while
 * snapSettingsFor() builds settings for one requested kind. Nothing is kept between calls, so a
 * result holds for the preferences as they were when read.
 */
#include "document/snapping/SnapPreferences.h"

#include "document/Paper.h"
#include "document/preferences/WPrefsApp.h"
#include "document/preferences/WPrefsDoc.h"
#include "document/snapping/GuideAngles.h"

namespace document {

namespace {

struct Switch {
  SnapKind kind;
  bool (WPrefsApp2::*isOn)() const;
};

// Baselines and the ends of text lines share one switch. A kind without a row here, such as grid,
// never gets into ofObjects by way of snapSettings().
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

/// Lines to an inch: a whole number or a simple fraction where one was meant, as 0.3334 is a third.
double madeNice(double number) {
  // The tolerance is less than half the gap between the two closest fractions, 1/9 and 1/10, so no
  // number fits two of them and their order doesn't matter.
  const auto isMeant = [&](double nice) { return std::abs(number - nice) < 0.005; };
  // Without the first test 0.003 would be rounded to 0, and its step would jump to the longest.
  if (number >= 0.5 && isMeant(std::round(number))) return std::round(number);
  for (const int parts : {2, 3, 4, 5, 6, 8, 9, 10, 12, 16}) {
    if (isMeant(1.0 / parts)) return 1.0 / parts;
  }
  return number;
}

/// So many lines to a unit.
double stepOf(double frequency, Unit unit, double resolution, double worldScale) {
  constexpr double longest = 268'435'455;
  const double size = units::toBase(1, units::isLength(unit) ? unit : Unit::millimetre,
                                    Resolution::perKilometre(resolution));
  const double lines = worldScale * frequency;
  // With 0.3334 lines to an inch at a world scale of 1 the step is three inches. A frequency of 0
  // divides to infinity, which the upper bound makes finite.
  return worldScale * std::min(size / (unit == Unit::inch ? madeNice(lines) : lines), longest);
}

std::vector<double> shownAngles(const std::string& text) {
  std::vector<double> angles;
  for (const GuideAngle& angle : guideAnglesIn(text)) {
    if (angle.isShown) angles.push_back(angle.degrees);
  }
  return angles;
}

}  // namespace

RealPoint gridStepOf(const WPrefsDoc& drawing) {
  return {stepOf(drawing.GetXGridFreq(), drawing.GetXRulerUnits(), drawing.GetHPixelResolution(),
                 drawing.GetWorldScale()),
          stepOf(drawing.GetYGridFreq(), drawing.GetYRulerUnits(), drawing.GetVPixelResolution(),
                 drawing.GetWorldScale())};
}

DocumentGrid gridOf(const Version& version) {
  return {zeroOf(version), gridStepOf(version.preferences())};
}

DocumentGrid gridOf(const Version& version, const Node& page) {
  return {zeroOf(version, page), gridStepOf(version.preferences())};
}

SnapSettings snapSettings(const WPrefsApp2& program, const Version& version) {
  const WPrefsDoc& drawing = version.preferences();
  SnapSettings settings{
      .radius = double(program.GetGravityRadius()),
      .ofObjects = {},
      .ofGuidelines = {},
      .showsGuides = program.GetDynamicGuideOn(),
      .guideAngles = shownAngles(program.GetDynamicGuideAngles()),
      .prolongsLines = program.GetExtendDynamicGuideAlongSegment(),
      .makesParallels = program.GetGenerateParallelGuides(),
      .tickSpacing = program.GetUseDynamicTicks() ? program.GetTicksSpacing() : 0.0};
  const bool isOn = program.GetGravityOn();
  // Guides begin at points of objects, so they need them.
  if ((isOn && program.GetSnapToObject()) || settings.showsGuides) {
    for (const Switch& each : switches) {
      if ((program.*each.isOn)()) settings.ofObjects.add(each.kind);
    }
  }
  // Hidden guidelines don't attract, whatever the switch for snapping to them says.
  if (isOn && drawing.GetSnapToGuide() && drawing.GetGuideVisible()) {
    settings.ofGuidelines = {SnapKind::edge, SnapKind::crossing};
    // Perpendiculars have no switch of their own for guidelines: they follow that for objects, and
    // so are missing when ofObjects was left empty above.
    if (settings.ofObjects.has(SnapKind::perpendicular)) {
      settings.ofGuidelines.add(SnapKind::perpendicular);
    }
  }
  if (isOn && drawing.GetSnapToGrid()) settings.grid = gridOf(version);
  return settings;
}

SnapSettings snapSettingsFor(SnapKind kind, const WPrefsApp2& program, const Version& version) {
  const WPrefsDoc& drawing = version.preferences();
  SnapSettings settings{
      .radius = 3.0 * program.GetGravityRadius(), .ofObjects = {}, .ofGuidelines = {}};
  if (kind == SnapKind::grid) {
    settings.grid = gridOf(version);
    return settings;
  }
  settings.ofObjects = {kind};
  if (kind == SnapKind::baseline) settings.ofObjects.add(SnapKind::lineEnd);
  // Gravity and the snap switches aren't asked, but guidelines still have to be visible, and they
  // offer only these two kinds.
  if (drawing.GetGuideVisible() && (kind == SnapKind::edge || kind == SnapKind::crossing)) {
    settings.ofGuidelines = {kind};
  }
  return settings;
}

}  // namespace document

#include "tools/base/Readouts.h"

#include <numbers>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/Units.h"

namespace tools {

namespace {

std::string inRulerUnits(const CZozivorView& view, double length, bool withName = true) {
  const WPrefsDoc& preferences = view.GetDocument()->version().preferences();
  return units::format(length * preferences.GetWorldScale(), preferences.GetXRulerUnits(),
                       {.decimals = 2, .withName = withName});
}

}  // namespace

std::string sizeText(const CZozivorView& view, double width, double height) {
  return filled(loadString(28896), {inRulerUnits(view, width, false), inRulerUnits(view, height)});
}

std::string distanceText(const CZozivorView& view, double distance) {
  return inRulerUnits(view, distance);
}

std::string lineText(const CZozivorView& view, RealPoint from, RealPoint to) {
  const RealPoint way = view.drawingPlane().inverted().mapVector(to - from);
  return filled(loadString(32083), {inRulerUnits(view, length(way)),
                                    angleText(std::atan2(way.y, way.x) * 180 / std::numbers::pi)});
}

std::string angleText(double degrees) {
  return units::format(degrees, Unit::degree, {.decimals = 1});
}

}  // namespace tools

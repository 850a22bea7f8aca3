// What tools measure while something is being drawn, in the units of the drawing's rulers.
#pragma once

#include <string>

#include "base/Geometry.h"

class CZozivorView;

namespace tools {

/// "30 × 20 mm". Lengths are those on the drawing plane.
std::string sizeText(const CZozivorView& view, double width, double height);
std::string distanceText(const CZozivorView& view, double distance);
/// "24 mm, 30°": a line from one place to another, as it lies on the drawing plane.
std::string lineText(const CZozivorView& view, RealPoint from, RealPoint to);
/// "30°"
std::string angleText(double degrees);

}  // namespace tools

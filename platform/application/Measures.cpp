/*
 * Turns lengths and places of a document into text for the user. The constructor settles the scale
 * and the number of decimals once, and the methods share both. Places are first taken from the
 * zero point, then multiplied by the scale and formatted in the units of the rulers. The decimals
 * come from the program's preferences, and become fewer where the scale makes a document unit too
 * coarse for them.
 */
#include "application/Measures.h"

#include <cmath>

#include "application/CZozivorApp.h"
#include "base/Country.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/Paper.h"
#include "names/texts/status.h"
#include "names/texts/tools.h"

namespace {

int GetDrawingPrecision() {
  CZozivorApp* app = DRAWGetAppInterface();
  // Without a running program the defaults of fresh preferences count.
  return app ? app->GetAppPrefs().GetDrawingPrecision() : WPrefsApp().GetDrawingPrecision();
}

std::string along(double length, Unit unit, double dotsPerKilometre, units::Format format) {
  return units::format(length, unit, format, Resolution::perKilometre(dotsPerKilometre));
}

/// Places on paper are whole document units. At a scale of 1 : 10 they are ten times as coarse, and
/// a decimal as fine as that would tell of their rounding.
int decimalsTold(double unit, double scale) {
  const int wanted = GetDrawingPrecision();
  if (scale <= 1) return wanted;
  constexpr double leastStep = 2.5;
  // A unit of 1000 document units at a scale of 10 gives 1000 / 10 / 2.5 = 40, whose logarithm of
  // 1.6 is rounded down to one decimal. Large scales end at none, small ones at what the user
  // wants.
  return std::clamp(int(std::floor(std::log10(unit / scale / leastStep))), 0, wanted);
}

}  // namespace

int decimalsInFields(Unit unit, double scale) {
  const double size = units::toBase(1, unit);
  const int told = decimalsTold(size, scale);
  // A hundredth of a millimetre is as fine as one draws, but one of the larger units is too coarse.
  return size <= unitsPerMillimetre ? std::min(told, std::max(GetDrawingPrecision() - 1, 2)) : told;
}

// Keeps references, so the version must outlive this object. The members are initialised in the
// order of their declaration, and each needs those before it: the scale the preferences, the
// decimals the scale.
Measures::Measures(const document::Version& version, Of of)
    : version_(version),
      preferences_(version.preferences()),
      scale_(of == Of::drawing ? preferences_.GetWorldScale() : 1),
      decimals_(
          decimalsTold(units::toBase(1, preferences_.GetXRulerUnits(),
                                     Resolution::perKilometre(preferences_.GetHPixelResolution())),
                       scale_)) {}

std::string Measures::across(double length) const {
  return along(length * scale_, preferences_.GetXRulerUnits(), preferences_.GetHPixelResolution(),
               {.decimals = decimals_});
}

std::string Measures::inWorld(double length) const {
  return along(length * scale_, preferences_.GetWorldPageUnits(),
               preferences_.GetHPixelResolution(), {.decimals = decimals_});
}

std::string Measures::size(double width, double height) const {
  const auto [x, y] = pair({width, height}, {.decimals = decimals_});
  return filled(loadString(texts::widthByHeight), {x, y});
}

std::string Measures::place(RealPoint point) const {
  const auto [x, y] = pair(fromOrigin(point), {.decimals = decimals_});
  return x + GetListSeparator() + ' ' + y;
}

std::string Measures::pointer(RealPoint point) const {
  const auto [x, y] = pair(fromOrigin(point), {.decimals = decimals_, .padded = true});
  return filled(loadString(texts::statusPlace), {x, y});
}

std::string Measures::angle(double degrees) const {
  return units::format(degrees, Unit::degree, {.decimals = decimals_});
}

double Measures::smallestStep() const {
  // Ten times the last decimal: with a precision of 2 this is 0.1 of the ruler's unit. Dividing by
  // the scale brings it back to lengths of the document, so at a scale of 10 it is 0.01 of that
  // unit.
  return units::toBase(10 * std::pow(10.0, -GetDrawingPrecision()), preferences_.GetXRulerUnits(),
                       Resolution::perKilometre(preferences_.GetHPixelResolution())) /
         scale_;
}

std::pair<std::string, std::string> Measures::pair(RealPoint lengths, units::Format format) const {
  const Unit x = preferences_.GetXRulerUnits();
  const Unit y = preferences_.GetYRulerUnits();
  units::Format ofFirst = format;
  ofFirst.withName = x != y;
  // Each length takes the unit and resolution of its own axis, as the two may differ.
  return {along(lengths.x * scale_, x, preferences_.GetHPixelResolution(), ofFirst),
          along(lengths.y * scale_, y, preferences_.GetVPixelResolution(), format)};
}

RealPoint Measures::fromOrigin(RealPoint point) const {
  // Still in document units; pair() applies the scale afterwards, so the zero point must not be
  // scaled here.
  return point - zeroOf(version_);
}

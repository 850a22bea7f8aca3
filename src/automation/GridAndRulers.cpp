/*
 * Lets macros read and change the grid and the rulers of a drawing. Values are read from the
 * preferences of its current version, while changes to the grid go through the document's
 * preferences and those to the rulers through setRulerUnits(). The grid is kept as a frequency,
 * and spacing is worked out as its reciprocal. Units pass through one table, whose order is what
 * macros see as numbers.
 */
#include "module/automation/GridAndRulers.h"

#include "module/display/RulerUnits.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

namespace {

// Written as "not greater than 0" so that NaN is refused as well; infinity needs the second test.
// This also keeps the reciprocals below from dividing by zero.
double positive(const char* name, double value) {
  if (!(value > 0) || !std::isfinite(value))
    com::fail(E_INVALIDARG, texts::automationNotPositive, {name});
  return value;
}

/// The place of a unit is its number for macros.
constexpr Unit unitsByNumber[] = {
    Unit::base, Unit::inch,   Unit::foot,      Unit::millimetre, Unit::centimetre, Unit::pixel,
    Unit::mile, Unit::metre,  Unit::kilometre, Unit::didot,      Unit::agate,      Unit::yard,
    Unit::pica, Unit::cicero, Unit::point,     Unit::q,          Unit::ha};

}  // namespace

// The place in the table is the answer: inch gives 1 and millimetre gives 3. A unit that is not in
// the table gives 0, the same number as Unit::base.
kvtUnit unitNumberOf(Unit unit) {
  const auto found = std::ranges::find(unitsByNumber, unit);
  return found == std::end(unitsByNumber) ? kvtUnit{} : kvtUnit(found - std::begin(unitsByNumber));
}

Unit unitOf(kvtUnit unit) {
  const int number = int(unit);
  // The negative case is tested before the cast, which would turn it into a huge number. Valid
  // numbers are 0 to 16; others, such as 17, become millimetres.
  return number >= 0 && std::size_t(number) < std::size(unitsByNumber) ? unitsByNumber[number]
                                                                       : Unit::millimetre;
}

bool coVGGrid::isVisible() const {
  return document().version().preferences().GetGridVisible();
}
void coVGGrid::setVisible(bool on) {
  document().GetDocPrefs()->SetGridVisible(on);
}
kvtGridType coVGGrid::look() const {
  // The preference is a flag, so false becomes 0 for dots and true becomes 1 for lines.
  return kvtGridType(document().version().preferences().GetGridShowAsLines());
}
void coVGGrid::setLook(kvtGridType look) {
  // Any value other than lines is kept as dots.
  document().GetDocPrefs()->SetGridShowAsLines(look == kvtGridType::lines);
}
bool coVGGrid::snaps() const {
  return document().version().preferences().GetSnapToGrid();
}
void coVGGrid::snap(bool on) {
  document().GetDocPrefs()->SetSnapToGrid(on);
}
void coVGGrid::setFrequency(double across, double up) {
  positive("Y", up);  // or neither of them changes
  document().GetDocPrefs()->SetXGridFreq(positive("X", across));
  document().GetDocPrefs()->SetYGridFreq(up);
}
double coVGGrid::spacingX() const {
  // A frequency of 4 lines for each unit is a spacing of 0.25.
  return 1 / document().version().preferences().GetXGridFreq();
}
void coVGGrid::setSpacingX(double spacing) {
  // The spacing is checked before the division; 0.5 is kept as a frequency of 2.
  document().GetDocPrefs()->SetXGridFreq(1 / positive("SpacingX", spacing));
}
double coVGGrid::spacingY() const {
  return 1 / document().version().preferences().GetYGridFreq();
}
void coVGGrid::setSpacingY(double spacing) {
  document().GetDocPrefs()->SetYGridFreq(1 / positive("SpacingY", spacing));
}

const com::Class& coVGGrid::type() {
  using G = coVGGrid;
  using com::property;
  static const com::Class type(
      "Grid", {
                  property("Application", &G::application, "", com::unchecked),
                  property("Parent", &G::parent),
                  property("Visible", &G::isVisible, &G::setVisible, "", com::lasts),
                  property("Type", &G::look, &G::setLook, "", com::lasts),
                  property("Snap", &G::snaps, &G::snap, "", com::lasts),
                  com::method("SetFrequency", &G::setFrequency, "X, Y"),
                  property("SpacingX", &G::spacingX, &G::setSpacingX, "", com::lasts),
                  property("SpacingY", &G::spacingY, &G::setSpacingY, "", com::lasts),
              });
  return type;
}

kvtUnit coVGRulers::across() const {
  return unitNumberOf(document().version().preferences().GetXRulerUnits());
}
kvtUnit coVGRulers::up() const {
  return unitNumberOf(document().version().preferences().GetYRulerUnits());
}
void coVGRulers::setAcross(kvtUnit unit) {
  // Numbers outside the table are ignored without a failure, and so is 0, although unitNumberOf()
  // can give it. Testing for less than 1 first keeps negative numbers away from the cast.
  if (int(unit) < 1 || std::size_t(unit) >= std::size(unitsByNumber)) return;
  // Both units are set together, so the one of the other ruler is read and passed on unchanged.
  setRulerUnits(document(), unitsByNumber[int(unit)],
                document().version().preferences().GetYRulerUnits());
}
void coVGRulers::setUp(kvtUnit unit) {
  if (int(unit) < 1 || std::size_t(unit) >= std::size(unitsByNumber)) return;
  setRulerUnits(document(), document().version().preferences().GetXRulerUnits(),
                unitsByNumber[int(unit)]);
}

const com::Class& coVGRulers::type() {
  using R = coVGRulers;
  using com::property;
  // Macros know the unit of up() as VUnits and that of across() as HUnits.
  static const com::Class type("Rulers",
                               {
                                   property("Application", &R::application, "", com::unchecked),
                                   property("Parent", &R::parent),
                                   property("VUnits", &R::up, &R::setUp, "", com::lasts),
                                   property("HUnits", &R::across, &R::setAcross, "", com::lasts),
                               });
  return type;
}

/*
 * Gives macros the gradient fill as the class "FountainFill". Getters read the fountain anew
 * through fountain(); setters change a copy and hand it to set(), so a value refused on the way
 * leaves the fill as it was. The two ends of the arrow are read with arrow() and written with
 * setArrow(), in page terms. Type, angle, edge pad and centre are the settings that call
 * dropArrow() before they write their own value.
 */
#include "module/automation/coVGFountainFill.h"

#include "fills/FountainArrow.h"
#include "module/automation/Bound.h"
#include "names/texts/macros.h"

using fills::Fountain;
using fills::FountainSpan;
using fills::FountainType;

kvtFountainFillType coVGFountainFill::kind() const {
  return kvtFountainFillType(fountain().type);
}
void coVGFountainFill::setKind(kvtFountainFillType kind) {
  // The value is cast straight to FountainType further down, so both enums must keep the same
  // numbers, with linear lowest and square highest.
  needWithin("Type", int(kind), int(FountainType::linear), int(FountainType::square));
  Fountain changed = fountain();
  // dropArrow() sees the fountain with its old type, so it has to come before the new one is
  // written.
  dropArrow(changed, source()->frame());
  changed.type = FountainType(kind);
  set(changed);
}

// ---- Where it runs

void coVGFountainFill::setArrow(const FountainSpan& arrow) const {
  Fountain changed = fountain();
  // On failure the changed copy is dropped and the stored fill stays as it was.
  if (!fills::setArrow(changed, arrow, source()->frame()))
    com::fail(E_FAIL, texts::automationNoArrow);
  set(changed);
}
template <RealPoint FountainSpan::*end>
com::X coVGFountainFill::x() const {
  return toUnit((arrow().*end).x);
}
template <RealPoint FountainSpan::*end>
com::Y coVGFountainFill::y() const {
  return toUnit((arrow().*end).y);
}
template <RealPoint FountainSpan::*end>
void coVGFountainFill::setX(com::X x) {
  // The whole arrow is read and written back, so the other three coordinates go in as they were
  // read.
  FountainSpan moved = arrow();
  (moved.*end).x = x;
  setArrow(moved);
}
template <RealPoint FountainSpan::*end>
void coVGFountainFill::setY(com::Y y) {
  FountainSpan moved = arrow();
  (moved.*end).y = y;
  setArrow(moved);
}
// Both ends get the same shift, so length and direction stay. By (5, -5), an arrow from (10, 20)
// to (110, 20) becomes (15, 15) to (115, 15).
void coVGFountainFill::move(com::Width dx, com::Height dy) {
  FountainSpan moved = arrow();
  const RealPoint by{double(dx), double(dy)};
  moved.start = moved.start + by;
  moved.end = moved.end + by;
  setArrow(moved);
}

double coVGFountainFill::angle() const {
  const Fountain now = fountain();
  return now.type == FountainType::radial ? 0 : degreesOnPage(now, source()->frame());
}
void coVGFountainFill::setAngle(double degrees) {
  const Angle angle = angleOf(degrees);
  Fountain changed = fountain();
  if (changed.type == FountainType::radial) return;
  dropArrow(changed, source()->frame());
  // Macros give the angle as seen on the page but the fountain keeps it in the object's terms,
  // hence the object's matrix.
  changed.angle = fills::angleInObject(angle, source()->frame().toPage);
  set(changed);
}
int coVGFountainFill::edgePad() const {
  const Fountain now = fountain();
  return now.type == FountainType::conical ? 0 : now.edgePad;
}
void coVGFountainFill::setEdgePad(int percent) {
  needWithin("EdgePad", percent, 0, Fountain::greatestEdgePad);
  Fountain changed = fountain();
  // A conical fill ignores the value without an error, though one out of range has already failed
  // above.
  if (changed.type == FountainType::conical) return;
  dropArrow(changed, source()->frame());
  changed.edgePad = percent;
  set(changed);
}
template <int Fountain::*part>
double coVGFountainFill::centre() const {
  return fountain().*part;
}
template <int Fountain::*part>
void coVGFountainFill::setCentre(double percent) {
  needFinite({percent});
  // Checked before the cast to int, which would cut 100.4 to 100 and let it pass. Either side of
  // the range is stood for by 101 or -101, so that the whole-number check fails.
  if (std::abs(percent) > 100) needWithin("CenterOffset", percent > 0 ? 101 : -101, -100, 100);
  Fountain changed = fountain();
  dropArrow(changed, source()->frame());
  // The fraction is cut towards 0: 12.9 is kept as 12 and -12.9 as -12.
  changed.*part = int(percent);
  set(changed);
}

// ---- How its colours blend

int coVGFountainFill::bands() const {
  return fountain().steps;
}
void coVGFountainFill::setBands(int bands) {
  // 1 passes this check but is kept as 0, so Steps then reads 0.
  needWithin("Steps", bands, 0, Fountain::mostSteps);
  Fountain changed = fountain();
  // One band is no gradient.
  changed.steps = bands == 1 ? 0 : bands;
  set(changed);
}
kvtFountainFillBlendType coVGFountainFill::blend() const {
  return kvtFountainFillBlendType(fountain().blend);
}
void coVGFountainFill::setBlend(kvtFountainFillBlendType blend) {
  // As with the type, the numbers of both enums must agree, and stops must stay the highest.
  needWithin("BlendType", int(blend), 0, int(fills::FountainBlend::stops));
  Fountain changed = fountain();
  changed.blend = fills::FountainBlend(blend);
  set(changed);
}
int coVGFountainFill::midPoint() const {
  return fountain().midPoint;
}
void coVGFountainFill::setMidPoint(int percent) {
  needWithin("MidPoint", percent, 0, 100);
  Fountain changed = fountain();
  changed.midPoint = percent;
  set(changed);
}

ComPtr<coVGFountainColors> coVGFountainFill::colors() const {
  // The list gets the source and not a copy of the stops, so it works on this same fill.
  return makeCom<coVGFountainColors>(source());
}
void coVGFountainFill::setColors(ComPtr<coVGFountainColors> colors) {
  if (!colors) com::fail(E_INVALIDARG, texts::automationNoColour);
  // Taken as a value first, so a list that belongs to this very fill works too.
  const Fountain other = colors->fountain();
  Fountain changed = fountain();
  changed.stops = other.stops;
  // Only the stops are taken over, not the other list's blend. Three or more need the blend that
  // goes by stops; with two the present blend stays.
  if (other.stops.size() > 2) changed.blend = fills::FountainBlend::stops;
  set(changed);
}
template <int position>
ComPtr<coVGColor> coVGFountainFill::endColor() const {
  // The template argument is a place in percent: 0 is the first colour, 100 the last.
  return makeCom<coVGFountainColor>(source(), position)->color();
}
template <int position>
void coVGFountainFill::setEndColor(ComPtr<coVGColor> colour) {
  coVGFountainColor(source(), position).setColor(colour);
}

const com::Class& coVGFountainFill::type() {
  using F = coVGFountainFill;
  using com::property;
  // These are constexpr because they serve as template arguments below, which make one pair of x
  // and y accessors do for both ends.
  constexpr auto start = &FountainSpan::start, end = &FountainSpan::end;
  // Built once, at the first call, and then shared: the constructor passes it to FillPart for each
  // new object.
  static const com::Class type("FountainFill",
                               {
                                   property("Type", &F::kind, &F::setKind),
                                   property("StartX", &F::x<start>, &F::setX<start>),
                                   property("StartY", &F::y<start>, &F::setY<start>),
                                   property("EndX", &F::x<end>, &F::setX<end>),
                                   property("EndY", &F::y<end>, &F::setY<end>),
                                   property("Angle", &F::angle, &F::setAngle),
                                   com::method("Move", &F::move, "DeltaX, DeltaY"),
                                   property("EdgePad", &F::edgePad, &F::setEdgePad),
                                   property("Steps", &F::bands, &F::setBands),
                                   property("BlendType", &F::blend, &F::setBlend),
                                   property("MidPoint", &F::midPoint, &F::setMidPoint),
                                   property("Colors", &F::colors, &F::setColors),
                                   property("StartColor", &F::endColor<0>, &F::setEndColor<0>),
                                   property("EndColor", &F::endColor<100>, &F::setEndColor<100>),
                                   property("CenterOffsetX", &F::centre<&Fountain::centreX>,
                                            &F::setCentre<&Fountain::centreX>),
                                   property("CenterOffsetY", &F::centre<&Fountain::centreY>,
                                            &F::setCentre<&Fountain::centreY>),
                               });
  return type;
}

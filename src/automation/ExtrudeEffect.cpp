/*
 * Scripts reach an extrusion and its vanishing point through the two classes here, one for the
 * body with its bevels, lights and turn, the other for the point. Getters take their values from
 * record(). Most setters check their arguments first and then hand change() a small function that
 * edits an Extrusion, together with the values it needs. Work that links vanishing points or
 * copies a whole extrusion goes through operations of its own, addressed to the control shape. The
 * tables in the two type() methods bind the names scripts use to these methods.
 */
#include "module/automation/ExtrudeEffect.h"

#include "document/EffectGroups.h"
#include "module/automation/FillSource.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

using effects::Extrusion;
using effects::Turn;

namespace {

// Kind and place are written together because the kind decides from where the place is measured:
// from the middle of the shape for onObject, from the page for onPage.
constexpr auto takePoint = [](Extrusion& extrusion, Extrusion::PointKind kind, Point place) {
  extrusion.pointKind = kind;
  extrusion.point = place;
};

// Turns a percentage into one part of the stored vector, with the sign reversed: 50 becomes -0.5,
// and rotation() makes 50 of it again.
double partOfTurn(double percent) {
  // This has to come first: a NaN compares false with 100 and would slip past the next line.
  needFinite({percent});
  // A value such as 100.5 would be 100 once cut to a whole number, so 101 or -101 is passed on to
  // be refused instead.
  if (std::abs(percent) > 100) needWithin("Rotation", percent > 0 ? 101 : -101, -100, 100);
  return -percent / 100;
}

}  // namespace

// The node is looked up by its ID in the present version and used at once, so the place must name
// a node that exists there.
template <>
std::optional<Extrusion> readEffect(const WVGDoc& document, const EffectPlace& place) {
  return effects::extrusionOf(document.version(),
                              *document.version().find(place.node.GetStaticID()));
}
// Reading starts from the node of the effect, but a change is addressed to the first control
// shape.
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Each<Extrusion>& each) {
  return LogExtrude({document, {place.controls.front()}}, each);
}

// Each call makes a new object for the same effect. It keeps no coordinates, so two of them asked
// at the same time agree.
ComPtr<coVGExtrudeVPoint> coVGEffectExtrude::vanishingPoint() const {
  return makeCom<coVGExtrudeVPoint>(parent());
}
void coVGEffectExtrude::setVanishingPoint(ComPtr<coVGExtrudeVPoint> point) {
  if (!point) throw com::Error(E_INVALIDARG);
  // A shared point counts as onPage here. That fits place(), which subtracts the middle of the
  // shape for onObject only.
  const auto kind = point->kind() == kvtExtrudeVPType::onObject ? Extrusion::PointKind::onObject
                                                                : Extrusion::PointKind::onPage;
  // Kind and place are read before anything is changed, since the point given may belong to this
  // very extrusion or to one that shares with it.
  const Point place = point->place();
  // Linking to nothing ends the sharing. While others still share the point, kind() reports shared
  // whatever the record holds, and the new kind would not show.
  if (vanishingPoint()->kind() == kvtExtrudeVPType::shared)
    need(LogExtrudeVPLinks({effect().document(), {control()->node()}}, {}));
  change(takePoint, kind, place);
}

// ---- How it is turned

void coVGEffectExtrude::turn(const Turn& turn) {
  // Written numbers are rounded.
  constexpr double slack = 1e-5;
  // The three parts are the vector of a unit quaternion, so together they can be no longer than 1.
  // Rotating by 100, 100, 0 gives a length of about 1.41 and fails, though each part alone is in
  // range.
  const double size = std::hypot(turn.x, turn.y, turn.z);
  if (size > 1 + slack) com::fail(E_INVALIDARG, texts::automationTurnedTooFar);
  // A length just over 1, such as 1.000004, is scaled back to 1; shorter vectors are divided by 1
  // and stay as they are.
  const double whole = std::max(size, 1.0);
  change([](Extrusion& extrusion, const Turn& to) { extrusion.turn = to; },
         Turn{turn.x / whole, turn.y / whole, turn.z / whole});
}
template <double Turn::*part>
double coVGEffectExtrude::rotation() const {
  // Subtracting from 0 rather than negating keeps an unturned part from being reported as minus
  // zero.
  return 0 - record().turn.*part * 100;
}
// Replaces one part and keeps the other two, so the outcome depends on them: beside a stored x of
// -0.6, a y of 80 gives length 1 and passes, while 90 gives about 1.08 and turn() refuses it.
template <double Turn::*part>
void coVGEffectExtrude::setRotation(double percent) {
  constexpr double slack = 1e-5;
  Turn changed = record().turn;
  // One that is turned right round has no room for another part: it begins anew.
  if (std::hypot(changed.x, changed.y, changed.z) > 1 - slack) changed = {};
  changed.*part = partOfTurn(percent);
  turn(changed);
}
// Sets all three parts at once and takes nothing from the present turn, so no old part can use up
// the room for a new one.
void coVGEffectExtrude::rotate(double x, double y, double z) {
  turn({partOfTurn(x), partOfTurn(y), partOfTurn(z)});
}

// ---- Colours

/// One that is changed later is set as if it had been given.
template <colour::Colour Extrusion::*which, auto set>
ComPtr<coVGColor> coVGEffectExtrude::colourShown() {
  // The colour handed out may outlive the caller's hold on this effect. The two functions below
  // capture this pointer and so keep the object in being.
  const ComPtr<coVGEffectExtrude> self(this);
  const auto now = [self] {
    // Runs each time the colour is read, perhaps long after it was handed out, so the check is
    // made anew and the value comes from the present record.
    self->checkAlive();
    return self->record().*which;
  };
  // Going through the setter matters because it may change the shading as well; writing the field
  // alone would leave a colour that is not shown.
  const auto change = [self](const colour::Colour& colour) {
    self->checkAlive();
    ((*self).*set)(makeCom<coVGColor>(colour));
  };
  return makeCom<coVGColor>(self, now, change);
}
void coVGEffectExtrude::setColor(ComPtr<coVGColor> colour) {
  change(
      [](Extrusion& extrusion, const colour::Colour& own) {
        extrusion.colour = own;
        // Only asObject gives way, as the body would otherwise go on taking its colour from the
        // shape. A body that is already shaded stays shaded.
        if (extrusion.shading == Extrusion::Shading::asObject)
          extrusion.shading = Extrusion::Shading::solid;
      },
      needColour(colour));
}
// Unlike setColor(), this switches to shaded from whatever shading there was, since a second
// colour has no part in the others.
void coVGEffectExtrude::setShadingColor(ComPtr<coVGColor> colour) {
  change(
      [](Extrusion& extrusion, const colour::Colour& own) {
        extrusion.shade = own;
        extrusion.shading = Extrusion::Shading::shaded;
      },
      needColour(colour));
}
// Null is accepted here and means black, whereas the other two colour setters fail on it in
// needColour().
void coVGEffectExtrude::setBevelColor(ComPtr<coVGColor> colour) {
  change(
      [](Extrusion& extrusion, const colour::Colour& own) {
        extrusion.bevelColour = own;
        // With this flag left on, the bevels would follow the colour of the body and the one just
        // chosen would not be seen.
        extrusion.bevelsAsBody = false;
        extrusion.shading = Extrusion::Shading::shaded;
      },
      colour ? needColour(colour) : colour::Colour::black());
}

// ---- Bevels

bool coVGEffectExtrude::bevelsBody() const {
  // False has two meanings: there are no bevels, or there are bevels without a body.
  const Extrusion now = record();
  return now.hasBevel && !now.isOnlyBevel;
}
void coVGEffectExtrude::bevelBody(bool on) {
  change(
      [](Extrusion& extrusion, bool withBody) {
        // Switching off leaves hasBevel alone, so an extrusion without bevels does not gain them.
        // Switching on sets both fields, after which bevelsBody() is true.
        extrusion.isOnlyBevel = !withBody;
        if (withBody) extrusion.hasBevel = true;
      },
      on);
}
void coVGEffectExtrude::setBevel(com::Width depth, double angle, bool withBody) {
  needPositive("BevelDepth", depth);
  // All four fields go into a single change, so no half-set bevel is recorded in between.
  change(
      [](Extrusion& extrusion, std::int32_t depth, Angle angle, bool withBody) {
        extrusion.hasBevel = true;
        extrusion.isOnlyBevel = !withBody;
        extrusion.bevelDepth = depth;
        extrusion.bevelAngle = angle;
      },
      std::int32_t(depth), angleOf(angle), withBody);
}

// ---- Lights

coVGEffectExtrude::Light coVGEffectExtrude::light(int index) const {
  // What is returned is a copy; editing it has no effect on the extrusion. Changes must go through
  // changeLight().
  const auto lights = record().lights;
  needWithin("Index", index, 1, int(lights.size()));
  return lights[std::size_t(index - 1)];
}
template <class Edit, class... Values>
void coVGEffectExtrude::changeLight(int index, Edit edit, Values... values) {
  // Called only for its check of the index: the edit below uses the place in the array unchecked.
  // Light 1 is lights[0].
  light(index);
  change([](Extrusion& extrusion, std::size_t place, const Edit& change,
            const Values&... to) { change(extrusion.lights[place], to...); },
         std::size_t(index - 1), edit, values...);
}
void coVGEffectExtrude::setLight(int index, int place, int strength) {
  needWithin("Position", place, 0, Light::places - 1);
  // A strength of 0 is allowed and leaves the light off, since hasLight() asks for more than 0.
  needWithin("Intensity", strength, 0, UINT8_MAX);
  changeLight(
      index,
      [](Light& light, int place, int strength) {
        light.place = place;
        light.strength = strength;
      },
      place, strength);
}
void coVGEffectExtrude::switchLight(int index, bool on) {
  // Switching off twice must not reach the edit: the second time would store 0 as the strength to
  // come back to.
  if (hasLight(index) == on) return;
  changeLight(
      index,
      [](Light& light, bool isOn) {
        // The strength is saved before it is cleared. A light of 80 goes to strength 0 with
        // strengthWhenOn 80, and switching it on brings back 80.
        if (!isOn) light.strengthWhenOn = light.strength;
        light.strength = isOn ? light.strengthWhenOn : 0;
      },
      on);
}
void coVGEffectExtrude::setLightPlace(int index, int place) {
  needWithin("Position", place, 0, Light::places - 1);
  changeLight(
      index, [](Light& light, int to) { light.place = to; }, place);
}
// A light that is off gives -1, even though its strengthWhenOn still holds the value it will
// return with.
int coVGEffectExtrude::lightStrength(int index) const {
  return hasLight(index) ? light(index).strength : -1;
}
void coVGEffectExtrude::setLightStrength(int index, int strength) {
  needWithin("Intensity", strength, 0, UINT8_MAX);
  // For a light that is off the value goes to strengthWhenOn, so it stays dark until switchLight()
  // turns it on with that strength.
  changeLight(
      index,
      [](Light& light, int to) {
        (light.strength > 0 ? light.strength : light.strengthWhenOn) = to;
      },
      strength);
}

// ---- The whole

ComPtr<coVGShape> coVGEffectExtrude::bevelGroup() const {
  const WVGDoc& document = effect().document();
  const document::Node& shape =
      *document.version().find(effect().place().controls.front().GetStaticID());
  // The bevels are an effect node of their own on the same control shape, found by its path type.
  // The method needs this-> because the local node hides its name.
  return this->shape(
      document.handle(effectFor(document.version(), shape, document::PathType::bevel)));
}
bool coVGEffectExtrude::isGroupNext() const {
  return effect().place().controls.front().GetNext() == effect().place().node;
}
// Passes on the whole record of the other extrusion in one operation, where the setters edit
// single fields.
void coVGEffectExtrude::copyFrom(ComPtr<coVGEffectExtrude> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  WVGDoc& document = effect().document();
  need(LogExtrusionCopy({document, {effect().place().controls.front()}}, other->record()));
}

const com::Class& coVGEffectExtrude::type() {
  using E = coVGEffectExtrude;
  using com::method;
  using com::property;
  constexpr int deepest = 99;
  // Built on the first call and shared by all objects of the class. The colour setters appear
  // twice in a row: once for a colour that is assigned, once for one that is changed in place.
  static const com::Class type(
      "EffectExtrude",
      joined(
          {commonRows(),
           {
               choiceRow<&Extrusion::type, kvtExtrudeType>("Type"),
               property("VanishingPoint", &E::vanishingPoint, &E::setVanishingPoint),
               numberRow<&Extrusion::depth, 1, deepest>("Depth"),
               choiceRow<&Extrusion::shading, kvtExtrudeShading>("Shading"),
               property("BaseColor", &E::colourShown<&Extrusion::colour, &E::setColor>,
                        &E::setColor),
               property("ShadingColor", &E::colourShown<&Extrusion::shade, &E::setShadingColor>,
                        &E::setShadingColor),
               flagRow<&Extrusion::usesFullRange>("UseFullColorRange"),
               flagRow<&Extrusion::hasBevel>("UseBevel"),
               property("BevelWithExtrusion", &E::bevelsBody, &E::bevelBody),
               lengthRow<&Extrusion::bevelDepth>("BevelDepth"),
               angleRow<&Extrusion::bevelAngle>("BevelAngle"),
               flagRow<&Extrusion::bevelsAsBody>("UseExtrudeColorForBevel"),
               property("BevelColor", &E::colourShown<&Extrusion::bevelColour, &E::setBevelColor>,
                        &E::setBevelColor),
               method("SetBevel", &E::setBevel, "Depth, Angle, WithExtrusion=True"),
               property("LightPresent", &E::hasLight, &E::switchLight, "Index"),
               property("LightPosition", &E::lightPlace, &E::setLightPlace, "Index"),
               property("LightIntensity", &E::lightStrength, &E::setLightStrength, "Index"),
               method("SetLight", &E::setLight, "Index, Position, Intensity=100"),
               property("ControlShape", &E::control),
               property("ExtrudeGroup", &E::group),
               property("BevelGroup", &E::bevelGroup),
               property("GroupIsNextSibling", &E::isGroupNext),
               property("RotationX", &E::rotation<&Turn::x>, &E::setRotation<&Turn::x>),
               property("RotationY", &E::rotation<&Turn::y>, &E::setRotation<&Turn::y>),
               property("RotationZ", &E::rotation<&Turn::z>, &E::setRotation<&Turn::z>),
               method("Rotate", &E::rotate, "X, Y, Z"),
               method("CopyFrom", &E::copyFrom, "Source"),
           }}));
  return type;
}

// ---- The vanishing point

Point coVGExtrudeVPoint::middle() const {
  return rounded(effect().place().controls.front().GetObjectBBox().centre());
}
Point coVGExtrudeVPoint::onPage() const {
  const WVGDoc& document = effect().document();
  return effects::vanishingPointOf(
      document.version(),
      *document.version().find(effect().place().controls.front().GetStaticID()));
}
// With the middle of the shape at (300, 200) and the point at (500, 900) on the page, this gives
// (200, 700) for onObject and (500, 900) otherwise.
Point coVGExtrudeVPoint::place() const {
  const Point from = isOnShape() ? middle() : Point();
  return {onPage().x - from.x, onPage().y - from.y};
}
// Expects a place on the page, whatever the kind. For a shared point the call is passed on to the
// first of those sharing it, where the nodes match and the record is written.
void coVGExtrudeVPoint::moveTo(Point place) {
  // One that is shared lies where the first of them has it.
  if (kind() == kvtExtrudeVPType::shared &&
      effects()->item(1)->place().node != effect().place().node)
    return makeCom<coVGExtrudeVPoint>(effects()->item(1))->moveTo(place);
  const Point from = middle();
  // The record's own kind is asked, since kind() would say shared and not tell how the point is
  // stored. For onObject the middle is taken off in 64 bits, so the difference cannot overflow
  // before inRange() gets it.
  change([](Extrusion& own, Point point) { own.point = point; },
         record().pointKind == Extrusion::PointKind::onPage
             ? place
             : Point{inRange(std::int64_t(place.x) - from.x),
                     inRange(std::int64_t(place.y) - from.y)});
}
// Sharing is judged by whether effects() finds any, not by the record. Otherwise the stored kind
// is cast straight across, so the two enumerations must keep the same numbers.
kvtExtrudeVPType coVGExtrudeVPoint::kind() const {
  return effects()->count() > 0 ? kvtExtrudeVPType::shared : kvtExtrudeVPType(record().pointKind);
}
void coVGExtrudeVPoint::setKind(kvtExtrudeVPType kind) {
  // The number is cast to PointKind below, so it has to be checked before.
  needWithin("Type", int(kind), 0, int(kvtExtrudeVPType::onPage));
  need(holdVanishingPoints({effect().document(), {effect().place().controls.front()}},
                           Extrusion::PointKind(kind)));
}

// A distance from the middle and a place on the page are converted differently; the last argument
// says which it is.
double coVGExtrudeVPoint::x() const {
  return com::fromInternal(*this, onPage().x - (isOnShape() ? middle().x : 0), 0, !isOnShape());
}
double coVGExtrudeVPoint::y() const {
  return com::fromInternal(*this, onPage().y - (isOnShape() ? middle().y : 0), 1, !isOnShape());
}
void coVGExtrudeVPoint::setX(double x) {
  // moveTo() wants a page coordinate, so the middle is added back: with the middle at 300, a given
  // 200 becomes 500. The other coordinate is passed on as it lies.
  const std::int64_t from = isOnShape() ? middle().x : 0;
  moveTo({inRange(from + com::toInternal(*this, x, 0, !isOnShape())), onPage().y});
}
void coVGExtrudeVPoint::setY(double y) {
  const std::int64_t from = isOnShape() ? middle().y : 0;
  moveTo({onPage().x, inRange(from + com::toInternal(*this, y, 1, !isOnShape()))});
}
ComPtr<coVGEffects> coVGExtrudeVPoint::effects() const {
  return makeCom<coVGEffects>(effect().drawing(), effect().place().controls.front(), std::nullopt,
                              coVGEffects::Which::withItsPoint);
}
// Null is an error, but a link that cannot be made is reported as false instead of failing, unlike
// the calls wrapped in need().
bool coVGExtrudeVPoint::shareWith(ComPtr<coVGEffectExtrude> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  const document::Subject control(effect().document(), {effect().place().controls.front()});
  return LogExtrudeVPLinks(control, other->control()->node()).ok();
}

const com::Class& coVGExtrudeVPoint::type() {
  using E = coVGExtrudeVPoint;
  using com::property;
  static const com::Class type("ExtrudeVPoint",
                               {
                                   property("Application", &E::application),
                                   property("Parent", &E::extrusion),
                                   property("Type", &E::kind, &E::setKind),
                                   property("PositionX", &E::x, &E::setX),
                                   property("PositionY", &E::y, &E::setY),
                                   property("Effects", &E::effects),
                                   com::method("ShareWith", &E::shareWith, "Extrude"),
                               });
  return type;
}

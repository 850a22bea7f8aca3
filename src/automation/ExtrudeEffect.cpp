#include "module/automation/ExtrudeEffect.h"

#include "module/docview/WVGDoc.h"

using effects::Extrusion;

template <>
std::optional<Extrusion> readEffect(const WVGDoc& document, const EffectPlace& place) {
  return effects::extrusionOf(document.version(),
                              *document.version().find(place.node.GetStaticID()));
}
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Extrusion& record) {
  return LogExtrude({document, {place.controls.front()}}, record);
}

ComPtr<coVGExtrudeVPoint> coVGEffectExtrude::vanishingPoint() const {
  return makeCom<coVGExtrudeVPoint>(parent());
}
void coVGEffectExtrude::setVanishingPoint(ComPtr<coVGExtrudeVPoint> point) {
  if (!point) throw com::Error(E_INVALIDARG);
  change([from = point->record()](Extrusion& extrusion) {
    extrusion.pointKind = from.pointKind;
    extrusion.point = from.point;
  });
}
void coVGEffectExtrude::rotate(double x, double y, double z) {
  needFinite({x, y, z});
  change([&](Extrusion& extrusion) { extrusion.turn = effects::Turn::about(x, y, z); });
}

// ---- Bevels

bool coVGEffectExtrude::bevelsBody() const {
  const Extrusion now = record();
  return now.hasBevel && !now.isOnlyBevel;
}
void coVGEffectExtrude::bevelBody(bool on) {
  change([on](Extrusion& extrusion) {
    extrusion.isOnlyBevel = !on;
    if (on) extrusion.hasBevel = true;
  });
}
void coVGEffectExtrude::setBevel(com::Width depth, double angle, bool withBody) {
  needPositive("BevelDepth", depth);
  change([&, own = angleOf(angle)](Extrusion& extrusion) {
    extrusion.hasBevel = true;
    extrusion.isOnlyBevel = !withBody;
    extrusion.bevelDepth = depth;
    extrusion.bevelAngle = own;
  });
}

// ---- Lights

coVGEffectExtrude::Light coVGEffectExtrude::light(int index) const {
  const auto lights = record().lights;
  needWithin("Index", index, 1, int(lights.size()));
  return lights[std::size_t(index - 1)];
}
void coVGEffectExtrude::setLight(int index, int place, int strength) {
  light(index);
  needWithin("Position", place, 0, Light::places - 1);
  needWithin("Intensity", strength, 0, UINT8_MAX);
  change([&](Extrusion& extrusion) {
    extrusion.lights[std::size_t(index - 1)] = {place, strength};
  });
}
void coVGEffectExtrude::switchLight(int index, bool on) {
  constexpr int usual = 100;
  if (hasLight(index) != on) setLight(index, lightPlace(index), on ? usual : 0);
}
void coVGEffectExtrude::setLightPlace(int index, int place) {
  setLight(index, place, light(index).strength);
}
int coVGEffectExtrude::lightStrength(int index) const {
  return hasLight(index) ? light(index).strength : -1;
}
void coVGEffectExtrude::setLightStrength(int index, int strength) {
  setLight(index, lightPlace(index), strength);
}
void coVGEffectExtrude::copyFrom(ComPtr<coVGEffectExtrude> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  set(other->record());
}

const com::Class& coVGEffectExtrude::type() {
  using E = coVGEffectExtrude;
  using com::method;
  using com::property;
  constexpr int deepest = 99;
  static const com::Class type(
      "EffectExtrude",
      joined({commonRows(),
              {
                  choiceRow<&Extrusion::type, kvtExtrudeType>("Type"),
                  property("VanishingPoint", &E::vanishingPoint, &E::setVanishingPoint),
                  numberRow<&Extrusion::depth, 1, deepest>("Depth"),
                  choiceRow<&Extrusion::shading, kvtExtrudeShading>("Shading"),
                  colourRow<&Extrusion::colour>("BaseColor"),
                  colourRow<&Extrusion::shade>("ShadingColor"),
                  flagRow<&Extrusion::hasBevel>("UseBevel"),
                  property("BevelWithExtrusion", &E::bevelsBody, &E::bevelBody),
                  lengthRow<&Extrusion::bevelDepth>("BevelDepth"),
                  angleRow<&Extrusion::bevelAngle>("BevelAngle"),
                  flagRow<&Extrusion::bevelsAsBody>("UseExtrudeColorForBevel"),
                  colourRow<&Extrusion::bevelColour>("BevelColor"),
                  method("SetBevel", &E::setBevel, "Depth, Angle, WithExtrusion=True"),
                  property("LightPresent", &E::hasLight, &E::switchLight, "Index"),
                  property("LightPosition", &E::lightPlace, &E::setLightPlace, "Index"),
                  property("LightIntensity", &E::lightStrength, &E::setLightStrength, "Index"),
                  method("SetLight", &E::setLight, "Index, Position, Intensity=100"),
                  property("ControlShape", &E::control),
                  property("ExtrudeGroup", &E::group),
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
  const Extrusion now = record();
  if (now.pointKind == Extrusion::PointKind::onPage) return now.point;
  const Point from = middle();
  return {inRange(std::int64_t(from.x) + now.point.x), inRange(std::int64_t(from.y) + now.point.y)};
}
void coVGExtrudeVPoint::moveTo(Point place) {
  const Point from = middle();
  change([&](Extrusion& extrusion) {
    extrusion.point = extrusion.pointKind == Extrusion::PointKind::onPage
                          ? place
                          : Point{inRange(std::int64_t(place.x) - from.x),
                                  inRange(std::int64_t(place.y) - from.y)};
  });
}
void coVGExtrudeVPoint::setKind(kvtExtrudeVPType kind) {
  needWithin("Type", int(kind), 0, int(kvtExtrudeVPType::onPage));
  const Point place = onPage(), from = middle();
  change([&](Extrusion& extrusion) {
    extrusion.pointKind = Extrusion::PointKind(kind);
    extrusion.point =
        kind == kvtExtrudeVPType::onPage ? place : Point{place.x - from.x, place.y - from.y};
  });
}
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
                                   com::method("ShareWith", &E::shareWith, "Extrude"),
                               });
  return type;
}

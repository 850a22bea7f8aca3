#include "module/automation/StepEffects.h"

#include "module/automation/coVGPeer.h"
#include "module/docview/WVGDoc.h"

using effects::Blend;
using effects::Contour;
using effects::Shadow;

namespace {

const document::Node& nodeOf(const WVGDoc& document, const WNodeHandle& node) {
  return *document.version().find(node.GetStaticID());
}
document::Subject controlOf(WVGDoc& document, const EffectPlace& place) {
  return {document, {place.controls.front()}};
}

}  // namespace

template <>
std::optional<Blend> readEffect(const WVGDoc& document, const EffectPlace& place) {
  return effects::blendOf(document.version(), nodeOf(document, place.node));
}
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Blend& record) {
  return LogBlend({document, {place.node}}, {.record = record}).result();
}
template <>
std::optional<Contour> readEffect(const WVGDoc& document, const EffectPlace& place) {
  return effects::contourOf(document.version(), nodeOf(document, place.node));
}
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Contour& record) {
  return LogContour(controlOf(document, place), record);
}
template <>
std::optional<Shadow> readEffect(const WVGDoc& document, const EffectPlace& place) {
  return effects::shadowOf(document.version(), nodeOf(document, place.node));
}
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Shadow& record) {
  return LogDropShadowSet(controlOf(document, place), record);
}

// ---- Blends

template <std::size_t place>
ComPtr<coVGShape> coVGEffectBlend::control() const {
  const document::Nodes& controls = effect().place().controls;
  return place < controls.size() ? shape(controls[place]) : nullptr;
}
template <std::size_t place>
void coVGEffectBlend::setControl(ComPtr<coVGShape> other) {
  constexpr std::size_t path = 2;
  const document::Nodes& controls = effect().place().controls;
  IDrawBlendData data{.record = record(), .start = controls[0], .end = controls[1]};
  if (place != path && !other) throw com::Error(E_INVALIDARG);
  if (other && other->drawing() != effect().drawing())
    com::fail(E_INVALIDARG, "automation.other-drawing");
  const WNodeHandle node = other ? other->target() : WNodeHandle();
  (place == 0 ? data.start : place == 1 ? data.end : data.path) = node;
  data.leavesPath = place == path && !other;
  need(LogBlend({effect().document(), {effect().place().node}}, data).result());
}
void coVGEffectBlend::setMode(kvtBlendMode mode) {
  change([&](Blend& blend) { blend.isSpaced = mode == kvtBlendMode::spacing; });
}
void coVGEffectBlend::mapNodes(bool on) {
  if (!on && mapsNodes()) change([](Blend& blend) { blend.startNode = blend.endNode = 0; });
}
ComPtr<coVGShape> coVGEffectBlend::split(int index) {
  WVGDoc& document = effect().document();
  const document::Nodes& controls = effect().place().controls;
  document::Nodes steps;
  document.version().forEachChild(nodeOf(document, group()->node()),
                                  [&](const document::Node& child) {
                                    const WNodeHandle step = document.handle(child);
                                    if (std::ranges::count(controls, step) == 0)
                                      steps.push_back(step);
                                  });
  needWithin("Index", index, 1, int(steps.size()));
  const WNodeHandle step = steps[std::size_t(index - 1)];
  need(LogBlendSplit({document, {effect().place().node}}, step));
  return shape(document.TreeMgr()->FirstSelected());
}
template <std::size_t place>
bool coVGEffectBlend::fuse() {
  const document::Nodes& controls = effect().place().controls;
  return LogBlendFuse({effect().document(), {effect().place().node}}, controls[place]).ok();
}
void coVGEffectBlend::copyFrom(ComPtr<coVGEffectBlend> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  set(other->record());
}

const com::Class& coVGEffectBlend::type() {
  using E = coVGEffectBlend;
  using com::method;
  using com::property;
  static const com::Class type(
      "EffectBlend",
      joined({commonRows(),
              {
                  property("StartShape", &E::control<0>, &E::setControl<0>),
                  property("EndShape", &E::control<1>, &E::setControl<1>),
                  property("Path", &E::control<2>, &E::setControl<2>),
                  property("BlendGroup", &E::group),
                  property("Mode", &E::mode, &E::setMode),
                  numberRow<&Blend::steps, 1, Blend::mostSteps>("Steps"),
                  lengthRow<&Blend::spacing>("Spacing"),
                  angleRow<&Blend::angle>("Angle"),
                  flagRow<&Blend::isLoop>("Loop"),
                  flagRow<&Blend::usesFullPath>("FullPath"),
                  flagRow<&Blend::turnsWithPath>("RotateShapes"),
                  choiceRow<&Blend::colourWay, kvtFountainFillBlendType>("ColorBlendType"),
                  numberRow<&Blend::spacingAcceleration, -100, 100>("SpacingAcceleration"),
                  numberRow<&Blend::colourAcceleration, -100, 100>("ColorAcceleration"),
                  flagRow<&Blend::areAccelerationsLinked>("LinkAcceleration"),
                  flagRow<&Blend::acceleratesShapes>("AccelerateSize"),
                  property("MapNodes", &E::mapsNodes, &E::mapNodes),
                  method("Split", &E::split, "Index"),
                  method("FuseStart", &E::fuse<0>),
                  method("FuseEnd", &E::fuse<1>),
                  method("CopyFrom", &E::copyFrom, "Source"),
              }}));
  return type;
}

// ---- Contours

const com::Class& coVGEffectContour::type() {
  static const com::Class type(
      "EffectContour",
      joined({commonRows(),
              {
                  choiceRow<&Contour::direction, kvtContourDirection>("Direction"),
                  lengthRow<&Contour::offset>("Offset"),
                  numberRow<&Contour::steps, 1, Contour::mostSteps>("Steps"),
                  choiceRow<&Contour::colourWay, kvtFountainFillBlendType>("ColorBlendType"),
                  colourRow<&Contour::outlineColour>("OutlineColor"),
                  colourRow<&Contour::fillColour>("FillColor"),
                  colourRow<&Contour::fillColourTo>("FillColorTo"),
                  flagRow<&Contour::areAccelerationsLinked>("LinkAcceleration"),
                  numberRow<&Contour::colourAcceleration, -100, 100>("ColorAcceleration"),
                  numberRow<&Contour::spacingAcceleration, -100, 100>("SpacingAcceleration"),
                  com::property("ContourGroup", &coVGEffectContour::group),
              }}));
  return type;
}

// ---- Shadows

namespace {

constexpr int opaque = 250;
constexpr double upright = 90;

}  // namespace

void coVGEffectDropShadow::setOffset(com::Width x, com::Height y) {
  change([&](Shadow& shadow) { shadow.offset = {x, y}; });
}
int coVGEffectDropShadow::opacity() const {
  return (record().opacity * 100 + opaque / 2) / opaque;
}
void coVGEffectDropShadow::setOpacity(int percent) {
  needWithin("Opacity", percent, 0, 100);
  change([&](Shadow& shadow) { shadow.opacity = percent * opaque / 100; });
}
double coVGEffectDropShadow::lean() const {
  return upright - toDegrees(record().angle);
}
void coVGEffectDropShadow::setLean(double degrees) {
  change([angle = angleOf(upright - degrees)](Shadow& shadow) { shadow.angle = angle; });
}
void coVGEffectDropShadow::setStretch(double factor) {
  needFinite({factor});
  change([&](Shadow& shadow) { shadow.stretch = factor; });
}
void coVGEffectDropShadow::setEdge(kvtEdgeType edge) {
  needWithin("EdgeType", int(edge), 0, 5);
  change([&](Shadow& shadow) { shadow.edge = int(edge); });
}

const com::Class& coVGEffectDropShadow::type() {
  using E = coVGEffectDropShadow;
  using com::property;
  static const com::Class type(
      "EffectDropShadow",
      joined({commonRows(),
              {
                  property("OffsetX", &E::offsetX, &E::setOffsetX),
                  property("OffsetY", &E::offsetY, &E::setOffsetY),
                  com::method("SetOffset", &E::setOffset, "OffsetX, OffsetY"),
                  property("Opacity", &E::opacity, &E::setOpacity),
                  numberRow<&Shadow::feather, 0, 100>("Feather"),
                  choiceRow<&Shadow::featherType, kvtFeatherType>("FeatherType"),
                  property("EdgeType", &E::edge, &E::setEdge),
                  choiceRow<&Shadow::type, kvtDropShadowType>("Type"),
                  property("Angle", &E::lean, &E::setLean),
                  property("Stretch", &E::stretch, &E::setStretch),
                  numberRow<&Shadow::fade, 0, 100>("Fade"),
                  colourRow<&Shadow::colour>("Color"),
                  choiceRow<&Shadow::mergeMode, kvtMergeMode>("MergeMode"),
                  property("ShadowGroup", &E::group),
              }}));
  return type;
}

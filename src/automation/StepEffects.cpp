#include "module/automation/StepEffects.h"

#include "document/operations/shapes/PagePaths.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/coVGSnapPoints.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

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
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Each<Blend>& each) {
  return LogBlend({document, {place.node}}, {.each = each}).result();
}
template <>
std::optional<Contour> readEffect(const WVGDoc& document, const EffectPlace& place) {
  return effects::contourOf(document.version(), nodeOf(document, place.node));
}
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Each<Contour>& each) {
  return LogContour(controlOf(document, place), each);
}
template <>
std::optional<Shadow> readEffect(const WVGDoc& document, const EffectPlace& place) {
  return effects::shadowOf(document.version(), nodeOf(document, place.node));
}
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Each<Shadow>& each) {
  return LogDropShadowSet(controlOf(document, place), each);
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
  IDrawBlendData data{.start = controls[0], .end = controls[1], .bringsEnds = place == path};
  if (place != path && !other) throw com::Error(E_INVALIDARG);
  if (other && other->drawing() != effect().drawing())
    com::fail(E_INVALIDARG, texts::automationOtherDrawing);
  const WNodeHandle node = other ? other->target() : WNodeHandle();
  (place == 0 ? data.start : place == 1 ? data.end : data.path) = node;
  data.leavesPath = place == path && !other;
  need(LogBlend({effect().document(), {effect().place().node}}, data).result());
}

geometry::Ruler coVGEffectBlend::ruler() const {
  const ComPtr<coVGShape> path = control<2>();
  if (!path) com::fail(E_NOINTERFACE, texts::automationWrongKind);
  return geometry::Ruler(pathOnPage(effect().document().version(), path->data()));
}
template <std::size_t place>
com::Width coVGEffectBlend::offset() const {
  return toUnit(ruler().nearestDistance(control<place>()->box().centre()));
}
template <std::size_t place>
void coVGEffectBlend::setOffset(com::Width distance) {
  if (!control<2>()) return;
  const double length = ruler().length();
  const double part = length > 0 ? std::clamp(distance / length, 0.0, 1.0) : 0;
  if (record().usesFullPath) change([](Blend& blend) { blend.usesFullPath = false; });
  const std::optional<double> moved(part), stays;
  need(LogMoveBOPCtl({effect().document(), {effect().place().node}}, place == 0 ? moved : stays,
                     place == 1 ? moved : stays));
}

void coVGEffectBlend::setAngle(double degrees) {
  needFinite({degrees});
  change([](Blend& blend, Angle angle) { blend.angle = angle; }, Blend::turn(degrees));
}

template <std::size_t place, std::int32_t Blend::*node>
ComPtr<coVGSnapPoint> coVGEffectBlend::mappedPoint() const {
  return control<place>()->snapPoints()->item(std::max(record().*node, 1));
}
template <std::size_t place, std::int32_t Blend::*node>
void coVGEffectBlend::mapPoint(ComPtr<coVGSnapPoint> point) {
  if (!point) return;
  const auto points = control<place>()->snapPoints();
  // A place where the shape has no point maps nothing.
  for (int i = points->count(); i > 0; --i) {
    const auto own = points->item(i);
    if (own->index() < 0 || own->place() != point->place()) continue;
    return change([](Blend& blend, int number) { blend.*node = number; }, i);
  }
}

void coVGEffectBlend::setMode(kvtBlendMode mode) {
  change([](Blend& blend, bool isSpaced) { blend.isSpaced = isSpaced; },
         mode == kvtBlendMode::spacing);
}
void coVGEffectBlend::mapNodes(bool on) {
  if (!on && mapsNodes()) change([](Blend& blend) { blend.startNode = blend.endNode = 0; });
}
ComPtr<coVGShape> coVGEffectBlend::split(int index) {
  WVGDoc& document = effect().document();
  const document::Nodes& controls = effect().place().controls;
  // Counted as the group of the blend counts its shapes: from the front.
  document::Nodes steps;
  for (WNodeHandle step = group()->node().GetBelow(); step; step = step.GetNext())
    if (std::ranges::count(controls, step) == 0) steps.push_back(step);
  // A number that no step has means the first.
  const bool isStep = index >= 1 && index <= int(steps.size());
  const WNodeHandle step = steps.empty() ? WNodeHandle() : steps[isStep ? index - 1 : 0];
  need(LogBlendSplit({document, {effect().place().node}}, step));
  return shape(step);
}
template <std::size_t place>
bool coVGEffectBlend::fuse() {
  const document::Nodes& controls = effect().place().controls;
  return LogBlendFuse({effect().document(), {effect().place().node}}, controls[place]).ok();
}
bool coVGEffectBlend::copyFrom(ComPtr<coVGEffectBlend> other) {
  if (!other) return false;
  change([](Blend& own, const Blend& from) { takeSettings(own, from); }, other->record());
  return true;
}

const com::Class& coVGEffectBlend::type() {
  using E = coVGEffectBlend;
  using com::method;
  using com::property;
  static const com::Class type(
      "EffectBlend", joined({commonRows(),
                             accelerationRows(),
                             {
                                 property("StartShape", &E::control<0>, &E::setControl<0>),
                                 property("EndShape", &E::control<1>, &E::setControl<1>),
                                 property("Path", &E::control<2>, &E::setControl<2>),
                                 property("StartShapeOffset", &E::offset<0>, &E::setOffset<0>),
                                 property("EndShapeOffset", &E::offset<1>, &E::setOffset<1>),
                                 property("StartPoint", &E::mappedPoint<0, &Blend::startNode>,
                                          &E::mapPoint<0, &Blend::startNode>),
                                 property("EndPoint", &E::mappedPoint<1, &Blend::endNode>,
                                          &E::mapPoint<1, &Blend::endNode>),
                                 property("BlendGroup", &E::group),
                                 property("Mode", &E::mode, &E::setMode),
                                 numberRow<&Blend::steps, 1, Blend::mostSteps>("Steps"),
                                 lengthRow<&Blend::spacing>("Spacing"),
                                 property("Angle", &E::degrees<&Blend::angle>, &E::setAngle),
                                 flagRow<&Blend::isLoop>("Loop"),
                                 flagRow<&Blend::usesFullPath>("FullPath"),
                                 flagRow<&Blend::turnsWithPath>("RotateShapes"),
                                 colourWayRow<&Blend::colourWay>(),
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
      "EffectContour", joined({commonRows(),
                               accelerationRows(),
                               {
                                   choiceRow<&Contour::direction, kvtContourDirection>("Direction"),
                                   lengthRow<&Contour::offset>("Offset"),
                                   numberRow<&Contour::steps, 1, Contour::mostSteps>("Steps"),
                                   colourWayRow<&Contour::colourWay>(),
                                   colourRow<&Contour::outlineColour>("OutlineColor"),
                                   colourRow<&Contour::fillColour>("FillColor"),
                                   colourRow<&Contour::fillColourTo>("FillColorTo"),
                                   com::property("ContourGroup", &coVGEffectContour::group),
                               }}));
  return type;
}

// ---- Shadows

namespace {

constexpr double upright = 90;

}  // namespace

void coVGEffectDropShadow::setOffset(com::Width x, com::Height y) {
  change([](Shadow& shadow, Point offset) { shadow.offset = offset; }, Point{x, y});
}
void coVGEffectDropShadow::setOffsetX(com::Width x) {
  change([](Shadow& shadow, std::int32_t to) { shadow.offset.x = to; }, std::int32_t(x));
}
void coVGEffectDropShadow::setOffsetY(com::Height y) {
  change([](Shadow& shadow, std::int32_t to) { shadow.offset.y = to; }, std::int32_t(y));
}
int coVGEffectDropShadow::opacity() const {
  return record().opacityInPercent();
}
void coVGEffectDropShadow::setOpacity(int percent) {
  needWithin("Opacity", percent, 0, 100);
  change([](Shadow& shadow, int to) { shadow.setOpacity(to); }, percent);
}
double coVGEffectDropShadow::lean() const {
  return upright - toDegrees(record().angle);
}
void coVGEffectDropShadow::setLean(double degrees) {
  constexpr int turn = 360;
  needFinite({degrees});
  if (std::abs(degrees) > turn)
    needWithin("Angle", degrees > 0 ? turn + 1 : -turn - 1, -turn, turn);
  change([](Shadow& shadow, Angle angle) { shadow.angle = angle; },
         Angle(std::lround((upright - degrees) * angleUnitsPerDegree)));
}
void coVGEffectDropShadow::setStretch(double factor) {
  needFinite({factor});
  change([](Shadow& shadow, double to) { shadow.stretch = to; }, factor);
}
void coVGEffectDropShadow::setEdge(kvtEdgeType edge) {
  needWithin("EdgeType", int(edge), 0, 5);
  change([](Shadow& shadow, int to) { shadow.edge = to; }, int(edge));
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

/*
 * Lets scripts read and change distortions, envelopes and perspectives. readEffect and
 * changeEffect are specialised for the three records, so template code can fetch a record or log
 * an edit without knowing which it has. Setters pass change a function without captures and the
 * value it needs. Origins and vanishing points are given on the page but stored in the coordinates
 * of the bend, so they go through bendsOnPage, which groups objects by their matrix and lets one
 * edit serve a whole group.
 */
#include "module/automation/BendEffects.h"

#include "document/Bends.h"
#include "document/EffectGroups.h"
#include "document/NodeIds.h"
#include "document/Reach.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Bounds.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

using document::EffectKind;
using effects::Distortion;
using effects::Envelope;
using effects::Perspective;
using Kind = Distortion::Kind;

namespace {

const document::Node& nodeOf(const WVGDoc& document, const EffectPlace& place) {
  // Dereferenced untested: the place must name a node that the present version still has.
  return *document.version().find(place.node.GetStaticID());
}

/// That a distortion of that kind can have.
int amplitudeOf(Kind kind, int wanted) {
  // Only a push can be negative. A wanted 250 becomes 200 for a push and 100 for the others; -50
  // stays for a push and becomes 0 for the others.
  return kind == Kind::push ? std::clamp(wanted, -200, 200) : std::clamp(wanted, 0, 100);
}

}  // namespace

template <>
std::optional<Distortion> readEffect(const WVGDoc& document, const EffectPlace& place) {
  return effects::distortionOf(document.version(), nodeOf(document, place));
}
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Each<Distortion>& each) {
  // The subject is narrowed to the one node of the place, whatever is selected in the document.
  return LogDistortionEdit({document, {place.node}}, each);
}
template <>
std::optional<Envelope> readEffect(const WVGDoc& document, const EffectPlace& place) {
  return effects::envelopeOf(document.version(), nodeOf(document, place));
}
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Each<Envelope>& each) {
  return LogEnvelopeEdit({document, {place.node}}, each);
}
template <>
std::optional<Perspective> readEffect(const WVGDoc& document, const EffectPlace& place) {
  return effects::perspectiveOf(document.version(), nodeOf(document, place));
}
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Each<Perspective>& each) {
  return LogPerspectiveEdit({document, {place.node}}, each);
}

// Groups the objects meant by the nodes by the matrix that takes their last bend of this kind to
// the page. Objects without such a bend are left out, and so are those whose matrix has no
// inverse, because callers map page points back through it. Three objects of which two share a
// matrix give two groups, hence two edits.
std::vector<BendsAlike> bendsOnPage(const WVGDoc& document, const document::Nodes& nodes,
                                    EffectKind kind) {
  std::vector<BendsAlike> all;
  const document::Version& version = document.version();
  for (const document::NodeId id : objectsMeant(version, document::idsOf(nodes), {})) {
    const document::Node& object = *version.find(id);
    const document::Bend* const last = lastBend(object, kind);
    // The empty matrix only fills the gap when there is no bend; the next line skips that object.
    const Matrix toPage = last ? placeOf(object, *last) : Matrix();
    if (!last || !toPage.isInvertible()) continue;
    // Groups stay in the order in which their matrices first turn up, so front() belongs to the
    // first object that has a usable bend.
    const auto alike = std::ranges::find(all, toPage, &BendsAlike::toPage);
    if (alike != all.end())
      alike->objects.push_back(document.handle(object));
    else
      all.push_back({toPage, {document.handle(object)}});
  }
  return all;
}

// ---- Distortions

void coVGEffectDistortion::setKind(kvtDistortionType kind) {
  // The script counts kinds from 0 and Kind from 1, so 0 becomes Kind(1) below. The check must
  // come first, as the cast would accept any number.
  needWithin("Type", int(kind), 0, int(kvtDistortionType::twister));
  change(
      [](Distortion& distortion, Kind to) {
        // A new kind starts from fixed values: frequency 50, and amplitude 50 for a zigzag but 0
        // for the others. Centre, radius and seed are not touched, so the effect stays where it
        // was.
        constexpr int usual = 50;
        distortion.kind = to;
        distortion.amplitude = to == Kind::zigzag ? usual : 0;
        distortion.frequency = usual;
        distortion.isRandom = distortion.isSmooth = distortion.isLocal = false;
        distortion.angle = 0;
      },
      Kind(int(kind) + 1));
}
template <Kind which>
void coVGEffectDistortion::setOfKind(ComPtr<coVGDistortionOfKind<which>> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  change(
      [](Distortion& distortion, const Distortion& from) {
        // Copied before the whole record is overwritten, because centre, radius and seed belong to
        // this effect and are put back afterwards.
        const Distortion before = distortion;
        distortion = from;
        // The kind comes from the template argument, not from the source, and the amplitude is
        // brought into the range of that kind: -50 becomes 0 for a zigzag.
        distortion.kind = which;
        distortion.amplitude = amplitudeOf(which, from.amplitude);
        distortion.centre = before.centre;
        distortion.radius = before.radius;
        distortion.seed = before.seed;
      },
      other->record());
}

Matrix coVGEffectDistortion::toPage() const {
  const auto all =
      bendsOnPage(effect().document(), {effect().place().node}, EffectKind::distortion);
  // Answers for the first group only. Without a usable distortion it gives the identity matrix,
  // where the perspective's toPage fails.
  return all.empty() ? Matrix() : all.front().toPage;
}
void coVGEffectDistortion::setOrigin(RealPoint onPage) {
  WVGDoc& document = effect().document();
  // Each group gets the same page point in its own coordinates. If a matrix only moves by (100,
  // 0), the page point (150, 20) is stored as (50, 20). The groups are logged one after another,
  // as a single edit carries a single point.
  for (const auto& [toPage, objects] :
       bendsOnPage(document, {effect().place().node}, EffectKind::distortion)) {
    need(LogDistortionEdit(
        {document, objects},
        Each<Distortion>([](Distortion& distortion, Point to) { distortion.centre = to; },
                         rounded(toPage.inverted().map(onPage)))));
  }
}
void coVGEffectDistortion::setOriginX(com::X x) {
  // An edit takes a whole point, so the other coordinate is read back and written again.
  setOrigin({double(x), origin().y});
}
void coVGEffectDistortion::setOriginY(com::Y y) {
  setOrigin({origin().x, double(y)});
}
/// Of the shape as it was before: its box is another one since then.
void coVGEffectDistortion::centre() {
  const document::Version& version = effect().document().version();
  Rect box;
  for (const document::NodeId id :
       objectsMeant(version, {effect().place().node.GetStaticID()}, {})) {
    const document::Node& object = *version.find(id);
    const document::Bend* const last = lastBend(object, EffectKind::distortion);
    // Without a distortion, or without a source path to rebuild from, the present box has to do.
    if (!last || !object.details->bends->source) {
      box.include(version.box(object));
      continue;
    }
    document::Bends before = *object.details->bends;
    // Cuts the copy off at the last distortion, along with whatever was applied after it: if it
    // stands at index 1 of three bends, one is left. The document's own list is not changed.
    before.all.resize(std::size_t(last - object.details->bends->all.data()));
    // Bends the source again with what is left, and measures the result under the object's
    // transformation.
    box.include(geometry::exactBounds(bent(*before.source, before), object.transformation).outer());
  }
  // One centre for the boxes of all objects together, not one for each object.
  setOrigin(box.centre());
}

const com::Class& coVGEffectDistortion::type() {
  using E = coVGEffectDistortion;
  using com::property;
  static const com::Class type(
      "EffectDistortion",
      joined({commonRows(),
              {
                  property("Type", &E::kind, &E::setKind),
                  property("OriginX", &E::originX, &E::setOriginX),
                  property("OriginY", &E::originY, &E::setOriginY),
                  property("PushPull", &E::ofKind<Kind::push>, &E::setOfKind<Kind::push>),
                  property("Zipper", &E::ofKind<Kind::zigzag>, &E::setOfKind<Kind::zigzag>),
                  property("Twister", &E::ofKind<Kind::twist>, &E::setOfKind<Kind::twist>),
                  property("CustomDistortion", &E::ofComponent),
                  com::method("Center", &E::centre),
              }}));
  return type;
}

template <Kind which>
void coVGDistortionOfKind<which>::setAmplitude(int amplitude) {
  // The value is limited before it goes into the edit, so a script that asks for too much gets the
  // nearest amplitude allowed and no error.
  change([](Distortion& distortion, int to) { distortion.amplitude = to; },
         amplitudeOf(which, amplitude));
}
template <Kind which>
void coVGDistortionOfKind<which>::setAngle(double degrees) {
  // Has to come before the clamp, which lets a NaN through; turning that into an integer would be
  // undefined.
  needFinite({degrees});
  constexpr double most = 3600;
  // Limited to ten full turns either way: -5000 becomes -3600.
  change([](Distortion& distortion, std::int64_t angle) { distortion.angle = angle; },
         std::int64_t(std::clamp(degrees, -most, most)) * angleUnitsPerDegree);
}

template <Kind which>
void coVGDistortionOfKind<which>::setFrequency(int frequency) {
  change([](Distortion& distortion, int to) { distortion.frequency = to; },
         std::clamp(frequency, 0, 100));
}

template <Kind which>
const com::Class& coVGDistortionOfKind<which>::type() {
  using D = coVGDistortionOfKind;
  using Rows = std::vector<com::Row>;
  const com::Row amplitude = com::property("Amplitude", &D::amplitude, &D::setAmplitude);
  const auto rows = [&]() -> Rows {
    // As there is no else, the last return is compiled for all three kinds although only a zigzag
    // reaches it. The rows named there must therefore compile for push and twist too.
    if constexpr (which == Kind::push) return {amplitude};
    if constexpr (which == Kind::twist) return {com::property("Angle", &D::angle, &D::setAngle)};
    return {amplitude,
            com::property("Frequency", &D::template get<&Distortion::frequency>, &D::setFrequency),
            D::template flagRow<&Distortion::isRandom>("Random"),
            D::template flagRow<&Distortion::isSmooth>("Smooth"),
            D::template flagRow<&Distortion::isLocal>("Local")};
  };
  // Each kind is an instantiation of its own with its own static, so the three names do not get
  // mixed up.
  static const com::Class type(which == Kind::push     ? "EffectPushPullDistortion"
                               : which == Kind::zigzag ? "EffectZipperDistortion"
                                                       : "EffectTwisterDistortion",
                               joined({D::commonRows(), rows()}));
  return type;
}

// ---- Envelopes

constexpr auto takeForm = [](Envelope& own, const Envelope& from) { own = from.fitted(own.box); };

void coVGEffectEnvelope::applyPreset(int number) {
  // Presets are counted from 1, and the last number is valid too.
  needWithin("PresetIndex", number, 1, Envelope::presets);
  // With its own mode: many presets show nothing in that of another.
  change([](Envelope& own, int preset) { own = Envelope::preset(preset, own.box); }, number);
}
void coVGEffectEnvelope::copyFrom(ComPtr<coVGEffectEnvelope> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  // Takes over the form alone: takeForm fits the other envelope to the box of this one, so the
  // size and place of the effect stay.
  change(takeForm, other->record());
}
bool coVGEffectEnvelope::createFromShape(ComPtr<coVGShape> shape) {
  // A null shape and one from another drawing fail with the same message.
  if (!shape || shape->drawing() != effect().drawing())
    com::fail(E_INVALIDARG, texts::automationOtherDrawing);
  const auto along = Envelope::along(pathOnPage(shape->document().version(), shape->data()));
  // Not every path can serve as an envelope. If this one cannot, nothing is logged and the script
  // gets false instead of an error.
  if (along) change(takeForm, *along);
  return along.has_value();
}

const com::Class& coVGEffectEnvelope::type() {
  using E = coVGEffectEnvelope;
  static const com::Class type(
      "EffectEnvelope", joined({commonRows(),
                                {
                                    choiceRow<&Envelope::mode, kvtEnvelopeMode>("Mode"),
                                    flagRow<&Envelope::keepsLines>("KeepLines"),
                                    com::method("ApplyPreset", &E::applyPreset, "PresetIndex"),
                                    com::method("CopyFrom", &E::copyFrom, "Source"),
                                    com::method("CreateFromShape", &E::createFromShape, "Shape"),
                                }}));
  return type;
}

// ---- Perspectives

Matrix coVGEffectPerspective::toPage() const {
  const auto all =
      bendsOnPage(effect().document(), {effect().place().node}, EffectKind::perspective);
  // There is no group if the perspective is gone or its matrix has no inverse, and front() must
  // not be called then.
  if (all.empty()) failAsGone();
  return all.front().toPage;
}
RealPoint coVGEffectPerspective::point(int direction) const {
  const auto point = record().vanishingPoint(direction);
  // A direction without a vanishing point has no coordinates to give, so reading them fails;
  // scripts can ask hasPoint first.
  if (!point) com::fail(E_FAIL, texts::automationNoVanishingPoint);
  return toPage().map(*point);
}
void coVGEffectPerspective::setPoint(int direction, std::optional<RealPoint> onPage) {
  const auto set = [](Perspective& own, int which, const std::optional<RealPoint>& point) {
    // Both points are read from the record before one is replaced, since the perspective is built
    // anew from the pair. With points a and b, clearing direction 1 passes a and nothing to
    // towards, so direction 0 keeps its point.
    std::optional<RealPoint> points[] = {own.vanishingPoint(0), own.vanishingPoint(1)};
    points[which] = point;
    own = Perspective::towards(own.box, points[0], points[1]);
  };
  WVGDoc& document = effect().document();
  for (const auto& [toPage, objects] :
       bendsOnPage(document, {effect().place().node}, EffectKind::perspective)) {
    std::optional<RealPoint> point;
    // If no point is given, it stays empty for each group, which takes the direction away.
    if (onPage) point = toPage.inverted().map(*onPage);
    need(LogPerspectiveEdit({document, objects}, Each<Perspective>(set, direction, point)));
  }
}

template <int direction>
bool coVGEffectPerspective::hasPoint() const {
  return record().vanishingPoint(direction).has_value();
}
template <int direction>
void coVGEffectPerspective::usePoint(bool on) {
  // Only switching off does anything, and only if there is a point, so that no needless edit is
  // logged. Switching on has no place to put one: a point comes into being when its X or Y is set.
  if (!on && hasPoint<direction>()) setPoint(direction, {});
}
template <int direction>
com::X coVGEffectPerspective::x() const {
  return toUnit(point(direction).x);
}
template <int direction>
com::Y coVGEffectPerspective::y() const {
  return toUnit(point(direction).y);
}
template <int direction>
void coVGEffectPerspective::setX(com::X x) {
  // Stands in for the missing coordinate while the direction has no point yet. With the box
  // centred on (100, 40), setting X to 500 makes the point (500, 40); setting Y to 90 afterwards
  // keeps the 500 and gives (500, 90).
  const RealPoint centre = effect().place().node.GetObjectBBox().centre();
  setPoint(direction, RealPoint{double(x), hasPoint<direction>() ? point(direction).y : centre.y});
}
template <int direction>
void coVGEffectPerspective::setY(com::Y y) {
  // The same the other way round: the centre lends its x until there is a point.
  const RealPoint centre = effect().place().node.GetObjectBBox().centre();
  setPoint(direction, RealPoint{hasPoint<direction>() ? point(direction).x : centre.x, double(y)});
}

const com::Class& coVGEffectPerspective::type() {
  using E = coVGEffectPerspective;
  using com::property;
  // These are the direction numbers that vanishingPoint takes and that index the pair in setPoint,
  // so they must change together. They are constexpr because they serve as template arguments
  // below.
  constexpr int upright = 0, level = 1;
  static const com::Class type(
      "EffectPerspective",
      joined({commonRows(),
              {
                  property("UseHorizontalPoint", &E::hasPoint<level>, &E::usePoint<level>),
                  property("UseVerticalPoint", &E::hasPoint<upright>, &E::usePoint<upright>),
                  property("HorizontalPointX", &E::x<level>, &E::setX<level>),
                  property("HorizontalPointY", &E::y<level>, &E::setY<level>),
                  property("VerticalPointX", &E::x<upright>, &E::setX<upright>),
                  property("VerticalPointY", &E::y<upright>, &E::setY<upright>),
              }}));
  return type;
}

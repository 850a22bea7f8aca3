/*
 * Lets macros read and change the lens of an effect. Getters take a fresh record, while setters
 * hand a small function to change(), and changeEffect logs such edits on the document. Lens
 * settings that belong to certain kinds are checked against the current kind: most setters ignore
 * a mismatch, but reading a colour fails. A frozen lens is represented by a group, so shownAt
 * translates the effect's place into the node that holds the lens now, and reading, changing,
 * freezing and ungrouping go through it.
 */
#include "module/automation/LensEffect.h"

#include "document/operations/Arranging.h"
#include "effects/lens/Lens.h"
#include "module/automation/FillSource.h"
#include "module/automation/coVGShapes.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

using colour::Colour;
using fills::Lens;
using fills::LensKind;

namespace {

// The node of the place, or the group it was frozen into. The node must still exist in the current
// version, as the result of find is used unchecked.
const document::Node& shownAt(const WVGDoc& document, const EffectPlace& place) {
  const document::Version& version = document.version();
  return effects::frozenWith(version, *version.find(place.node.GetStaticID()));
}

}  // namespace

template <>
std::optional<Lens> readEffect(const WVGDoc& document, const EffectPlace& place) {
  const auto lens = effects::lensOf(document.version(), shownAt(document, place));
  return lens ? std::optional(*lens) : std::nullopt;
}
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Each<Lens>& each) {
  // Logged on the node that shownAt gives, so a frozen lens is changed on its group.
  return LogLens({document, {document.handle(shownAt(document, place))}}, each);
}

template <LensKind... kinds>
bool coVGEffectLens::isOf() const {
  const LensKind kind = record().kind;
  // True if the current kind is one of those listed.
  return ((kind == kinds) || ...);
}

void coVGEffectLens::setKind(kvtLensType kind) {
  // Macros can pass any number as the kind; those outside the known range are ignored before the
  // cast to LensKind.
  if (int(kind) < 0 || int(kind) > int(LensKind::mapColours)) return;
  change(
      [](Lens& lens, LensKind to) {
        // Setting the same kind again must not reset the rate, the way or the colours that were
        // chosen for it.
        if (lens.kind == to) return;
        lens.kind = to;
        if (to == LensKind::mapColours) lens.way = fills::FountainBlend::clockwise;
        // A rate has another meaning and range in each kind, so the old one isn't carried over: 50
        // for fish eyes, 95 for transparency and 5 for the rest.
        lens.rate = to == LensKind::fishEye ? 50 : to == LensKind::transparency ? 95 : 5;
        // In a wireframe either colour may be switched off, so both stay as they are; the other
        // kinds get theirs switched on.
        if (to == LensKind::wireframe) return;
        showColour(lens, &Lens::first, true);
        showColour(lens, &Lens::second, true);
      },
      LensKind(kind));
}
void coVGEffectLens::setRate(double rate) {
  // Has to come first: comparisons with NaN are false, so it would slip through the range test
  // below.
  needFinite({rate});
  constexpr double farthest = 1000;
  const LensKind kind = record().kind;
  const double least = kind == LensKind::fishEye ? -farthest : kind == LensKind::magnify ? 0.1 : 0;
  const double most = kind == LensKind::fishEye ? farthest : 100;
  // needWithin takes whole numbers, and 100.4 would be cut to 100 and pass. So a number surely
  // outside is given to it: 101 with the range 0 to 100, or -1 for a magnifier at 0.05.
  if (rate < least || rate > most)
    needWithin("Rate", rate < least ? int(least) - 1 : int(most) + 1, int(least), int(most));
  change([](Lens& lens, double to) { lens.rate = to; }, rate);
}
template <LensKind only>
double coVGEffectLens::rateOf() const {
  return record().kind == only ? rate() : -1;
}
template <LensKind only>
void coVGEffectLens::setRateOf(double rate) {
  // Another kind is left unchanged without an error, so Factor can't alter the rate of a heat map.
  if (isOf<only>()) setRate(rate);
}

template <Colour Lens::*which, LensKind... kinds>
ComPtr<coVGColor> coVGEffectLens::colourOf() {
  if (!isOf<kinds...>()) com::fail(E_NOINTERFACE, texts::automationWrongKind);
  // The colour object may outlive the macro's reference to the lens, so its functions hold the
  // lens themselves.
  const ComPtr<coVGEffectLens> self(this);
  // Read anew at each call, so the colour object follows later changes of the lens instead of
  // keeping a copy.
  const auto now = [self] {
    self->checkAlive();
    const Lens lens = self->record();
    // One that is switched off is still there.
    return !(lens.*which).isNone() ? lens.*which
           : which == &Lens::first ? lens.firstAgain
                                   : lens.secondAgain;
  };
  const auto set = [self](const Colour& colour) {
    self->checkAlive();
    self->change([](Lens& lens, const Colour& to) { lens.*which = to; }, colour);
  };
  return makeCom<coVGColor>(self, now, set);
}
template <Colour Lens::*which, LensKind... kinds>
void coVGEffectLens::setColourOf(ComPtr<coVGColor> colour) {
  // Checked before the kind, so an unusable colour is reported even where it wouldn't be applied.
  needColour(colour);
  if (isOf<kinds...>()) setColour<which>(std::move(colour));
}
kvtFountainFillBlendType coVGEffectLens::way() const {
  return isOf<LensKind::mapColours>() ? choice<&Lens::way, kvtFountainFillBlendType>()
                                      : kvtFountainFillBlendType();
}
void coVGEffectLens::setWay(kvtFountainFillBlendType way) {
  if (isOf<LensKind::mapColours>())
    choose<&Lens::way, kvtFountainFillBlendType, int(fills::FountainBlend::anticlockwise)>(way);
}
template <Colour Lens::*which>
bool coVGEffectLens::hasColour() const {
  return isOf<LensKind::wireframe>() && !(record().*which).isNone();
}
template <Colour Lens::*which>
void coVGEffectLens::useColour(bool on) {
  change(
      [](Lens& lens, bool isShown) {
        // The kind is tested on the lens being changed; other kinds don't let their colours be
        // switched off this way.
        if (lens.kind == LensKind::wireframe) showColour(lens, which, isShown);
      },
      on);
}

/// A lens without a view point begins at `middle`.
template <std::int32_t Point::*side>
constexpr auto setSide = [](Lens& lens, Point middle, std::int32_t to) {
  // The coordinate that isn't set comes from the middle: with the middle at 300, 200, setting x to
  // 500 gives 500, 200.
  if (!lens.viewPoint) lens.viewPoint = middle;
  (*lens.viewPoint).*side = to;
};

Point coVGEffectLens::viewPoint() const {
  // Without a view point of its own, a lens reports the middle of its bounding box.
  return record().viewPoint.value_or(rounded(effect().place().node.GetObjectBBox().centre()));
}
void coVGEffectLens::useViewPoint(bool on) {
  change(
      [](Lens& lens, bool isOn, Point place) {
        // Switching on what is on already keeps the point that was set, rather than moving it back
        // to the middle.
        if (lens.viewPoint.has_value() == isOn) return;
        lens.viewPoint = isOn ? std::optional(place) : std::nullopt;
      },
      on, viewPoint());
}
void coVGEffectLens::setViewPointX(com::X x) {
  change(setSide<&Point::x>, viewPoint(), std::int32_t(x));
}
void coVGEffectLens::setViewPointY(com::Y y) {
  change(setSide<&Point::y>, viewPoint(), std::int32_t(y));
}
void coVGEffectLens::leavePage(bool on) {
  // Turned round, as the lens stores whether the page is changed too.
  change([](Lens& lens, bool changesPage) { lens.changesPage = changesPage; }, !on);
}

// ---- Frozen

WNodeHandle coVGEffectLens::shown() const {
  return effect().document().handle(shownAt(effect().document(), effect().place()));
}
bool coVGEffectLens::isFrozen() const {
  return effects::isFrozenLens(shownAt(effect().document(), effect().place()));
}
template <bool on>
void coVGEffectLens::freeze() {
  // The empty Each leaves the settings alone, so just the frozen state changes. Nothing is logged
  // if the lens is in that state already.
  if (isFrozen() != on) ::need(LogLens({effect().document(), {shown()}}, Each<Lens>(), on));
}
ComPtr<coVGShapes> coVGEffectLens::frozenShapes() const {
  if (!isFrozen()) com::fail(E_FAIL, texts::automationNotFrozen);
  return makeCom<coVGShapes>(effect().drawing(), shown());
}
ComPtr<coVGShapeRange> coVGEffectLens::ungroup() {
  WVGDoc& document = effect().document();
  // Ids are collected before ungrouping, because the group through which the members are reached
  // is gone afterwards.
  std::vector<document::NodeId> members;
  if (!isFrozen()) {
    // It is a single shape already.
    members = {shown().GetStaticID()};
  } else {
    for (WNodeHandle each = shown().GetBelow(); each; each = each.GetNext())
      members.push_back(each.GetStaticID());
    ::need(LogUngroup({document, {shown()}}).result());
  }
  return makeCom<coVGShapeRange>(effect().drawing(), std::move(members));
}

const com::Class& coVGEffectLens::type() {
  using E = coVGEffectLens;
  using com::property;
  using enum LensKind;
  constexpr auto first = &Lens::first, second = &Lens::second;
  // Built at the first call and then shared by all lens objects. Color, FirstColor and FromColor
  // reach the same field of the lens but for different kinds, so reading Color from a wireframe
  // fails while FirstColor works.
  static const com::Class type(
      "EffectLens",
      joined({commonRows(),
              {
                  property("Type", &E::kind, &E::setKind),
                  property("Rate", &E::rate, &E::setRate),
                  property("Factor", &E::rateOf<magnify>, &E::setRateOf<magnify>),
                  property("Level", &E::rateOf<heatMap>, &E::setRateOf<heatMap>),
                  property("Color",
                           &E::colourOf<first, limitColour, addColour, tintedGrey, transparency,
                                        mapColours>,
                           &E::setColourOf<first, limitColour, addColour, tintedGrey, transparency,
                                           mapColours>),
                  property("FirstColor", &E::colourOf<first, wireframe>,
                           &E::setColourOf<first, wireframe>),
                  property("SecondColor", &E::colourOf<second, wireframe>,
                           &E::setColourOf<second, wireframe>),
                  property("FromColor", &E::colourOf<first, mapColours>,
                           &E::setColourOf<first, mapColours>),
                  property("ToColor", &E::colourOf<second, mapColours>,
                           &E::setColourOf<second, mapColours>),
                  property("UseFirstColor", &E::hasColour<first>, &E::useColour<first>),
                  property("UseSecondColor", &E::hasColour<second>, &E::useColour<second>),
                  property("ColorBlendType", &E::way, &E::setWay),
                  property("UseViewPoint", &E::hasViewPoint, &E::useViewPoint),
                  property("ViewPointX", &E::viewPointX, &E::setViewPointX),
                  property("ViewPointY", &E::viewPointY, &E::setViewPointY),
                  property("RemoveFace", &E::leavesPage, &E::leavePage),
                  property("Frozen", &E::isFrozen),
                  com::method("Freeze", &E::freeze<true>),
                  com::method("Unfreeze", &E::freeze<false>),
                  property("FrozenShapes", &E::frozenShapes),
                  com::method("Ungroup", &E::ungroup),
              }}));
  return type;
}

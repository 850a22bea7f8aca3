#include "module/automation/LensEffect.h"

#include "effects/lens/Lens.h"
#include "module/docview/WVGDoc.h"

using colour::Colour;
using fills::Lens;
using fills::LensKind;

template <>
std::optional<Lens> readEffect(const WVGDoc& document, const EffectPlace& place) {
  const auto lens =
      effects::lensOf(document.version(), *document.version().find(place.node.GetStaticID()));
  return lens ? std::optional(*lens) : std::nullopt;
}
template <>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Lens& record) {
  return LogLensSet({document, {place.node}}, record);
}

void coVGEffectLens::setKind(kvtLensType kind) {
  needWithin("Type", int(kind), 0, int(LensKind::mapColours));
  change([&](Lens& lens) {
    if (lens.kind == LensKind(kind)) return;
    constexpr double usual = 50, twice = 2;
    lens.kind = LensKind(kind);
    lens.rate = lens.kind == LensKind::magnify ? twice : usual;
    if (lens.kind == LensKind::wireframe) return;
    if (lens.first.isNone()) lens.first = Colour::white();
    if (lens.second.isNone()) lens.second = Colour::black();
  });
}
void coVGEffectLens::setRate(double rate) {
  needFinite({rate});
  constexpr double farthest = 1000;
  const LensKind kind = record().kind;
  const double least = kind == LensKind::fishEye ? -farthest : kind == LensKind::magnify ? 0.1 : 0;
  const double most = kind == LensKind::fishEye ? farthest : 100;
  if (rate < least || rate > most)
    needWithin("Rate", rate < least ? int(least) - 1 : int(most) + 1, int(least), int(most));
  change([&](Lens& lens) { lens.rate = rate; });
}
template <Colour Lens::*which>
bool coVGEffectLens::hasColour() const {
  return !(record().*which).isNone();
}
template <Colour Lens::*which>
void coVGEffectLens::useColour(bool on) {
  if (record().kind != LensKind::wireframe || hasColour<which>() == on) return;
  change([on](Lens& lens) { lens.*which = on ? Colour::black() : Colour(); });
}

Point coVGEffectLens::viewPoint() const {
  return record().viewPoint.value_or(rounded(effect().place().node.GetObjectBBox().centre()));
}
void coVGEffectLens::useViewPoint(bool on) {
  if (on == hasViewPoint()) return;
  change([on, place = viewPoint()](Lens& lens) {
    lens.viewPoint = on ? std::optional(place) : std::nullopt;
  });
}
void coVGEffectLens::setViewPointX(com::X x) {
  change([&, y = viewPoint().y](Lens& lens) { lens.viewPoint = {x, y}; });
}
void coVGEffectLens::setViewPointY(com::Y y) {
  change([&, x = viewPoint().x](Lens& lens) { lens.viewPoint = {x, y}; });
}
void coVGEffectLens::leavePage(bool on) {
  change([on](Lens& lens) { lens.changesPage = !on; });
}
void coVGEffectLens::freeze() {
  need(LogLensSet({effect().document(), {effect().place().node}}, record(), true));
}

const com::Class& coVGEffectLens::type() {
  using E = coVGEffectLens;
  using com::property;
  constexpr auto first = &Lens::first, second = &Lens::second;
  static const com::Class type(
      "EffectLens",
      joined({commonRows(),
              {
                  property("Type", &E::kind, &E::setKind),
                  property("Rate", &E::rate, &E::setRate),
                  property("Factor", &E::rate, &E::setRate),
                  property("Level", &E::rate, &E::setRate),
                  colourRow<first>("Color"),
                  colourRow<first>("FirstColor"),
                  colourRow<second>("SecondColor"),
                  colourRow<first>("FromColor"),
                  colourRow<second>("ToColor"),
                  property("UseFirstColor", &E::hasColour<first>, &E::useColour<first>),
                  property("UseSecondColor", &E::hasColour<second>, &E::useColour<second>),
                  choiceRow<&Lens::way, kvtFountainFillBlendType>("ColorBlendType"),
                  property("UseViewPoint", &E::hasViewPoint, &E::useViewPoint),
                  property("ViewPointX", &E::viewPointX, &E::setViewPointX),
                  property("ViewPointY", &E::viewPointY, &E::setViewPointY),
                  property("RemoveFace", &E::leavesPage, &E::leavePage),
                  com::method("Freeze", &E::freeze),
              }}));
  return type;
}

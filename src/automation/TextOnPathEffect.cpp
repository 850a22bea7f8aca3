#include "module/automation/TextOnPathEffect.h"

#include "document/CSelectionKeeper.h"
#include "document/TUSR.h"
#include "module/automation/coVGPeer.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/text/Placements.h"
#include "names/texts/macros.h"

namespace {

// The numbers that macros know, in the order of the program's own.
constexpr int orientations[] = {0, 3, 1, 2};
constexpr int verticals[] = {0, 3, 2, 4, 1};
constexpr int quadrants[] = {2, 0, 3, 1};

template <std::size_t count>
int ownOf(std::string_view name, const int (&known)[count], int number) {
  needWithin(name, number, 0, int(count) - 1);
  return int(std::ranges::find(known, number) - known);
}

}  // namespace

void coVGEffectTextOnPath::checkAlive() const {
  effect_->checkAlive();
  if (!isFittedText(node())) failAsGone();
}
FITTEXTDATA coVGEffectTextOnPath::fit() const {
  return fitOfText(node());
}
ComPtr<coVGShape> coVGEffectTextOnPath::text() const {
  return boundTo<coVGShape>(effect_->drawing(), node());
}
ComPtr<coVGShape> coVGEffectTextOnPath::path() const {
  return boundTo<coVGShape>(effect_->drawing(), pathOfText(node()));
}

template <class Value>
void coVGEffectTextOnPath::change(Change part, Value FITTEXTDATA::*member, Value value) const {
  WPropFittedText record{.changed = part, .fit = {}};
  record.fit.*member = value;
  const CSelectionKeeper keeper(&effect_->document());
  selection::choose(effect_->document(), {node()});
  need(ApplyPropFittedText(effect_->document(), record));
}

void coVGEffectTextOnPath::setDistance(com::Width distance) {
  change(Change::distance, &FITTEXTDATA::distance, distance.internal);
}
void coVGEffectTextOnPath::setOffset(com::Width offset) {
  change(Change::offset, &FITTEXTDATA::offset, offset.internal);
}
int coVGEffectTextOnPath::orientation() const {
  return orientations[int(fit().orientation)];
}
void coVGEffectTextOnPath::setOrientation(int orientation) {
  change(Change::orientation, &FITTEXTDATA::orientation,
         FITTEXTDATA::Orientation(ownOf("Orientation", orientations, orientation)));
}
int coVGEffectTextOnPath::vertical() const {
  return verticals[int(fit().vertical)];
}
void coVGEffectTextOnPath::setVertical(int placement) {
  change(Change::vertical, &FITTEXTDATA::vertical,
         FITTEXTDATA::Vertical(ownOf("VerticalPlacement", verticals, placement)));
}
void coVGEffectTextOnPath::placeOnOtherSide(bool on) {
  change(Change::side, &FITTEXTDATA::isOnOtherSide, on);
}

void coVGEffectTextOnPath::needClosed(bool isClosed) const {
  const auto frame = frameOfText(node());
  if (!frame || isOnClosedCurve(*frame) != isClosed)
    com::fail(E_INVALIDARG, texts::automationWrongKind);
}
int coVGEffectTextOnPath::placement() const {
  needClosed(false);
  return fit().placement - 1;
}
void coVGEffectTextOnPath::setPlacement(int placement) {
  needClosed(false);
  needWithin("Placement", placement, 0, 2);
  change(Change::placement, &FITTEXTDATA::placement, std::int32_t(placement + 1));
}
int coVGEffectTextOnPath::quadrant() const {
  needClosed(true);
  return quadrants[std::clamp(fit().placement, 1, 4) - 1];
}
void coVGEffectTextOnPath::setQuadrant(int quadrant) {
  needClosed(true);
  change(Change::placement, &FITTEXTDATA::placement,
         std::int32_t(ownOf("Quadrant", quadrants, quadrant) + 1));
}

const com::Class& coVGEffectTextOnPath::type() {
  using E = coVGEffectTextOnPath;
  using com::property;
  static const com::Class type(
      "EffectTextOnPath", {
                              property("Application", &E::application),
                              property("Parent", &E::parent),
                              property("TextShape", &E::text),
                              property("Path", &E::path),
                              property("DistanceFromPath", &E::distance, &E::setDistance),
                              property("Offset", &E::offset, &E::setOffset),
                              property("Orientation", &E::orientation, &E::setOrientation),
                              property("Placement", &E::placement, &E::setPlacement),
                              property("PlaceOnOtherSide", &E::isOnOtherSide, &E::placeOnOtherSide),
                              property("Quadrant", &E::quadrant, &E::setQuadrant),
                              property("VerticalPlacement", &E::vertical, &E::setVertical),
                          });
  return type;
}

/*
 * Shows macros how a text is fitted to its path, reading the fit anew from the document whenever
 * it is asked for instead of keeping a copy. Setters hand a small edit to change(), which writes
 * the whole fit back as one operation, and only if something differs. Macros number orientations,
 * vertical placements and quadrants otherwise than the program, so tables translate both ways.
 * Placement on open paths and Quadrant on closed ones share one stored field.
 */
#include "module/automation/TextOnPathEffect.h"

#include "document/TUSR.h"
#include "document/operations/text/TextLog.h"
#include "module/automation/coVGPeer.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/text/Placements.h"
#include "names/texts/macros.h"

namespace {

// The numbers that macros know, in the order of the program's own.
constexpr int orientations[] = {0, 3, 1, 2};
constexpr int verticals[] = {0, 3, 2, 4, 1};
// Indexed by the stored placement less one, unlike the tables above, which are indexed by the enum
// value itself.
constexpr int quadrants[] = {2, 0, 3, 1};

// Turns a macro's number into its index in the table. Each table must hold every number from 0 to
// count - 1 once, or the search could run to the end. Orientation 3 is found at index 1.
template <std::size_t count>
int ownOf(std::string_view name, const int (&known)[count], int number) {
  needWithin(name, number, 0, int(count) - 1);
  return int(std::ranges::find(known, number) - known);
}

/// Letters that are stretched, or stand upright, lie on one side alone.
bool canChangeSides(const FITTEXTDATA& fit) {
  using enum FITTEXTDATA::Orientation;
  return fit.orientation == rotated || fit.orientation == slanted;
}

}  // namespace

int numberOf(FITTEXTDATA::Orientation orientation) {
  return orientations[int(orientation)];
}
int numberOf(FITTEXTDATA::Vertical placement) {
  return verticals[int(placement)];
}
// A placement outside 1 to 4 counts as the nearest of them: 0 is read as 1 and gives quadrant 2.
int quadrantOf(int placement) {
  return quadrants[std::clamp(placement, 1, 4) - 1];
}

void coVGEffectTextOnPath::checkAlive() const {
  effect_->checkAlive();
  // The node can live on after its text has left the path, and then this object has nothing to
  // describe.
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

void coVGEffectTextOnPath::change(const std::function<void(FITTEXTDATA& fit)>& change) const {
  FITTEXTDATA fit = this->fit();
  change(fit);
  // An edit that leaves the fit as it was makes no operation.
  if (fit != this->fit()) need(LogTextFitToPath(node(), pathOfText(node()), fit));
}

void coVGEffectTextOnPath::setDistance(com::Width distance) {
  change([&](FITTEXTDATA& fit) {
    fit.distance = distance;
    // Without this the text could keep a placement that is not by distance.
    fit.vertical = FITTEXTDATA::Vertical::byDistance;
  });
}
void coVGEffectTextOnPath::setOffset(com::Width offset) {
  change([&](FITTEXTDATA& fit) { fit.offset = offset; });
}
int coVGEffectTextOnPath::orientation() const {
  return numberOf(fit().orientation);
}
void coVGEffectTextOnPath::setOrientation(int orientation) {
  const auto own = FITTEXTDATA::Orientation(ownOf("Orientation", orientations, orientation));
  change([&](FITTEXTDATA& fit) {
    fit.orientation = own;
    // The side is dropped in the same edit, so no fit is stored with a side that its orientation
    // rules out.
    if (!canChangeSides(fit)) fit.isOnOtherSide = false;
  });
}
int coVGEffectTextOnPath::vertical() const {
  return numberOf(fit().vertical);
}
void coVGEffectTextOnPath::setVertical(int placement) {
  const auto own = FITTEXTDATA::Vertical(ownOf("VerticalPlacement", verticals, placement));
  change([&](FITTEXTDATA& fit) { fit.vertical = own; });
}
void coVGEffectTextOnPath::placeOnOtherSide(bool on) {
  change([&](FITTEXTDATA& fit) {
    if (canChangeSides(fit)) fit.isOnOtherSide = on;
  });
}

void coVGEffectTextOnPath::needClosed(bool isClosed) const {
  // A text without a frame fails here whichever kind is asked for.
  const auto frame = frameOfText(node());
  if (!frame || isOnClosedCurve(*frame) != isClosed)
    com::fail(E_INVALIDARG, texts::automationWrongKind);
}
int coVGEffectTextOnPath::placement() const {
  needClosed(false);
  // Stored from 1, told to macros from 0.
  return fit().placement - 1;
}
void coVGEffectTextOnPath::setPlacement(int placement) {
  needClosed(false);
  needWithin("Placement", placement, 0, 2);
  change([&](FITTEXTDATA& fit) { fit.placement = placement + 1; });
}
int coVGEffectTextOnPath::quadrant() const {
  needClosed(true);
  return quadrantOf(fit().placement);
}
void coVGEffectTextOnPath::setQuadrant(int quadrant) {
  needClosed(true);
  const int own = ownOf("Quadrant", quadrants, quadrant);
  // Quadrant 0 stands at index 1 and is stored as 2, which quadrantOf() turns back into 0.
  change([&](FITTEXTDATA& fit) { fit.placement = own + 1; });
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

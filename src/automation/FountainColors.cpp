// The colours of a fountain. An object for one stands for its place: whether there is a colour is
// looked up at each call.
#include "colour/WAppColorInfo.h"
#include "module/app/WVGApp.h"
#include "module/automation/Bound.h"
#include "module/automation/coVGFountainFill.h"
#include "names/texts/macros.h"

using colour::Colour;
using fills::Fountain;
using fills::Stop;

// Finds the stop whose position is exactly `position`; a place between two stops counts as having
// none. With stops at 0, 50 and 100, asking for 50 gives the middle colour, while 49 fails with
// E_FAIL. A fill that is no fountain fails in the same way.
Colour colourAt(const fills::Fill& fill, int position) {
  const auto* const fountain = fill.as<Fountain>();
  // The empty iterator only gives both branches one type. It must not be compared, which is why
  // the next test asks for `fountain` first.
  const auto found = fountain ? std::ranges::find(fountain->stops, position, &Stop::position)
                              : std::vector<Stop>::const_iterator();
  if (!fountain || found == fountain->stops.end()) com::fail(E_FAIL, texts::automationNoStop);
  return found->colour;
}

// ---- All of them

ComPtr<coVGFountainColor> coVGFountainColors::item(int index) const {
  // Indexes run from 0 and include both end stops, while count() leaves two stops out. With stops
  // at 0, 50 and 100, the count is 1 and the indexes 0, 1 and 2 are accepted.
  const Fountain now = fountain();
  needWithin("Index", index, 0, int(now.stops.size()) - 1);
  return makeCom<coVGFountainColor>(source(), now.stops[index].position);
}
// Takes over the colour alone: the stop at `index` keeps its place, whatever position the given
// one has.
void coVGFountainColors::setItem(int index, ComPtr<coVGFountainColor> stop) {
  if (!stop) com::fail(E_FAIL, texts::automationNoColour);
  item(index)->setColor(stop->color());
}
ComPtr<com::Items> coVGFountainColors::each() const {
  return com::itemsOf(*this);
}
int coVGFountainColors::count() const {
  return int(fountain().stops.size()) - 2;
}
void coVGFountainColors::add(ComPtr<coVGColor> colour, int position) {
  // Position and colour are both checked before the fountain is read, so a refused argument leaves
  // the fill as it was.
  needWithin("Position", position, 0, 100);
  const Colour added = needColour(colour);
  Fountain changed = fountain();
  changed.setColour(position, added);
  set(changed);
}
int coVGFountainColors::greyLevel(int index) const {
  // The colour is converted for the answer only; the stop keeps its own colour model.
  const Colour colour = item(index)->color()->colour();
  return g_pVGApp->GetAppColorInfo().conversion()->convert(colour, colour::Model::grey)[0];
}
void coVGFountainColors::setGreyLevel(int index, int level) {
  item(index)->color()->assignGrey(level);
}
void coVGFountainColors::addGreyLevel(int level, int position) {
  // This colour belongs to no fill yet; add() then copies its value into the fountain and checks
  // the position.
  auto grey = makeCom<coVGColor>();
  grey->assignGrey(level);
  add(grey, position);
}

const com::Class& coVGFountainColors::type() {
  using C = coVGFountainColors;
  using com::method;
  using com::property;
  static const com::Class type("FountainColors",
                               {
                                   property("Item", &C::item, &C::setItem, "Index", com::isDefault),
                                   property("_NewEnum", &C::each),
                                   property("Count", &C::count),
                                   method("Add", &C::add, "Color, Position"),
                                   property("GrayLevel", &C::greyLevel, &C::setGreyLevel, "Index"),
                                   method("AddGrayLevel", &C::addGreyLevel, "GrayLevel, Position"),
                               });
  return type;
}

// ---- One

void coVGFountainColor::forEachPart(const std::function<void()>& call) {
  // One that is moved stands at its new place from then on.
  FillPart::forEachPart([&, place = position_] {
    // Each part has to start from the place held before the first call. When a stop is moved from
    // 30 to 40 in two objects, setPosition() leaves 40 here after the first one, and the second
    // would be searched at 40 instead of 30.
    position_ = place;
    call();
  });
}
ComPtr<coVGColor> coVGFountainColor::color() const {
  // Called only to fail at once when the stop is gone; the result is dropped.
  colourAt(fill(), position_);
  // Both functions hold the position by value, so the colour object stays with this place even if
  // the stop object is moved later.
  return colour([at = position_](const fills::Fill& fill) { return colourAt(fill, at); },
                [at = position_](fills::Fill& fill, const Colour& colour) {
                  // A fill that has become another kind by then is left alone here.
                  if (auto* const fountain = fill.as<Fountain>()) fountain->setColour(at, colour);
                });
}
void coVGFountainColor::setColor(ComPtr<coVGColor> colour) {
  const Colour wanted = needColour(colour);
  Fountain changed = as<Fountain>();
  changed.setColour(position_, wanted);
  set(changed);
}
void coVGFountainColor::setPosition(int position) {
  needWithin("Position", position, 0, 100);
  // Without this an end stop set to its own place would fail below, as it cannot be removed.
  if (position == position_) return;
  Fountain changed = as<Fountain>();
  // The colour has to be read before the stop is removed, since it is put back at the new place.
  // All this happens on a copy, so a failure on the way leaves the fill unchanged.
  const Colour moved = colourAt(fill(), position_);
  if (!changed.removeStop(position_)) com::fail(E_FAIL, texts::automationEndStop);
  changed.setColour(position, moved);
  set(changed);
  // Changed last, so that the object still points to the old stop if handing back the fountain
  // fails.
  position_ = position;
}
void coVGFountainColor::remove() {
  // Tells a missing stop from an end stop: without this check both would be reported as an end
  // stop by the failure below.
  colourAt(fill(), position_);
  Fountain changed = as<Fountain>();
  if (!changed.removeStop(position_)) com::fail(E_FAIL, texts::automationEndStop);
  set(changed);
}

const com::Class& coVGFountainColor::type() {
  using C = coVGFountainColor;
  using com::property;
  static const com::Class type("FountainColor",
                               {
                                   property("Position", &C::position, &C::setPosition),
                                   property("Color", &C::color, &C::setColor),
                                   com::method("Delete", &C::remove),
                               });
  return type;
}

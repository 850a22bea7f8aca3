/*
 * Lets macros read and change the tab stops that a stretch of text has in common. Nothing is held
 * back between calls: a reading asks the story for the attributes anew, and a change takes a copy
 * of the whole set, alters it and passes it to keep, which applies it in one edit. A single stop
 * remembers its position, not its index, and looks itself up with find before it reads or writes.
 * The search relies on stops in ascending order, which put preserves.
 */
#include "module/automation/text/coVGTextTabs.h"

#include <algorithm>

#include "base/Text.h"
#include "module/selection/text/TextAttributes.h"
#include "names/texts/macro-text.h"
#include "names/texts/macros.h"

using text::TabStop;

namespace {

/// Stops that are as near as this are one: a hundredth of an inch.
constexpr std::int32_t nearness = unitsPerInch / 100;
// The limit for setPosition and for the row of stops that addEvery makes.
constexpr std::int32_t farthestTab = 1000 * unitsPerInch;

/// The first that is not before a place.
auto placeFor(std::vector<TabStop>& stops, std::int32_t position) {
  // A stop up to the nearness before the place still counts, so this gives either the stop that is
  // meant or the spot where a new one belongs. The caller has to check the other side of the
  // tolerance.
  return std::ranges::find_if(
      stops, [=](const TabStop& stop) { return stop.position >= position - nearness; });
}

/// False when there are too many.
bool put(TXT_Tabs& tabs, TabStop stop) {
  // Zero and negative places move up to the nearness.
  stop.position = std::max(stop.position, nearness);
  const auto place = placeFor(tabs.stops, stop.position);
  // placeFor has checked the lower side, this checks the upper one. A stop within the nearness
  // either way is replaced, which works in a full list too.
  if (place != tabs.stops.end() && place->position <= stop.position + nearness) {
    *place = stop;
  } else if (tabs.stops.size() < std::size_t(TXT_Tabs::mostStops)) {
    // Inserting before the first later stop keeps the ascending order that placeFor needs.
    tabs.stops.insert(place, stop);
  } else {
    return false;
  }
  return true;
}

// The number is cast to text::TabAlignment later without another look, so anything outside 0 to 3
// has to stop here.
void needAlignment(kvtTabAlignment alignment) {
  needWithin("Alignment", int(alignment), 0, int(kvtTabAlignment::decimal));
}

}  // namespace

std::optional<TXT_Tabs> coVGTextTabPositions::tabs() const {
  const TXT_Attributes look = asShown(story()->attributes(range()), node());
  if (!isFramed() || !look.has(text::Field::tabs)) return std::nullopt;
  return look.paragraph.tabs;
}
std::optional<TXT_Tabs> coVGTextTabPositions::tabsOfFrame() const {
  needFramed();
  return tabs();
}
// Only the tabs are marked as set, so the other attributes in look, which hold mere defaults,
// leave the text as it is.
void coVGTextTabPositions::keep(TXT_Tabs tabs) const {
  const text::Range range = this->range();
  TXT_SetAttributes look;
  look.paragraph.tabs = std::move(tabs);
  look.set = {text::Field::tabs};
  edit([&](TEXT& text) {
    text.Select(range);
    return text.ApplyAttributes(suitedTo(node(), look));
  });
}

ComPtr<coVGTextTabPositions> coVGTextTabPositions::copy() const {
  return makeCom<coVGTextTabPositions>(static_cast<const TextStretch&>(*this));
}

int coVGTextTabPositions::count() const {
  const auto tabs = this->tabs();
  return tabs ? int(tabs->stops.size()) : 0;
}
ComPtr<coVGTextTabPosition> coVGTextTabPositions::item(int index) const {
  needFramed();
  // With differing tabs the count is 0 and no index passes, so tabs has a value in the next line.
  needWithin("Index", index, 1, count());
  return makeCom<coVGTextTabPosition>(copy(), tabs()->stops[std::size_t(index - 1)].position);
}
ComPtr<com::Items> coVGTextTabPositions::each() const {
  return com::itemsOf(*this);
}

int coVGTextTabPositions::leaderSpacing() const {
  const auto tabs = tabsOfFrame();
  return tabs ? tabs->leaderSpacing : 0;
}
void coVGTextTabPositions::setLeaderSpacing(int spaces) const {
  constexpr int most = 10;
  needWithin("LeaderSpacing", spaces, 0, most);
  auto tabs = tabsOfFrame();
  if (!tabs) return;
  tabs->leaderSpacing = spaces;
  keep(*std::move(tabs));
}
std::string coVGTextTabPositions::leaderCharacter() const {
  const auto tabs = tabsOfFrame();
  return tabs ? toUtf8(std::u32string_view(&tabs->leader, 1)) : std::string();
}
void coVGTextTabPositions::setLeaderCharacter(const std::string& character) const {
  auto tabs = tabsOfFrame();
  if (character.empty()) throw com::Error(E_INVALIDARG);
  if (!tabs) return;
  // Only the first code point is kept. The check for an empty string above is what makes front
  // valid.
  tabs->leader = toUtf32(character).front();
  keep(*std::move(tabs));
}

void coVGTextTabPositions::clear() const {
  auto tabs = tabsOfFrame();
  if (!tabs) return;
  // The leader's character and spacing stay, since only the stops are emptied.
  tabs->stops.clear();
  keep(*std::move(tabs));
}

ComPtr<coVGTextTabPosition> coVGTextTabPositions::add(com::Width position,
                                                      kvtTabAlignment alignment,
                                                      bool hasLeader) const {
  auto tabs = tabsOfFrame();
  needAlignment(alignment);
  if (!tabs) return nullptr;
  // Failing comes before keep, so a full list leaves the text unchanged.
  if (!put(*tabs, {position, text::TabAlignment(alignment), hasLeader}))
    com::fail(E_FAIL, texts::macroTextTabsFull);
  keep(*std::move(tabs));
  // The same lower limit as in put, so that the new object finds the stop that was really stored.
  return makeCom<coVGTextTabPosition>(copy(), std::max<std::int32_t>(position, nearness));
}

void coVGTextTabPositions::addEvery(com::Width distance, kvtTabAlignment alignment,
                                    bool hasLeader) const {
  constexpr int most = 32;
  auto tabs = tabsOfFrame();
  needAlignment(alignment);
  if (!tabs) return;
  const std::int32_t step = std::max<std::int32_t>(distance, nearness);
  // Steps of half an inch give 32 stops, the last at 16 inches; steps of 100 inches give 10, as
  // the farthest place comes first. A full list ends the loop, and the stops that still fitted are
  // kept.
  for (int i = 1; i <= std::min(farthestTab / step, most); ++i) {
    if (!put(*tabs, {i * step, text::TabAlignment(alignment), hasLeader})) break;
  }
  keep(*std::move(tabs));
}

const com::Class& coVGTextTabPositions::type() {
  using T = coVGTextTabPositions;
  // For Each in a macro asks for _NewEnum. Item is the default member, so an index can follow the
  // object directly.
  static const com::Class type(
      "TextTabPositions",
      {com::property("Item", &T::item, "Index", com::isDefault), com::property("Count", &T::count),
       com::property("_NewEnum", &T::each),
       com::property("LeaderSpacing", &T::leaderSpacing, &T::setLeaderSpacing),
       com::property("LeaderCharacter", &T::leaderCharacter, &T::setLeaderCharacter),
       com::method("Clear", &T::clear),
       com::method("Add", &T::add, "Position, Alignment=kvtLeftTab, Leader=False"),
       com::method("AddEvery", &T::addEvery, "Spacing, Alignment=kvtLeftTab, Leader=False")});
  return type;
}

// ---- One of them

coVGTextTabPosition::coVGTextTabPosition(ComPtr<coVGTextTabPositions> stops, std::int32_t position)
    : TextStretch(type(), *stops, stops->range()), stops_(std::move(stops)), position_(position) {}

// Fails when the stop was deleted, when the paragraphs now have different tabs, or when no stop is
// left near the place. Otherwise it gives a copy of the whole set with the stop's index, so that a
// setter can alter one stop and pass everything to keep.
coVGTextTabPosition::Found coVGTextTabPosition::find() const {
  auto tabs = stops_->tabs();
  if (!tabs || !position_) failAsGone();
  const auto stop = placeFor(tabs->stops, *position_);
  if (stop == tabs->stops.end() || stop->position > *position_ + nearness) failAsGone();
  const auto place = std::size_t(stop - tabs->stops.begin());
  return {*std::move(tabs), place};
}

void coVGTextTabPosition::setPosition(com::Width position) {
  if (position < nearness || position > farthestTab) {
    const auto told = [this](std::int32_t length) {
      return int(com::fromInternal(*this, length, 0, false));
    };
    com::fail(E_INVALIDARG, texts::scriptRange,
              {"Position", std::to_string(told(nearness)), std::to_string(told(farthestTab))});
  }
  Found found = find();
  TabStop moved = found.stop();
  moved.position = position;
  // The old stop goes first, or it would remain beside the moved one. That also makes room, so put
  // can't run into a full list. A stop already at the new place is replaced.
  found.all.stops.erase(found.all.stops.begin() + std::ptrdiff_t(found.place));
  put(found.all, moved);
  stops_->keep(std::move(found.all));
  // Without this, find would go on looking at the old place.
  position_ = moved.position;
}
void coVGTextTabPosition::setAlignment(kvtTabAlignment alignment) const {
  needAlignment(alignment);
  Found found = find();
  found.stop().alignment = text::TabAlignment(alignment);
  stops_->keep(std::move(found.all));
}
void coVGTextTabPosition::setLeader(bool hasLeader) const {
  Found found = find();
  found.stop().hasLeader = hasLeader;
  stops_->keep(std::move(found.all));
}
void coVGTextTabPosition::remove() {
  Found found = find();
  found.all.stops.erase(found.all.stops.begin() + std::ptrdiff_t(found.place));
  stops_->keep(std::move(found.all));
  // From here on find fails for this object, even if another stop is later put at the same place.
  position_.reset();
}

const com::Class& coVGTextTabPosition::type() {
  using T = coVGTextTabPosition;
  static const com::Class type(
      "TextTabPosition",
      {com::property("Position", &T::position, &T::setPosition), com::property("Index", &T::index),
       com::property("Alignment", &T::alignment, &T::setAlignment),
       com::property("Leader", &T::hasLeader, &T::setLeader), com::method("Delete", &T::remove)});
  return type;
}

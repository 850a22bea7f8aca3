#include "fills/FillChanges.h"

#include <algorithm>
#include <tuple>

#include "fills/WOutlineFlags.h"

namespace fills {
namespace {

/// All of it, where any of it has changed.
template <class Record, class... Members>
void takeTogether(Record& own, const Record& shown, const Record& wanted, Members... members) {
  if (std::tie(shown.*members...) != std::tie(wanted.*members...))
    std::tie(own.*members...) = std::tie(wanted.*members...);
}
template <class Record, class... Members>
void takeEach(Record& own, const Record& shown, const Record& wanted, Members... members) {
  (takeTogether(own, shown, wanted, members), ...);
}

void take(Tiling& own, const Tiling& shown, const Tiling& wanted) {
  takeEach(own, shown, wanted, &Tiling::width, &Tiling::height, &Tiling::shift,
           &Tiling::shiftsColumns, &Tiling::mirrored, &Tiling::followsObject);
}

bool haveSamePlaces(const std::vector<Stop>& a, const std::vector<Stop>& b) {
  return std::ranges::equal(a, b, {}, &Stop::position, &Stop::position);
}

void take(std::vector<Stop>& own, const std::vector<Stop>& shown, const std::vector<Stop>& wanted) {
  if (shown == wanted) return;
  const bool isMoved = !haveSamePlaces(shown, wanted);
  if (shown.size() != wanted.size() || (isMoved && !haveSamePlaces(own, shown)))
    return void(own = wanted);
  for (std::size_t i = 0; i < wanted.size(); ++i) {
    // All begin and end somewhere, however many colours lie between.
    const auto same = own.size() == wanted.size()
                          ? own.begin() + std::ptrdiff_t(i)
                          : std::ranges::find(own, shown[i].position, &Stop::position);
    if (same != own.end()) takeEach(*same, shown[i], wanted[i], &Stop::colour, &Stop::position);
  }
}

void take(std::vector<HatchLines>& own, const std::vector<HatchLines>& shown,
          const std::vector<HatchLines>& wanted) {
  if (shown == wanted) return;
  if (shown.size() != wanted.size() || own.size() != wanted.size()) return void(own = wanted);
  for (std::size_t i = 0; i < own.size(); ++i) {
    takeEach(own[i], shown[i], wanted[i], &HatchLines::origin, &HatchLines::angle,
             &HatchLines::spacing, &HatchLines::shift);
    update(own[i].pen, wanted[i].pen, differences(shown[i].pen, wanted[i].pen));
  }
}

/// Only one colour was asked for.
void take(Uniform& own, const Uniform&, const Uniform& wanted) {
  own = wanted;
}
void take(Fountain& own, const Fountain& shown, const Fountain& wanted) {
  using F = Fountain;
  takeEach(own, shown, wanted, &F::type, &F::blend, &F::angle, &F::centreX, &F::centreY,
           &F::edgePad, &F::midPoint, &F::steps, &F::span, &F::screen);
  take(own.stops, shown.stops, wanted.stops);
}
void take(DotPattern& own, const DotPattern& shown, const DotPattern& wanted) {
  using P = DotPattern;
  takeEach(own, shown, wanted, &P::dots, &P::foreground, &P::background, &P::screen);
  take(own.tiling, shown.tiling, wanted.tiling);
}
void take(ImagePattern& own, const ImagePattern& shown, const ImagePattern& wanted) {
  takeTogether(own, shown, wanted, &ImagePattern::name, &ImagePattern::image);
  take(own.tiling, shown.tiling, wanted.tiling);
}
void take(DrawingPattern& own, const DrawingPattern& shown, const DrawingPattern& wanted) {
  takeTogether(own, shown, wanted, &DrawingPattern::name, &DrawingPattern::drawing);
  take(own.tiling, shown.tiling, wanted.tiling);
}
void take(Texture& own, const Texture& shown, const Texture& wanted) {
  using T = Texture;
  // The values mean something else in another style.
  takeTogether(own, shown, wanted, &T::library, &T::name, &T::style, &T::values);
  takeEach(own, shown, wanted, &T::resolution, &T::greatestTileWidth);
  take(own.tiling, shown.tiling, wanted.tiling);
}
void take(Hatch& own, const Hatch& shown, const Hatch& wanted) {
  using H = Hatch;
  takeEach(own, shown, wanted, &H::background, &H::screen, &H::followsObject, &H::linesFollowObject,
           &H::scalesLineWidths, &H::scale, &H::lineWidthScale);
  takeTogether(own, shown, wanted, &H::isFromLibrary, &H::library, &H::name);
  take(own.lines, shown.lines, wanted.lines);
}
template <class Content>
void take(Content& own, const Content& shown, const Content& wanted) {
  if (!(shown == wanted)) own = wanted;
}

}  // namespace

void takeOver(Fill& own, const Fill& shown, const Fill& wanted) {
  const bool overprints = own.overprints && !wanted.isNone();
  if (own.kind() != wanted.kind() || shown.kind() != wanted.kind()) {
    own = wanted;
    own.overprints |= overprints;
    return;
  }
  std::visit([&]<class Content>(
                 Content& content) { take(content, *shown.as<Content>(), *wanted.as<Content>()); },
             own.content);
  takeEach(own, shown, wanted, &Fill::placement);
  const auto before = shown.colours(), now = wanted.colours();
  const auto taken = std::as_const(own).colours();
  for (std::size_t slot = 0; slot < std::min(now.size(), taken.size()); ++slot) {
    const bool isNew = slot >= before.size() || *before[slot] != *now[slot];
    if (isNew && *taken[slot] == *now[slot]) own.setStyleOf(slot, wanted.styleOf(slot));
  }
}

}  // namespace fills

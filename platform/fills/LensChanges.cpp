/*
 * Carries an edit made on one lens or transparency over to another one. Each takeOver() compares
 * `shown`, the state before the edit, with `wanted`, the state after it, and gives `own` what
 * differs between the two. The colours of a lens go through takeColour(), which replays a switch
 * with showColour() before it compares them, while the levels of a transparency are merged by the
 * takeOver() for fills.
 */
#include "fills/LensChanges.h"

#include "fills/FillChanges.h"

namespace fills {

namespace {

template <class Record, class... Parts>
void takeParts(Record& own, const Record& shown, const Record& wanted, Parts Record::*... parts) {
  const auto take = [&](auto part) {
    if (!(shown.*part == wanted.*part)) own.*part = wanted.*part;
  };
  (take(parts), ...);
}

/// One that is switched on or off meanwhile is so in each, with its own colour.
void takeColour(Lens& own, Lens shown, const Lens& wanted, colour::Colour Lens::*which) {
  // `shown` is a copy, so the switch can be replayed on it: it then holds the colour that
  // switching alone gives, and `own` gets the wanted one only if that is yet another.
  const bool isShown = !(wanted.*which).isNone();
  if ((shown.*which).isNone() == isShown) {
    showColour(shown, which, isShown);
    showColour(own, which, isShown);
  }
  if (shown.*which != wanted.*which) own.*which = wanted.*which;
}

bool isAlike(const FillPtr& a, const FillPtr& b) {
  return a == b || (a && b && *a == *b);
}

}  // namespace

void showColour(Lens& lens, colour::Colour Lens::*which, bool isShown) {
  // Without this return, hiding a colour twice would overwrite the kept one with none.
  if ((lens.*which).isNone() != isShown) return;
  const bool isFirst = which == &Lens::first;
  colour::Colour& kept = isFirst ? lens.firstAgain : lens.secondAgain;
  if (!isShown) {
    kept = lens.*which;
    lens.*which = {};
    return;
  }
  // The outlines have to be seen on the fills.
  const auto usual = isFirst ? colour::Colour::white() : colour::Colour::black();
  lens.*which = kept.isNone() ? usual : kept;
  kept = {};
}

void takeOver(Transparency& own, const Transparency& shown, const Transparency& wanted) {
  using T = Transparency;
  if (!isAlike(shown.levels, wanted.levels)) {
    if (own.levels && shown.levels && wanted.levels) {
      // Fills are shared as constants, so the merge works on a copy.
      Fill levels = *own.levels;
      takeOver(levels, *shown.levels, *wanted.levels);
      own.levels = std::make_shared<const Fill>(std::move(levels));
    } else {
      own.levels = wanted.levels;
    }
  }
  takeParts(own, shown, wanted, &T::start, &T::end, &T::mergeMode, &T::part);
}

void takeOver(Lens& own, const Lens& shown, const Lens& wanted) {
  takeParts(own, shown, wanted, &Lens::way, &Lens::rate, &Lens::changesPage);
  // With red and blue shown and blue and red wanted, an own pair of green and white becomes white
  // and green.
  const bool areSwapped =
      shown.first != shown.second && wanted.first == shown.second && wanted.second == shown.first;
  if (areSwapped) {
    std::swap(own.first, own.second);
  } else {
    takeColour(own, shown, wanted, &Lens::first);
    takeColour(own, shown, wanted, &Lens::second);
  }
  if (shown.kind != wanted.kind) {
    own.kind = wanted.kind;
    // Another kind counts otherwise, and may need colours that this one had no use for.
    own.rate = wanted.rate;
    if (own.first.isNone()) own.first = wanted.first;
    if (own.second.isNone()) own.second = wanted.second;
  }
  if (!wanted.viewPoint || !own.viewPoint) {
    if (shown.viewPoint != wanted.viewPoint) own.viewPoint = wanted.viewPoint;
    return;
  }
  // It was only switched on: who has one keeps it.
  if (!shown.viewPoint) return;
  if (shown.viewPoint->x != wanted.viewPoint->x) own.viewPoint->x = wanted.viewPoint->x;
  if (shown.viewPoint->y != wanted.viewPoint->y) own.viewPoint->y = wanted.viewPoint->y;
}

}  // namespace fills

/*
 * Connects the controls for size, place and repetition of tiles with the fill that the page edits.
 * Size, origin and angles are read through place() and written back as a whole with setTilePlace,
 * both measured against the frame of the subject. Shift, mirroring and the like go straight into
 * the tiling of the fill. Callbacks read the current state each time they run, so a change in one
 * control shows in the others once they are read again.
 */
#include "panels/TilePage.h"

#include <algorithm>

#include "names/dialogs/PatternFill.h"
#include "windows/Report.h"

namespace panels {

namespace {

using fills::TilePlace;
using fills::Tiling;

// Pages for pictures and textures have these controls under the same ids.
using enum dialogs::PatternFill::Control;

// Short of 90 degrees, where the sides of a tile would fall together.
constexpr double greatestSkew = 89;

}  // namespace

TilePlace TilePage::place() const {
  // A fill without a tile place gives the default one, so callers need no check.
  return tilePlace(fill_, subject_.frame).value_or(TilePlace());
}

void TilePage::setTileSize(double width, double height) {
  const auto side = [](double length) {
    return std::clamp(toUnit(length), Tiling::smallest, Tiling::greatest);
  };
  // Starts from the present place, so that origin and angles survive the new size. A place that
  // cannot be set is answered with a beep.
  TilePlace changed = place();
  changed.width = side(width);
  changed.height = side(height);
  if (!setTilePlace(fill_, changed, subject_.frame)) MessageBeep();
}

// `scale` is the number of stored units in one unit of the control: it divides for showing and
// multiplies for storing. Angles need it, lengths keep the default of 1.
void TilePage::bindPlace(int id, NumberFormat format, std::int32_t TilePlace::*part, double scale) {
  bindNumber(
      id, std::move(format), [=, this] { return place().*part / scale; },
      [=, this](double value) {
        TilePlace changed = place();
        changed.*part = toUnit(value * scale);
        // An object may have stretched its tiles beyond what can be set.
        changed.width = changed.height = 0;
        if (!setTilePlace(fill_, changed, subject_.frame)) MessageBeep();
      });
}

void TilePage::bindTiles() {
  const NumberFormat size =
      lengths(subject_.unit, Tiling::smallest, Tiling::greatest, subject_.resolution);
  // Carries a change of one side over to the other: if the width goes from 30 to 60, a height of
  // 20 becomes 40. A former length of zero has no proportion, so the other side then stays.
  const auto along = [this](double other, double now, double before) {
    return keepsProportions_ && before > 0 ? other * now / before : other;
  };
  // Both old sides are read before setTileSize writes, as the proportion would be lost afterwards.
  bindNumber(
      tileWidth, size, [this] { return place().width; },
      [=, this](double width) { setTileSize(width, along(place().height, width, place().width)); });
  bindNumber(
      tileHeight, size, [this] { return place().height; },
      [=, this](double height) {
        setTileSize(along(place().width, height, place().height), height);
      });
  bindCheck(
      keepsProportions, [this] { return keepsProportions_; },
      [this](bool on) { keepsProportions_ = on; });

  const NumberFormat distance =
      lengths(subject_.unit, -Tiling::greatest, Tiling::greatest, subject_.resolution);
  bindPlace(tileX, distance, &TilePlace::originX);
  bindPlace(tileY, distance, &TilePlace::originY);
  bindPlace(tileRotation, degrees(), &TilePlace::rotation, angleUnitsPerDegree);
  bindPlace(tileSkew, degrees(-greatestSkew, greatestSkew), &TilePlace::skew, angleUnitsPerDegree);
  // From here on the callbacks use the tiling without a check, so the page needs a fill that has
  // one.
  bindPercent(
      tileShift, 0, 100, [this] { return fill_.tiling()->shift; },
      [this](int percent) { fill_.tiling()->shift = percent; });
  for (const auto& [id, flag] :
       {std::pair(shiftsColumns, &Tiling::shiftsColumns), std::pair(mirrored, &Tiling::mirrored)}) {
    bindCheck(
        id, [this, flag = flag] { return fill_.tiling()->*flag; },
        [this, flag = flag](bool on) { fill_.tiling()->*flag = on; });
  }
  // Goes through setFollowsObject with the frame instead of just setting the flag, unlike the two
  // above.
  bindCheck(
      followsObject, [this] { return fill_.tiling()->followsObject; },
      [this](bool on) { setFollowsObject(fill_, on, subject_.frame); });
}

void TilePage::bindSources(std::function<Result(const TileSource&)> take) {
  for (const auto& [id, fetch] :
       {std::pair(fromFile, subject_.askForFile), std::pair(fromClipboard, subject_.clipboard)}) {
    // A source the subject does not offer leaves its button disabled and unbound.
    enableItem(id, fetch != nullptr);
    if (!fetch) continue;
    // Both functions are copied into the callback, because it runs long after this call has
    // returned.
    bindButton(id, [take, fetch = fetch] {
      const Outcome<TileSource> source = fetch();
      succeeds(source ? take(*source) : source.result());
    });
  }
}

}  // namespace panels

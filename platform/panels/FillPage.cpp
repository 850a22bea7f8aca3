#include "panels/FillPage.h"

#include <cmath>

#include "base/Strings.h"
#include "panels/Swatch.h"
#include "windows/controls/CStatic.h"

namespace panels {

namespace {

using fills::TilePlace;
using fills::Tiling;

enum Control {
  preview = 99,
  tileWidth = 150,
  tileHeight,
  tileX,
  tileY,
  tileRotation,
  tileSkew,
  tileShift,
  shiftsColumns,
  mirrored,
  followsObject,
};
constexpr PixelSize previewSize{168, 168};
constexpr double greatestSkew = 89;

}  // namespace

FillPage::FillPage(int templateId, const char* caption, fills::FillKind kind,
                   const fills::Fill& before, const FillSubject& subject)
    : BoundPage(templateId, loadString(caption)),
      fill_(before.kind() == kind ? before : fills::defaultFill(kind)),
      subject_(subject) {}

void FillPage::showRest() {
  GetDlgItem<CStatic>(preview)->SetBitmap(swatches::inTrueSize(fill_, previewSize));
}

template <class Value>
void FillPage::bindTilePlace(int id, NumberFormat format, Value TilePlace::*part, double scale) {
  const auto now = [this] { return tilePlace(fill_, subject_.frame).value_or(TilePlace()); };
  bindNumber(
      id, std::move(format), [=] { return now().*part / scale; },
      [=, this](double value) {
        TilePlace place = now();
        place.*part = toUnit(value * scale);
        if (!setTilePlace(fill_, place, subject_.frame)) MessageBeep();
      });
}

void FillPage::bindTiles() {
  const NumberFormat size = lengths(subject_.unit, Tiling::smallest, Tiling::greatest);
  const NumberFormat place = lengths(subject_.unit, -Tiling::greatest, Tiling::greatest);
  bindTilePlace(tileWidth, size, &TilePlace::width);
  bindTilePlace(tileHeight, size, &TilePlace::height);
  bindTilePlace(tileX, place, &TilePlace::originX);
  bindTilePlace(tileY, place, &TilePlace::originY);
  bindTilePlace(tileRotation, degrees(), &TilePlace::rotation, angleUnitsPerDegree);
  bindTilePlace(tileSkew, degrees(-greatestSkew, greatestSkew), &TilePlace::skew,
                angleUnitsPerDegree);
  bindNumber(
      tileShift, wholeNumbers(0, 100), [this] { return fill_.tiling()->shift; },
      [this](double percent) { fill_.tiling()->shift = int(std::lround(percent)); });
  for (const auto& [id, flag] :
       {std::pair(shiftsColumns, &Tiling::shiftsColumns), std::pair(mirrored, &Tiling::mirrored)}) {
    bindCheck(
        id, [this, flag = flag] { return fill_.tiling()->*flag; },
        [this, flag = flag](bool on) { fill_.tiling()->*flag = on; });
  }
  bindCheck(
      followsObject, [this] { return fill_.tiling()->followsObject; },
      [this](bool on) { setFollowsObject(fill_, on, subject_.frame); });
}

}  // namespace panels

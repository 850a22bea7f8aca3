// What a criteria file says of single effects.

#include <array>

#include "module/finding/CriteriaBlocks.h"
#include "module/finding/LensParts.h"

namespace finding {

void store(CriteriaBlock& block, ContourTest& test) {
  block.flag(test.direction.isOn);
  block.flag(test.offset.isOn);
  block.flag(test.steps.isOn);
  block.flag(test.isStraight.isOn);
  block.choice(test.direction.value, 3);
  storeUnit(block, test.offset.unit);
  block.yesNo(test.isStraight.value);
  // Checked even if the condition is off: 0 steps make the whole file damaged, so an unused test
  // must hold at least 1 when it is written.
  block.number(test.steps.value, 1, 999);
  // These limits and the two lengths below are written with fixed values. On reading they end in
  // variables that are dropped, yet one outside its range is still damage.
  for (int limit : {1, 999}) block.number(limit, 0, 999);
  double least = 12.7;
  double most = 76'200'000;
  block.real(least, 0, farthestLength);
  block.real(most, 0, farthestLength);
  block.real(test.offset.value, 0, farthestLength);
}

void store(CriteriaBlock& block, BlendTest& test) {
  block.flag(test.steps.isOn);
  block.flag(test.angle.isOn);
  block.flag(test.isLoop.isOn);
  block.flag(test.isStraight.isOn);
  block.yesNo(test.isLoop.value);
  block.yesNo(test.isStraight.value);
  block.number(test.steps.value, 1, 999);
  // With 360'000'000 for a full turn, a quarter turn is 90'000'000.
  block.number(test.angle.value, -fullTurn, fullTurn);
}

void store(CriteriaBlock& block, ExtrusionTest& test) {
  block.flag(test.depth.isOn);
  block.flag(test.type.isOn);
  block.flag(test.pointKind.isOn);
  block.flag(test.lights.isOn);
  block.flag(test.hasBevel.isOn);
  block.choice(test.type.value, 6);
  block.choice(test.pointKind.value, 2);
  block.choice(test.lights.value, 4);
  block.yesNo(test.hasBevel.value);
  block.number(test.depth.value, 1, 99);
}

void store(CriteriaBlock& block, LensTest& test) {
  block.flag(test.kind.isOn);
  block.flag(test.isFrozen.isOn);
  // The first of two switches is that of the amount or, without one, of the first colour.
  bool isFirst = partsOf(test.kind.value).hasRate() ? test.rate.isOn : test.first.isOn;
  bool isSecond = partsOf(test.kind.value).hasRate() ? test.first.isOn : test.second.isOn;
  block.flag(isFirst);
  block.flag(isSecond);
  double rate = test.rate.value;
  block.real(rate, -1000, 1000);
  // Cuts towards zero: 12.7 becomes 12.
  test.rate.value = int(rate);
  // Beside an amount the colour stands in the second place.
  const auto isBesideRate = [&test] {
    const LensParts& parts = partsOf(test.kind.value);
    return parts.hasRate() && parts.hasFirst;
  };
  std::array colours{test.first.value, test.second.value};
  // Puts the colours in the order of the file for writing. On reading the file overwrites both,
  // and the swap below goes by the kind just read.
  if (isBesideRate()) std::swap(colours[0], colours[1]);
  for (colour::Colour& colour : colours) block.colour(colour);
  // The file keeps a row of lensParts(), found as a distance between pointers. So partsOf() must
  // refer into that table, and the order of its rows is part of the format.
  int row = int(&partsOf(test.kind.value) - lensParts().data());
  block.choice(row, int(lensParts().size()));
  test.kind.value = lensParts()[std::size_t(row)].kind;
  block.yesNo(test.isFrozen.value);
  if (!block.isReading()) return;
  if (isBesideRate()) std::swap(colours[0], colours[1]);
  test.first.value = colours[0];
  test.second.value = colours[1];
  // Of a lens that has both, the second switch is that of its colour.
  const LensParts& parts = partsOf(test.kind.value);
  // With switches 1 and 0, a lens with amount and colour has its amount on and its colour off; one
  // with two colours and no amount has the first on and the second off.
  test.rate.isOn = isFirst && parts.hasRate();
  test.first.isOn = parts.hasFirst && (parts.hasRate() ? isSecond : isFirst);
  test.second.isOn = parts.hasSecond && isSecond;
}

void store(CriteriaBlock& block, DistortionTest& test) {
  // The order of this list is the order of the words in the file.
  for (bool* part : {&test.isPush, &test.isZigzag, &test.isRandom, &test.isSmooth, &test.isLocal,
                     &test.isTwist}) {
    block.flag(*part);
  }
}

}  // namespace finding

// What a criteria file says of single kinds of objects.

#include <algorithm>
#include <limits>
#include <numbers>

#include "module/finding/CriteriaBlocks.h"

namespace finding {

void storeUnit(CriteriaBlock& block, Unit& unit) {
  Unit stored = unit;
  block.number(stored, std::numeric_limits<std::int32_t>::min(),
               std::numeric_limits<std::int32_t>::max());
  if (std::ranges::count(units::lengths(), stored) > 0) unit = stored;
}

namespace {

void storeUnits(CriteriaBlock& block, SizeTest& size) {
  storeUnit(block, size.width.unit);
  storeUnit(block, size.height.unit);
}

}  // namespace

void store(CriteriaBlock& block, EllipseTest& test) {
  // Seen from above, arcs run the other way.
  int direction = test.isClockwise ? 0 : 1;
  block.flag(test.shape.isOn);
  block.choice(test.shape.value, 3);
  block.flag(test.hasAngles);
  block.flag(test.size.width.isOn);
  block.flag(test.size.height.isOn);
  block.gap(4);
  block.real(test.size.width.value, 0, farthestLength);
  block.real(test.size.height.value, 0, farthestLength);
  block.choice(direction, 2);
  block.number(test.start, -fullTurn, fullTurn);
  block.number(test.end, -fullTurn, fullTurn);
  std::int64_t least = 0;
  std::int64_t most = fullTurn;
  block.number(least, -fullTurn, fullTurn);
  block.number(most, -fullTurn, fullTurn);
  storeUnits(block, test.size);
  test.isClockwise = direction == 0;
}

void store(CriteriaBlock& block, CurveTest& test) {
  constexpr std::int64_t most = std::numeric_limits<std::uint32_t>::max();
  std::int64_t highest = most;
  std::int64_t lowest = 2;
  block.flag(test.nodes.isOn);
  block.choice(test.nodes.comparison, 3);
  block.number(test.nodes.value, 0, most);
  block.number(lowest, 0, most);
  block.number(highest, 0, most);
}

void store(CriteriaBlock& block, RectangleTest& test) {
  block.flag(test.roundness.isOn);
  block.flag(test.size.width.isOn);
  block.flag(test.size.height.isOn);
  block.choice(test.roundness.comparison, 3);
  block.real(test.size.width.value, 0, farthestLength);
  block.real(test.size.height.value, 0, farthestLength);
  block.number(test.roundness.value, 0, 100);
  if (!block.isBefore(Format::v9)) block.gap(16);
  for (int limit : {0, 100}) block.number(limit, 0, 100);
  storeUnits(block, test.size);
  if (!block.isBefore(Format::v9)) block.flag(test.isForAllCorners);
}

void store(CriteriaBlock& block, PolygonTest& test) {
  block.flag(test.corners.isOn);
  block.flag(test.sharpness.isOn);
  block.flag(test.shape.isOn);
  block.flag(test.size.width.isOn);
  block.flag(test.size.height.isOn);
  block.gap(4);
  block.real(test.size.width.value, 0, farthestLength);
  block.real(test.size.height.value, 0, farthestLength);
  int shape = int(test.shape.value);
  block.choice(shape, 3);
  test.shape.value = shape == 0 ? PolygonTest::Shape::polygon : PolygonTest::Shape::star;
  for (int limit : {3, 500}) block.number(limit, 0, 500);
  block.number(test.corners.value, 3, 500);
  block.gap(4);
  int sharpest = 248;
  block.number(sharpest, 0, 500);
  block.number(test.sharpness.value, 0, 500);
  storeUnits(block, test.size);
}

void store(CriteriaBlock& block, LinearDimensionTest& test) {
  block.flag(test.distance.isOn);
  block.flag(test.style.isOn);
  block.flag(test.precision.isOn);
  block.flag(test.prefix.isOn);
  block.flag(test.suffix.isOn);
  block.gap(4);
  block.real(test.distance.value, 0, farthestLength);
  storeUnit(block, test.distance.unit);
  block.choice(test.distance.comparison, 3);
  block.number(test.style.value, 0, 100);
  block.number(test.precision.value, 0, 10);
  block.text(test.prefix.value, 256);
  block.text(test.suffix.value, 256);
}

void store(CriteriaBlock& block, AngularDimensionTest& test) {
  using Measure = AngularDimensionTest::Measure;
  block.flag(test.angle.isOn);
  block.flag(test.precision.isOn);
  block.flag(test.prefix.isOn);
  block.flag(test.suffix.isOn);
  block.choice(test.measure, 3);
  block.choice(test.angle.comparison, 3);
  block.number(test.precision.value, 0, 10);
  block.gap(4);
  const double degree = test.measure == Measure::degrees   ? 1
                        : test.measure == Measure::radians ? std::numbers::pi / 180
                                                           : 10.0 / 9;
  double angle = test.angle.value * degree;
  double least = 0;
  double most = 360 * degree;
  for (double* value : {&angle, &least, &most}) block.real(*value, 0, 400);
  if (block.isReading()) test.angle.value = angle / degree;
  block.text(test.prefix.value, 256);
  block.text(test.suffix.value, 256);
}

}  // namespace finding

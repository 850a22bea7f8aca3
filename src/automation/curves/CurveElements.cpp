/*
 * Turns a path into an array of records and such an array back into a path. Both ways use one
 * record type and the same field positions. On the way in all records are checked first, then
 * converted point by point while closed subpaths are marked, and at last the path goes from the
 * page into the curve's own coordinates. Whatever doesn't fit ends in the same error.
 */
#include "module/automation/curves/CurveElements.h"

#include "com/SafeArray.h"
#include "names/texts/curves.h"

using geometry::NodeType;
using geometry::PointKind;

namespace {

// Positions within a record; the order must match the names and the default values in
// curveElementType.
enum Field : std::size_t { positionX, positionY, elementType, nodeType, flags };

constexpr std::uint8_t holdsBits = 0x80, keptBits = 0x0F, closedBit = 0x08;

[[noreturn]] void refuse() {
  com::fail(E_INVALIDARG, texts::curveElements);
}

NodeType typeOf(const com::Record& element) {
  const std::int32_t kind = element[elementType].toInteger(), joint = element[nodeType].toInteger();
  if (kind < 0 || kind > 3 || joint < 0 || joint > 2) refuse();
  // The end of a line may be cusp or smooth, but not symmetrical.
  if (PointKind(kind) == PointKind::line && joint > 1) refuse();
  const bool isControl = PointKind(kind) == PointKind::control;
  // A control point's joint must be in range too, but is then dropped for cusp.
  return {PointKind(kind), isControl ? geometry::Joint::cusp : geometry::Joint(joint)};
}

bool isMarkedClosed(const com::Record& element) {
  const auto bits = std::uint8_t(element[flags].toInteger());
  // Bit 3 counts only together with bit 7: 0x88 marks a closed end, 0x08 alone doesn't.
  return (bits & holdsBits) && (bits & closedBit);
}

}  // namespace

std::shared_ptr<const com::RecordType> curveElementType() {
  static const auto type = std::make_shared<const com::RecordType>(
      com::RecordType{"CurveElement",
                      {"PositionX", "PositionY", "ElementType", "NodeType", "Flags"},
                      {0.0, 0.0, std::int32_t(0), std::int32_t(0), std::uint8_t(0)}});
  return type;
}

VARIANT elementsOf(const coVGCurve& curve, const geometry::Path& onPage) {
  com::ArrayContent elements(VT_RECORD, {{0, std::uint32_t(onPage.points.size())}},
                             com::Record(curveElementType()));
  for (std::size_t i = 0; i < onPage.points.size(); ++i) {
    const NodeType type = onPage.types[i];
    com::Record element(curveElementType());
    element.set(positionX, com::fromInternal(curve, onPage.points[i].x, 0, true));
    element.set(positionY, com::fromInternal(curve, onPage.points[i].y, 1, true));
    element.set(elementType, std::int32_t(type.kind()));
    element.set(nodeType, std::int32_t(type.joint()));
    element.set(flags, std::uint8_t(holdsBits | (type.bits() & keptBits)));
    elements.set(i, element);
  }
  return SAFEARRAY(std::move(elements));
}

geometry::Path pathOf(const coVGCurve& curve, const VARIANT& given, int count, bool isClosed) {
  if (!given.isArray() || given.arrayContent().bounds.size() > 1) refuse();
  const com::ArrayContent& elements = given.arrayContent();
  std::size_t size = elements.size();
  // A negative count takes the whole array, and one beyond its end is cut to its size.
  if (count >= 0) size = std::min(size, std::size_t(count));
  if (size == 1) refuse();

  // All are checked before any is converted, because the loop below already looks at the record
  // after the current one.
  for (std::size_t i = 0; i < size; ++i) {
    const VARIANT value = elements.at(i);
    if (value.type() != VT_RECORD || value.record().type().name != curveElementType()->name)
      refuse();
  }

  geometry::Path path;
  std::size_t first = 0;
  for (std::size_t i = 0; i < size; ++i) {
    const com::Record element = elements.at(i).record();
    path.types.push_back(typeOf(element));
    path.points.push_back({com::toInternal(curve, element[positionX], 0, true),
                           com::toInternal(curve, element[positionY], 1, true)});
    if (path.types[i].isStart()) first = i;
    // A subpath ends at the last element or just before the next start: with kinds 0, 1, 1, 0, 1
    // the ends are at 1-based places 3 and 5.
    const bool isLast = i + 1 == size || elements.at(i + 1).record()[elementType].toInteger() == 0;
    const auto isMarked = [&](std::size_t end) {
      return isMarkedClosed(elements.at(end).record());
    };
    // A mark at either end is enough to close a subpath, but a start point alone is never closed.
    if (!isLast || i == first || !(isClosed || isMarked(first) || isMarked(i))) continue;
    // Closing adds no segment, so the last point must already lie exactly on the first.
    if (path.points[first] != path.points[i]) refuse();
    path.types[first].setClosed(true);
    path.types[i].setClosed(true);
  }
  if (!path.isWellFormed()) refuse();
  path.transform(curve.path()->toPage().inverted());
  return path;
}

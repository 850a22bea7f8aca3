#include "tools/knife/Cut.h"

#include "geometry/Areas.h"
#include "geometry/Bounds.h"
#include "geometry/Crossings.h"
#include "geometry/Nodes.h"
#include "geometry/Ruler.h"
#include "geometry/Subpaths.h"

namespace tools {

using geometry::Path;
using geometry::PathPlace;
using geometry::Subpath;

namespace {

/// What lies in an area and beside it. Nothing where one of them is empty.
std::vector<Path> parted(const Path& shape, const Path& area) {
  std::vector<Path> parts{geometry::intersect(shape, area), geometry::trim(shape, area)};
  for (Path& part : parts) {
    // An area that runs along the shape and crosses itself leaves lines between the pieces.
    const Path lines = subpathsThatAre(false, part);
    part = cleaned(subpathsThatAre(true, part));
    part.append(lines);
  }
  if (parts[0].isEmpty() || parts[1].isEmpty()) return {};
  return parts;
}

/// The shape on the left and on the right of a line, with the islands that lie wholly beside it.
/// Nothing where the line parts nothing, or goes on through the shape beyond these places.
std::vector<Path> bothSides(const Path& shape, RealPoint from, RealPoint to) {
  const Rect box = geometry::bounds(shape);
  const double reach = double(box.width()) + box.height();
  const double crossed = length(to - from);
  const RealPoint along = (to - from) * (reach / crossed);
  const RealPoint across{-along.y, along.x};
  Path side;
  side.moveTo(rounded(from - along));
  side.lineTo(rounded(from + along));
  const RealPoint middle = (from + to) * 0.5;
  constexpr double hair = unitsPerMillimetre / 100;
  if (std::ranges::any_of(crossings(shape, side), [&](const geometry::PathCrossing& each) {
        return length(each.point - middle) > crossed / 2 + hair;
      }))
    return {};
  side.lineTo(rounded(from + along + across));
  side.lineTo(rounded(from - along + across));
  side.close();
  return parted(shape, side);
}

}  // namespace

std::vector<Path> cut(const Path& shape, const PathPlace& from, const PathPlace& to,
                      std::span<const RealPoint> between) {
  const Subpath around = subpathAt(shape, from.last);
  if (!around.closed || subpathAt(shape, to.last) != around) return {};

  // One side of the cut: along the outline from one place to the other, and back along the cut.
  Path side;
  side.moveTo(rounded(from.point));
  const Path outline = extracted(shape, around);
  const std::size_t start = from.last - around.first, end = to.last - around.first;
  const bool isStraightOn = start == end && from.t < to.t;
  if (isStraightOn) {
    appendSegment(side, segmentEndingAt(outline, start).part(from.t, to.t));
  } else {
    appendSegment(side, segmentEndingAt(outline, start).part(from.t, 1));
    std::vector<geometry::SegmentPlace> all;
    std::size_t next = 0;
    for (const geometry::SegmentPlace segment : segmentsOf(outline)) {
      if (segment.last() == start) next = all.size() + 1;
      all.push_back(segment);
    }
    for (;; ++next) {
      const geometry::SegmentPlace& segment = all[next % all.size()];
      if (segment.last() == end) {
        appendSegment(side, segment.segment().part(0, to.t));
        break;
      }
      appendSegment(side, segment.segment());
    }
  }
  for (std::size_t i = between.size(); i-- > 0;) side.lineTo(rounded(between[i]));
  side.close();

  return parted(shape, side);
}

std::vector<Path> cutOpen(const Path& line, const PathPlace& at) {
  const Subpath cut = subpathAt(line, at.last);
  if (cut.closed) return {};
  Path whole = line;
  const std::size_t node = geometry::addNode(whole, at.last, at.t);
  if (geometry::isOpenEnd(whole, node) || !geometry::breakNodes(whole)) return {};
  Path first, second;
  for (const Subpath& part : subpathsOf(whole)) {
    (part.first > node ? second : first).append(extracted(whole, part));
  }
  return {first, second};
}

std::vector<Path> cutAcross(const Path& outline, Point from, Point to) {
  Path blade;
  blade.moveTo(from);
  blade.lineTo(to);
  std::vector<geometry::PathCrossing> found = crossings(outline, blade);
  if (found.empty()) return {};

  const bool hasSeveral = subpathsOf(outline).size() > 1;
  if (!hasClosedSubpath(outline)) {
    // The edges of a part are one object, and so they stay on each side.
    const auto sides = hasSeveral ? bothSides(outline, from, to) : std::vector<Path>();
    if (!sides.empty()) return sides;
    const geometry::Ruler ruler(outline);
    std::vector<double> distances;
    for (const auto& crossing : found)
      distances.push_back(ruler.distanceOf(crossing.last, crossing.t));
    std::vector<Path> parts = cutAt(outline, std::move(distances));
    std::erase_if(parts, [](const Path& part) { return geometry::Ruler(part).length() < 1; });
    return parts.size() > 1 ? parts : std::vector<Path>();
  }

  std::ranges::sort(found, {}, &geometry::PathCrossing::u);
  const auto placeOf = [](const geometry::PathCrossing& crossing) {
    return PathPlace{crossing.last, crossing.t, crossing.point};
  };
  if (length(found.back().point - found.front().point) < 1) return {};
  if (found.size() > 2 || hasSeveral) {
    const auto sides = bothSides(outline, found.front().point, found.back().point);
    if (!sides.empty()) return sides;
  }
  return cut(outline, placeOf(found.front()), placeOf(found.back()), {});
}

}  // namespace tools

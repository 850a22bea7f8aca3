#include "tools/knife/Cut.h"

#include "geometry/Areas.h"
#include "geometry/Nodes.h"
#include "geometry/Subpaths.h"

namespace tools {

using geometry::Path;
using geometry::PathPlace;
using geometry::Subpath;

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

  std::vector<Path> parts{geometry::intersect(shape, side), geometry::trim(shape, side)};
  if (parts[0].isEmpty() || parts[1].isEmpty()) return {};
  return parts;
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

}  // namespace tools

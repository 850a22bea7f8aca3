/*
 * Reads the layout of a path's type list: a subpath runs from one start to just before the next,
 * and its start tells whether it is closed. What copies or turns whole paths splits them with
 * subpathsOf first, then takes each range out with extracted or turns it round in place. Indices
 * count points, controls included, and fit only the path they were made from.
 */
#include "geometry/Subpaths.h"

#include <algorithm>

namespace geometry {

std::vector<Subpath> subpathsOf(const Path& path) {
  std::vector<Subpath> subpaths;
  for (std::size_t i = 0; i < path.types.size(); ++i) {
    if (path.types[i].isStart()) subpaths.push_back({i, i, path.types[i].isClosed()});
    // Points ahead of the first start belong to no subpath and are passed over.
    if (!subpaths.empty()) subpaths.back().last = i;
  }
  return subpaths;
}

Subpath subpathAt(const Path& path, std::size_t point) {
  Subpath subpath{point, point, false};
  while (subpath.first > 0 && !path.types[subpath.first].isStart()) --subpath.first;
  while (subpath.last + 1 < path.types.size() && !path.types[subpath.last + 1].isStart()) {
    ++subpath.last;
  }
  subpath.closed = path.types[subpath.first].isClosed();
  return subpath;
}

bool hasOpenSubpath(const Path& path) {
  return std::ranges::any_of(path.types,
                             [](NodeType type) { return type.isStart() && !type.isClosed(); });
}

bool hasClosedSubpath(const Path& path) {
  return std::ranges::any_of(path.types,
                             [](NodeType type) { return type.isStart() && type.isClosed(); });
}

bool isOpenEnd(const Path& path, std::size_t point) {
  const NodeType type = path.types[point];
  if (type.isControl() || type.isClosed()) return false;
  // A node inside an open subpath gets this far too, but it neither starts the subpath nor comes
  // last in it.
  return type.isStart() || point + 1 == path.types.size() || path.types[point + 1].isStart();
}

Path extracted(const Path& path, const Subpath& subpath) {
  return {{path.points.begin() + subpath.first, path.points.begin() + subpath.last + 1},
          {path.types.begin() + subpath.first, path.types.begin() + subpath.last + 1}};
}

Path subpathsThatAre(bool closed, const Path& path) {
  Path part;
  for (const Subpath& subpath : subpathsOf(path)) {
    if (subpath.closed == closed) part.append(extracted(path, subpath));
  }
  return part;
}

void reverse(Path& path, const Subpath& subpath) {
  const auto points = path.points.begin(), last = points + subpath.last + 1;
  std::reverse(points + subpath.first, last);

  // A segment's kind stands at its end, which is its start now; joints and marks stay with nodes.
  const std::vector<NodeType> old(path.types.begin() + subpath.first,
                                  path.types.begin() + subpath.last + 1);
  // Kinds move on by one node: start, line, control, control, curve becomes start, control,
  // control, curve, line. Without the shift, the old last node would bring its segment's kind to
  // where a start must stand.
  PointKind kind = PointKind::start;
  for (std::size_t i = 0; i < old.size(); ++i) {
    NodeType type = old[old.size() - 1 - i];
    if (!type.isControl()) {
      const PointKind next = type.kind();
      type.setKind(kind);
      kind = next;
    }
    path.types[subpath.first + i] = type;
  }
  if (subpath.closed) {
    // Both ends are one node: what is known of it stays in its place.
    NodeType &first = path.types[subpath.first], &closing = path.types[subpath.last];
    first.setJoint(old.front().joint());
    first.setEnabled(old.front().isEnabled());
    closing.setJoint(old.back().joint());
    closing.setEnabled(old.back().isEnabled());
  }
}

Path allClosed(const Path& path) {
  Path closed;
  for (const Subpath& subpath : subpathsOf(path)) {
    Path part = extracted(path, subpath);
    // A single line has two points and goes, as it encloses nothing; a single curve has four with
    // its controls and stays.
    if (part.points.size() < 3) continue;
    part.close();
    closed.append(part);
  }
  return closed;
}

void reverse(Path& path) {
  for (const Subpath& subpath : subpathsOf(path)) reverse(path, subpath);
}

}  // namespace geometry

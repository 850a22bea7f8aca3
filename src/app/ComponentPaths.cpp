/*
 * Converts outlines point by point between the form that components use and the program's own
 * paths.
 */
#include "module/app/ComponentPaths.h"

geometry::Path pathOf(const ComponentPath& outline) {
  geometry::Path path;
  for (const ComponentPoint& each : outline) {
    // Checked before the cast below, so that no number beyond the known kinds becomes a PointKind.
    if (each.kind > ComponentPoint::control) return {};
    path.points.push_back({each.x, each.y});
    path.types.emplace_back(geometry::PointKind(each.kind));
  }
  if (!path.isWellFormed()) return {};
  // Closed lines are closed one by one, each while it is the last.
  geometry::Path whole;
  // Cuts the outline before each later start point: start, line, line, start, line gives the
  // ranges 0 to 3 and 3 to 5, with the end excluded.
  for (std::size_t first = 0; first < outline.size();) {
    std::size_t end = first + 1;
    while (end < outline.size() && outline[end].kind != ComponentPoint::start) ++end;
    const auto part = [first, end](const auto& all) {
      return std::vector(all.begin() + std::ptrdiff_t(first), all.begin() + std::ptrdiff_t(end));
    };
    geometry::Path line{part(path.points), part(path.types)};
    // Only the flag on a line's first point counts; componentPathOf likewise sets it on start
    // points alone.
    if (outline[first].isClosed) line.close();
    whole.append(line);
    first = end;
  }
  return whole;
}

ComponentPath componentPathOf(const geometry::Path& path) {
  ComponentPath outline;
  for (std::size_t i = 0; i < path.points.size(); ++i) {
    const geometry::NodeType type = path.types[i];
    outline.push_back({.x = path.points[i].x,
                       .y = path.points[i].y,
                       .kind = ComponentPoint::Kind(type.kind()),
                       .isClosed = type.isStart() && type.isClosed()});
  }
  return outline;
}

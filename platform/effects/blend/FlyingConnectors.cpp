#include "effects/blend/FlyingConnectors.h"

#include <cmath>

#include "document/NumberedProperties.h"
#include "effects/blend/TiedWay.h"

namespace effects {

using document::LinkRole;
using document::Node;
using document::Version;

namespace {

std::vector<Point> placesOf(const Node& connector) {
  geometry::Path path = *connector.path;
  path.transform(connector.transformation);
  return path.points;
}

/// The axes of the page or of a plane, along which all legs of an angled connector run.
Matrix axesOf(const std::vector<Point>& line, const std::vector<Point>& later) {
  std::optional<RealPoint> along;
  for (const std::vector<Point>& each : {line, later}) {
    for (std::size_t i = 1; i < each.size(); ++i) {
      const RealPoint leg = RealPoint(each[i]) - each[i - 1];
      if (length(leg) < 1) continue;
      const RealPoint way = leg * (1 / length(leg));
      if (!along) along = way;
      if (std::abs(cross(*along, way)) > 0.1) return {along->x, way.x, 0, along->y, way.y, 0};
    }
  }
  return along ? Matrix{along->x, -along->y, 0, along->y, along->x, 0} : Matrix();
}

/// Legs that run along the axes go on doing so when their ends go elsewhere.
geometry::Path ledAlongAxes(const std::vector<Point>& places, const Matrix& axes, RealPoint from,
                            RealPoint to) {
  const Matrix toFlat = axes.inverted();
  std::vector<RealPoint> line;
  for (const Point place : places) line.push_back(toFlat.map(RealPoint(place)));
  from = toFlat.map(from);
  to = toFlat.map(to);
  // A straight one gets a step.
  if (line.size() == 2) line.insert(line.begin() + 1, 2, (from + to) * 0.5);
  const auto lead = [&](int end, int way, RealPoint there, bool keepsLength) {
    const RealPoint was = line[std::size_t(end)];
    RealPoint& corner = line[std::size_t(end + way)];
    const bool isLevel = std::abs(corner.x - was.x) >= std::abs(corner.y - was.y);
    const auto across = isLevel ? &RealPoint::y : &RealPoint::x,
               along = isLevel ? &RealPoint::x : &RealPoint::y;
    corner.*across = there.*across;
    if (keepsLength) {
      corner.*along += there.*along - was.*along;
      line[std::size_t(end + 2 * way)].*along = corner.*along;
    }
    line[std::size_t(end)] = there;
  };
  // It leaves a side as far as before, if there are legs enough for the rest of the way.
  const int last = int(line.size()) - 1;
  const bool isShorterAtStart = length(line[1] - line[0]) <= length(line.back() - line.end()[-2]);
  lead(0, 1, from, last > 4 || (last == 4 && isShorterAtStart));
  lead(last, -1, to, last > 4 || (last == 4 && !isShorterAtStart));
  geometry::Path path;
  for (const RealPoint place : line) {
    const Point onPage = rounded(axes.map(place));
    path.isEmpty() ? path.moveTo(onPage) : path.lineTo(onPage);
  }
  return path;
}

}  // namespace

geometry::Path connectorBetween(const Version& version, const Node& from, const Node& to,
                                const geometry::Blend& outline, double frame, double part) {
  geometry::Path line = outline.step(part);
  if (line.isEmpty()) return line;
  const TiedWay way(version, from, to);
  const std::vector<Point> first = placesOf(from), last = placesOf(to);
  const RealPoint start =
      way.placeIn(frame, part, LinkRole::start, RealPoint(first.front()), RealPoint(last.front()));
  const RealPoint end =
      way.placeIn(frame, part, LinkRole::end, RealPoint(first.back()), RealPoint(last.back()));
  if (from.details->properties.contains(document::angledProperty))
    return ledAlongAxes(part < 0.5 ? first : last, axesOf(first, last), start, end);
  const RealPoint atStart = start - line.points.front(), atEnd = end - line.points.back();
  for (std::size_t i = 0; i < line.points.size(); ++i) {
    const double along = double(i) / double(line.points.size() - 1);
    line.points[i] = rounded(line.points[i] + atStart * (1 - along) + atEnd * along);
  }
  return line;
}

}  // namespace effects

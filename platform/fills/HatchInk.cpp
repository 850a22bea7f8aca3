#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <optional>

#include "fills/Ink.h"

namespace fills {
namespace {

// So many lines are a full area to any eye; more would only cost time.
constexpr double mostLines = 20000;

/// The part of the line `start + t * way` that lies in the box, as two values of t.
std::optional<std::pair<double, double>> clipped(RealPoint start, RealPoint way, const Rect& box) {
  double from = -HUGE_VAL;
  double to = HUGE_VAL;
  const auto cut = [&](double place, double speed, double least, double most) {
    if (speed == 0) return place >= least && place <= most;
    const auto [enter, leave] = std::minmax({(least - place) / speed, (most - place) / speed});
    from = std::max(from, enter);
    to = std::min(to, leave);
    return from < to;
  };
  if (!cut(start.x, way.x, box.left, box.right) || !cut(start.y, way.y, box.bottom, box.top)) {
    return std::nullopt;
  }
  return std::pair(from, to);
}

HatchInk inkOf(const HatchLines& family, const Hatch& hatch, const Matrix& toPage, const Rect& area,
               double closest) {
  Outline outline = family.pen;
  // Lines side by side make no sense among so many lines.
  if (outline.kind == OutlineKind::enhanced) outline.kind = OutlineKind::solid;
  HatchInk ink{{}, penOf(outline), outline.colour};

  // On the page: along the lines, and from one line to the next.
  const RealPoint along = Matrix::rotation(toDegrees(family.angle)).mapVector({1, 0});
  const RealPoint way = toPage.mapVector(along);
  const RealPoint step =
      toPage.mapVector(along * family.shift + RealPoint{-along.y, along.x} * family.spacing);
  const RealPoint origin = toPage.map(RealPoint(family.origin));
  const double scale = length(way);
  const double spacing = scale > 0 ? std::abs(cross(way, step)) / scale : 0;
  if (!(spacing > 0)) return ink;

  ink.pen.width *= hatch.lineWidthScale * (hatch.scalesLineWidths ? toPage.meanScale() : 1);
  for (double& dash : ink.pen.dashes) dash *= scale;
  const double period = std::accumulate(ink.pen.dashes.begin(), ink.pen.dashes.end(), 0.0) / scale;

  double first = HUGE_VAL;
  double last = -HUGE_VAL;
  for (const RealPoint corner :
       {RealPoint(area.left, area.bottom), RealPoint(area.right, area.bottom),
        RealPoint(area.left, area.top), RealPoint(area.right, area.top)}) {
    const double line = cross(way, corner - origin) / cross(way, step);
    first = std::min(first, line);
    last = std::max(last, line);
  }
  const double stride = std::max(1.0, std::ceil(closest / spacing));
  // Counted from the origin, so that the same lines are left out whatever area is asked for.
  for (double line = std::ceil(first / stride) * stride; line <= last; line += stride) {
    const RealPoint start = origin + step * line;
    const auto part = clipped(start, way, area);
    if (!part) continue;
    // Dashes begin at the origin, not where the area does.
    const double from = period > 0 ? std::floor(part->first / period) * period : part->first;
    ink.lines.moveTo(rounded(start + way * from));
    ink.lines.lineTo(rounded(start + way * part->second));
  }
  return ink;
}

}  // namespace

std::vector<HatchInk> inkOf(const Fill& fill, const Frame& frame, const Rect& area,
                            double closest) {
  std::vector<HatchInk> inks;
  const Hatch* hatch = fill.as<Hatch>();
  if (!hatch || area.isEmpty()) return inks;
  const Matrix toPage = hatchToPage(fill, frame);
  const Rect object = frame.toPage.mapBox(frame.box);
  closest = std::max(closest, std::hypot(object.width(), object.height()) / mostLines);
  for (const HatchLines& family : hatch->lines) {
    if (family.pen.isNone()) continue;
    inks.push_back(inkOf(family, *hatch, toPage, area, closest));
  }
  return inks;
}

}  // namespace fills

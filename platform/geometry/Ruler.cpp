/*
 * Turns distances along a path into places and back, and cuts paths at given distances. The
 * constructor lays segments end to end with running lengths; these and the point indices both
 * rise, so lookups can search by halving. Cutting measures the path as it stands, without a
 * matrix.
 */
#include "geometry/Ruler.h"

#include <algorithm>

namespace geometry {

Ruler::Ruler(const Path& path, const Matrix& toFlat) : toFlat_(toFlat) {
  if (!path.isEmpty()) origin_ = path.points.front();
  double reached = 0;
  for (const SegmentPlace place : segmentsOf(path)) {
    const Segment segment = place.segment();
    const double end = reached + flat(segment).length();
    stretches_.push_back({segment, place.last(), reached, end});
    reached = end;
  }
}

Ruler::Place Ruler::at(double distance) const {
  if (stretches_.empty()) return {origin_, {}, 0, 0};
  // A distance on a joint goes to the earlier segment: with ends at 10 and 30, 10 gives t = 1 on
  // the first, 12 lies 2 into the second.
  auto stretch = std::ranges::lower_bound(stretches_, distance, {}, &Stretch::end);
  if (stretch == stretches_.end()) --stretch;
  const Segment& s = stretch->segment;
  const double t = flat(s).parameterAt(distance - stretch->start);
  return {s.at(t), s.tangent(t), stretch->last, t};
}

double Ruler::distanceOf(std::size_t last, double t) const {
  const auto stretch = std::ranges::lower_bound(stretches_, last, {}, &Stretch::last);
  return stretch == stretches_.end() ? length()
                                     : stretch->start + flat(stretch->segment).lengthTo(t);
}

double Ruler::nearestDistance(RealPoint point) const {
  double least = HUGE_VAL, distance = 0;
  for (const Stretch& stretch : stretches_) {
    const Segment::Nearest nearest = stretch.segment.nearest(point);
    // Nearness is judged in the path's own plane, only the length in the flat one; ties keep the
    // earlier place.
    if (nearest.squaredDistance >= least) continue;
    least = nearest.squaredDistance;
    distance = stretch.start + flat(stretch.segment).lengthTo(nearest.t);
  }
  return distance;
}

std::vector<Path> cutAt(const Path& path, std::vector<double> distances) {
  std::ranges::sort(distances);
  std::vector<Path> parts(1);
  Point end;
  const auto append = [&](const Segment& s) {
    if (parts.back().isEmpty()) parts.back().moveTo(end);
    appendSegment(parts.back(), s);
    end = parts.back().points.back();
  };
  const auto finish = [&] {
    if (!parts.back().isEmpty()) parts.emplace_back();
  };

  auto next = distances.begin();
  double reached = 0;
  for (const SegmentPlace place : segmentsOf(path)) {
    const Segment segment = place.segment();
    const double length = segment.length();
    if (parts.back().isEmpty()) end = path.points[place.first()];
    double from = 0;
    // A cut exactly on a segment's end waits for the next segment, where it splits off nothing and
    // only starts a new part. A repeated cut finds that part empty and adds none.
    for (; next != distances.end() && *next < reached + length; ++next) {
      const double to = segment.parameterAt(*next - reached);
      if (to > from) append(segment.part(from, to));
      if (*next > 0) finish();
      from = to;
    }
    append(from == 0 ? segment : segment.part(from, 1));
    reached += length;
    if (place.endsSubpath()) finish();
  }
  // Ending the last subpath has opened one more part, which stays empty.
  parts.pop_back();
  return parts;
}

}  // namespace geometry

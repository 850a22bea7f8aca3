#include "geometry/Contours.h"

#include <algorithm>
#include <cmath>

#include "geometry/Areas.h"
#include "geometry/Parallel.h"
#include "geometry/Subpaths.h"
#include "geometry/areas/Clip.h"
#include "geometry/areas/Trace.h"

namespace geometry {

namespace {

/// Both are lines, and the second goes straight on.
bool goesOn(const Segment& a, const Segment& b) {
  const RealPoint first = a.end - a.start, second = b.end - b.start;
  return a.isLine && b.isLine && dot(first, second) > 0 &&
         std::abs(cross(first, second)) <= 2 * length(first + second);
}

/// Lines that go straight on become one, or each hop would add two nodes for each corner.
Path withLinesJoined(const Path& path) {
  Path result;
  const Runs all(path, Matrix());
  for (const Runs::Run& run : all.runs()) {
    std::vector<Segment> ring;
    for (const Segment& segment : all.segments(run)) {
      if (ring.empty() || !goesOn(ring.back(), segment)) {
        ring.push_back(segment);
      } else {
        ring.back() = Segment::line(ring.back().start, segment.end);
      }
    }
    if (ring.empty()) continue;
    if (ring.size() > 1 && goesOn(ring.back(), ring.front())) {
      ring.front() = Segment::line(ring.back().start, ring.front().end);
      ring.pop_back();
    }
    result.moveTo(rounded(ring.front().start));
    for (const Segment& segment : ring) appendSegment(result, segment);
    result.close();
  }
  return result;
}

/// A ring that shrinks and is narrower than twice the distance. Followed, it may turn inside out
/// and leave a false hole.
bool vanishes(std::span<const Segment> ring, double distance) {
  Box box;
  double area = 0;
  for (const Segment& segment : ring) {
    box.include(segment.hull());
    for (int i = 0; i < 4; ++i) {
      area += cross(segment.at(i / 4.0) - ring[0].start, segment.at((i + 1) / 4.0) - ring[0].start);
    }
  }
  return area <= 0 && std::min(box.right - box.left, box.top - box.bottom) < 2 * distance;
}

}  // namespace

Path contour(const Path& shape, double distance, ContourCorners corners, FillRule rule) {
  return ContourSteps(cleaned(shape, rule), {distance < 0, corners}).at(std::abs(distance));
}

ContourSteps::ContourSteps(Path outlines, const Shape& shape)
    : now_(std::move(outlines)), shape_(shape) {
  if (shape.corners == ContourCorners::pointed) findCorners();
}

const Path& ContourSteps::at(double distance) {
  while (reached_ < distance && !now_.isEmpty()) {
    const double longest = std::max({reached_, sizeOfDetails() / 2, 20 * shape_.tolerance});
    const double next = distance - reached_ < 1.5 * longest ? distance : reached_ + longest;
    hop(next - reached_);
    reached_ = next;
  }
  return now_;
}

/// With the side towards which the contour grows on their right.
Path ContourSteps::turned() const {
  Path path = now_;
  if (shape_.isInwards) reverse(path);
  return path;
}

void ContourSteps::findCorners() {
  // The cosine of the turn at a corner of 10 degrees.
  constexpr double sharpest = -0.985;
  const Runs all(turned(), Matrix());
  std::vector<std::pair<double, double>> nodes;
  for (const Runs::Run& run : all.runs())
    for (const Segment& segment : all.segments(run))
      nodes.emplace_back(segment.end.x, segment.end.y);
  std::ranges::sort(nodes);
  for (const Runs::Run& run : all.runs()) {
    const auto segments = all.segments(run);
    for (std::size_t i = 0; i < segments.size(); ++i) {
      const RealPoint in = segments[i].tangent(1);
      const RealPoint out = segments[(i + 1) % segments.size()].tangent(0);
      if (cross(in, out) < 0.05 || dot(in, out) < sharpest) continue;
      // Where the shape touches itself, another part of it lies before the corner.
      const std::pair place(segments[i].end.x, segments[i].end.y);
      if (std::ranges::equal_range(nodes, place).size() > 1) continue;
      const RealPoint way = RealPoint{in.y + out.y, -in.x - out.x} * (1 / (1 + dot(in, out)));
      fromLeft_.push_back(corners_.size());
      corners_.push_back({segments[i].end, way});
    }
  }
}

RealPoint ContourSteps::tipOf(const Corner& corner) const {
  return corner.node + corner.way * reached_;
}

/// A bent shape may have tens of thousands of them.
void ContourSteps::sortCorners() {
  std::ranges::sort(fromLeft_, {}, [this](std::size_t i) { return tipOf(corners_[i]).x; });
}

const ContourSteps::Corner* ContourSteps::cornerAt(RealPoint place) const {
  const double reach = 2 * shape_.tolerance;
  const auto xOf = [this](std::size_t i) { return tipOf(corners_[i]).x; };
  std::size_t first = corners_.size();
  for (auto i = std::ranges::lower_bound(fromLeft_, place.x - reach, {}, xOf);
       i != fromLeft_.end() && xOf(*i) <= place.x + reach; ++i) {
    if (length(tipOf(corners_[*i]) - place) <= reach) first = std::min(first, *i);
  }
  return first == corners_.size() ? nullptr : &corners_[first];
}

double ContourSteps::sizeOfDetails() const {
  std::vector<double> chords;
  for (const SegmentPlace place : segmentsOf(now_)) {
    chords.push_back(length(place.segment().end - place.segment().start));
  }
  if (chords.empty()) return 0;
  std::ranges::nth_element(chords, chords.begin() + chords.size() / 2);
  return chords[chords.size() / 2];
}

/// Outlines run with the area on their left, so what lies on their right grows it. Turned round
/// they wind once against it, and once for it wherever the line beside them covers it: what still
/// winds against it is left of a shrunken shape.
void ContourSteps::hop(double distance) {
  sortCorners();
  Parallel line({distance, Join::round, 10, shape_.tolerance, Matrix()});
  Path beside;
  const Runs all(turned(), Matrix());
  for (const Runs::Run& run : all.runs()) {
    if (vanishes(all.segments(run), distance)) continue;
    std::vector<Segment> ring(all.segments(run).begin(), all.segments(run).end());
    const auto last = std::ranges::find_if(ring, [&](auto& s) { return cornerAt(s.end); });
    if (last == ring.end()) {
      line.follow(ring, true);
    } else {
      std::ranges::rotate(ring, last + 1);
      for (auto first = ring.begin(), end = first; end != ring.end();) {
        const Corner* corner = cornerAt(end++->end);
        if (!corner) continue;
        line.follow({first, end}, false);
        line.lineTo(corner->node + corner->way * (reached_ + distance));
        first = end;
      }
    }
    line.endInto(beside, true);
  }
  beside = withLinesJoined(beside);
  const areas::Sources sources({&beside, 1}, shape_.tolerance);
  now_ = {};
  trace(areas::clip(ClipperLib::ctUnion, sources.polygons(0), {},
                    shape_.isInwards ? ClipperLib::pftNegative : ClipperLib::pftPositive),
        sources, now_);
}

}  // namespace geometry

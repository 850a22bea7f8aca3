/*
 * Finds where two segments, a segment and an endless line, a curve and itself, or two whole paths
 * meet. Two segments are halved until the parts whose boxes touch are straight; these are crossed
 * as lines and the result is refined on the uncut curves. Ends that lie on the other segment are
 * recorded before that, so that later finds beside them count as known. For paths, a tree of boxes
 * picks the pairs of segments to compare.
 */
#include "geometry/Crossings.h"

#include <algorithm>

#include "geometry/BoxTree.h"
#include "geometry/Flatten.h"
#include "geometry/Strip.h"

namespace geometry {

namespace {

/// Places no farther apart than this are one.
constexpr double same = 0.5;

/// A part of a segment between two parameters.
struct Stretch {
  // Its own parameter runs from 0 to 1, while the two bounds refer to the uncut segment: 0.4 on a
  // part from 0.25 to 0.5 is 0.35 there.
  Segment segment;
  double from = 0;
  double to = 1;

  bool isStraight() const { return stepsFor(segment, 0.01) == 1; }
  std::pair<Stretch, Stretch> halves() const {
    const auto [head, tail] = segment.split(0.5);
    const double middle = (from + to) / 2;
    return {{head, from, middle}, {tail, middle, to}};
  }
};

// Holds references to both segments, which must outlive it, and serves for one run, since that
// moves the result out.
class Search {
 public:
  Search(const Segment& a, const Segment& b, bool isExact)
      : a_(a), b_(b), isExact_(isExact), stripA_(a, same), stripB_(b, same) {}

  std::vector<Crossing> run() {
    if (stripA_.isBeside(b_) || stripB_.isBeside(a_)) return {};
    const Box aroundA = a_.hull().grown(same), aroundB = b_.hull().grown(same);
    // Ends come before the halving because add keeps what was found first: so they retain exactly
    // 0 or 1 as their parameter.
    for (const double end : {0.0, 1.0}) {
      if (aroundB.contains(a_.at(end)) && stripB_.holds(a_.at(end))) {
        const auto onB = b_.nearest(a_.at(end));
        if (onB.squaredDistance <= same * same) add({end, onB.t, a_.at(end)});
      }
      if (aroundA.contains(b_.at(end)) && stripA_.holds(b_.at(end))) {
        const auto onA = a_.nearest(b_.at(end));
        if (onA.squaredDistance <= same * same) add({onA.t, end, b_.at(end)});
      }
    }
    if (!runAlongEachOther()) search({a_}, {b_});
    std::ranges::sort(found_, {}, &Crossing::t);
    return std::move(found_);
  }

 private:
  /// Curves that are one between two of their ends have no other crossings.
  bool runAlongEachOther() const {
    if (found_.size() < 2) return false;
    const auto [first, last] = std::ranges::minmax(found_, {}, &Crossing::t);
    // Samples between the outermost finds: if these are at 0.2 and 0.8, the places at 0.32, 0.5
    // and 0.62 must lie on the other curve.
    return std::ranges::all_of(std::initializer_list<double>{0.2, 0.5, 0.7}, [&](double part) {
      const RealPoint between = a_.at(first.t + (last.t - first.t) * part);
      return b_.nearest(between).squaredDistance <= same * same;
    });
  }

  void search(const Stretch& a, const Stretch& b) {
    const Box boxA = a.segment.hull(), boxB = b.segment.hull();
    if (!boxA.touches(boxB)) return;
    const bool straightA = a.isStraight(), straightB = b.isStraight();
    if (straightA && straightB) return cross(a, b);
    const double sizeA = boxA.right - boxA.left + boxA.top - boxA.bottom;
    const double sizeB = boxB.right - boxB.left + boxB.top - boxB.bottom;
    // A straight part is not halved further; of two curved ones the larger is, so that both boxes
    // shrink alike.
    if (straightB || (!straightA && sizeA > sizeB)) {
      const auto [head, tail] = a.halves();
      search(head, b);
      search(tail, b);
    } else {
      const auto [head, tail] = b.halves();
      search(a, head);
      search(a, tail);
    }
  }

  void cross(const Stretch& a, const Stretch& b) {
    const RealPoint v = a.segment.end - a.segment.start, w = b.segment.end - b.segment.start;
    const RealPoint gap = b.segment.start - a.segment.start;
    // Solves a.start + t * v = b.start + u * w. With v = (10, 0), w = (0, 10) and a gap of (4,
    // -5), t is 0.4 and u 0.5.
    const double sine = ::cross(v, w);
    // Stretches that run along each other don't cross.
    const double least = 1e-4 * length(v) * length(w);
    // The usual bound is an angle of 1e-4. The exact one also asks that the shorter stretch strays
    // no more than half a unit, which matters beyond a length of 5000. A stretch of no length
    // leaves here, before the division.
    if (std::abs(sine) <=
        (isExact_ ? std::min(least, same * std::max(length(v), length(w))) : least))
      return;
    double t = ::cross(gap, w) / sine, u = ::cross(gap, v) / sine;
    // The slack saves crossings on the seam of two halves from rounding; add drops the second
    // report. The negated form turns NaN away, too.
    if (!(t >= -1e-6 && t <= 1 + 1e-6 && u >= -1e-6 && u <= 1 + 1e-6)) return;
    t = std::clamp(a.from + (a.to - a.from) * t, 0.0, 1.0);
    u = std::clamp(b.from + (b.to - b.from) * u, 0.0, 1.0);
    refine(t, u);
    add({t, u, a_.at(t)});
  }

  /// Newton's steps on the curves themselves, kept only when they lead nearer.
  void refine(double& t, double& u) const {
    for (int i = 0; i < 4; ++i) {
      const RealPoint gap = b_.at(u) - a_.at(t), v = a_.derivative(t), w = b_.derivative(u);
      const double sine = ::cross(v, w);
      if (sine == 0) return;
      const double nextT = std::clamp(t + ::cross(gap, w) / sine, 0.0, 1.0);
      const double nextU = std::clamp(u + ::cross(gap, v) / sine, 0.0, 1.0);
      if (length(b_.at(nextU) - a_.at(nextT)) >= length(gap)) return;
      t = nextT;
      u = nextU;
    }
  }

  void add(const Crossing& crossing) {
    // A curve may pass one place twice; then the parameters differ much.
    for (const Crossing& known : found_) {
      // Halfway between the parameters both curves must still be near: in a wide loop passed at
      // 0.1 and 0.9, the place at 0.5 is far off, so both passes are kept.
      if (length(known.point - crossing.point) <= 2 * same &&
          length(a_.at((known.t + crossing.t) / 2) - crossing.point) <= 4 * same &&
          length(b_.at((known.u + crossing.u) / 2) - crossing.point) <= 4 * same) {
        return;
      }
    }
    found_.push_back(crossing);
  }

  const Segment& a_;
  const Segment& b_;
  bool isExact_;
  Strip stripA_;
  Strip stripB_;
  std::vector<Crossing> found_;
};

}  // namespace

std::vector<Crossing> crossings(const Segment& a, const Segment& b, bool isExact) {
  if (!a.hull().grown(same).touches(b.hull())) return {};
  return Search(a, b, isExact).run();
}

std::vector<Crossing> crossingsWithLine(const Segment& curve, RealPoint p, RealPoint q) {
  std::vector<Crossing> found;
  const RealPoint along = q - p;
  const double square = dot(along, along);
  if (square == 0) return found;
  const auto add = [&](double t) {
    const RealPoint place = curve.at(t);
    found.push_back({t, dot(place - p, along) / square, place});
  };
  // The distance from the line, as a polynomial.
  const Bernstein<3> distance{cross(along, curve.start - p), cross(along, curve.control1 - p),
                              cross(along, curve.control2 - p), cross(along, curve.end - p)};
  if (curve.isLine) {
    // Along a line the distance changes evenly: from 30 to -10 it is 0 at 30 / 40 = 0.75. A
    // parallel line gets -1, which the range test refuses.
    const double change = distance[0] - distance[3];
    const double t = change == 0 ? -1 : distance[0] / change;
    if (t >= 0 && t <= 1) add(t);
  } else if (std::ranges::any_of(distance, [](double d) { return d != 0; })) {
    for (const double t : rootsOf<3>(distance)) add(t);
  }
  return found;
}

std::optional<Crossing> selfCrossing(const Segment& s) {
  if (s.isLine) return std::nullopt;
  // With B(t) = a t^3 + b t^2 + c t + d, the loop's parameters have this sum and product.
  const RealPoint c = (s.control1 - s.start) * 3, b = (s.control2 - s.control1) * 3 - c;
  const RealPoint a = s.end - s.start - c - b;
  const double bend = cross(b, a);
  if (bend == 0 || dot(a, a) == 0) return std::nullopt;
  // B(t) = B(u), divided by t - u, leaves a * (sum^2 - product) + b * sum + c = 0. The cross
  // product with a yields the sum, the dot product then the product.
  const double sum = -cross(c, a) / bend;
  const double product = sum * sum + (dot(a, b) * sum + dot(a, c)) / dot(a, a);
  // The square of half the distance between both parameters: a sum of 1 and a product of 0.16 give
  // 0.09, hence 0.2 and 0.8.
  const double spread = sum * sum / 4 - product;
  if (!(spread > 0)) return std::nullopt;
  const double t = sum / 2 - std::sqrt(spread), u = sum / 2 + std::sqrt(spread);
  if (t < 0 || u > 1) return std::nullopt;
  return Crossing{t, u, s.at(t)};
}

std::vector<PathCrossing> crossings(const Path& a, const Path& b) {
  std::vector<SegmentPlace> others;
  std::vector<Box> boxes;
  for (const SegmentPlace place : segmentsOf(b)) {
    others.push_back(place);
    boxes.push_back(place.segment().hull());
  }
  const BoxTree tree(std::move(boxes));
  std::vector<PathCrossing> found;
  for (const SegmentPlace place : segmentsOf(a)) {
    const Segment segment = place.segment();
    const std::size_t first = found.size();
    tree.visit(segment.hull().grown(same), [&](std::size_t i) {
      for (const Crossing& crossing : crossings(segment, others[i].segment())) {
        found.push_back({crossing, place.last(), others[i].last()});
      }
    });
    // Only the finds of this segment are sorted, as t starts anew on the next one; the whole list
    // thus follows the first path.
    std::sort(found.begin() + first, found.end(),
              [](const Crossing& x, const Crossing& y) { return x.t < y.t; });
  }
  return found;
}

}  // namespace geometry

#include "surface/Shapes.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace surface {
namespace {

/// Lines are cut to this square first. It is so large that nobody sees the rounding, and small
/// enough that the products below fit into 64 bits.
constexpr double farthest = 1 << 29;

bool isInside(RealPoint p, const RealRect& box) {
  return p.x >= box.left && p.x <= box.right && p.y >= box.top && p.y <= box.bottom;
}

/// Like std::llround, without a call for every point of a curve.
std::int64_t nearest(double value) {
  return std::int64_t(value + (value < 0 ? -0.5 : 0.5));
}

/// The first pixel whose centre is not left of a place.
double pixelFrom(double place) {
  return std::ceil(place - 0.5);
}

/// Adds a part of one row, which may lie anywhere.
void add(Stencil& stencil, int y, double left, double right) {
  const PixelRect& box = stencil.box();
  stencil.add({clampedToInt(left, box.left, box.right), y, clampedToInt(right, box.left, box.right),
               y + 1});
}

}  // namespace

bool cutLine(RealPoint& from, RealPoint& to, const RealRect& box) {
  if (isInside(from, box) && isInside(to, box)) return true;
  const RealPoint start = from, d = to - from;
  double first = 0, last = 1;
  const auto cut = [&](double direction, double room) {  // the part where direction * t <= room
    if (direction == 0) return room >= 0;
    const double t = room / direction;
    if (direction > 0) {
      last = std::min(last, t);
    } else {
      first = std::max(first, t);
    }
    return first <= last;
  };
  if (!cut(-d.x, start.x - box.left) || !cut(d.x, box.right - start.x) ||
      !cut(-d.y, start.y - box.top) || !cut(d.y, box.bottom - start.y)) {
    return false;
  }
  if (last < 1) to = start + d * last;
  if (first > 0) from = start + d * first;
  return true;
}

void LineDrawer::line(RealPoint from, RealPoint to) {
  // "Along" is the axis on which the line goes farther, "across" the other one.
  const bool steep = std::abs(to.y - from.y) > std::abs(to.x - from.x);
  const auto along = [steep](RealPoint p) { return steep ? p.y : p.x; };
  const auto across = [steep](RealPoint p) { return steep ? p.x : p.y; };
  const double stepsBefore = steps_, origin = along(from);
  steps_ += std::abs(along(to) - along(from));
  if (!cutLine(from, to, {-farthest, -farthest, farthest, farthest})) return;

  const bool forward = along(from) < along(to);
  const RealPoint lower = forward ? from : to, upper = forward ? to : from;
  const std::int64_t low = nearest(along(lower)), high = nearest(along(upper));
  const std::int64_t length = high - low;
  const std::int64_t rise = nearest(across(upper)) - nearest(across(lower));
  const std::int64_t up = rise < 0 ? -1 : 1;

  // The line's own last point belongs to the next line.
  const PixelRect& box = stencil_.box();
  const std::int64_t shift = forward ? 0 : thickness_;
  const std::int64_t first = std::max<std::int64_t>(low + shift, steep ? box.top : box.left);
  const std::int64_t end = std::min<std::int64_t>(high + shift, steep ? box.bottom : box.right);
  if (length == 0 || first >= end) return;

  // Wherever the box lets the line begin, it has the same pixels there as the whole line.
  std::int64_t place = nearest(across(lower));
  std::int64_t rest = length;
  if (first > low) {
    const std::int64_t passed = 2 * std::abs(rise) * (std::min(first, high) - low) + length;
    place += up * (passed / (2 * length));
    rest = passed % (2 * length);
  }
  const auto add = [&](std::int64_t begin, std::int64_t stop) {
    const int from = int(begin), to = int(stop), at = int(place);
    stencil_.add(steep ? PixelRect{at, from, at + thickness_, to}
                       : PixelRect{from, at, to, at + thickness_});
  };
  // Goes on from `begin` to `stop`, and leaves everything ready for the next piece.
  const auto walk = [&](std::int64_t begin, std::int64_t stop, bool draws) {
    for (std::int64_t next = begin + 1; rise && next <= stop; ++next) {
      if (next <= high) rest += 2 * std::abs(rise);
      if (rest < 2 * length) continue;
      if (draws) add(begin, next);
      rest -= 2 * length;
      place += up;
      begin = next;
    }
    if (draws && begin < stop) add(begin, stop);
  };
  if (!dashes_.period) return walk(first, end, true);

  const std::int64_t period = dashes_.period * thickness_, drawn = dashes_.drawn * thickness_;
  const double walked = forward ? first - origin : origin + thickness_ - 1 - first;
  std::int64_t phase = std::int64_t(std::fmod(stepsBefore + walked, period));
  for (std::int64_t i = first; i < end;) {
    const bool draws = phase < drawn;
    const std::int64_t stop =
        i + (forward ? (draws ? drawn : period) - phase : phase + 1 - (draws ? 0 : drawn));
    walk(i, std::min(stop, end), draws);
    i = stop;
    phase = forward ? (draws ? drawn : 0) : (draws ? period : drawn) - 1;
  }
}

namespace {

/// Where each row of an ellipse begins; it ends as far from the other side.
class EllipseRows {
 public:
  explicit EllipseRows(const RealRect& box)
      : box_(box), width_(box.right - box.left), height_(box.bottom - box.top) {}

  double left(double y) const {
    if (y < box_.top || y >= box_.bottom) return box_.right;
    const double v = (2 * (y - box_.top) + 1 - height_) / height_;
    const double inset = width_ / 2 * (1 - std::sqrt(std::max(0.0, 1 - v * v)));
    // Even the outermost row has the pixel or two in the middle.
    return box_.left + std::min(pixelFrom(inset), std::floor((width_ - 1) / 2));
  }
  double right(double left) const { return box_.left + box_.right - left; }

 private:
  RealRect box_;
  double width_;
  double height_;
};

}  // namespace

void addEllipse(Stencil& stencil, const RealRect& box) {
  const PixelRect visible = box.within(stencil.box());
  const EllipseRows rows(box);
  for (int y = visible.top; y < visible.bottom; ++y) {
    const double left = rows.left(y);
    add(stencil, y, left, rows.right(left));
  }
}

void addEllipseEdge(Stencil& stencil, const RealRect& box, int thickness) {
  const PixelRect visible = box.within(stencil.box());
  const EllipseRows rows(box);
  for (int y = visible.top; y < visible.bottom; ++y) {
    const double left = rows.left(y);
    // A pixel is on the edge when the ellipse ends that near to it on any side.
    const double inner =
        std::max({left + thickness, rows.left(y - thickness), rows.left(y + thickness)});
    if (inner >= rows.right(inner)) {
      add(stencil, y, left, rows.right(left));
    } else {
      add(stencil, y, left, inner);
      add(stencil, y, rows.right(inner), rows.right(left));
    }
  }
}

void addInside(Stencil& stencil, const Outline& outline, Overlap overlap) {
  struct Edge {
    int top;
    int bottom;
    RealPoint at;
    double slope;
    int winding;
  };
  const PixelRect& box = stencil.box();
  std::vector<Edge> edges;
  for (std::size_t i = 0; i < outline.runCount(); ++i) {
    const auto run = outline.run(i);
    for (std::size_t k = 0; k < run.size(); ++k) {
      RealPoint from = run[k], to = run[(k + 1) % run.size()];
      const int winding = from.y < to.y ? 1 : -1;
      if (winding < 0) std::swap(from, to);
      const int top = clampedToInt(pixelFrom(from.y), box.top, box.bottom);
      const int bottom = clampedToInt(pixelFrom(to.y), box.top, box.bottom);
      if (top < bottom) {
        edges.push_back({top, bottom, from, (to.x - from.x) / (to.y - from.y), winding});
      }
    }
  }
  std::sort(edges.begin(), edges.end(), [](auto& a, auto& b) { return a.top < b.top; });

  struct Crossing {
    double x;
    int winding;
  };
  std::vector<const Edge*> active;
  std::vector<Crossing> crossings;
  std::size_t next = 0;
  for (int y = edges.empty() ? box.bottom : edges.front().top; y < box.bottom; ++y) {
    while (next < edges.size() && edges[next].top <= y) active.push_back(&edges[next++]);
    std::erase_if(active, [y](const Edge* edge) { return edge->bottom <= y; });
    if (active.empty() && next == edges.size()) break;
    crossings.clear();
    for (const Edge* edge : active) {
      crossings.push_back({edge->at.x + (y + 0.5 - edge->at.y) * edge->slope, edge->winding});
    }
    std::sort(crossings.begin(), crossings.end(), [](auto& a, auto& b) { return a.x < b.x; });
    int winding = 0;
    for (std::size_t i = 0; i + 1 < crossings.size(); ++i) {
      winding += overlap == Overlap::hole ? 1 : crossings[i].winding;
      const bool inside = overlap == Overlap::hole ? winding & 1 : winding != 0;
      if (!inside) continue;
      add(stencil, y, pixelFrom(crossings[i].x), pixelFrom(crossings[i + 1].x));
    }
  }
}

}  // namespace surface

/*
 * Turns a frame into the free stretches that lines of text can take. The constructor settles one
 * of three cases: a curve, the open plane, or a box or shape with columns and obstacles; only the
 * last measures its widest lines, through room(). That method narrows a column by the slant, then
 * by the outline of a shape, then by one obstacle after another. Outlines are kept as edges in the
 * flow, whose y points upwards, so a depth d lies at y = -d. placed() and flowAt() lead from the
 * flow to the frame and back.
 */
#include "text/Area.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "geometry/Bounds.h"
#include "geometry/Flatten.h"

namespace text {

namespace {

constexpr double flatness = 200;  // 0.02 millimetres
/// A line may stand so much lower than its frame without being lost: a rounding error.
constexpr double tolerance = 2;

std::vector<Span> columnsOf(const Columns& columns, double width) {
  const int count = std::clamp(int(columns.columns.size()), 1, Columns::most);
  const auto entry = [&](int i) { return columns.columns[columns.areEqual ? 0 : i]; };
  double sum = 0;
  if (!columns.columns.empty()) {
    // The last gutter stays out of the sum, so that the last column ends at the edge. Two columns
    // of 100 with a gutter of 20 in a width of 440 give a sum of 220, a scale of 2 and the spans 0
    // to 200 and 240 to 440.
    for (int i = 0; i < count; ++i) sum += entry(i).width + (i + 1 < count ? entry(i).gutter : 0);
  }
  // Also keeps the division below from a zero sum.
  if (sum <= 0) return {{0, width}};
  const double scale = width / sum;
  std::vector<Span> spans;
  double x = 0;
  for (int i = 0; i < count; ++i) {
    spans.push_back({x, x + entry(i).width * scale});
    x = spans.back().end + entry(i).gutter * scale;
  }
  return spans;
}

}  // namespace

Area::Area(const Frame& frame, bool isVertical, bool runsLeft)
    : kind_(frame.kind), runsLeft_(runsLeft && !isVertical), fit_(frame.fit) {
  if (kind_ == Frame::Kind::curve && frame.path) {
    curve_.emplace(*frame.path, frame.fit);
    // At depth 0, holds() takes the first line only; at an infinite depth it takes every line.
    depth_ = frame.isEndless ? HUGE_VAL : 0;
    columns_ = {{0, frame.isEndless ? HUGE_VAL : curve_->length()}};
    widest_ = {columns_[0].length()};
    return;
  }
  if (kind_ == Frame::Kind::free) {
    if (isVertical) flow_ = {0, 1, 0, -1, 0, 0};
    depth_ = HUGE_VAL;
    columns_ = {{-HUGE_VAL, HUGE_VAL}};
    widest_ = {HUGE_VAL};
    return;
  }

  Rect box{0, 0, frame.width, -frame.height};
  if (kind_ == Frame::Kind::shape && frame.path) box = geometry::bounds(*frame.path);
  if (box.isEmpty()) box = {0, 0, 0, 0};
  // Vertical lines run down from the top, the first at the right edge.
  flow_ = isVertical ? Matrix{0, 1, double(box.right), -1, 0, double(box.top)}
                     : Matrix::translation(box.left, box.top);
  const double width = double(isVertical ? box.height() : box.width());
  depth_ = double(isVertical ? box.width() : box.height());
  columns_ = columnsOf(frame.columns, width);
  // Index 0 must be the column that is read first; fromLeft() undoes this order.
  if (runsLeft_) std::ranges::reverse(columns_);
  const Matrix toFlow = flow_.inverted();
  if (kind_ == Frame::Kind::shape && frame.path) {
    edges_ = edgesOf(*frame.path, toFlow);
  } else if (depth_ > 0 && !isVertical) {
    slant_ = frame.slant / depth_;
  }
  for (const Obstacle& obstacle : frame.obstacles) {
    if (!obstacle.outline) continue;
    Blocked blocked{edgesOf(*obstacle.outline, toFlow), obstacle.wrap, double(obstacle.distance)};
    // The minimum and maximum below need at least one edge.
    if (blocked.edges.empty()) continue;
    const auto [first, last] = std::ranges::minmax(
        blocked.edges | std::views::transform([](const Edge& edge) { return edge.a.x; }));
    blocked.across = {first, last};
    obstacles_.push_back(std::move(blocked));
    fewestLetters_ = std::max(fewestLetters_, int(obstacle.fewestLetters));
  }
  // Has to come last: it calls room(), which reads the columns, edges, slant and obstacles.
  measureWidest();
}

void Area::measureWidest() {
  constexpr int samples = 24;
  for (int column = 0; column < columnCount(); ++column) {
    double widest = 0;
    // Where the room varies, the depth is cut into 24 slices and the longest stretch found in them
    // counts. A column without any room gets 0.
    for (int i = 0; i < (isUniform() ? 1 : samples); ++i) {
      const double top = depth_ * i / samples;
      for (const Span& span : room(column, top, top + depth_ / samples)) {
        widest = std::max(widest, span.length());
      }
    }
    widest_.push_back(widest);
  }
}

void Area::lower(int column, double top, double between) {
  // Columns not lowered so far get zeros, which change nothing.
  lowered_.resize(columns_.size());
  lowered_[column] = {top, between};
}

double Area::firstBaseline(int column, double ascent, double descent) const {
  const double top = lowered_.empty() ? 0 : lowered_[column].top;
  // On a curve the result is a depth below it, so a negative one lifts the line. With an ascent of
  // 800 and a descent of -200, `above` gives -200, which puts the lowest point of the letters on
  // the curve, and `middle` gives 300.
  if (!curve_) return kind_ == Frame::Kind::free ? 0 : top + ascent;
  switch (fit_.vertical) {
    case FITTEXTDATA::Vertical::byDistance:
      return -fit_.distance;
    case FITTEXTDATA::Vertical::above:
      return descent;
    case FITTEXTDATA::Vertical::below:
      return ascent;
    case FITTEXTDATA::Vertical::middle:
      return (ascent + descent) / 2;
    default:
      return 0;
  }
}

bool Area::holds(double baseline, double descent, bool isFirst) const {
  if (!std::isfinite(depth_)) return true;
  // The descent is 0 or less, so subtracting it gives the depth of the lowest point.
  return curve_ ? isFirst : baseline - descent <= depth_ + tolerance;
}

std::vector<Area::Edge> Area::edgesOf(const geometry::Path& path, const Matrix& matrix) {
  geometry::Polylines lines;
  geometry::flatten(path, matrix, flatness, lines);
  std::vector<Edge> edges;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const auto line = lines[i];
    for (std::size_t k = 1; k < line.size(); ++k) edges.push_back({line[k - 1], line[k]});
    // inside() counts crossings, which works only with closed outlines, so an open one gets an
    // edge back to its start.
    if (line.size() > 2 && line.front() != line.back())
      edges.push_back({line.back(), line.front()});
  }
  return edges;
}

std::optional<Span> Area::within(const Edge& edge, double low, double high) {
  const RealPoint& lower = edge.a.y < edge.b.y ? edge.a : edge.b;
  const RealPoint& upper = edge.a.y < edge.b.y ? edge.b : edge.a;
  // An edge that merely touches the band from outside does not count. Infinite bounds take in the
  // whole edge.
  if (upper.y <= low || lower.y >= high) return std::nullopt;
  const auto xAt = [&](double y) {
    if (upper.y == lower.y) return lower.x;
    return lower.x + (upper.x - lower.x) * (y - lower.y) / (upper.y - lower.y);
  };
  const double a = lower.y < low ? xAt(low) : lower.x;
  const double b = upper.y > high ? xAt(high) : upper.x;
  return Span{std::min(a, b), std::max(a, b)};
}

std::vector<Span> Area::inside(double low, double high) const {
  std::vector<Span> borders;
  for (const Edge& edge : edges_) {
    if (const auto border = within(edge, low, high)) borders.push_back(*border);
  }
  std::sort(borders.begin(), borders.end(),
            [](const Span& a, const Span& b) { return a.begin < b.begin; });
  // Between two stretches of the border all is inside or all is outside: one point tells.
  const double middle = (low + high) / 2;
  std::vector<Span> spans;
  // Stands for "no border yet", so the stretch to the left of the first border is never taken for
  // inside.
  double reached = HUGE_VAL;
  for (const Span& border : borders) {
    if (border.begin > reached) {
      const double x = (reached + border.begin) / 2;
      int crossings = 0;
      for (const Edge& edge : edges_) {
        // Comparing with > on both ends counts a corner that lies exactly at this height once
        // where the outline passes through it. Level edges drop out, which would divide by zero
        // below.
        if ((edge.a.y > middle) == (edge.b.y > middle)) continue;
        const double at =
            edge.a.x + (edge.b.x - edge.a.x) * (middle - edge.a.y) / (edge.b.y - edge.a.y);
        if (at < x) ++crossings;
      }
      // An odd number of borders to the left means inside. In a ring with borders at 0, 40, 60 and
      // 100, the points 20 and 80 have one and three, but 50 in the hole has two.
      if (crossings % 2 == 1) spans.push_back({reached, border.begin});
    }
    reached = reached == HUGE_VAL ? border.end : std::max(reached, border.end);
  }
  return spans;
}

std::vector<Span> Area::room(int column, double top, double bottom) const {
  Span whole = columns_[column];
  if (isUniform()) return {whole};
  // Lines may touch a border that lies exactly at their own.
  const double low = -bottom + 1;
  // Heights run against depths: 100 to 200 becomes -199 to -101.
  const double high = -top - 1;
  // With a slant of 0.5, depths 100 to 200 move the left side by 100 and the right by 50.
  if (slant_ != 0) {
    // The narrower end of the stretch counts on each side.
    whole.begin += std::max(slant_ * top, slant_ * bottom);
    whole.end += std::min(slant_ * top, slant_ * bottom);
  }
  std::vector<Span> spans{whole};
  if (kind_ == Frame::Kind::shape) {
    spans.clear();
    for (const Span& span : inside(low, high)) {
      const Span common{std::max(span.begin, whole.begin), std::min(span.end, whole.end)};
      if (common.length() > 0) spans.push_back(common);
    }
  }
  for (const Blocked& obstacle : obstacles_) {
    // Depends on the order in Wrap: everything from boxLeft on is treated as a box.
    const bool isBox = obstacle.wrap >= Wrap::boxLeft;
    // Begins inside out, so that an obstacle without an edge in the band still has begin > end
    // below and is passed over.
    Span blocked{HUGE_VAL, -HUGE_VAL};
    Span height{HUGE_VAL, -HUGE_VAL};
    const double distance = obstacle.distance;
    for (const Edge& edge : obstacle.edges) {
      height = {std::min({height.begin, edge.a.y, edge.b.y}),
                std::max({height.end, edge.a.y, edge.b.y})};
      // A negative distance narrows the obstacle sideways, but must not shrink the band that is
      // searched.
      const double around = std::max(distance, 0.0);
      const auto border =
          within(edge, isBox ? -HUGE_VAL : low - around, isBox ? HUGE_VAL : high + around);
      if (!border) continue;
      blocked = {std::min(blocked.begin, border->begin), std::max(blocked.end, border->end)};
    }
    blocked = {blocked.begin - distance, blocked.end + distance};
    // Boxes were searched at all heights, so only this check ends their effect above and below.
    if (blocked.begin > blocked.end || height.begin - distance > high ||
        height.end + distance < low) {
      continue;
    }
    using enum Wrap;
    // From what stands in another column, text only keeps its distance.
    const bool isHere = obstacle.across.begin < whole.end && obstacle.across.end > whole.begin;
    const Wrap wrap = isHere ? obstacle.wrap : contourBoth;
    // Infinite ends close a whole side. boxAboveAndBelow closes both, which leaves the line no
    // room.
    if (wrap == contourLeft || wrap == boxLeft || wrap == boxAboveAndBelow) {
      blocked.end = HUGE_VAL;
    }
    if (wrap == contourRight || wrap == boxRight || wrap == boxAboveAndBelow) {
      blocked.begin = -HUGE_VAL;
    }
    std::vector<Span> left;
    // A stretch 0 to 100 with 40 to 60 blocked leaves 0 to 40 and 60 to 100. Parts that come out
    // empty or negative are dropped.
    for (const Span& span : spans) {
      const Span before{span.begin, std::min(span.end, blocked.begin)};
      const Span behind{std::max(span.begin, blocked.end), span.end};
      if (before.length() > 0) left.push_back(before);
      if (behind.length() > 0) left.push_back(behind);
    }
    spans = std::move(left);
  }
  return spans;
}

Matrix Area::placed(double along, double depth, double width) const {
  if (curve_) return curve_->letter(along, width, -depth);
  const RealPoint origin = flow_.map(RealPoint{along, -depth});
  // Keeps the turn of the flow and replaces only its origin; the width matters on curves alone.
  return {flow_.a, flow_.b, origin.x, flow_.d, flow_.e, origin.y};
}

RealPoint Area::flowAt(RealPoint point) const {
  if (!curve_) {
    const RealPoint flow = flow_.inverted().map(point);
    return {flow.x, -flow.y};
  }
  const double along = curve_->nearest(point);
  // Undoes placed(): the height of the point above its nearest place on the curve, negated, is the
  // depth.
  return {along, -curve_->letter(along, 0, 0).inverted().map(point).y};
}

}  // namespace text

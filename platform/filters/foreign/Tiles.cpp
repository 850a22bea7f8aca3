#include "filters/foreign/Tiles.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "filters/foreign/Mapping.h"
#include "geometry/Subpaths.h"

namespace foreign {

bool forEachTile(const geometry::Box& area, RealPoint size, const Matrix& toPage,
                 const std::function<void(const Matrix& tileToPage)>& draw) {
  constexpr double most = 5000;
  if (!(size.x > 0) || !(size.y > 0) || !toPage.isInvertible() || area.isEmpty()) return false;
  const geometry::Box tiles =
      mapped(area, then(toPage.inverted(), Matrix::scaling(1 / size.x, 1 / size.y)));
  // Edges that meet need no further tile.
  constexpr double slack = 1e-3;
  const double left = std::floor(tiles.left + slack), right = std::ceil(tiles.right - slack);
  const double bottom = std::floor(tiles.bottom + slack), top = std::ceil(tiles.top - slack);
  const double columns = right - left, rows = top - bottom;
  if (!(columns <= most && rows <= most && columns * rows <= most)) return false;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      draw(then(Matrix::translation((left + column) * size.x, (bottom + row) * size.y), toPage));
    }
  }
  return true;
}

void EdgeLines::shape(const Shape& shape) {
  constexpr double slack = 1e-3;
  const Matrix toTile = toPage_.isInvertible() ? toPage_.inverted() : Matrix();
  /// From an edge that both ends lie on to the middle of the tile; (0, 0) for none.
  const auto inward = [&](const geometry::Segment& segment) {
    const RealPoint a = toTile.map(segment.start), b = toTile.map(segment.end);
    const auto sideOf = [](double one, double other) {
      return std::abs(one) < slack && std::abs(other) < slack           ? 1.
             : std::abs(one - 1) < slack && std::abs(other - 1) < slack ? -1.
                                                                        : 0.;
    };
    return toPage_.mapVector(segment.isLine ? RealPoint{sideOf(a.x, b.x), sideOf(a.y, b.y)}
                                            : RealPoint());
  };
  std::vector<geometry::Segment> segments;
  for (const geometry::SegmentPlace place : geometry::segmentsOf(*shape.path))
    segments.push_back(place.segment());
  const auto isAtEdge = [&](const auto& segment) { return inward(segment) != RealPoint(); };
  if (shape.line.isNone() || !shape.matrix.isIdentity() ||
      std::ranges::none_of(segments, isAtEdge)) {
    return to_.shape(shape);
  }
  if (!shape.fill.isNone()) to_.shape({.path = shape.path, .rule = shape.rule, .fill = shape.fill});
  for (const geometry::Segment& segment : segments) {
    Shape part{.path = {}, .line = shape.line};
    RealPoint aside = inward(segment);
    if (aside != RealPoint()) {
      aside = aside * (part.line.pen.width / 4 / length(aside));
      part.line.pen.width /= 2;
    }
    geometry::Path path;
    path.moveTo(rounded(segment.start + aside));
    geometry::appendSegment(path, segment.mapped(Matrix::translation(aside.x, aside.y)));
    part.path = std::make_shared<geometry::Path>(std::move(path));
    to_.shape(part);
  }
}

bool fillsTile(const geometry::Path& path, const Matrix& toTile) {
  constexpr double slack = 1e-3;
  geometry::Box box;
  double area = 0;
  const geometry::Path closed = geometry::allClosed(path);
  for (const geometry::SegmentPlace place : geometry::segmentsOf(closed)) {
    const RealPoint from = toTile.map(place.segment().start), to = toTile.map(place.segment().end);
    box.include(from);
    area += cross(from, to) / 2;
  }
  const geometry::Box around = box.grown(slack);
  const bool isBox = std::abs(area) > (1 - slack) * (box.right - box.left) * (box.top - box.bottom);
  return isBox && around.contains({0, 0}) && around.contains({1, 1});
}

void TileGround::beginGroup(const Group& group) {
  const bool isWhole = group.opacity == 1 && !group.fading && group.letters.empty() &&
                       !group.stencil.image && (!group.clip || fillsTile(*group.clip, toTile_));
  areWhole_.push_back(areWhole_.back() && isWhole);
}

void TileGround::shape(const Shape& shape) {
  const Paint& fill = shape.fill;
  const bool isPlain = !fill.colour.isNone() && !fill.gradient && fill.opacity == 1;
  if (isPlain && areWhole_.back() && fillsTile(*shape.path, then(shape.matrix, toTile_)))
    colour_ = fill.colour;
}

void TileLines::shape(const Shape& shape) {
  constexpr double slack = 0.01;
  double area = 0;
  const geometry::Path closed = geometry::allClosed(*shape.path);
  for (const geometry::SegmentPlace place : geometry::segmentsOf(closed))
    area += cross(place.segment().start, place.segment().end) / 2;
  const double part = std::abs(area / cross(across_, up_));
  if (!shape.fill.isNone() && part > slack) {
    // What fills the tile lies behind all.
    isHatch_ = isHatch_ && part > 1 - slack && strokes_.empty() && !shape.fill.colour.isNone();
    behind_ = shape.fill.colour;
  }
  isHatch_ = isHatch_ && shape.matrix.isIdentity();
  if (shape.line.isNone()) return;
  for (const geometry::SegmentPlace place : geometry::segmentsOf(*shape.path)) {
    const geometry::Segment segment = place.segment();
    isHatch_ = isHatch_ && segment.isLine;
    if (isHatch_) add(segment.start, segment.end, shape.line);
  }
}

void TileLines::add(RealPoint from, RealPoint to, const Line& line) {
  const bool runsLeft = to.x < from.x || (to.x == from.x && to.y < from.y);
  if (runsLeft && line.pen.dashes.empty()) std::swap(from, to);
  const RealPoint way = to - from;
  if (way == RealPoint()) return;
  // The nearest tile that the line leads to, and one beside that way.
  constexpr int farthest = 8;
  constexpr double slack = 0.01;
  constexpr std::size_t most = 30;
  Stroke stroke{{from, 0, {}, line}, length(way)};
  const auto forEachNear = [&](auto&& see) {
    for (int i = -farthest; i <= farthest; ++i)
      for (int j = -farthest; j <= farthest; ++j) see(i, j, across_ * i + up_ * j);
  };
  int column = 0, row = 0;
  RealPoint again;
  forEachNear([&](int i, int j, RealPoint tile) {
    const double away = length(tile);
    if (dot(tile, way) <= 0 || std::abs(cross(tile, way)) > slack * away * stroke.length) return;
    if (stroke.period > 0 && away >= stroke.period) return;
    stroke.period = away;
    again = tile;
    column = i;
    row = j;
  });
  forEachNear([&](int i, int j, RealPoint tile) {
    RealPoint& step = stroke.lines.step;
    if (column * j - row * i == 1 && (step == RealPoint() || length(tile) < length(step)))
      step = tile;
  });
  isHatch_ = stroke.period > 0 && strokes_.size() < most;
  stroke.lines.degrees = std::atan2(again.y, again.x) * 180 / std::numbers::pi;
  strokes_.push_back(std::move(stroke));
}

bool TileLines::lieOnEachOther(const Stroke& a, const Stroke& b) const {
  constexpr double slack = 0.02;
  if (a.lines.degrees != b.lines.degrees || a.lines.line.colour != b.lines.line.colour)
    return false;
  const RealPoint along = Matrix::rotation(a.lines.degrees).mapVector({1, 0});
  const double lines = cross(along, b.lines.origin - a.lines.origin) / cross(along, a.lines.step);
  return std::abs(lines - std::round(lines)) < slack;
}

Paint TileLines::paint(double opacity) const {
  Paint paint{.colour = behind_, .opacity = opacity};
  if (!isHatch_ || strokes_.empty()) return {};
  for (auto stroke = strokes_.begin(); stroke != strokes_.end(); ++stroke) {
    const auto isSame = [&](const Stroke& other) { return lieOnEachOther(*stroke, other); };
    double inked = 0;
    for (const Stroke& other : strokes_) inked += isSame(other) ? other.length : 0;
    HatchLines lines = stroke->lines;
    geometry::Pen& pen = lines.line.pen;
    constexpr double whole = 0.99;
    if (inked < whole * stroke->period) {
      pen.dashes = {stroke->length, stroke->period - stroke->length};
    } else if (std::any_of(strokes_.begin(), stroke, isSame)) {
      continue;
    } else {
      const RealPoint along = Matrix::rotation(lines.degrees).mapVector({1, 0});
      lines.origin = lines.origin - along * std::exchange(pen.dashOffset, 0);
    }
    paint.hatch.push_back(std::move(lines));
  }
  return paint;
}

}  // namespace foreign

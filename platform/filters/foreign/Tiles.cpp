/*
 * Draws what a pattern made of one repeated tile shows, in several ways. forEachTile() simply
 * calls back for each tile in an area, and EdgeLines passes shapes on while keeping lines at the
 * tile's edge inside it. TileGround, TileLines and TileParts are instead fed the drawing of a
 * single tile and find something simpler in it: one colour, a hatch, or parts repeated over an
 * area. Flags remember whether that is still possible and don't recover once lost, so the last two
 * are asked with paint() or over() after the whole tile was drawn.
 */
#include "filters/foreign/Tiles.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "filters/foreign/Mapping.h"
#include "geometry/Subpaths.h"
#include "raster/Builder.h"

namespace foreign {

// Answers false, with nothing drawn, if the size isn't positive, the matrix can't be inverted, the
// area is empty or there would be too many tiles. An area of 100 by 50 with tiles of 10 by 10
// gives 50 calls, row by row from the bottom.
bool forEachTile(const geometry::Box& area, RealPoint size, const Matrix& toPage,
                 const std::function<void(const Matrix& tileToPage)>& draw) {
  constexpr double most = 5000;
  if (!(size.x > 0) || !(size.y > 0) || !toPage.isInvertible() || area.isEmpty()) return false;
  // The area counted in tiles, with the first tile from 0 to 1.
  const geometry::Box tiles =
      mapped(area, then(toPage.inverted(), Matrix::scaling(1 / size.x, 1 / size.y)));
  // Edges that meet need no further tile.
  constexpr double slack = 1e-3;
  const double left = std::floor(tiles.left + slack), right = std::ceil(tiles.right - slack);
  const double bottom = std::floor(tiles.bottom + slack), top = std::ceil(tiles.top - slack);
  const double columns = right - left, rows = top - bottom;
  // Asked this way round so that numbers that are none fail too.
  if (!(columns <= most && rows <= most && columns * rows <= most)) return false;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      draw(then(Matrix::translation((left + column) * size.x, (bottom + row) * size.y), toPage));
    }
  }
  return true;
}

// A tile shows only the inner half of a line on its edge. Such a line is drawn with half its
// width, a quarter of the width further in: one of 4 covers 2 on either side, and one of 2 moved
// by 1 covers just the inner side.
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
    // Curves give no direction, so they count as away from the edge.
    return toPage_.mapVector(segment.isLine ? RealPoint{sideOf(a.x, b.x), sideOf(a.y, b.y)}
                                            : RealPoint());
  };
  std::vector<geometry::Segment> segments;
  for (const geometry::SegmentPlace place : geometry::segmentsOf(*shape.path))
    segments.push_back(place.segment());
  const auto isAtEdge = [&](const auto& segment) { return inward(segment) != RealPoint(); };
  // What has no line at an edge goes on unchanged, and so does what has a matrix of its own, as
  // the segments are compared without it.
  if (shape.line.isNone() || !shape.matrix.isIdentity() ||
      std::ranges::none_of(segments, isAtEdge)) {
    return to_.shape(shape);
  }
  // The fill goes first and alone, so that the parts of the line lie on it.
  if (!shape.fill.isNone()) to_.shape({.path = shape.path, .rule = shape.rule, .fill = shape.fill});
  // Each segment becomes a shape of its own, since only some may be moved and made narrower.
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

// Compares the area between the corners with that of the box around them: a rectangle has all of
// it, a triangle half. Then the box must reach from (0, 0) to (1, 1), which is the tile. Curves
// count as straight.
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
  // The area is negative if the path runs the other way round.
  const bool isBox = std::abs(area) > (1 - slack) * (box.right - box.left) * (box.top - box.bottom);
  return isBox && around.contains({0, 0}) && around.contains({1, 1});
}

void TileGround::beginGroup(const Group& group) {
  const bool isWhole = group.opacity == 1 && !group.fading && group.letters.empty() &&
                       !group.stencil.image && (!group.clip || fillsTile(*group.clip, toTile_));
  // A group inside one that isn't whole can't be whole either. The stack needs an entry before the
  // first group.
  areWhole_.push_back(areWhole_.back() && isWhole);
}

void TileGround::shape(const Shape& shape) {
  const Paint& fill = shape.fill;
  const bool isPlain = !fill.colour.isNone() && !fill.gradient && fill.opacity == 1;
  // A later fill over the whole tile replaces an earlier one, as it hides it.
  if (isPlain && areWhole_.back() && fillsTile(*shape.path, then(shape.matrix, toTile_)))
    colour_ = fill.colour;
}

/// Of its corners, as if curves were straight.
static double areaOf(const geometry::Path& path) {
  double area = 0;
  const geometry::Path closed = geometry::allClosed(path);
  for (const geometry::SegmentPlace place : geometry::segmentsOf(closed))
    area += cross(place.segment().start, place.segment().end) / 2;
  return area;
}

void TileLines::shape(const Shape& shape) {
  constexpr double slack = 0.01;
  // The share of the tile that the path takes; both areas may be negative.
  const double part = std::abs(areaOf(*shape.path) / cross(across_, up_));
  // A fill of up to a hundredth of the tile is ignored. A larger one is allowed only if it fills
  // the tile and comes before any line, and becomes the ground.
  if (!shape.fill.isNone() && part > slack) {
    // What fills the tile lies behind all.
    isHatch_ = isHatch_ && part > 1 - slack && strokes_.empty() && !shape.fill.colour.isNone();
    behind_ = shape.fill.colour;
  }
  // The segments are taken as they stand in the path, without a matrix.
  isHatch_ = isHatch_ && shape.matrix.isIdentity();
  if (shape.line.isNone()) return;
  for (const geometry::SegmentPlace place : geometry::segmentsOf(*shape.path)) {
    const geometry::Segment segment = place.segment();
    isHatch_ = isHatch_ && segment.isLine;
    if (isHatch_) add(segment.start, segment.end, shape.line);
  }
}

// Finds the tile in which a line goes on, so that it can be told as an endless one. With tiles of
// 10 by 10, a line along the diagonal returns after 14.14, in the tile one across and one up.
void TileLines::add(RealPoint from, RealPoint to, const Line& line) {
  const bool runsLeft = to.x < from.x || (to.x == from.x && to.y < from.y);
  // Lines drawn in opposite ways then have the same angle. Dashes begin at the start, so dashed
  // lines keep theirs.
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
    // Only tiles ahead, and less than about a hundredth off the line's direction.
    if (dot(tile, way) <= 0 || std::abs(cross(tile, way)) > slack * away * stroke.length) return;
    if (stroke.period > 0 && away >= stroke.period) return;
    stroke.period = away;
    again = tile;
    column = i;
    row = j;
  });
  // The step leads to the neighbouring line. Where the product is 1, the two ways together reach
  // each tile once, so no line is left out or doubled; the shortest such step is taken.
  forEachNear([&](int i, int j, RealPoint tile) {
    RealPoint& step = stroke.lines.step;
    if (column * j - row * i == 1 && (step == RealPoint() || length(tile) < length(step)))
      step = tile;
  });
  // A line that meets no copy of itself within eight tiles can't be part of a hatch, nor can more
  // than thirty.
  isHatch_ = stroke.period > 0 && strokes_.size() < most;
  // Taken from the tile and not from the line, so that lines which repeat alike have exactly equal
  // angles, as lieOnEachOther() demands.
  stroke.lines.degrees = std::atan2(again.y, again.x) * 180 / std::numbers::pi;
  strokes_.push_back(std::move(stroke));
}

bool TileLines::lieOnEachOther(const Stroke& a, const Stroke& b) const {
  constexpr double slack = 0.02;
  if (a.lines.degrees != b.lines.degrees || a.lines.line.colour != b.lines.line.colour)
    return false;
  const RealPoint along = Matrix::rotation(a.lines.degrees).mapVector({1, 0});
  // How many steps lie between the two lines. A whole number, as 3.01 nearly is, means that the
  // repeated lines coincide; 3.5 means they lie halfway between.
  const double lines = cross(along, b.lines.origin - a.lines.origin) / cross(along, a.lines.step);
  return std::abs(lines - std::round(lines)) < slack;
}

// Gives an empty paint if the tile is no hatch or has no lines.
Paint TileLines::paint(double opacity) const {
  Paint paint{.colour = behind_, .opacity = opacity};
  if (!isHatch_ || strokes_.empty()) return {};
  for (auto stroke = strokes_.begin(); stroke != strokes_.end(); ++stroke) {
    const auto isSame = [&](const Stroke& other) { return lieOnEachOther(*stroke, other); };
    double inked = 0;
    // Several strokes may share a line, and together close its gaps.
    for (const Stroke& other : strokes_) inked += isSame(other) ? other.length : 0;
    HatchLines lines = stroke->lines;
    geometry::Pen& pen = lines.line.pen;
    constexpr double whole = 0.99;
    if (inked < whole * stroke->period) {
      // What the line leaves open until it returns becomes the gap: a length of 6 in a period of
      // 10 gives dashes of 6 and gaps of 4.
      pen.dashes = {stroke->length, stroke->period - stroke->length};
    } else if (std::any_of(strokes_.begin(), stroke, isSame)) {
      // Strokes that together make a full line are told once, by the first of them.
      continue;
    } else {
      const RealPoint along = Matrix::rotation(lines.degrees).mapVector({1, 0});
      // The offset of the dashes moves into the origin.
      lines.origin = lines.origin - along * std::exchange(pen.dashOffset, 0);
    }
    paint.hatch.push_back(std::move(lines));
  }
  return paint;
}

void TileParts::beginGroup(const Group& group) {
  // Opacities multiply: half within half leaves a quarter.
  opacities_.push_back(opacities_.back() * group.opacity);
  isPlain_ = isPlain_ && !group.fading && group.mergeMode == fills::MergeMode::normal &&
             group.letters.empty() && !group.stencil.image &&
             (!group.clip || fillsTile(*group.clip, toTile_));
}

void TileParts::shape(const Shape& shape) {
  isPlain_ =
      isPlain_ && !shape.fill.gradient && shape.fill.hatch.empty() && shape.matrix.isIdentity();
  // The opacity of the groups goes into the copy, since the parts are kept without their groups.
  Shape part = shape;
  part.fill.opacity *= opacities_.back();
  part.line.opacity *= opacities_.back();
  parts_.emplace_back(std::move(part));
}

void TileParts::picture(const Picture& picture) {
  // Pictures are kept as they are, with no opacity to take up that of a group.
  isPlain_ = isPlain_ && opacities_.back() == 1;
  parts_.emplace_back(picture);
}

// Repeats the parts over the area, or gives none if the tile isn't plain or a picture doesn't fit.
// The room is what may still be spent on points; it shrinks with each use, even where a later
// picture fails.
std::vector<TileParts::Part> TileParts::over(const geometry::Box& area, double& room) const {
  constexpr double mostPoints = 1'000'000, slack = 1e-3;
  if (!isPlain_) return {};
  geometry::Box tiles = mapped(area, toTile_);
  tiles = {std::floor(tiles.left + slack), std::floor(tiles.bottom + slack),
           std::ceil(tiles.right - slack), std::ceil(tiles.top - slack)};
  double points = 1;
  for (const Part& part : parts_) {
    if (const auto* shape = std::get_if<Shape>(&part)) points += double(shape->path->points.size());
  }
  const double count = (tiles.right - tiles.left) * (tiles.top - tiles.bottom);
  // Too many copies are replaced by even tints. A tile with 40 points, counted as 41, over 10,000
  // tiles comes to 410,000 and is still copied if the room allows.
  const bool areFine = !(points * count <= std::min(mostPoints, room));
  if (!areFine) room -= points * count;
  std::vector<Part> all;
  for (const Part& part : parts_) {
    if (const auto* picture = std::get_if<Picture>(&part)) {
      if (!addMosaic(*picture, tiles, room, all)) return {};
      continue;
    }
    const Shape& shape = std::get<Shape>(part);
    // A ground without a line is the same everywhere, so one shape over the area does for it and
    // shows no seams.
    const bool isGround = shape.line.isNone() && fillsTile(*shape.path, toTile_);
    areFine || isGround ? addTints(shape, area, all) : addRows(shape, tiles, all);
  }
  return all;
}

// One path for each row, which makes far fewer shapes than one for each tile.
void TileParts::addRows(const Shape& shape, const geometry::Box& tiles,
                        std::vector<Part>& all) const {
  for (int row = 0; row < tiles.top - tiles.bottom; ++row) {
    auto path = std::make_shared<geometry::Path>();
    for (int column = 0; column < tiles.right - tiles.left; ++column) {
      const RealPoint way = across_ * (tiles.left + column) + up_ * (tiles.bottom + row);
      geometry::Path tile = *shape.path;
      tile.transform(Matrix::translation(way.x, way.y));
      path->append(tile);
    }
    Shape whole = shape;
    whole.path = std::move(path);
    all.emplace_back(std::move(whole));
  }
}

void TileParts::addTints(const Shape& shape, const geometry::Box& area,
                         std::vector<Part>& all) const {
  const auto add = [&](Paint paint, const geometry::Path& path) {
    if (paint.isNone()) return;
    // The tint is as strong as the share of the tile that is covered: a quarter of it at an
    // opacity of 0.8 gives 0.2. Shapes larger than the tile count as the whole.
    paint.opacity *= std::min(std::abs(areaOf(path) / cross(across_, up_)), 1.0);
    all.emplace_back(Shape{.path = std::make_shared<geometry::Path>(pathOf(area)), .fill = paint});
  };
  add(shape.fill, *shape.path);
  if (shape.line.isNone()) return;
  const Paint ink{.colour = shape.line.colour, .opacity = shape.line.opacity};
  // The line is turned into its outline, whose area can be measured like that of a fill.
  add(ink, *inkedWith(ink, *shape.path, shape.line.pen).path);
}

static raster::ImagePtr repeated(const raster::Image& image, int columns, int rows) {
  const auto [width, height] = image.size();
  auto mosaic =
      raster::Builder::make(image.kind(), {width * columns, height * rows}, image.planes());
  if (!mosaic) return nullptr;
  mosaic->properties = image.properties();
  // The copied properties hold the mask of a single tile, which must be repeated to the same size
  // as the picture.
  if (image.alpha()) mosaic->properties.alpha = repeated(*image.alpha(), columns, rows);
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column)
      mosaic->copy({column * width, row * height}, image, {0, 0, width, height});
  }
  return mosaic->finish();
}

// Makes one picture of the repeated one. It answers false, adding nothing, if the picture doesn't
// fill the tile exactly, needs more than the room or can't be made.
bool TileParts::addMosaic(const Picture& picture, const geometry::Box& tiles, double& room,
                          std::vector<Part>& all) const {
  constexpr double slack = 0.01, pixelsForPoint = 10;
  // The picture in units of the tile, where it must reach from 0 to 1. A mirrored one begins at 1
  // and runs back, so its offset has to be 1.
  const Matrix inTile = then(picture.matrix, toTile_);
  const auto isNear = [](double a, double b) { return std::abs(a - b) < slack; };
  // It may be mirrored.
  const bool fillsIt = isNear(std::abs(inTile.a), 1) && isNear(std::abs(inTile.e), 1) &&
                       isNear(inTile.b, 0) && isNear(inTile.d, 0) &&
                       isNear(inTile.c, inTile.a < 0) && isNear(inTile.f, inTile.e < 0);
  const double columns = tiles.right - tiles.left, rows = tiles.top - tiles.bottom;
  const auto [width, height] = picture.image->size();
  // Ten pixels cost as much as a point: 100 by 100 pixels over 20 by 10 tiles need 200,000.
  const double needed = columns * width * rows * height / pixelsForPoint;
  if (!fillsIt || !(needed <= room)) return false;
  room -= needed;
  // Stretches the mosaic over the tiles. If mirrored, it begins at the far edge and runs back,
  // which mirrors each tile in its place.
  const Matrix mosaic{
      std::copysign(columns, inTile.a),        0,
      inTile.a < 0 ? tiles.right : tiles.left, 0,
      std::copysign(rows, inTile.e),           inTile.e < 0 ? tiles.top : tiles.bottom};
  const raster::ImagePtr image = repeated(*picture.image, int(columns), int(rows));
  if (image) all.emplace_back(Picture{image, then(mosaic, toTile_.inverted()), picture.isSmooth});
  return image != nullptr;
}

}  // namespace foreign

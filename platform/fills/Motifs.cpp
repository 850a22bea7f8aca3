/*
 * Draws texture tiles as paths. A table pairs each name with a drawing function, the tile's extent
 * in cells and a first cell size, and motifKinds hands it out. A drawing function places its
 * figures in cells, through scatter or at places of its own, and gives them to the Motif, which
 * turns them into document units and gathers strokes in lines and filled dots in specks. Random
 * numbers come from one counter in the Motif, so the order of draws is part of the picture.
 */
#include "fills/Motifs.h"

#include <numbers>

#include "geometry/Shapes.h"

namespace fills {
namespace {

using std::numbers::sqrt3;

RealPoint towards(double degrees, double length) {
  return Matrix::rotation(degrees).mapVector({length, 0});
}

/// One figure about the middle of each cell, in rows that interlock.
template <class Draw>
void scatter(Motif& motif, double freedom, Draw draw) {
  // As many rows as columns, sqrt3 / 2 apart, with odd rows moved by half a cell. Neighbours are
  // then 1 apart within a row and across rows: 0.25 + 0.75 = 1.
  for (int row = 0; row < motif.columns; ++row) {
    for (int column = 0; column < motif.columns; ++column) {
      // Braces evaluate from left to right, so x takes the first number and y the second.
      const RealPoint off{motif.random(-freedom, freedom), motif.random(-freedom, freedom)};
      draw(RealPoint{column + row % 2 * 0.5, row * sqrt3 / 2} + off);
    }
  }
}

std::vector<RealPoint> cornersAround(Motif& motif, RealPoint centre, int count, double radius) {
  std::vector<RealPoint> corners;
  const double start = motif.random(0, 360);
  for (int i = 0; i < count; ++i) {
    // The angles only grow, so the outline doesn't cross itself; three corners stand 120 degrees
    // apart, each at 60 to 100 percent of the radius.
    corners.push_back(centre + towards(start + i * 360.0 / count, radius * motif.random(0.6, 1)));
  }
  return corners;
}

void sand(Motif& motif) {
  scatter(motif, 0.35, [&](RealPoint at) { motif.speck(at, motif.random(0.07, 0.13)); });
}

void concrete(Motif& motif) {
  scatter(motif, 0.28, [&](RealPoint at) {
    // About one figure in seven is a triangle. It draws more numbers than a speck, so another
    // share changes all later figures too.
    if (motif.random(0, 1) < 0.14) return motif.polygon(cornersAround(motif, at, 3, 0.5));
    motif.speck(at, motif.random(0.04, 0.08));
  });
}

void gravel(Motif& motif) {
  scatter(motif, 0.08, [&](RealPoint at) {
    // Corners may lie 0.6 away, but a pebble passes through the middles of the edges, at most 0.6
    // * cos 36° = 0.49 from its centre.
    motif.pebble(cornersAround(motif, at, 5, motif.random(0.36, 0.6)));
  });
}

void fibres(Motif& motif) {
  scatter(motif, 0.3, [&](RealPoint at) {
    // Half a turn covers all directions, because the fibre reaches equally far to both sides.
    const RealPoint way = towards(motif.random(0, 180), motif.random(0.25, 0.5));
    motif.line({at - way, at + way});
  });
}

void grass(Motif& motif) {
  scatter(motif, 0.2, [&](RealPoint at) {
    for (const int blade : {-2, -1, 0, 1, 2}) {
      const RealPoint foot = at + RealPoint{blade * 0.06, 0};
      // Outer blades lean more and are shorter: blade 2 stands at 54 degrees and is 0.18 long,
      // blade 0 at 90 degrees and 0.3.
      motif.line({foot, foot + towards(90 - blade * 18, 0.3 - 0.03 * blade * blade)});
    }
  });
}

void perforated(Motif& motif) {
  scatter(motif, 0, [&](RealPoint at) { motif.ring(at, 0.3); });
}

void treadPlate(Motif& motif) {
  for (const RealPoint at : {RealPoint{0.5, 0.5}, {1.5, 0.5}, {0.5, 1.5}, {1.5, 1.5}}) {
    const double turn = at.x == at.y ? 45 : 135;
    const RealPoint along = towards(turn, 0.45), across = towards(turn + 90, 0.13);
    // Two curves there and back enclose a lens. Its half breadth is three quarters of 0.13, about
    // 0.1, as curves don't reach their control points.
    motif.curve({at - along, at - along * 0.4 + across, at + along * 0.4 + across, at + along,
                 at + along * 0.4 - across, at - along * 0.4 - across, at - along});
  }
}

void wireNetting(Motif& motif) {
  scatter(motif, 0, [&](RealPoint at) {
    const auto corner = [at](double degrees) { return at + towards(degrees, 1 / sqrt3); };
    // Three sides of a hexagon that is 1 wide. Neighbours to the left and below draw the other
    // three, so no wire is drawn twice.
    motif.line({corner(-30), corner(30), corner(90), corner(150)});
  });
}

void wool(Motif& motif) {
  for (const double x : {0.0, 0.5, 1.0, 1.5}) {
    motif.curve({{x, 0},
                 {x + 0.2, 0},
                 {x + 0.3, 0.18},
                 {x + 0.125, 0.5},
                 {x - 0.05, 0.82},
                 {x + 0.05, 1},
                 {x + 0.25, 1},
                 {x + 0.45, 1},
                 {x + 0.55, 0.82},
                 {x + 0.375, 0.5},
                 {x + 0.2, 0.18},
                 {x + 0.3, 0},
                 {x + 0.5, 0}});
  }
}

void waves(Motif& motif) {
  for (const double y : {0.25, 0.75, 1.25, 1.75}) {
    for (const double x : {0, 1}) {
      motif.curve({{x, y}, {x + 0.36, y + 0.35}, {x + 0.64, y - 0.35}, {x + 1, y}});
    }
  }
}

void scales(Motif& motif) {
  constexpr double r = 0.5, arm = 0.5523 * r;
  for (int i = 0; i < 8; ++i) {
    // Whole-number division comes first: i = 3 gives x = 1.5 and y = 0.5. Every second row is
    // moved by r, so a scale's lowest point meets the joint of two scales below.
    const double x = i % 2 + i / 2 % 2 * r, y = i / 2 * r;
    motif.curve({{x - r, y},
                 {x - r, y - arm},
                 {x - arm, y - r},
                 {x, y - r},
                 {x + arm, y - r},
                 {x + r, y - arm},
                 {x + r, y}});
  }
}

void herringbone(Motif& motif) {
  constexpr double board = 0.25;
  // Quarters are exact in binary, so the steps end precisely at the tile's edge: 8 of them for 2
  // columns.
  for (double step = 0; step < motif.columns; step += board) {
    motif.line({{step - board, step}, {step + 1, step}});
    motif.line({{step, step}, {step, step + 1 + board}});
  }
}

/// The tile of figures that are scattered.
constexpr RealPoint rows(int count) {
  // The count has to be even: the last row is then a shifted one and interlocks with the first row
  // of the next tile.
  return {double(count), count * sqrt3 / 2};
}

// Drawings keep these by number: add at the end only.
constexpr MotifKind kinds[] = {
    {"sand", sand, rows(16), 12, true},
    {"concrete", concrete, rows(16), 20, true},
    {"gravel", gravel, rows(10), 35, true},
    {"fibres", fibres, rows(14), 20, true},
    {"grass", grass, rows(6), 70, true},
    {"perforated", perforated, rows(4), 40},
    {"tread-plate", treadPlate, {2, 2}, 50},
    {"wire-netting", wireNetting, rows(4), 40},
    {"wool", wool, {2, 1}, 80},
    {"waves", waves, {2, 2}, 50},
    {"scales", scales, {2, 2}, 60},
    {"herringbone", herringbone, {2, 2}, 100},
};

}  // namespace

void Motif::line(std::initializer_list<RealPoint> points) {
  geometry::Path& path = lines.emplace_back();
  for (const RealPoint p : points) path.isEmpty() ? path.moveTo(at(p)) : path.lineTo(at(p));
}

void Motif::curve(std::initializer_list<RealPoint> points) {
  geometry::Path& path = lines.emplace_back();
  path.moveTo(at(*points.begin()));
  // Needs 1 + 3n points, since the loop ends only when it lands exactly on the end of the list.
  for (const RealPoint* p = points.begin() + 1; p != points.end(); p += 3) {
    path.curveTo(at(p[0]), at(p[1]), at(p[2]));
  }
}

void Motif::polygon(std::span<const RealPoint> corners) {
  geometry::Path& path = lines.emplace_back();
  for (const RealPoint p : corners) path.isEmpty() ? path.moveTo(at(p)) : path.lineTo(at(p));
  path.close();
}

void Motif::pebble(std::span<const RealPoint> corners) {
  geometry::Path& path = lines.emplace_back();
  RealPoint from = (corners.back() + corners.front()) * 0.5;
  path.moveTo(at(from));
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const RealPoint corner = corners[i], to = (corner + corners[(i + 1) % corners.size()]) * 0.5;
    // Both handles lie on the edges that meet in the corner, 30 percent of the way back from it.
    // Curves that join in the middle of an edge thus share its direction, and no kink appears.
    path.curveTo(at(corner + (from - corner) * 0.3), at(corner + (to - corner) * 0.3), at(to));
    from = to;
  }
  path.close();
}

double Motif::random(double least, double most) {
  // Each call uses up one number; one more call anywhere shifts all that follow.
  return least + (most - least) * noise_.random(drawn_++, 0);
}

geometry::Path Motif::circle(RealPoint centre, double radius) const {
  const Point low = at(centre - RealPoint{radius, radius});
  const Point high = at(centre + RealPoint{radius, radius});
  return geometry::ellipse({low.x, high.y, high.x, low.y});
}

std::span<const MotifKind> motifKinds() {
  return kinds;
}

}  // namespace fills

#include "geometry/Extrusion.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <ranges>
#include <span>

#include "base/Directions.h"
#include "geometry/Areas.h"
#include "geometry/Bounds.h"
#include "geometry/Contours.h"
#include "geometry/Crossings.h"
#include "geometry/Runs.h"
#include "geometry/Shapes.h"
#include "geometry/Subpaths.h"

namespace geometry {

namespace {

/// Where the ray leads from which bearings count: away from the origin. A foot that lies there
/// tells no way, but the outlines do, however they are turned.
RealPoint awayFrom(RealPoint foot, const Path& outlines) {
  constexpr double rounding = 3;
  if (length(foot) > rounding || outlines.isEmpty()) return unit(foot);
  const auto farness = [&](Point point) { return length(RealPoint(point) - foot); };
  return unit(foot - RealPoint(*std::ranges::max_element(outlines.points, {}, farness)));
}

/// Pieces of the outline, one after the other, that all face the eye: seen from there the wall runs
/// one way and never covers itself.
struct Wall {
  std::vector<Segment> pieces;
  /// The bearing of each piece's start, and of the end. They rise.
  std::vector<double> bearings;
  /// Whether the ray from which bearings count has cut it off there from a wall that goes on.
  bool isCutAtStart = false;
  bool isCutAtEnd = false;
};

/// Whether an edge is seen where two pieces meet.
bool isCorner(const Segment& before, const Segment& after) {
  constexpr double sharpest = 0.996;  // of some 5 degrees
  return dot(before.tangent(1), after.tangent(0)) <= sharpest;
}

/// Bearings count from the ray that leads away from the foot; no wall crosses it.
std::vector<Wall> wallsSeenFrom(const Path& outlines, RealPoint foot, RealPoint away) {
  const auto bearing = [&](RealPoint p) {
    return -std::atan2(cross(away, foot - p), dot(away, foot - p));
  };
  std::vector<Wall> walls;
  const Runs runs(outlines, Matrix());
  for (const auto& run : runs.runs()) {
    const std::size_t first = walls.size();
    bool goesOn = false;
    for (const Segment& curve : runs.segments(run)) {
      std::vector<double> cuts{0, 1};
      for (const double t : curve.touches(foot)) cuts.push_back(t);
      for (const auto& crossing : crossingsWithLine(curve, foot, foot + away * 1000)) {
        if (crossing.u > 0) cuts.push_back(crossing.t);
      }
      std::ranges::sort(cuts);
      for (std::size_t i = 1; i < cuts.size(); ++i) {
        if (cuts[i] - cuts[i - 1] < 1e-7) continue;
        const Segment piece = curve.part(cuts[i - 1], cuts[i]);
        if (cross(piece.tangent(0.5), unit(foot - piece.at(0.5))) > -1e-9) {
          goesOn = false;
          continue;
        }
        const double from = bearing(piece.at(1e-6)), to = bearing(piece.at(1 - 1e-6));
        if (!goesOn || from < walls.back().bearings.back() - 1) {
          const bool isCut = goesOn && !isCorner(walls.back().pieces.back(), piece);
          if (isCut) walls.back().isCutAtEnd = true;
          walls.push_back({{}, {from}, isCut});
        }
        walls.back().pieces.push_back(piece);
        walls.back().bearings.push_back(to);
        goesOn = true;
      }
    }
    // The wall in which the outline begins.
    if (walls.size() == first) continue;
    Wall &head = walls[first], &tail = walls.back();
    if (length(tail.pieces.back().end - head.pieces.front().start) > 0.5) continue;
    if (&head == &tail || head.bearings.front() < tail.bearings.back() - 1) {
      head.isCutAtStart = tail.isCutAtEnd = !isCorner(tail.pieces.back(), head.pieces.front());
      continue;
    }
    tail.pieces.insert(tail.pieces.end(), head.pieces.begin(), head.pieces.end());
    tail.bearings.insert(tail.bearings.end(), head.bearings.begin() + 1, head.bearings.end());
    tail.isCutAtEnd = head.isCutAtEnd;
    walls.erase(walls.begin() + first);
  }
  return walls;
}

double distanceAt(const Wall& wall, RealPoint foot, RealPoint away, double bearing) {
  const RealPoint ray = Matrix::rotation(-bearing * 180 / std::numbers::pi).mapVector(away * -1);
  const auto next = std::lower_bound(wall.bearings.begin() + 1, wall.bearings.end() - 1, bearing);
  const Segment& piece = wall.pieces[next - wall.bearings.begin() - 1];
  double low = 0, high = 1;
  for (int i = 0; i < 24; ++i) {
    const double middle = (low + high) / 2;
    (cross(ray, piece.at(middle) - foot) > 0 ? low : high) = middle;
  }
  return length(piece.at(low) - foot);
}

/// Walls don't cross, so one ray through both tells which of two is the farther.
std::vector<std::size_t> farthestFirst(const std::vector<Wall>& walls, RealPoint foot,
                                       RealPoint away) {
  std::vector<std::size_t> order;
  // Of more it would take too long to compare each with each; they are slivers then.
  constexpr std::size_t mostCompared = 4000;
  if (walls.size() > mostCompared) {
    for (std::size_t wall = 0; wall < walls.size(); ++wall) order.push_back(wall);
    std::ranges::sort(order, std::greater(), [&](std::size_t wall) {
      return length(walls[wall].pieces.front().at(0.5) - foot);
    });
    return order;
  }
  std::vector<std::vector<std::size_t>> covered(walls.size());
  for (std::size_t a = 0; a < walls.size(); ++a) {
    for (std::size_t b = 0; b < a; ++b) {
      const double from = std::max(walls[a].bearings.front(), walls[b].bearings.front());
      const double to = std::min(walls[a].bearings.back(), walls[b].bearings.back());
      if (from >= to) continue;
      const double shared = (from + to) / 2;
      const bool isNearer =
          distanceAt(walls[a], foot, away, shared) < distanceAt(walls[b], foot, away, shared);
      covered[isNearer ? a : b].push_back(isNearer ? b : a);
    }
  }
  std::vector<bool> isSeen(walls.size());
  const auto visit = [&](const auto& visit, std::size_t wall) -> void {
    if (isSeen[wall]) return;
    isSeen[wall] = true;
    for (const std::size_t behind : covered[wall]) visit(visit, behind);
    order.push_back(wall);
  };
  for (std::size_t wall = 0; wall < walls.size(); ++wall) visit(visit, wall);
  return order;
}

/// The band between the pieces on the front and on the back.
Path bandOf(std::span<const Segment> pieces, const Extrusion& body) {
  const Projection front = body.cutAt(0), back = body.cutAt(-body.depth);
  Path path;
  path.moveTo(rounded(front(pieces.front().start)));
  for (const Segment& piece : pieces) appendImage(path, piece, front, body.tolerance);
  path.lineTo(rounded(back(pieces.back().end)));
  for (auto piece = pieces.rbegin(); piece != pieces.rend(); ++piece) {
    appendImage(path, piece->reversed(), back, body.tolerance);
  }
  path.close();
  return path;
}

bool isSeenFromFront(const Extrusion& body) {
  return body.eye.z < 0 || body.eyeFromBody().z > 0;
}

/// An eye between both ends sees none.
bool showsEnd(const Extrusion& body) {
  return isSeenFromFront(body) || body.eyeFromBody().z < -body.depth;
}

/// The lines around a wall but for those along the ends that the body leaves out.
Path openBorderOf(const Wall& wall, const Extrusion& body) {
  Path path;
  for (const bool isFront : {true, false}) {
    if (isFront == isSeenFromFront(body) ? body.leavesSeenEnd : body.leavesOtherEnd) continue;
    const Projection end = body.cutAt(isFront ? 0 : -body.depth);
    path.moveTo(rounded(end(wall.pieces.front().start)));
    for (const Segment& piece : wall.pieces) appendImage(path, piece, end, body.tolerance);
  }
  const Projection front = body.cutAt(0), back = body.cutAt(-body.depth);
  const auto addEdge = [&](RealPoint place) {
    path.moveTo(rounded(front(place)));
    path.lineTo(rounded(back(place)));
  };
  if (!wall.isCutAtStart) addEdge(wall.pieces.front().start);
  if (!wall.isCutAtEnd) addEdge(wall.pieces.back().end);
  return path;
}

/// The lines around a wall. Where it was only cut, none is seen.
Path borderOf(const Wall& wall, const Extrusion& body) {
  if (body.leavesSeenEnd && showsEnd(body)) return openBorderOf(wall, body);
  if (!wall.isCutAtStart && !wall.isCutAtEnd) return bandOf(wall.pieces, body);
  const Projection front = body.cutAt(0), back = body.cutAt(-body.depth);
  const RealPoint start = wall.pieces.front().start, end = wall.pieces.back().end;
  Path path;
  path.moveTo(rounded(front(start)));
  for (const Segment& piece : wall.pieces) appendImage(path, piece, front, body.tolerance);
  wall.isCutAtEnd ? path.moveTo(rounded(back(end))) : path.lineTo(rounded(back(end)));
  for (const Segment& piece : wall.pieces | std::views::reverse)
    appendImage(path, piece.reversed(), back, body.tolerance);
  if (!wall.isCutAtStart) path.lineTo(rounded(front(start)));
  return path;
}

/// Where the outline has a corner, an edge runs from the front to the back.
void appendCorners(Path& border, const Wall& wall, const Extrusion& body) {
  const Projection front = body.cutAt(0), back = body.cutAt(-body.depth);
  for (std::size_t i = 1; i < wall.pieces.size(); ++i) {
    const Segment& piece = wall.pieces[i];
    if (!isCorner(wall.pieces[i - 1], piece)) continue;
    border.moveTo(rounded(front(piece.start)));
    border.lineTo(rounded(back(piece.start)));
  }
}

/// Each facet reaches on below the next one, which is painted over it: so no seam lets the
/// background through, at any zoom and in any other program.
void appendFacets(std::vector<Face>& faces, const Wall& wall, const Extrusion& body) {
  struct Start {
    std::size_t first;
    double shade;
    int part;
  };
  std::vector<Segment> parts;
  std::vector<Start> starts;
  for (const Segment& piece : wall.pieces) {
    const auto shadeAt = [&](double t) {
      // Of a body that grows, the walls were walked the other way round.
      const RealPoint direction = piece.tangent(t) * (body.eye.z < 0 ? -1 : 1);
      return body.shade({direction.y, -direction.x, 0});
    };
    double change = 0;
    for (int i = 0; i < 4; ++i) change += std::abs(shadeAt((i + 1) / 4.0) - shadeAt(i / 4.0));
    const int count = std::max(1, int(std::ceil(change / body.shadeStep)));
    const int part = body.partAt ? body.partAt(piece.at(0.5)) : -1;
    for (int i = 0; i < count; ++i) {
      const double shade = shadeAt((i + 0.5) / count);
      if (starts.empty() || part != starts.back().part ||
          std::abs(shade - starts.back().shade) > body.shadeStep / 2) {
        starts.push_back({parts.size(), shade, part});
      }
      parts.push_back(piece.part(double(i) / count, double(i + 1) / count));
    }
  }
  for (std::size_t i = 0; i < starts.size(); ++i) {
    // The first lies below all: facets may be narrower than a pixel.
    const std::size_t end = i > 0 && i + 2 < starts.size() ? starts[i + 2].first : parts.size();
    faces.push_back({Face::Kind::wall,
                     bandOf({&parts[starts[i].first], end - starts[i].first}, body),
                     starts[i].shade, starts[i].part});
  }
}

}  // namespace

Vector3 Extrusion::eyeFromBody() const {
  return {dot({turn[0].x, turn[1].x, turn[2].x}, eye), dot({turn[0].y, turn[1].y, turn[2].y}, eye),
          dot({turn[0].z, turn[1].z, turn[2].z}, eye) - height};
}

Projection Extrusion::cutAt(double z) const {
  const Vector3 u = turned({1, 0, 0}), v = turned({0, 1, 0}), o = turned({0, 0, height + z});
  const auto x = [&](Vector3 p) { return p.x - eye.x * p.z / eye.z; };
  const auto y = [&](Vector3 p) { return p.y - eye.y * p.z / eye.z; };
  return {{x(u), x(v), x(o), y(u), y(v), y(o)}, {-u.z / eye.z, -v.z / eye.z}, 1 - o.z / eye.z};
}

double Extrusion::shade(Vector3 normal) const {
  double sum = lights.empty() ? 1 : ambient;
  for (const Vector3& light : lights)
    sum += (1 - ambient) * std::max(0.0, dot(turned(normal), light));
  return std::min(sum, 1.0);
}

std::vector<Face> extruded(const Path& outlines, const Extrusion& body, bool hasGround) {
  const Vector3 eye = body.eyeFromBody();
  const RealPoint foot{eye.x, eye.y};
  const bool isGrowing = body.eye.z < 0;
  Path seen = outlines;
  if (isGrowing) reverse(seen);
  const RealPoint away = awayFrom(foot, seen);
  const std::vector<Wall> walls = wallsSeenFrom(seen, foot, away);
  std::vector<std::size_t> order = farthestFirst(walls, foot, away);
  if (isGrowing) std::ranges::reverse(order);
  std::vector<Face> faces;
  std::vector<Path> all;
  for (const std::size_t wall : order) {
    appendFacets(faces, walls[wall], body);
    if (!hasGround && !body.hasEdges) continue;
    Path band = bandOf(walls[wall].pieces, body);
    if (body.hasEdges) {
      faces.push_back({Face::Kind::edge, borderOf(walls[wall], body), 1});
      appendCorners(faces.back().path, walls[wall], body);
    }
    all.push_back(std::move(band));
  }
  if (showsEnd(body)) {
    const bool isFront = isSeenFromFront(body);
    faces.push_back({Face::Kind::lid,
                     warped(outlines, body.cutAt(isFront ? 0 : -body.depth), body.tolerance),
                     body.shade({0, 0, isFront ? 1.0 : -1.0})});
    all.push_back(faces.back().path);
  }
  if (hasGround && !faces.empty()) {
    faces.insert(faces.begin(), {Face::Kind::body, weld(all), faces.back().shade});
  }
  return faces;
}

std::vector<Face> bevelled(const Path& outlines, const Extrusion& body, double inset,
                           double height) {
  const Path inner = ContourSteps(outlines, {.isInwards = true}).at(inset);
  const Path rim = inner.isEmpty() ? outlines : trim(outlines, inner);
  struct Band {
    Path path;
    RealPoint way;
  };
  std::vector<Band> bands;
  const Runs runs(outlines, Matrix());
  for (const Runs::Run& run : runs.runs()) {
    const auto curves = runs.segments(run);
    if (curves.empty()) continue;
    // Where the edge of a node runs: towards the middle between its two sides.
    const auto inwards = [&](const Segment& before, const Segment& after) {
      const RealPoint in = before.tangent(1), out = after.tangent(0);
      return RealPoint{-in.y - out.y, in.x + out.x} * (inset / std::max(0.05, 1 + dot(in, out)));
    };
    for (std::size_t i = 0; i < curves.size(); ++i) {
      const Segment& curve = curves[i];
      const RealPoint from = inwards(curves[(i + curves.size() - 1) % curves.size()], curve);
      const RealPoint to = inwards(curve, curves[(i + 1) % curves.size()]);
      const double turn = std::acos(std::clamp(dot(curve.tangent(0), curve.tangent(1)), -1.0, 1.0));
      const int parts = curve.isLine ? 1 : std::clamp(int(std::ceil(turn * 8)), 1, 32);
      const auto edge = [&](double t) {
        if (t <= 0) return from;
        if (t >= 1) return to;
        const RealPoint way = curve.tangent(t);
        return RealPoint{-way.y, way.x} * inset;
      };
      for (int part = 0; part < parts; ++part) {
        const double begin = double(part) / parts, end = double(part + 1) / parts;
        const Segment piece = curve.part(begin, end);
        Path band;
        band.moveTo(rounded(piece.start));
        appendSegment(band, piece);
        band.lineTo(rounded(piece.end + edge(end)));
        band.lineTo(rounded(piece.start + edge(begin)));
        band.close();
        bands.push_back({std::move(band), piece.tangent(0.5)});
      }
    }
  }

  const Projection front = body.cutAt(0);
  const double slope = std::hypot(inset, height);
  const double side = height / slope, up = inset / slope;
  // Neighbours are cut by the same part of the rim, which is long in texts.
  constexpr std::size_t neighbours = 32;
  std::vector<Face> faces;
  for (std::span<const Band> left = bands; !left.empty();) {
    const auto near = left.first(std::min(left.size(), neighbours));
    left = left.subspan(near.size());
    Rect box;
    for (const Band& band : near) box.include(bounds(band.path));
    const Path rimHere = intersect(rim, rectangle(box), FillRule::nonZero);
    for (const auto& [band, way] : near) {
      const Path seen = intersect(band, rimHere, FillRule::nonZero);
      if (seen.isEmpty()) continue;
      faces.push_back({Face::Kind::bevel, warped(seen, front, body.tolerance),
                       body.shade({way.y * side, -way.x * side, up})});
    }
  }
  return faces;
}

}  // namespace geometry

/*
 * Joins loose lines into long paths and turns rows of points back into curves. Lines gathered by
 * add are matched by their ends in chains, which treats each line as two ways, one for either
 * direction, and follows them from place to place. Both joined and joinedToCurves start from these
 * chains: the first thins out their nodes, the second keeps just their points and fits new curves
 * through them. Nothing is joined while lines are added, so their order matters little until a
 * result is asked for.
 */
#include "import3d/Strokes.h"

#include <array>

#include "geometry/Nodes.h"
#include "geometry/Places.h"
#include "geometry/PointFit.h"

namespace import3d {

using geometry::Path;
using geometry::Segment;

namespace {

/// In document units.
constexpr double closeness = 5;
constexpr double tolerance = 5;

/// A line walked one way: even ones forwards, odd ones backwards.
using Way = std::size_t;
// No way has this number, as ways run from 0 to twice the number of lines less one.
constexpr Way none = SIZE_MAX;

}  // namespace

// The parameter hides the constant of the same name, so callers choose how closely the curves
// follow the places.
Path curvesThrough(std::span<const Point> places, bool isClosed, double tolerance) {
  constexpr double sharpestTurn = 30, longestPiece = 100;
  std::vector<RealPoint> points;
  for (const RealPoint place : places) {
    // A straight side has none but its ends, between which a curve could go anywhere.
    const RealPoint from = points.empty() ? place : points.back(), way = place - from;
    // With a tolerance of 2 pieces may be 200 long: a side of 500 gets 3 parts, so two points are
    // put in between. The first place and repeated ones have length 0, hence 0 parts and no points
    // between.
    const double parts = std::ceil(length(way) / (longestPiece * tolerance));
    for (int i = 1; i < parts; ++i) points.push_back(from + way * (i / parts));
    points.push_back(place);
  }
  return geometry::fitLine({.points = std::move(points), .closed = isClosed}, tolerance,
                           sharpestTurn);
}

void Strokes::add(std::vector<Segment> line) {
  if (!line.empty()) lines_.push_back(std::move(line));
}

std::vector<Path> Strokes::chains() const {
  geometry::Places places(closeness);
  const auto endOf = [&](Way way) {
    const std::vector<Segment>& line = lines_[way / 2];
    return places.numberAt(way % 2 ? line.front().start : line.back().end);
  };
  /// The ways that begin at each place.
  std::vector<std::vector<Way>> leaving;
  for (Way way = 0; way < 2 * lines_.size(); ++way) {
    // Flipping the lowest bit gives the same line walked the other way, and where that ends this
    // one begins.
    const std::size_t place = endOf(way ^ 1);
    leaving.resize(std::max(leaving.size(), place + 1));
    leaving[place].push_back(way);
  }
  // The way back along the same line also leaves from its end, so two ways there mean exactly one
  // line to go on with. One way is a loose end, and three or more are a junction, where chains
  // stop.
  const auto next = [&](Way way) {
    const std::vector<Way>& ways = leaving[endOf(way)];
    if (ways.size() != 2) return none;
    return ways[0] == (way ^ 1) ? ways[1] : ways[0];
  };

  std::vector<Path> chains;
  std::vector<bool> isDrawn(lines_.size());
  const auto draw = [&](Way first) {
    Path line;
    // The test for drawn lines also ends the walk round a closed ring, where next never answers
    // none.
    for (Way way = first; way != none && !isDrawn[way / 2]; way = next(way)) {
      isDrawn[way / 2] = true;
      std::vector<Segment> segments = lines_[way / 2];
      if (way % 2) {
        std::ranges::reverse(segments);
        for (Segment& segment : segments) segment = segment.reversed();
      }
      if (line.isEmpty()) line.moveTo(rounded(segments.front().start));
      for (const Segment& segment : segments) appendSegment(line, segment);
    }
    // Ends that met within the closeness may still differ a little, so the last point is set onto
    // the first before closing. A path of two points is left open, as it has no inside.
    if (length(RealPoint(line.points.front()) - line.points.back()) <= closeness &&
        line.points.size() > 2) {
      line.points.back() = line.points.front();
      line.close();
    }
    chains.push_back(std::move(line));
  };
  // From the ends first: what is left then runs round.
  for (Way way = 0; way < 2 * lines_.size(); ++way) {
    // Nothing leads on backwards from the start of such a way, so a chain begins here. Starting in
    // the middle of one would split it in two.
    if (!isDrawn[way / 2] && next(way ^ 1) == none) draw(way);
  }
  for (std::size_t line = 0; line < lines_.size(); ++line) {
    if (!isDrawn[line]) draw(2 * line);
  }
  return chains;
}

Path Strokes::joined() const {
  Path path;
  for (Path& chain : chains()) {
    // Each chain is reduced by itself, before it is appended, so the enabling and the reduction
    // touch no other chain.
    geometry::enableAll(chain);
    geometry::reduceNodes(chain, tolerance);
    geometry::enableAll(chain, false);
    path.append(chain);
  }
  return path;
}

Path Strokes::joinedToCurves(double tolerance) const {
  Path path;
  for (const Path& chain : chains())
    path.append(curvesThrough(chain.points, chain.types.front().isClosed(), tolerance));
  return path;
}

}  // namespace import3d

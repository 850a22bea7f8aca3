#include "tools/base/RoundBodies.h"

#include <algorithm>

#include "document/EffectGroups.h"
#include "document/Pick.h"
#include "document/PointSharing.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "tools/base/HeldPoints.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

/// The shape of an extruded body, or one of its sides.
struct Piece {
  const document::Node& node;
  const document::Node& shape;
  /// From the shape to the foot of the body.
  RealPoint depth;
};

std::vector<Piece> piecesAround(const document::Version& version, Point place, double within) {
  std::vector<Piece> pieces;
  const document::Node* const page = activePage(version);
  if (!page) return pieces;
  for (const document::Node* const each :
       document::drawnAround(version, *page, RealPoint(place), within)) {
    const document::Node* const body = document::bodyAround(version, *each);
    if (!body || !each->path) continue;
    pieces.push_back({*each, *version.find(document::controlsOf(*body).front()),
                      wayOf(document::effectOf(*body))});
  }
  return pieces;
}

/// A line from the shape to the foot, or back, between two round corners.
struct SeenEdge {
  RealPoint start, end;
  /// From there to where the sides would meet.
  RealPoint toCorner;
};

std::vector<SeenEdge> seenEdgesOf(const Piece& piece) {
  std::vector<geometry::Segment> lines, curves;
  for (const geometry::Segment& side : sidesOf(piece.node))
    (side.isLine ? lines : curves).push_back(side);
  const auto isRoundAt = [&](RealPoint place) {
    return std::ranges::any_of(curves, [&](const geometry::Segment& curve) {
      return document::isSamePlace(curve.start, place) || document::isSamePlace(curve.end, place);
    });
  };
  std::vector<SeenEdge> edges;
  for (const geometry::Segment& line : lines) {
    const RealPoint along = line.end - line.start;
    const bool leadsDown = document::isSamePlace(along, piece.depth);
    const bool isDeep = leadsDown || document::isSamePlace(along * -1, piece.depth);
    if (!isDeep || !isRoundAt(line.start) || !isRoundAt(line.end)) continue;
    const RealPoint onShape = leadsDown ? line.start : line.end;
    const auto corner = document::roundCornerAt(piece.shape, onShape);
    const RealPoint toCorner = corner ? corner->point.place - onShape : RealPoint();
    edges.push_back({line.start, line.end, toCorner});
    edges.push_back({line.end, line.start, toCorner});
  }
  return edges;
}

/// The corner on whose arc an end lies, at the shape or at the foot.
std::optional<End> cornerAt(const document::Version& version, const Piece& piece, const End& end,
                            double within) {
  // Where the edges of two bodies cross, it can be either of them.
  if (end.point != document::snapIndex::none &&
      document::shapeOfBody(version, end.object) != piece.shape.id)
    return std::nullopt;
  for (const RealPoint way : {RealPoint(), piece.depth}) {
    const RealPoint place = RealPoint(end.place) - way;
    const auto corner = document::roundCornerAt(piece.shape, place);
    if (!corner) continue;
    const auto& [point, arc] = *corner;
    const bool isEndOfArc =
        document::isSamePlace(arc.start, place) || document::isSamePlace(arc.end, place);
    // Where a body is seen to end, even larger arcs look like a corner.
    const bool isSeenToEnd =
        cross(piece.depth, arc.tangent(0)) * cross(piece.depth, arc.tangent(1)) < 0;
    const double besideMiddle = isSeenToEnd ? 2 * within : within;
    const bool isBeside =
        length(point.place - place) < within || length(arc.at(0.5) - place) < besideMiddle;
    if (isEndOfArc && !isBeside) continue;
    const Point there = rounded(point.place + way);
    return way == RealPoint() ? End{there, piece.shape.id, point.index} : End{there, piece.node.id};
  }
  return std::nullopt;
}

/// Between the lower sides, where nothing is seen.
std::optional<End> cornerBeside(const document::Version& version, const Piece& piece,
                                const End& end, double within) {
  const auto isOnPiece = [&](RealPoint place) {
    return document::runsThrough(piece.node, place + piece.depth);
  };
  for (const document::HiddenPlace& each : document::hiddenPlacesNear(
           version, piece.shape, RealPoint(end.place) - piece.depth, within)) {
    if (each.kind == document::SnapKind::node &&
        (isOnPiece(each.arcStart) || isOnPiece(each.arcEnd)))
      return End{rounded(each.place + piece.depth), piece.node.id};
  }
  return std::nullopt;
}

}  // namespace

bool layOnSeenEdge(const document::Version& version, std::span<End> ends, double within) {
  const End first = ends.front(), last = ends.back();
  double least = within;
  for (const Piece& piece : piecesAround(version, first.place, within)) {
    const auto distanceTo = [&](RealPoint place, const End& end) {
      const RealPoint held(end.place);
      const double distance = length(place - held);
      // The edge of a thin lid lies right beside that of its box.
      const bool isOnBody = distance <= document::samePlace || !end.isTied() ||
                            document::shapeOfBody(version, end.object) == piece.shape.id ||
                            runsThrough(piece.shape, held) || runsThrough(piece.node, held);
      return isOnBody ? distance : HUGE_VAL;
    };
    for (const SeenEdge& edge : seenEdgesOf(piece)) {
      for (const RealPoint aside : {RealPoint(), edge.toCorner}) {
        const double distance =
            std::max(distanceTo(edge.start + aside, first), distanceTo(edge.end + aside, last));
        if (distance >= least) continue;
        least = distance;
        ends.front() = endOn(version, piece.node, {rounded(edge.start)});
        ends.back() = endOn(version, piece.node, {rounded(edge.end)});
      }
    }
  }
  return least < within;
}

void layOnRoundCorners(const document::Version& version, std::span<End> ends, double within) {
  for (End& end : ends) {
    std::optional<End> corner;
    for (const Piece& piece : piecesAround(version, end.place, document::samePlace))
      if (!corner) corner = cornerAt(version, piece, end, within);
    if (!corner && end.point == document::snapIndex::none) {
      for (const Piece& piece : piecesAround(version, end.place, 8 * within))
        if (!corner) corner = cornerBeside(version, piece, end, 2 * within);
    }
    if (corner) end = *corner;
  }
}

}  // namespace tools

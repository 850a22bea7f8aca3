/*
 * Moves the ends of a dimension from where they were clicked to the places on an extruded body
 * from which a size is measured. The helpers gather the drawn pieces of bodies near a place, find
 * the straight edges that run from shape to foot, and work out the round side or corner an end
 * belongs to. The lay functions then overwrite the ends in the caller's span and leave them alone
 * where nothing fits. Places are on the page; the inverse of a plane is used where directions or
 * circles are judged lying flat.
 */
#include "tools/base/RoundBodies.h"

#include <algorithm>
#include <ranges>

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Pick.h"
#include "document/PointSharing.h"
#include "document/SharedPlane.h"
#include "document/Standing.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/Rims.h"
#include "tools/base/HeldPoints.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

/// The shape of an extruded body, or one of its sides.
struct Piece {
  // Both refer into the version that was searched, so a piece must not outlive it.
  const document::Node& node;
  const document::Node& shape;
  /// From the shape to the foot of the body.
  RealPoint depth;
};

// Keeps the order of drawnAround(), which roundSideOf() walks backwards to meet the front one
// first. One body can give several pieces. Empty without an active page.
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

// An edge is a straight side that equals the depth, either way round, and meets a curve at both
// ends. With a depth of (0, -30), a line from (10, 0) to (10, -30) leads down and its reverse
// leads up; both have their end on the shape at (10, 0).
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
    // Entered in both directions, so that a caller's first end can match either end of the edge,
    // and roundSideOf() can pick the one that leads to the foot.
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
  // The shape is tried first. For the foot the end is moved back by the depth, so that both cases
  // are looked up on the shape.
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
    // Opposite signs above mean that somewhere on the arc its tangent runs along the depth. Only
    // the reach to the middle of the arc is doubled then, not that to the corner.
    const double besideMiddle = isSeenToEnd ? 2 * within : within;
    const bool isBeside =
        length(point.place - place) < within || length(arc.at(0.5) - place) < besideMiddle;
    // The end of an arc may also be meant as it is. It stands for the corner only if that or the
    // middle of the arc is near, while a place further along the arc counts at any distance.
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

/// A place on the line along which a round body is seen to end.
struct RoundSide {
  Piece piece;
  /// Of the shape, and from that to the place.
  document::Rim rim;
  // Zero at the shape, the whole depth at the foot.
  RealPoint along;

  /// On which side of the axis something lies.
  double besideAxis(RealPoint place) const { return cross(piece.depth, place - rim.middle); }
};

// Looks for an edge that starts where a curved side of the shape runs along the depth, as there a
// round surface turns out of sight. The first match from the front wins. Empty if no edge is near
// enough, a round corner lies there or the curve has no middle.
std::optional<RoundSide> roundSideOf(const document::Version& version, const End& end,
                                     double within) {
  // A rod fills its bore: the front one is seen.
  const std::vector<Piece> pieces = piecesAround(version, end.place, within);
  for (const Piece& piece : std::views::reverse(pieces)) {
    const bool isHeld = document::shapeOfBody(version, end.object) == piece.shape.id,
               isPoint = end.point != document::snapIndex::none;
    for (const SeenEdge& edge : seenEdgesOf(piece)) {
      const auto line = geometry::Segment::line(edge.start, edge.end);
      const RealPoint place = line.nearest(RealPoint(end.place)).point;
      // A corner may be seen in line with it, as the rim of a flange is with the bore in that.
      const bool isAtEnd =
          document::isSamePlace(place, edge.start) || document::isSamePlace(place, edge.end);
      // An end that holds a point counts only at an end of the edge, one without a point anywhere
      // along it.
      if (isPoint && !isAtEnd) continue;
      // The wide reach is only for an end that is held by this very body without a point; others
      // have to lie on the edge. The second test drops edges that lead from foot to shape, so from
      // here on edge.start lies on the shape.
      if (length(place - end.place) > (isHeld && !isPoint ? within : document::samePlace) ||
          !document::isSamePlace(edge.end - edge.start, piece.depth))
        continue;
      const auto arc = document::sideThrough(piece.shape, edge.start);
      if (!arc || !isAlong(arc->tangent(arc->nearest(edge.start).t), piece.depth) ||
          document::roundCornerAt(piece.shape, edge.start))
        continue;
      const auto rim = document::rimOf(*arc);
      if (rim && rim->hasMiddle) return RoundSide{piece, *rim, place - edge.start};
    }
  }
  return std::nullopt;
}

/// The rim of what covers a rod from there on, if it lies about the axis of that, as a gear does.
std::optional<HeldRim> shoulderAt(const document::Version& version, const RoundSide& side,
                                  const End& end) {
  const document::Node& rod = side.piece.shape;
  for (const Piece& piece : piecesAround(version, end.place, document::samePlace)) {
    if (piece.shape.id == rod.id || !isAlong(piece.depth, side.piece.depth)) continue;
    // No point is given, so that rimsAt() looks at both ends of the body. If the middles lie apart
    // along the depth, both share an axis.
    for (const HeldRim& rim :
         rimsAt(version, piece.shape, document::snapIndex::none, RealPoint(end.place)))
      if (isAlong(rim.middle - side.rim.middle, side.piece.depth)) return rim;
  }
  return std::nullopt;
}

/// Whether a body lies between two ends, and nothing else.
bool isBetween(const document::Version& version, const RoundSide& side, const End& end,
               const End& other, double within) {
  const auto there = roundSideOf(version, other, within);
  const document::NodeId shape =
      there ? there->piece.shape.id : document::shapeOfBody(version, other.object);
  // Opposite signs mean that the axis runs between the ends: 9 and -9 give -81. Two ends on the
  // same side give a positive product, and one on the axis gives zero.
  return shape == side.piece.shape.id &&
         side.besideAxis(RealPoint(end.place)) * side.besideAxis(RealPoint(other.place)) < 0;
}

/// Who measures between the sides of two columns on the plane on which these stand means the gap,
/// along the line between their middles. Where they are seen behind one another he means the sides
/// themselves. Tells whether that is measured.
bool layBetweenColumns(const document::Version& version, const Matrix& plane, std::span<End> ends,
                       double within) {
  // Each refusal comes before the ends are written, so they change together or not at all.
  const std::array sides{roundSideOf(version, ends.front(), within),
                         roundSideOf(version, ends.back(), within)};
  if (!sides[0] || !sides[1] || sides[0]->piece.shape.id == sides[1]->piece.shape.id) return false;
  const auto standing = document::standingOn(version, plane);
  for (const auto& side : sides)
    if (!isAlong(side->piece.depth, standing->way(1))) return false;
  // Takes the level of the shape off, so that columns standing at different heights are compared
  // on the same ground.
  const auto footOf = [&](const RoundSide& side) {
    return side.rim.middle - standing->way(standing->of(side.piece.shape).level);
  };
  const RealPoint way = footOf(*sides[1]) - footOf(*sides[0]);
  const Matrix flat = plane.inverted();
  std::array<End, 2> laid;
  for (std::size_t i = 0; i < sides.size(); ++i) {
    const auto& [piece, rim, along] = *sides[i];
    const RealPoint seen = (i == 0 ? ends.front() : ends.back()).place - along - rim.middle,
                    ahead = unitOrRight(flat.mapVector(way)),
                    aside = unitOrRight(flat.mapVector(seen));
    // Both have the length one, so this is the cosine of the angle between them. Below 0.1 the
    // clicked side is more than about 84 degrees off the line between the columns.
    if (std::abs(dot(ahead, aside)) < 0.1) return false;
    // The side that was clicked is kept. From the second column `way` leads away from the first,
    // so a click that faces the first gives a negative product and turns the direction round.
    const RealPoint outermost = rim.towards(dot(ahead, aside) < 0 ? way * -1 : way);
    const document::Node* const lid = lidOf(version, *bodyOf(version, piece.shape));
    laid[i] = lid ? End{rounded(outermost + wayToTop(version, piece.shape)), lid->id}
                  : End{rounded(outermost), piece.shape.id};
    laid[i].isFoot = true;
  }
  ends.front() = laid[0];
  ends.back() = laid[1];
  return true;
}

}  // namespace

// Tests the place against each curved side of the shape, at one end of the body or both. The far
// end is the same curve moved by the depth, so the place is moved back instead. Without a body
// only the shape itself is tested.
std::vector<HeldRim> rimsAt(const document::Version& version, const document::Node& part, int point,
                            RealPoint place) {
  const document::Node& shape = document::shapeOfBody(version, part);
  const document::Node* const body = bodyOf(version, shape);
  const document::Node* const lid = body ? lidOf(version, *body) : nullptr;
  const RealPoint depth = body ? wayOf(document::effectOf(*body)) : RealPoint();
  std::vector<RealPoint> ways{{}};
  // A lid lies at the far end only, and a point held on the shape itself means the near one.
  // Otherwise both ends of a body come into question.
  if (body && isLid(version, part))
    ways = {depth};
  else if (body && (&part != &shape || point == document::snapIndex::none))
    ways.push_back(depth);
  std::vector<HeldRim> rims;
  for (const geometry::Segment& side : sidesOf(shape)) {
    if (side.isLine) continue;
    for (const RealPoint way : ways) {
      const RealPoint there = place - way;
      // The hull is a quick test ahead of the search. Without growing it, a place within the
      // tolerance but just outside a curve would be lost.
      if (!side.hull().grown(document::samePlace).contains(there) ||
          !document::isSamePlace(side.nearest(there).point, there))
        continue;
      auto rim = document::rimOf(side);
      if (!rim || !rim->hasMiddle) continue;
      rim->middle = rim->middle + way;
      rims.push_back({*rim, lid && way != RealPoint() ? lid->id : shape.id});
    }
  }
  return rims;
}

// The first circle is kept until a later one has its middle right across from the place; of
// several such the last stays. Empty if none is a circle on the plane.
std::optional<HeldRim> rimRightAcross(const std::vector<HeldRim>& rims, RealPoint place,
                                      const Matrix& plane, RealPoint across) {
  const Matrix flat = plane.inverted();
  std::optional<HeldRim> found;
  for (const HeldRim& rim : rims)
    if (rim.isCircleIn(flat) && (!found || isAlong(place - rim.middle, across))) found = rim;
  return found;
}

bool layOnSeenEdge(const document::Version& version, std::span<End> ends, double within) {
  // Copies, because the ends are overwritten as soon as an edge fits, and further edges must still
  // be compared with what was clicked.
  const End first = ends.front(), last = ends.back();
  double least = within;
  for (const Piece& piece : piecesAround(version, first.place, within)) {
    // An end that is tied to another body counts only if it lies on this one. Otherwise its
    // distance is infinite, and no edge can win with it.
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
        // The worse of the two ends decides. With a reach of 5, distances of 1 and 4 count as 4
        // and fit, while 1 and 6 do not.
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
    // Only an end without a point may mean empty space. Pieces are sought in a wide circle, as
    // none may be drawn right there, but the corner is sought within twice the reach.
    if (!corner && end.point == document::snapIndex::none) {
      for (const Piece& piece : piecesAround(version, end.place, 8 * within))
        if (!corner) corner = cornerBeside(version, piece, end, 2 * within);
    }
    if (corner) end = *corner;
  }
}

bool layOnRoundSides(const document::Version& version, document::DimensionRecipe::Kind kind,
                     std::span<End> ends, std::span<End> pointed, double within) {
  using Kind = document::DimensionRecipe::Kind;
  const CDrawingProfile& profile = version.data().drawingProfile;
  const auto inUse = planeInUse(version);
  const Matrix plane = profile.matrixOf(inUse);
  // Who draws flat measures the picture, unless that is the front.
  if (inUse == EDrawingPlane::flat && plane != profile.matrixOf(EDrawingPlane::xy)) return false;
  const RealPoint x = plane.mapVector({1, 0}), y = plane.mapVector({0, 1});
  if (kind == Kind::slanted && layBetweenColumns(version, plane, ends, within)) return true;
  // These have to be elements of `ends`, not copies: the address tells below which end is the
  // other one.
  for (End& end : pointed) {
    const auto side = roundSideOf(version, end, within);
    if (!side) continue;
    const RealPoint axis = side->piece.depth;
    const bool isAlongX = isAlong(axis, x), isAlongY = isAlong(axis, y);
    if (kind == Kind::slanted && !isAlongX && !isAlongY) continue;
    // Across a body along x is y, and the other way round. One that lies along neither is measured
    // in the direction of the dimension.
    const RealPoint across = isAlongX || (!isAlongY && kind == Kind::vertical) ? y : x;
    // Both cross products are taken with the axis. If `across` gives 20 and the end -9, the
    // product is negative: the end lies on the opposite side, and `across` is turned round.
    const bool isBehind = side->besideAxis(RealPoint(end.place)) * cross(axis, across) < 0;
    const RealPoint outermost = side->rim.towards(isBehind ? across * -1 : across);
    // How thick a body is, is measured at its end, where it has points, however askew that was
    // clicked.
    const End& other = &end == &ends.front() ? ends.back() : ends.front();
    // Tells thickness from length. A horizontal or vertical dimension measures the thickness
    // unless the body runs along it, a slanted one if this end holds no point and just this body
    // lies between the ends.
    const bool isAcross = kind == Kind::slanted ? end.point == document::snapIndex::none &&
                                                      isBetween(version, *side, end, other, within)
                                                : !(kind == Kind::horizontal ? isAlongX : isAlongY);
    const auto shoulder = isAcross ? std::nullopt : shoulderAt(version, *side, end);
    if (shoulder) {
      // Moves the outermost place of the rod along its axis to the shoulder. The end keeps the
      // radius of the rod but belongs to the part that covers it.
      end = {rounded(outermost + (shoulder->middle - side->rim.middle)), shoulder->part};
      end.isFoot = true;
      continue;
    }
    // A thickness is taken at the top of the body, a length where the end was found along the
    // edge.
    const RealPoint along = isAcross ? wayToTop(version, side->piece.shape) : side->along;
    const document::Node& shape = side->piece.shape;
    const document::Node* const lid = lidOf(version, *bodyOf(version, shape));
    const bool isOnLid = lid && document::isSamePlace(along, wayToTop(version, shape));
    end = {rounded(outermost + along), isOnLid ? lid->id : shape.id};
    end.isFoot = true;
  }
  return false;
}

void layOnRims(const document::Version& version, document::DimensionRecipe::Kind kind,
               std::span<End> ends) {
  using Kind = document::DimensionRecipe::Kind;
  // Both ends need their object in this version, because rimOn() looks it up without a further
  // test.
  const bool isTied = ends.front().isTiedIn(version) && ends.back().isTiedIn(version);
  if (!isTied || (kind != Kind::horizontal && kind != Kind::vertical)) return;
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix plane = profile.matrixOf(planeInUse(version));
  const RealPoint x = plane.mapVector({1, 0}), y = plane.mapVector({0, 1});
  const auto [axis, across] = kind == Kind::horizontal ? std::pair(x, y) : std::pair(y, x);
  const auto rimOn = [&, axis = axis, across = across](const End& end, const Matrix& face) {
    const document::Node &part = *version.find(end.object), &shape = shapeOfBody(version, part);
    const RealPoint place(end.place);
    return bodyOf(version, part) && isAlong(wayToFarEnd(version, shape), axis) && rimAround(shape)
               ? rimRightAcross(rimsAt(version, part, end.point, place), place, face, across)
               : std::nullopt;
  };
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix face = profile.matrixOf(each);
    const auto first = rimOn(ends.front(), face), last = rimOn(ends.back(), face);
    // Zero stands for a missing rim too, so that the next test drops both cases.
    const RealPoint along = first && last ? last->middle - first->middle : RealPoint();
    if (document::isSamePlace(along, {}) || !isAlong(along, axis)) continue;
    // What the ends differ by beyond the way between the middles. If that is nothing, or lies
    // right across, it adds nothing to the measured length and the ends stay.
    const RealPoint aside = RealPoint(ends.back().place) - ends.front().place - along;
    if (document::isSamePlace(aside, {}) || isAlong(aside, across)) return;
    // On the same side, or the line from one of them would run across the shaft. Above or before
    // the axis they lie on none: the lower one of the page is in sight.
    const Matrix flat = face.inverted();
    const RealPoint beside =
        ends.front().place - first->middle + (ends.back().place - last->middle);
    const double side = dot(flat.mapVector(beside), flat.mapVector(across));
    const bool isOnNone = std::abs(side) < document::samePlace * length(flat.mapVector(across));
    // Offsets of 8 and -3 along `across` add up to 5, so both ends go to its side. If they cancel
    // out, the direction that leads down the page is taken.
    const RealPoint out = (isOnNone ? across.y < 0 : side > 0) ? across : across * -1;
    for (const auto& [end, rim] : {std::pair(&ends.front(), &*first), {&ends.back(), &*last}}) {
      const Point outermost = rounded(rim->towards(out));
      // Prefers what endOn() can tie to there; failing that, the end keeps the place and names
      // just the part.
      const End there = endOn(version, *version.find(rim->part), {outermost});
      *end = there.isTied() ? there : End{outermost, rim->part};
      end->isFoot = true;
    }
    return;
  }
}

}  // namespace tools

#include "document/StandingBodies.h"

#include <ranges>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/Symbols.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Hits.h"

namespace document {

bool goOnStanding(const Version& version, const std::vector<NodeId>& nodes,
                  const MeasuringGround& ground) {
  if (ground.isPage()) return false;
  if (!ground.plane().IsIdentity()) return true;
  int bodies = 0, lids = 0;
  for (const Node* const piece : piecesOf(version, withSources(version, nodes), {})) {
    const Node* const body = bodyAround(version, *piece) ? nullptr : bodyOf(version, *piece);
    if (!body) continue;
    ++bodies;
    if (lidOf(version, *body)) ++lids;
  }
  return bodies == 1 || (bodies > 0 && lids == bodies);
}

/// Places on a part. Others touch it at its outline.
static std::vector<RealPoint> placesOn(const Version& version, const Node& part) {
  const RealPoint middle = version.box(part).centre();
  std::vector<RealPoint> places{middle};
  if (!part.path) return places;
  for (const Point node : part.path->points)
    places.push_back(middle + (part.transformation.map(RealPoint(node)) - middle) * 0.9);
  return places;
}

Heights heightsOf(const Draft& draft, const std::vector<NodeId>& nodes,
                  std::optional<Point> centre) {
  Heights heights;
  // A picture stays together as it is.
  if (!draft.planeOfMoves()) return heights;
  const Version& version = draft.version();
  Heights tops;
  const auto heightAt = [&](const Node* page, Rect room, const std::vector<RealPoint>& places) {
    if (!page || tops.empty()) return RealPoint();
    for (const Node* const each : version.drawn(*page, room) | std::views::reverse) {
      const auto top = tops.find(each->id);
      if (top == tops.end()) continue;
      const Matrix inPath = each->transformation.inverted();
      for (const RealPoint place : places)
        if (runsThrough(*each, place) || geometry::isInFill(*each->path, inPath.map(place)))
          return top->second;
    }
    return RealPoint();
  };
  for (const Node* const piece :
       piecesOf(version, inStackingOrder(version, withBodies(version, nodes)), {})) {
    if (symbolAround(version, *piece) || isPartOfDimension(version, *piece)) continue;
    if (isLid(version, *piece)) {
      const Node& shape = *version.find(shapeOfBody(version, piece->id));
      tops[piece->id] = heights[shape.id] + wayToTop(version, shape);
    } else if (!bodyAround(version, *piece)) {
      heights[piece->id] =
          heightAt(version.pageOf(*piece), version.box(*piece), placesOn(version, *piece));
    }
  }
  if (tops.empty()) return {};
  const Node* const page = version.pageOf(*version.find(nodes.front()));
  const RealPoint ofCentre =
      centre ? heightAt(page, Rect::between(*centre, *centre), {RealPoint(*centre)}) : RealPoint();
  for (auto& [id, height] : heights) height = height - ofCentre;
  return heights;
}

void holdTogether(Draft& draft, const Heights& heights, const Matrix& change) {
  for (const auto& [id, height] : heights) {
    const RealPoint way = height * change.meanScale() - change.mapVector(height);
    if (!isSamePlace(way, {})) draft.transform(id, Matrix::translation(way.x, way.y));
  }
}

}  // namespace document

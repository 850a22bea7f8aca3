#include "document/StandingBodies.h"

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/Symbols.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Areas.h"
#include "geometry/Shapes.h"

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

geometry::Path footprintOf(const Version& version, const Node& part) {
  const Rect box = version.box(part);
  geometry::Path footprint = geometry::rectangle(box);
  if (part.path) {
    footprint = *part.path;
    footprint.transform(part.transformation);
  }
  footprint.transform(Matrix::scaling(0.999, 0.999, box.centre()));
  return footprint;
}

Heights heightsOf(const Draft& draft, const std::vector<NodeId>& nodes,
                  std::optional<Point> centre) {
  Heights heights;
  // A picture stays together as it is.
  if (!draft.planeOfMoves()) return heights;
  const Version& version = draft.version();
  Heights tops;
  // What juts out over several, as a board over two rails, lies on the highest.
  const auto heightAt = [&](const Node* page, const geometry::Path& footprint) {
    RealPoint height;
    if (!page) return height;
    for (const Node* const each : version.drawn(*page, footprint.pointBox())) {
      const auto top = tops.find(each->id);
      if (top == tops.end() || length(top->second) <= length(height)) continue;
      geometry::Path area = *each->path;
      area.transform(each->transformation);
      if (!geometry::intersect(footprint, area).isEmpty()) height = top->second;
    }
    return height;
  };
  for (const Node* const piece :
       piecesOf(version, inStackingOrder(version, withBodies(version, nodes)), {})) {
    if (symbolAround(version, *piece) || isPartOfDimension(version, *piece)) continue;
    if (isLid(version, *piece)) {
      const Node& shape = *version.find(shapeOfBody(version, piece->id));
      tops[piece->id] = heights[shape.id] + wayToTop(version, shape);
    } else if (!bodyAround(version, *piece)) {
      heights[piece->id] = tops.empty()
                               ? RealPoint()
                               : heightAt(version.pageOf(*piece), footprintOf(version, *piece));
    }
  }
  if (tops.empty()) return {};
  const Node* const page = version.pageOf(*version.find(nodes.front()));
  const auto around = [](Point place) {
    return geometry::rectangle(Rect::between(place, place).grown(samePlace));
  };
  const RealPoint ofCentre = centre ? heightAt(page, around(*centre)) : RealPoint();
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

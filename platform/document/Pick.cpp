#include "document/Pick.h"

#include <algorithm>
#include <ranges>

#include "fills/Fill.h"
#include "fills/Outline.h"
#include "geometry/Hits.h"

namespace document {

namespace {

bool isOnLockedLayer(const Version& version, const Node& node) {
  const Node* layer = version.layerOf(node);
  return layer && layer->flags.locked;
}

/// Text and pictures are hit anywhere in their box, since their insides are no paths.
bool isSolid(const Node& node) {
  return node.pathType == PathType::bitmap || node.pathType == PathType::artisticText ||
         node.pathType == PathType::paragraphText || (node.fill && !node.fill->isNone());
}

bool isHit(const Version& version, const Node& node, Point place, double within) {
  if (!version.paintedBox(node).grown(within).contains(place)) return false;
  if (!node.path || !node.transformation.isInvertible()) return isSolid(node);
  const RealPoint inPath = node.transformation.inverted().map(RealPoint(place));
  if (isSolid(node) && geometry::isInFill(*node.path, inPath)) return true;
  const double ink = node.outline ? node.outline->width / 2.0 : 0;
  const double scale = node.transformation.meanScale();
  const double reach = (within + ink) / (scale > 0 ? scale : 1);
  return geometry::nearestPlace(*node.path, inPath, reach).has_value();
}

}  // namespace

const Node* objectAt(const Version& version, const Node& page, Point place, double within) {
  const Rect around = Rect{place.x, place.y, place.x, place.y}.grown(within);
  for (const Node* node : version.drawn(page, around) | std::views::reverse) {
    if (isHit(version, *node, place, within) && !isOnLockedLayer(version, *node)) return node;
  }
  return nullptr;
}

const Node& outermost(const Version& version, const Node& object) {
  const Node* node = &object;
  for (const Node* parent = version.parent(*node); parent && !isStructural(parent->treeNodeType);
       parent = version.parent(*node)) {
    node = parent;
  }
  return *node;
}

std::vector<const Node*> objectsInside(const Version& version, const Node& page, const Rect& area) {
  std::vector<const Node*> result;
  const Node* last = nullptr;
  for (const Node* node : version.drawn(page, area)) {
    const Node& whole = outermost(version, *node);
    // The members of a group come one after the other.
    if (&whole == last) continue;
    last = &whole;
    if (area.contains(version.box(whole)) && !isOnLockedLayer(version, whole)) {
      result.push_back(&whole);
    }
  }
  return result;
}

}  // namespace document

#include "document/Pick.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <ranges>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/EmbeddedFiles.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/snapping/ObjectPoints.h"
#include "fills/Fill.h"
#include "fills/Lens.h"
#include "fills/Outline.h"
#include "fills/Relaying.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"
#include "raster/Image.h"
#include "text/Layout.h"

namespace document {

namespace {

/// Text and controls of forms are hit anywhere in their box, and a picture wherever it shows
/// something, since their insides are no paths. A lens shows something all over.
bool isSolid(const Node& node) {
  switch (node.pathType) {
    case PathType::bitmap:
    case PathType::artisticText:
    case PathType::paragraphText:
    case PathType::formObject:
    case PathType::activeObject:
    case PathType::embedded:
    case PathType::object3D:
    case PathType::chart:
    case PathType::sound:
      return true;
    default:
      return (node.fill && !node.fill->isNone()) || (node.details && node.details->lens);
  }
}

/// Whether a picture shows anything at a place in the coordinates of its path, or not far from it.
bool isSeen(const Details& details, RealPoint place, double reach) {
  const raster::Image* const alpha = details.image ? details.image->alpha() : nullptr;
  const Rect& box = details.imageBox;
  if (!alpha || box.width() <= 0 || box.height() <= 0) return true;
  constexpr int faintest = 8;
  constexpr int mostSteps = 8;
  const double across = alpha->width() / double(box.width());
  const double down = alpha->height() / double(box.height());
  const double x = (place.x - box.left) * across, y = (box.top - place.y) * down;
  const auto look = [&](int i, int j) {
    const int column = int(std::floor(x + reach * across * i / mostSteps));
    const int row = int(std::floor(y + reach * down * j / mostSteps));
    return alpha->area().contains({column, row}) && alpha->row(row)[column] >= faintest;
  };
  for (int i = -mostSteps; i <= mostSteps; ++i) {
    for (int j = -mostSteps; j <= mostSteps; ++j) {
      if (look(i, j)) return true;
    }
  }
  return false;
}

/// On the page, from its outline.
bool isOnEdge(const Node& node, Point place, double within) {
  return node.path &&
         geometry::nearestPlace(*node.path, place, within, node.transformation).has_value();
}

enum class Hit {
  none,
  /// An edge or a line is near.
  beside,
  /// Its fill or its ink lies there.
  under
};

Hit hitOn(const Version& version, const Node& node, Point place, double within) {
  if (!version.paintedBox(node).grown(within).contains(place)) return Hit::none;
  if (!node.path || !node.transformation.isInvertible()) {
    // Around framed words there is more room to paint in than they need.
    const bool isThere = isSolid(node) && version.box(node).grown(within).contains(place);
    return isThere ? Hit::under : Hit::none;
  }
  const RealPoint inPath = node.transformation.inverted().map(RealPoint(place));
  const double ink = fills::widthOnPage(node.outline, node.transformation) / 2;
  const double reach = within + ink;
  const bool isPicture = node.pathType == PathType::bitmap && node.details;
  // Who points at a text or an icon need not meet its letters.
  const bool isSeenThere = !isPicture || isEmbeddedFile(node) ||
                           isSeen(*node.details, inPath, reach / node.transformation.meanScale());
  if (isSolid(node) && isSeenThere && geometry::isInFill(*node.path, inPath)) return Hit::under;
  // The border of a picture is nothing that could be seen either.
  if (!isSeenThere && (!node.outline || node.outline->isNone())) return Hit::none;
  const auto nearest = geometry::nearestPlace(*node.path, place, reach, node.transformation);
  if (!nearest) return Hit::none;
  // A hand misses by a pixel or so.
  return nearest->distance <= ink + within / 4 ? Hit::under : Hit::beside;
}

/// Whether lines are seen from a place in most directions. Those of a part end where another one
/// hides it.
bool surround(const std::vector<const Node*>& lines, RealPoint place) {
  constexpr int fewest = 20, stepsOfCurve = 8;
  struct Direction {
    RealPoint way;
    bool isMet = false;
  };
  std::array<Direction, 32> all;
  for (std::size_t i = 0; i < all.size(); ++i) {
    const double angle = (double(i) + 0.5) * 2 * std::numbers::pi / double(all.size());
    all[i].way = {std::cos(angle), std::sin(angle)};
  }
  const auto meet = [&](RealPoint from, RealPoint to) {
    for (auto& [way, isMet] : all) {
      const double left = cross(way, from), right = cross(way, to);
      if ((left < 0) != (right < 0))
        isMet |= dot(way, from + (to - from) * (left / (left - right))) > 0;
    }
  };
  for (const Node* const line : lines)
    for (const geometry::SegmentPlace each : segmentsOf(*line->path)) {
      const geometry::Segment segment = each.segment().mapped(line->transformation);
      const int steps = segment.isLine ? 1 : stepsOfCurve;
      for (int i = 0; i < steps; ++i)
        meet(segment.at(double(i) / steps) - place, segment.at((i + 1.0) / steps) - place);
    }
  return std::ranges::count(all, true, &Direction::isMet) >= fewest;
}

struct Found {
  const Node* node;
  Hit hit;
};

/// That which words fill, where none of their letters lies; null for anything else.
const Node* shapeBetweenLetters(const Version& version, const Node& words, Point place) {
  const Node* const shape = version.find(shapeFilledBy(words));
  if (!shape || !words.transformation.isInvertible()) return nullptr;
  const RealPoint inFrame = words.transformation.inverted().map(RealPoint(place));
  return words.details->layout->isOnText(words.details->frame, inFrame) ? nullptr : shape;
}

}  // namespace

bool isMeantBefore(const Version& version, const Node& other, const Node& words, Point place) {
  const Node* const shape = shapeBetweenLetters(version, words, place);
  if (!shape || version.pageOf(other) != version.pageOf(*shape)) return false;
  const Node* const othersShape = shapeBetweenLetters(version, other, place);
  const Node& lying = othersShape ? *othersShape : other;
  const Rect &own = version.box(*shape), &others = version.box(lying);
  if (others.contains(own)) return false;
  const bool isSeenInside = !isSolid(*shape) && own.contains(others);
  return isSeenInside || version.isBehind(*shape, lying);
}

const Node& seenAt(const Version& version, const Node& object, Point place) {
  const Node* const shape = shapeBetweenLetters(version, object, place);
  const bool isSeen = shape && ((shape->fill && !shape->fill->isNone()) ||
                                (shape->outline && !shape->outline->isNone()));
  return isSeen ? *shape : object;
}

bool isSeenThrough(const Version& version, const Node& object) {
  if (object.details && object.details->lens) return true;
  for (const Node* at = &object; at && !isStructural(at->treeNodeType); at = version.parent(*at)) {
    const auto* const clear = at->details ? at->details->transparency.get() : nullptr;
    const bool isFilled =
        at == &object && clear && clear->part == fills::Transparency::Part::outline;
    if (clear && clear->isClear() && !isFilled) return true;
  }
  return false;
}

bool covers(const Version& version, const Node& object, Point place) {
  if (!isSolid(object) || isSeenThrough(version, object)) return false;
  if (!object.path || !object.transformation.isInvertible())
    return version.box(object).contains(place);
  return geometry::isInFill(*object.path, object.transformation.inverted().map(RealPoint(place)));
}

NodeId openContents(const Version& version) {
  return version.data().openContainers.empty() ? noNode : placeInUse(version);
}

const Node* layerInUse(const Version& version, const Node& node) {
  const Node* const layer = version.layerOf(node);
  return layer && layer->parent == masterPage
             ? layerOnPage(version, *version.find(version.data().activePage), layer->id)
             : layer;
}

std::vector<const Node*> editableObjects(const Version& version) {
  std::vector<const Node*> objects;
  const auto take = [&](const Node& object) {
    if (isFree(version, object, toClick)) objects.push_back(&object);
  };
  if (!version.data().openContainers.empty()) {
    version.forEachChild(*version.find(placeInUse(version)), take);
    return objects;
  }
  version.forEachChild(*version.find(version.data().activePage), [&](const Node& layer) {
    if (!isFree(version, layer, toClick)) return;
    for (const Node* const object : objectsOfLayer(version, layer)) take(*object);
  });
  return objects;
}

bool isLeftToAllPages(const Version& version, const Node& object) {
  const DocumentData& data = version.data();
  if (!data.openContainers.empty() || version.find(data.activeLayer)->flags.master) return false;
  const Node* const layer = version.layerOf(object);
  return layer && layer->parent == masterPage && isOrdinaryLayer(*layer);
}

std::vector<const Node*> objectsAt(const Version& version, const Node& page, Point place,
                                   double within) {
  std::vector<Found> found;
  const Rect around = Rect::between(place, place).grown(within);
  for (const Node* node : version.drawn(page, around) | std::views::reverse) {
    const Hit hit = hitOn(version, *node, place, within);
    if (hit != Hit::none && isFree(version, *node, toClick - elsewhere) &&
        !isCutOff(version, *node, place)) {
      found.push_back({node, hit});
    }
  }
  for (auto words = found.end(); words != found.begin();) {
    if (shapeFilledBy(*(--words)->node) == noNode) continue;
    auto next = found.end();
    while (next != words + 1 && !isMeantBefore(version, *(next - 1)->node, *words->node, place))
      --next;
    std::rotate(words, words + 1, next);
  }
  const auto isLineOfDimension = [&](const Found& each) {
    return !isText(*each.node) && isPartOfDimension(version, *each.node);
  };
  const bool hasFace = std::ranges::any_of(
      found, [](const Found& each) { return isSolid(*each.node) && each.hit == Hit::under; });
  const bool hasEdge =
      std::ranges::any_of(found, isLineOfDimension) &&
      std::ranges::any_of(found, [&](const Found& each) {
        return !isPartOfDimension(version, *each.node) && isOnEdge(*each.node, place, within);
      });
  // A face under the pointer is meant rather than the edge of one beside it, and the edge of a part
  // rather than the dimension's line that begins there.
  std::ranges::stable_partition(found, [&](const Found& each) {
    return isLineOfDimension(each) ? !hasEdge
                                   : !hasFace || each.hit == Hit::under || !isSolid(*each.node);
  });
  std::vector<const Node*> result;
  std::ranges::transform(found, std::back_inserter(result), &Found::node);
  // Whoever points at the outline of a shape means that, and not the words that fill it.
  for (auto text = result.begin(); text != result.end(); ++text) {
    const Node* const filled = version.find(shapeFilledBy(**text));
    const auto shape = std::find(text, result.end(), filled);
    if (shape == result.end()) continue;
    const double ink = fills::widthOnPage(filled->outline, filled->transformation) / 2;
    if (isOnEdge(*filled, place, ink + within / 2)) std::rotate(text, shape, shape + 1);
  }
  return result;
}

const Node* objectAt(const Version& version, const Node& page, Point place, double within) {
  const auto all = objectsAt(version, page, place, within);
  return all.empty() ? nullptr : all.front();
}

const Node& sourceOf(const Version& version, const Node& node) {
  const Node* at = &node;
  while (isEffectGroup(*at)) {
    const std::vector<NodeId> controls = controlsOf(*at);
    const Node* const control = controls.size() == 1 ? version.find(controls.front()) : nullptr;
    if (!control) break;
    at = control;
  }
  return *at;
}

const Node& outermost(const Version& version, const Node& object) {
  const Node* node = &object;
  const NodeId contents = openContents(version);
  for (const Node* parent = version.parent(*node);
       parent && !isStructural(parent->treeNodeType) && parent->id != contents;
       parent = version.parent(*node)) {
    node = parent;
  }
  return *node;
}

bool isOpenLine(const Node& object) {
  const bool isFilled = object.fill && !object.fill->isNone();
  return !isFilled && object.path && !subpathsThatAre(false, *object.path).isEmpty();
}

std::vector<const Node*> linesAround(const Version& version, const Node& part, Point place,
                                     Bars to) {
  // More are a whole drawing.
  constexpr std::size_t mostLines = 5000;
  const bool isWhole =
      part.treeNodeType == TreeNodeType::group || part.treeNodeType == TreeNodeType::symbolInstance;
  if (!isWhole || part.children.size() > mostLines || !version.box(part).contains(place)) return {};
  std::vector<const Node*> lines;
  version.forEachChild(part, [&](const Node& line) {
    if (isOpenLine(line) && !isText(line) && !isPartOfDimension(version, line) &&
        line.pathType != PathType::connector && isFree(version, line, to))
      lines.push_back(&line);
  });
  return surround(lines, place) ? lines : std::vector<const Node*>();
}

std::vector<const Node*> objectsTouching(const Version& version, const Node& page,
                                         const Rect& area) {
  std::vector<const Node*> result;
  for (const Node* node : version.drawn(page, area)) {
    const Node& whole = outermost(version, *node);
    // The members of a group come one after the other.
    if (!result.empty() && result.back() == &whole) continue;
    if (isFree(version, *node, toClick - elsewhere)) result.push_back(&whole);
  }
  return result;
}

std::vector<const Node*> objectsInside(const Version& version, const Node& page, const Rect& area) {
  std::vector<const Node*> result = objectsTouching(version, page, area);
  std::erase_if(result, [&](const Node* node) {
    const Node* const body = version.find(effectFor(version, *node, PathType::extrude));
    return !area.contains(version.box(*node)) || (body && !area.contains(version.box(*body)));
  });
  return result;
}

}  // namespace document

#include "document/operations/shapes/PagePaths.h"

#include <algorithm>
#include <array>
#include <functional>

#include "document/Bends.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Masters.h"
#include "document/MeasuringPlane.h"
#include "document/NumberedProperties.h"
#include "document/operations/shapes/Ties.h"
#include "fills/Lens.h"
#include "fills/Relaying.h"
#include "geometry/Areas.h"
#include "geometry/Bounds.h"
#include "geometry/Shapes.h"
#include "geometry/Subpaths.h"
#include "text/Layout.h"

namespace document {

namespace {

bool hasShape(const Node& object) {
  switch (object.pathType) {
    case PathType::rectangle:
    case PathType::ellipse:
    case PathType::curve:
    case PathType::bitmap:
    case PathType::polygon:
    case PathType::liveShape:
    case PathType::mesh:
      return true;
    default:
      return false;
  }
}

/// Whether points of the box stay in the range of coordinates.
bool fits(const Rect& box, const Matrix& matrix) {
  constexpr double limit = std::numeric_limits<std::int32_t>::max();
  for (const RealPoint corner :
       {RealPoint{double(box.left), double(box.top)}, RealPoint{double(box.right), double(box.top)},
        RealPoint{double(box.left), double(box.bottom)},
        RealPoint{double(box.right), double(box.bottom)}}) {
    const RealPoint p = matrix.map(corner);
    if (!(std::abs(p.x) < limit && std::abs(p.y) < limit)) return false;
  }
  return true;
}

}  // namespace

std::vector<Letters> lettersOf(const Node& text) {
  std::vector<Letters> looks;
  /// Of each look: its letters, and the lines below and through them.
  std::vector<std::array<geometry::Path, 2>> shapes;
  const auto shapesOf = [&](const text::CharacterFormat* format) -> auto& {
    const auto& fill = format && format->fill ? format->fill : text.fill;
    const auto& outline = format && format->outline ? format->outline : text.outline;
    const auto look = std::ranges::find_if(
        looks, [&](const Letters& l) { return l.fill == fill && l.outline == outline; });
    if (look != looks.end()) return shapes[std::size_t(look - looks.begin())];
    looks.push_back({fill, outline, {}});
    return shapes.emplace_back();
  };
  const text::Contents contents = text.details->layout->contents(text.details->frame);
  for (const text::PlacedGlyph& letter : contents.glyphs) {
    geometry::Path path = letter.face->outline(letter.glyph).path;
    path.transform(letter.matrix);
    if (!path.isEmpty()) shapesOf(letter.format)[0].append(path);
  }
  for (const text::Decoration& line : contents.decorations)
    shapesOf(line.format)[1].append(line.outline);
  // Letters may overlap, and so may the parts of one: they are filled where they wind at all. Lines
  // may wind the other way than the letters of a font.
  for (std::size_t i = 0; i < looks.size(); ++i)
    looks[i].path = geometry::weld(shapes[i], geometry::FillRule::nonZero);
  if (text.details->bends) {
    for (Letters& look : looks) look.path = bent(std::move(look.path), *text.details->bends);
  }
  return looks;
}

bool hasPath(const Node& object) {
  if (isText(object)) return !object.details->story->isEmpty();
  return object.path && !object.path->isEmpty() && hasShape(object);
}

bool canBeShaped(const Version& version, const Node& object) {
  const Node* parent = version.parent(object);
  return hasPath(object) && (!parent || parent->treeNodeType != TreeNodeType::linkGroup);
}

geometry::Path pathOf(const Node& object) {
  if (isText(object)) {
    geometry::Path all;
    for (const Letters& letters : lettersOf(object)) all.append(letters.path);
    return all;
  }
  return object.path && hasShape(object) ? *object.path : geometry::Path();
}

geometry::Path pathOnPage(const Version& version, const Node& node) {
  if (node.treeNodeType == TreeNodeType::object) {
    geometry::Path path = pathOf(node);
    path.transform(node.transformation);
    return path;
  }
  geometry::Path all;
  version.forEachChild(node, [&](const Node& child) { all.append(pathOnPage(version, child)); });
  return all;
}

bool liesWithin(const Version& version, const Node& object, const Node& face) {
  const Rect& box = version.box(object);
  if (!version.box(face).contains(box)) return false;
  const geometry::Path shape = pathOnPage(version, object);
  const geometry::Path area = geometry::subpathsThatAre(true, pathOnPage(version, face));
  return geometry::trim(shape.isEmpty() ? geometry::rectangle(box) : shape, area).isEmpty();
}

std::optional<Matrix> wayToCut(const Version& version, const Node& object,
                               const geometry::Path& area) {
  const Matrix way = wayToSight(version, object);
  if (way.isIdentity()) return way;
  geometry::Path top = pathOnPage(version, object);
  top.transform(way);
  if (!geometry::intersect(top, area).isEmpty()) return way;
  const bool isFilled = object.fill && !object.fill->isNone();
  return isFilled ? std::nullopt : std::optional(Matrix());
}

void setPath(Draft& draft, NodeId object, geometry::Path path) {
  const Node& node = *draft.find(object);
  const bool wasText = isText(node);
  const Version before = draft.version();
  if (wasText) separateFrames(draft, {object});
  if (wasText || (node.details && (node.details->recipe || node.details->bends))) {
    const auto plane = planeOfCurvesFrom(node, before.data().drawingProfile);
    draft.changeDetails(object, [&](Details& details) {
      details.plane = plane;
      details.recipe = nullptr;
      details.bends = nullptr;
      details.story = nullptr;
      details.layout = nullptr;
      details.frame = 0;
    });
  }
  draft.change(object, [&](Node& changed) {
    changed.path = std::make_shared<const geometry::Path>(std::move(path));
    if (changed.pathType != PathType::bitmap) changed.pathType = PathType::curve;
  });
  keepTiesToNodes(draft, before, object);
}

void setPathOnPage(Draft& draft, NodeId object, geometry::Path path) {
  const Matrix& toPage = draft.find(object)->transformation;
  const Matrix toObject = toPage.inverted();
  if (toPage.isInvertible() && fits(path.pointBox(), toObject)) {
    path.transform(toObject);
  } else {
    // What was flattened or shrunk beyond measure has no coordinates of its own for it.
    draft.change(object, [](Node& node) { node.transformation = {}; });
  }
  setPath(draft, object, std::move(path));
}

void keepShades(Draft& draft, NodeId rest, const Node& whole, const Matrix& moved) {
  const Node& now = *draft.find(rest);
  const fills::Frame frame{fillBoxOf(now), now.transformation};
  const fills::Frame before{fillBoxOf(whole), then(whole.transformation, moved)};
  if (frame.box.isEmpty() && before.box.isEmpty()) return;
  const fills::FillPtr fill = laidAnew(frame, whole.fill, before);
  if (fill != whole.fill) draft.change(rest, [&](Node& changed) { changed.fill = fill; });
  const auto clearness = whole.details ? whole.details->transparency : nullptr;
  if (!clearness || !clearness->levels) return;
  auto laid = std::make_shared<fills::Transparency>(*clearness);
  laid->levels = laidAnew(frame, clearness->levels, before);
  if (laid->levels != clearness->levels)
    draft.changeDetails(rest, [&](Details& details) { details.transparency = std::move(laid); });
}

void keepArrowheads(Draft& draft, NodeId piece, const Node& whole) {
  const Node& now = *draft.find(piece);
  if (!now.outline || (!now.outline->startArrow && !now.outline->endArrow)) return;
  const geometry::Path line = pathOnPage(draft.version(), whole);
  const geometry::Path rest = pathOnPage(draft.version(), now);
  if (subpathsOf(line).size() != 1 || subpathsOf(rest).size() != 1) return;
  const auto isSame = [](Point a, Point b) { return length(RealPoint(a) - b) <= 2; };
  const bool startsAlike = isSame(line.points.front(), rest.points.front());
  const bool endsAlike = isSame(line.points.back(), rest.points.back());
  if (startsAlike && endsAlike) return;
  auto outline = std::make_shared<fills::Outline>(*now.outline);
  if (!startsAlike) outline->startArrow = nullptr;
  if (!endsAlike) outline->endArrow = nullptr;
  leaveToClones(draft, piece, {.outline = true});
  draft.change(piece, [&](Node& node) { node.outline = std::move(outline); });
}

std::vector<NodeId> partArrow(Draft& draft, NodeId rest, const Node& whole) {
  const Node& now = *draft.find(rest);
  const bool isArrow = now.outline && (now.outline->startArrow || now.outline->endArrow);
  const std::shared_ptr<const geometry::Path> path = now.path;
  std::vector<NodeId> pieces{rest};
  if (!isArrow || !path || subpathsOf(*whole.path).size() != 1 || hasClosedSubpath(*path))
    return pieces;
  const std::vector<geometry::Subpath> lines = subpathsOf(*path);
  while (pieces.size() < lines.size())
    pieces.push_back(draft.copy(rest, Spot::directlyInFrontOf(*draft.find(pieces.back()))));
  for (std::size_t i = 0; i < lines.size(); ++i) {
    draft.change(pieces[i], [&](Node& piece) {
      piece.path = std::make_shared<const geometry::Path>(extracted(*path, lines[i]));
    });
    keepArrowheads(draft, pieces[i], whole);
  }
  tellOnce(draft, rest, {pieces.begin() + 1, pieces.end()});
  return pieces;
}

EffectPtr onRest(const EffectPtr& effect, const geometry::Path& whole, const geometry::Path& rest) {
  const auto* const shown = dynamic_cast<const GroupEffect*>(effect.get());
  EffectPtr changed = shown ? shown->onRest(whole, rest) : nullptr;
  return changed ? changed : effect;
}

void keepTiesToRest(Draft& draft, const Version& before, NodeId object) {
  keepTiesToPieces(draft, before, object, {object});
  const NodeId body = effectFor(draft.version(), *draft.find(object), PathType::extrude);
  if (body != noNode) rebuildWithTies(draft, body, true, stayThere);
}

void reshape(Draft& draft, NodeId object, geometry::Path path) {
  const Version before = draft.version();
  setPathOnPage(draft, object, std::move(path));
  keepTiesToRest(draft, before, object);
  // No component would know its shape again.
  if (findProperty<std::string>(*draft.find(object), componentShapeProperty)) {
    draft.changeDetails(object,
                        [](Details& details) { details.properties.erase(componentShapeProperty); });
  }
  draft.link(object, {});
}

NodeId addLike(Draft& draft, NodeId model, NodeId place, geometry::Path path) {
  const NodeId id = draft.copy(model, Spot::directlyInFrontOf(*draft.find(place)));
  reshape(draft, id, std::move(path));
  return id;
}

NodeId asOne(Draft& draft, const std::vector<NodeId>& nodes) {
  if (nodes.size() < 2) return nodes.empty() ? noNode : nodes.front();
  Node group;
  group.treeNodeType = TreeNodeType::group;
  const NodeId id = draft.add(std::move(group), Spot::directlyInFrontOf(*draft.find(nodes.back())));
  for (const NodeId member : nodes) draft.move(member, Spot::frontOf(id));
  return id;
}

}  // namespace document

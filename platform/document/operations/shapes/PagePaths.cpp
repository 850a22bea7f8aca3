#include "document/operations/shapes/PagePaths.h"

#include "geometry/Areas.h"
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
      return true;
    default:
      return false;
  }
}

geometry::Path lettersOf(const text::Contents& contents) {
  geometry::Path letters;
  for (const text::PlacedGlyph& letter : contents.glyphs) {
    geometry::Path path = letter.face->outline(letter.glyph).path;
    path.transform(letter.matrix);
    letters.append(path);
  }
  for (const text::Decoration& line : contents.decorations) letters.append(line.outline);
  // Letters may overlap, and so may the parts of one: they are filled where they wind at all.
  return geometry::cleaned(letters, geometry::FillRule::nonZero);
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

geometry::Path pathOf(const Node& object) {
  if (object.details && object.details->layout) {
    return lettersOf(object.details->layout->contents(object.details->frame));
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

void setPath(Draft& draft, NodeId object, geometry::Path path) {
  const Node& node = *draft.find(object);
  if (node.details && node.details->story) {
    draft.changeDetails(object, [](Details& details) {
      details.story = nullptr;
      details.layout = nullptr;
      details.frame = 0;
    });
  }
  draft.change(object, [&](Node& changed) {
    changed.path = std::make_shared<const geometry::Path>(std::move(path));
    if (changed.pathType != PathType::bitmap) changed.pathType = PathType::curve;
  });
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

std::vector<NodeId> objectsIn(const Version& version, const std::vector<NodeId>& nodes) {
  std::vector<NodeId> objects;
  for (const NodeId id : nodes) {
    const Node& node = *version.find(id);
    if (node.treeNodeType == TreeNodeType::object) {
      objects.push_back(id);
      continue;
    }
    std::vector<NodeId> members;
    node.children.fromBack([&](NodeId child) { members.push_back(child); });
    const std::vector<NodeId> inside = objectsIn(version, members);
    objects.insert(objects.end(), inside.begin(), inside.end());
  }
  return objects;
}

}  // namespace document

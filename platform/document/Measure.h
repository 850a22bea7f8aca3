// The room that single objects take on their page.
#pragma once

#include "document/Version.h"
#include "geometry/Segment.h"

namespace document {

/// False when the object reaches beyond the coordinates that a drawing can have.
bool measure(const Node& object, Extent& extent);
/// The exact box of the outline of an object that is laid there.
geometry::Box outlineBox(const Node& object, const Matrix& place);
/// As it lies when it isn't turned: a text is as large as its frame or its lines, not as its
/// letters.
geometry::Path roomOf(const Node& text);

/// Whether a part of a dimension or a callout counts among other objects. Words don't: they keep
/// upright, and so lie elsewhere when all is turned or mirrored.
bool countsAmongOthers(const Node& part);
/// The box of an object that lies among others, in a group or a selection.
Rect boxAmongOthers(const Version& version, const Node& node);

/// Whether the node is an object that can be found by its place on the page.
inline bool isPlaced(const Node& node) {
  return node.treeNodeType == TreeNodeType::object && !node.extent.get()->painted.isEmpty();
}

/// What the letters of a text take, which isn't bent. Its extent tells that roughly where it stands
/// in a frame.
Rect roomOfLetters(const Node& text);

}  // namespace document

// What a person means who points at a drawing.
#pragma once

#include <vector>

#include "document/Version.h"

namespace document {

/// The frontmost object that is painted at a place, or no farther from it than the given distance.
/// Objects on locked layers are left out. Null when there is none.
const Node* objectAt(const Version& version, const Node& page, Point place, double within);

/// Groups and other objects right on the page's layers that lie wholly inside an area, the hindmost
/// first.
std::vector<const Node*> objectsInside(const Version& version, const Node& page, const Rect& area);

/// The group, or whatever else lies right on the layer, to which an object belongs.
const Node& outermost(const Version& version, const Node& object);

}  // namespace document

// Nodes that are chosen for editing by others than the user: macros do so, whichever tool is in
// use.
#pragma once

#include "base/Event.h"
#include "document/WNodeHandle.h"
#include "geometry/Path.h"

namespace tools {

/// Those that are enabled in a path like that of the object. The node tool takes them over as soon
/// as it edits the object.
void chooseNodes(WNodeHandle object, const geometry::Path& marked);
/// Enables the chosen nodes, and no others, in a path like that of the object.
void markChosenNodes(WNodeHandle object, geometry::Path& path);
/// Of one point in a path of so many.
bool isNodeChosen(WNodeHandle object, std::size_t point, std::size_t points);

/// For the tool: what was chosen in its absence, only once. False when there is nothing.
bool takeChosenNodes(WNodeHandle object, geometry::Path& path);
Event<>& nodesChosenByOthers();

}  // namespace tools

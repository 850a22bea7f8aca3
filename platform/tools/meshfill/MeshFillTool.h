// Lets colours run between the nodes of a grid that is laid over an object.
#pragma once

#include <vector>

#include "application/PropertyRecords.h"

/// Makes the tool known. Once, before any view is made.
void InitializeMeshFillTool();

namespace tools {

/// The grid that the tool gives to objects without one.
WPropMeshFill& newMeshFill();

/// The nodes that are chosen while the tool is in use: they take the next colour.
std::vector<std::size_t> chosenMeshNodes();

}  // namespace tools

// Objects whose colours run between the nodes of a grid. Their kind tells so.
#pragma once

#include "document/Node.h"
#include "fills/Fill.h"

namespace document {

/// Null for an object without one.
const fills::Mesh* meshOf(const Node& object);
/// Closed outlines alone have room for one.
bool canHaveMesh(const Node& object);
/// In the colour that the object has.
fills::Mesh newMeshFor(const Node& object, int columns, int rows);
/// What a fill becomes when its mesh is taken away; others stay as they are.
fills::FillPtr withoutMesh(const fills::FillPtr& fill);
/// Gives an object the kind that fits its fill.
void nameByMesh(Node& object);

}  // namespace document

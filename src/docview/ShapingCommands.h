// Weld, intersect, trim and their relatives. Each is one step; what comes of it is selected.
#pragma once

#include "document/operations/shapes/Shaping.h"

class WVGDoc;

/// The object that was selected last is the target, unless the operation goes by the stacking
/// order. What went wrong stands in the data.
Result RunShapingOnSelection(WVGDoc& document, IDrawShapingData& data);

/// Shapes each target by all sources; a weld makes one object of all. It succeeds when anything
/// came of it.
Result RunShapingOnObjects(WVGDoc& document, IDrawShapingData& data, document::Nodes sources,
                           document::Nodes targets);

/// With what is usually kept: nothing of a weld, all of an intersection, the sources of a trim.
IDrawShapingData usualShaping(IDrawShapingData::Kind operation);

/// What is left when the user has clicked what he shapes, as he has said last: the panel for
/// shaping shows it. Null for operations without a target.
struct ShapingKeeps {
  bool sources = false;
  bool target = false;
};
ShapingKeeps* shapingKeeps(IDrawShapingData::Kind operation);
IDrawShapingData chosenShaping(IDrawShapingData::Kind operation);

// What can be done to the layers of a drawing. Each change is one step.
#pragma once

#include "base/Result.h"
#include "document/Transaction.h"

class WVGDoc;

/// Those of the active page, the frontmost first.
document::Nodes layersOf(const WVGDoc& document);

/// In front of the active one, with a name of its own; it is the active one then.
Outcome<WNodeHandle> CreateNewLayer(WVGDoc& document, bool isMaster = false);
/// New objects go there from now on. No step of the history.
void SetActiveLayerCommand(WVGDoc& document, WNodeHandle layer);
/// Lets the user change one layer or several.
Result EditLayerProperties(WVGDoc& document, const document::Nodes& layers);

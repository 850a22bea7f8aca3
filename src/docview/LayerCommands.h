// What can be done to the layers of a drawing. Each change is one step.
#pragma once

#include "base/Result.h"
#include "document/Transaction.h"

class WVGDoc;

/// What the layer commands work on: those that are chosen in a list of layers, or else the active
/// one.
document::Nodes chosenLayers(const WVGDoc& document);
/// They stay chosen until another layer becomes the active one, or objects are selected. Whether
/// they are shown, printed and edited is changed on their page alone then, if so wanted.
void chooseLayers(WVGDoc& document, document::Nodes layers, bool onThisPageOnly = false);

/// In front of the active one, with a name of its own; it is the active one then.
Outcome<WNodeHandle> CreateNewLayer(WVGDoc& document, bool isMaster = false);
/// The grid is neither printed nor edited, and the layers of the program are on every page.
bool canHaveLayerState(const document::Node& layer, UINT command);
/// Visible, printable, editable or on every page, by the command that says so.
Result SetLayerState(WVGDoc& document, WNodeHandle layer, UINT command, bool state,
                     bool onThisPageOnly = false);
/// New objects go there from now on. No step of the history. What is selected stays so.
void SetActiveLayerCommand(WVGDoc& document, WNodeHandle layer);
/// Lets the user change one layer or several.
Result EditLayerProperties(WVGDoc& document, const document::Nodes& layers);

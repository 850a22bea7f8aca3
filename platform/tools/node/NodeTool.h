// Edits curves by their nodes and control points.
#pragma once

#include "base/Event.h"
#include "windows/Message.h"

namespace tools {
class EditedCurve;
}

/// Makes the tool known. Once, before any view is made.
void InitializeNodeTool();

/// Other nodes are chosen.
Event<>& nodeSelectionChanged();

/// What the commands of the tool can do at the moment.
struct CRVCommandState {
  bool isEnabled = false;
  bool isChecked = false;
};
CRVCommandState stateOfNodeCommand(UINT command);

/// With the nodes that are chosen. Null while another tool is in use, or there is nothing to edit.
const tools::EditedCurve* editedCurve();

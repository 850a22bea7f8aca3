// Edits curves by their nodes and control points.
#pragma once

#include "base/Event.h"
#include "windows/Message.h"

/// Makes the tool known. Once, before any view is made.
void InitializeNodeTool();

/// Other nodes are chosen.
Event<>& nodeSelectionChanged();

/// What the commands of the tool can do at the moment.
struct CRVCommandState {
  bool isEnabled = false;
  bool isChecked = false;
};
CRVCommandState CRVGetCommandState(UINT command);

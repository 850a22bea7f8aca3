// How a new object comes into the history, and how long tasks learn of all that came meanwhile.
// For the user's thread.
#pragma once

#include "document/CDrawingPlane.h"
#include "document/ZAdadTransDoc.h"
#include "document/operations/Objects.h"

/// Logs an object that ZAdadTransDoc::edit() has put there; it alone is selected then, or nothing.
/// With a plane it is laid onto that about its middle, in the same step. After a failure it is
/// gone. `log` says what kind of object it is.
Result SelectAndLogNewObject(ZAdadTransDoc& document, WNodeHandle node, bool selects = true,
                             const CDrawingPlane& plane = {},
                             Result (*log)(const document::Subject&) = &LogObjectCreate);

/// What was collected before stays.
void BeginCollectCreatedObjects();
/// For those who log new objects themselves. Nothing happens while nobody collects.
void CollectCreatedObjects(const document::Nodes& nodes);
/// In the order in which they were made, without those that are gone.
document::Nodes GetCollectedObjects();
void SelectCollectedObjects(ZAdadTransDoc& document);
void EndCollectCreatedObjects();

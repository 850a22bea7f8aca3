// How a new object comes into the history, and how long tasks learn of all that came meanwhile.
// For the user's thread.
#pragma once

#include "document/ZAdadTransDoc.h"

/// Logs an object that ZAdadTransDoc::edit() has put there; it alone is selected then, or nothing.
/// With a plane it is laid onto that about its middle, in the same step. After a failure it is
/// gone.
Result SelectAndLogNewObject(ZAdadTransDoc& document, WNodeHandle node, bool selects = true,
                             const Matrix& plane = {});

/// What was collected before stays.
void BeginCollectCreatedObjects();
bool IsCollectingCreatedObjects();
/// For those who log new objects themselves. Nothing happens while nobody collects.
void CollectCreatedObjects(const document::Nodes& nodes);
/// In the order in which they were made, without those that are gone.
document::Nodes GetCollectedObjects();
void SelectCollectedObjects(ZAdadTransDoc& document);
void EndCollectCreatedObjects();

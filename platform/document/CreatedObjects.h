// How long tasks learn of all objects that were made meanwhile. For the user's thread.
#pragma once

#include "document/ZAdadTransDoc.h"

/// What was collected before stays.
void BeginCollectCreatedObjects();
/// For those who log new objects themselves. Nothing happens while nobody collects.
void CollectCreatedObjects(const document::Nodes& nodes);
/// In the order in which they were made, without those that are gone.
document::Nodes GetCollectedObjects();
void SelectCollectedObjects(ZAdadTransDoc& document);
void EndCollectCreatedObjects();

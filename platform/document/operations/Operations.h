// What the rows of the table of transactions do, one function each.
#pragma once

#include "document/TransactionTable.h"
#include "document/operations/ObjectData.h"
#include "document/operations/PropertyData.h"
#include "document/operations/TransformData.h"

namespace document::operations {

/// Of objects that are there already: for steps whose changes were made before they are logged.
Result nothingMore(Work& work);
Result deleteObjects(Work& work);
Result duplicate(Work& work, IDrawDuplicateData& data);

Result move(Work& work, IDrawMoveData& data);

Result setFill(Work& work, IDrawFillData& data);
Result setOutline(Work& work, IDrawOutlineData& data);

}  // namespace document::operations

// Steps whose changes were made by ZAdadTransDoc::edit() before they are logged. Each tells the
// history and macros what was done; LogObjectReplace() is for all else.
#pragma once

#include "document/CTransactionMgr.h"

Result LogPolygonEdit(const document::Subject& polygons);

/// Connectors whose ends were tied to objects: for the first time, or to others than before.
Result LogSnapConnectSet(const document::Subject& connectors);
Result LogSnapConnectRebind(const document::Subject& connectors);

namespace document {
struct Work;
}
namespace document::operations {

/// Whoever may change the nodes.
Result noteChanged(Work& work);

}  // namespace document::operations

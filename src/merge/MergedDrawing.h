// The drawing with the values of a record in its fields: a version of its own for each, so that the
// user's drawing and its history stay as they are.
#pragma once

#include "module/merge/CMergeData.h"
#include "print/PrintJob.h"

namespace merge {

/// Those that are marked for printing, in their order. Locked texts stay as they are.
print::Records recordsFor(const CMergeData& data);

}  // namespace merge

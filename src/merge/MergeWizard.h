#pragma once

#include "module/merge/CMergeData.h"

namespace merge {

/// From the first question, or from the fields that are there. Nothing changes unless the user
/// finishes it.
enum class FirstPage { start = 0, fields = 2 };
bool RunPrintMergeWizard(CMergeData& data, FirstPage first);

}  // namespace merge

// The table of object data on paper.
#pragma once

#include "module/objectmanager/DataTable.h"
#include "windows/controls/CSheetCtrl.h"

namespace objectmanager {

/// Asks how it is to look, then where it is printed. `chosen` are the cells that the user may want
/// alone.
void printTable(WVGDoc& document, const DataTable& table, const std::vector<SheetCell>& chosen);

}  // namespace objectmanager

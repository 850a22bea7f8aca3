// Names and their values in a table, as for the attributes of something on a web page. The last row
// is for a new one.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "windows/controls/WCtrlContainerList.h"

namespace web {

using Attributes = std::vector<std::pair<std::string, std::string>>;

void addAttributeColumns(WCtrlContainerList& grid);
/// One row below the other. Cells that show the same already stay, and with them the one in which
/// the user is.
void showRows(WCtrlContainerList& grid, const std::vector<std::vector<GridCell>>& rows);
void showAttributes(WCtrlContainerList& grid, const Attributes& attributes);
/// Those that have a name.
Attributes attributesIn(const WCtrlContainerList& grid);

}  // namespace web

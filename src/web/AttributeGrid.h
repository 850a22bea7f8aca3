// Names and their values in a table, as for the attributes of something on a web page. The last row
// is for a new one.
#pragma once

#include <string>
#include <utility>
#include <vector>

class WCtrlContainerList;

namespace web {

using Attributes = std::vector<std::pair<std::string, std::string>>;

void addAttributeColumns(WCtrlContainerList& grid);
void showAttributes(WCtrlContainerList& grid, const Attributes& attributes);
/// Those that have a name.
Attributes attributesIn(const WCtrlContainerList& grid);

}  // namespace web

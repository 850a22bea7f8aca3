// Tables to which the user adds rows: the last one is always empty, for a new entry.
#pragma once

#include "windows/controls/WCtrlContainerList.h"

/// Insert makes room above the current row, and Delete takes that away. False for other keys.
bool changeRows(WCtrlContainerList& grid, const NMGRID& pressed);

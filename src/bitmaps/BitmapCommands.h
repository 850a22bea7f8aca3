#pragma once

#include "module/docview/ViewCommands.h"

void addBitmapCommands(ViewCommands& map);

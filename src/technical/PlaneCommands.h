/*
 * Hooks the choice of a view's drawing plane into a command map.
 */
#pragma once

#include "module/docview/ViewCommands.h"

void addPlaneCommands(ViewCommands& map);

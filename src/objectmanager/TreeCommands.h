// Commands that change how the drawing's tree looks, or work on the row where the keyboard is.
#pragma once

#include "module/frame/FrameCommands.h"

void addTreeCommands(FrameCommands& map);

// Displays that tell of the machine: time, keys that are locked, memory. The status bar has them
// when the user puts them there.
#pragma once

#include "framework/WCmnUI_FrameWrkMgr.h"

void registerMachineFields(WCmnUI_FrameWrkMgr& frame);

// The panel on which the selected objects become lenses.
#pragma once

#include "framework/WCmnUI_FrameWrkMgr.h"

void registerLensPanel(WCmnUI_FrameWrkMgr& frame);

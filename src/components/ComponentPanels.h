// Panels that components bring.
#pragma once

#include "com/plugins/INubixCmn_Component.h"
#include "framework/WCmnUI_FrameWrkMgr.h"

namespace components {

void registerPanels(INubixCmn_Component& component, WCmnUI_FrameWrkMgr& frame);
/// They may still be open: from now on they are empty.
void withdrawPanels(INubixCmn_Component& component);

}  // namespace components

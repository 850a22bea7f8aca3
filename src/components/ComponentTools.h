// Tools that components bring, as states of views.
#pragma once

#include "com/plugins/INubixCmn_Component.h"
#include "windows/CCmdTarget.h"

namespace components {

void registerTools(INubixCmn_Component& component);
/// They may still be in use: from now on they draw nothing.
void withdrawTools(INubixCmn_Component& component);
/// False for a command that chooses no tool of the component.
bool chooseTool(INubixCmn_Component& component, UINT command);
bool updateTool(INubixCmn_Component& component, UINT command, CCmdUI& state);

}  // namespace components

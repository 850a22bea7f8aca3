// What components do when the user wants something of them.
#pragma once

#include <functional>

#include "com/plugins/INubixCmn_Component.h"

class WVGDoc;

namespace components {

/// On a turn of its own (module/macros/Guests.h). The user is told why it has failed, unless it
/// says E_FAIL and no more.
HRESULT letDo(const IComponent& component, const std::function<HRESULT()>& deed);
/// The same for what works on a drawing: all of it is one step, and the drawing stays open.
HRESULT letDraw(const IComponent& component, WVGDoc& drawing, const std::function<void()>& work);

}  // namespace components

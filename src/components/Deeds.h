// What components do when the user wants something of them.
#pragma once

#include <functional>

#include "com/plugins/INubixCmn_Component.h"

namespace components {

/// On a turn of its own (module/macros/Guests.h). The user is told why it has failed, unless it
/// says E_FAIL and no more.
HRESULT letDo(const IComponent& component, const std::function<HRESULT()>& deed);

}  // namespace components

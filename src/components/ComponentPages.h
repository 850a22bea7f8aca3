// Pages that components bring: in the options, and in the properties of the shapes that they make.
#pragma once

#include "com/plugins/INubixCmn_Component.h"

namespace components {

void registerPages(const std::vector<INubixCmn_Component*>& components);

/// What the user has set on the pages of a component holds in the next run too.
void keepOptions(INubixCmn_Component& component);
void restoreOptions(INubixCmn_Component& component);

}  // namespace components

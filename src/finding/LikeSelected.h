// A search for objects like the one that is selected.
#pragma once

#include <optional>

#include "module/finding/CFindInfo.h"

namespace finding {

/// It finds the object itself too. Nothing when the selection is no single object, whatever effects
/// may have been made from that.
std::optional<CFindInfo> TakeCriteriaFromSelection(const WVGDoc& document);

}  // namespace finding

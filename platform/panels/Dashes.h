// Dash patterns as users type them: the lengths of dashes and gaps in turn, as in "12 3 1 3".
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "fills/Outline.h"

namespace panels {

std::string textOf(const fills::DashPattern& dashes);
/// A last dash without a gap gets the gap before it, or one of its own length. None for a text that
/// is no pattern, or one that is too long.
std::optional<fills::DashPattern> dashesFrom(std::string_view text);

}  // namespace panels

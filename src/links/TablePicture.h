// What the drawing shows of a table that is no chart: its cells.
#pragma once

#include <optional>
#include <string>

#include "document/Draft.h"

namespace links {

/// Nothing for a text without columns. For any thread.
std::optional<document::Drawing> tableOf(const std::string& table);

}  // namespace links

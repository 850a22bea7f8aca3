// What the drawing shows of a table with numbers: a chart with a bar for each of them.
#pragma once

#include <optional>
#include <string>

#include "document/Draft.h"

namespace links {

/// Lines of cells between commas, semicolons or tabs, the first cell of each being a name. A first
/// line without numbers names the columns. Nothing for a table without numbers. For any thread.
std::optional<document::Drawing> chartOf(const std::string& table);

}  // namespace links

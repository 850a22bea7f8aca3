// Tables as text: lines of cells between commas, semicolons or tabs.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace links {

using Cells = std::vector<std::string>;

/// The separator is the one that the first line has most of. Empty lines are left out, and so are
/// rows and columns beyond what a drawing can show.
std::vector<Cells> cellsIn(const std::string& table);

/// With a comma or a point.
std::optional<double> numberIn(const std::string& cell);

}  // namespace links

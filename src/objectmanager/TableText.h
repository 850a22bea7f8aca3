// Tables as text, by which spreadsheets exchange them: parted by tabs, and in the Data Interchange
// Format.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace objectmanager {

/// Row by row; rows may differ in length.
using TextTable = std::vector<std::vector<std::string>>;

/// Cells with tabs, line ends or quotation marks stand between quotation marks.
std::string toTabText(const TextTable& table);
TextTable fromTabText(std::string_view text);

std::string toDif(const TextTable& table, const std::string& title);
/// Empty for a text that is none.
TextTable fromDif(std::string_view text);

}  // namespace objectmanager

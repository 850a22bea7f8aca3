// Tables as text, by which programs exchange them: parted by tabs, commas or the like, and in the
// Data Interchange Format.
#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Row by row; rows may differ in length.
using TextTable = std::vector<std::vector<std::string>>;

/// Cells with separators, line ends or quotation marks stand between quotation marks.
std::string toSeparatedText(const TextTable& table, char separator = '\t');
TextTable fromSeparatedText(std::string_view text, char separator = '\t');

std::string toDif(const TextTable& table, const std::string& title);
/// Empty for a text that is none.
TextTable fromDif(std::string_view text);

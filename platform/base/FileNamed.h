#pragma once

#include <filesystem>
#include <string>
#include <string_view>

/// The file of a folder with such a name and ending. Files from elsewhere may have the ending in
/// capitals; where there is none at all, this is the place for a new one.
std::filesystem::path fileNamed(const std::filesystem::path& folder, const std::string& name,
                                std::string_view ending);

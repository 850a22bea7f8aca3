// The manual, in a window beside the work.
#pragma once

#include <filesystem>
#include <string>

/// Opens a page of the manual, written in Markdown, at one of its headings or at its beginning.
/// False when there is no such page.
bool ShowHelpPage(const std::filesystem::path& page, const std::string& heading = {});

// The manual, in a window beside the work, and the question what something is.
#pragma once

#include <filesystem>
#include <functional>
#include <string>

/// Opens a page of the manual, written in Markdown, at one of its headings or at its beginning.
/// False when there is no such page.
bool ShowHelpPage(const std::filesystem::path& page, const std::string& heading = {});

/// A page that no file holds: `write` makes its text, in Markdown too, when it is opened. Others
/// lead to it by its name, such as "macro-objects.md".
void addHelpPage(const std::string& name, std::function<std::string()> write);

/// The next click uses nothing, but tells what was clicked: a command by its own words, everything
/// else by the manual. Escape ends it.
void AskWhatsThis();

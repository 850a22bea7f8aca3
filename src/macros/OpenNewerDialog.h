// What to do with macros that a newer program has written.
#pragma once

#include <filesystem>

class WVGDoc;

/// As the settings keep it.
enum class NewerMacros { load = 1, keep = 2, discard = 3 };

/// Asks, unless the user has said that he wants it always so.
NewerMacros askAboutNewerMacros(const WVGDoc& document);
/// The same for a file with macros for all drawings.
bool mayOpenNewerMacros(const std::filesystem::path& file);

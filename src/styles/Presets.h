// What bars and the panel of presets do with them. Each tells the user what fails.
#pragma once

#include <optional>
#include <string>

class WVGDoc;

/// Asks for a name; none when the user thinks better of it, or it fails.
std::optional<std::string> savePresentPreset(WVGDoc& document, int type);
/// Asks first.
bool askAndDeletePreset(int type, const std::string& name);

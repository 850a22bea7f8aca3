// A picture of dots as a short text that can stand in a macro.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "fills/Pattern.h"

constexpr int widestCanvas = 256;

std::string textOfCanvas(const fills::DotPattern::Dots& dots);
/// None for a text that describes no picture.
std::optional<fills::DotPattern::Dots> canvasOfText(std::string_view text);

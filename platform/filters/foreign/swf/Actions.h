// What vector movies do and what is heard in them, as they store it.
#pragma once

#include <optional>
#include <string>

#include "filters/foreign/MovieWriter.h"

namespace foreign::swf {

/// All of them, one after the other. `frame` is the one that they belong to, from 1.
std::string actionBytes(const std::vector<Action>& actions, int frame);

/// The tag of a sound; nothing for a file that is none.
std::optional<std::string> soundTag(std::uint16_t number, std::string_view waveFile);

}  // namespace foreign::swf

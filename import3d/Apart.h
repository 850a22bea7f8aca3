// Work in a process of its own: a fault in it, or the memory and time that it takes, costs this one
// nothing.
#pragma once

#include <chrono>
#include <functional>
#include <optional>
#include <string>

#include "base/Result.h"

namespace import3d {

/// What the work gave, or the reason why it failed. None when its process ended without a word, or
/// had to be stopped for lack of patience. It ends with this process.
std::optional<Outcome<std::string>> workApart(const std::function<Outcome<std::string>()>& work,
                                              std::optional<std::chrono::seconds> patience = {});

}  // namespace import3d

// The file that a save has replaced: it stays beside the new one, and helps when that is damaged.
#pragma once

#include <filesystem>
#include <functional>

#include "base/Result.h"

/// Where it is kept.
std::filesystem::path formerOf(const std::filesystem::path& file);

/// `write` replaces the file. Only when that has gone well the former one is another.
Result writeKeepingFormer(const std::filesystem::path& file, const std::function<Result()>& write);

/// For a file that is empty: whether there is a former one, and the user wants that in its place.
bool wantsFormer(const std::filesystem::path& file);

// The file that a save has replaced: it stays beside the new one, and helps when that is damaged.
#pragma once

#include <filesystem>
#include <functional>
#include <optional>

#include "base/Result.h"

/// Where it is kept.
std::filesystem::path formerOf(const std::filesystem::path& file);

/// `write` replaces the file. Only when that has gone well the former one is another.
Result writeKeepingFormer(const std::filesystem::path& file, const std::function<Result()>& write);

/// The file that this one is a former state of.
std::optional<std::filesystem::path> wholeOfFormer(const std::filesystem::path& former);

/// Whether there is anything to come back to.
bool hasFormer(const std::filesystem::path& file);

/// For a file that holds nothing any more and has a former one: whether the user wants that in its
/// place. `question` says how the file is.
bool wantsFormer(const std::filesystem::path& file, TextId question);

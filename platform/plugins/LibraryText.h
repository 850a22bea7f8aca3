// What a library says about itself, without any of its code being run.
#pragma once

#include <filesystem>
#include <string>

#include "base/Result.h"

namespace plugins {

/// The text of a section. Libraries of other systems have none.
Outcome<std::string> textIn(const std::filesystem::path& library, std::string_view section);

}  // namespace plugins

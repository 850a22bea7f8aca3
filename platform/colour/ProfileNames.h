// The names by which settings and macros keep profiles for files.
#pragma once

#include <string>

#include "colour/Profile.h"

namespace colour {

/// That of a device's generic profile; others have the path of their file.
constexpr const char* genericIdentifier = "*Generic*";

/// Null for no name, and for a profile that is gone.
ProfilePtr profileNamed(const std::string& identifier);

}  // namespace colour

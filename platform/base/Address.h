// Paths as they stand in addresses.
#pragma once

#include <string>
#include <string_view>

/// Blanks, letters with accents and signs with a meaning are written as numbers; "/" stays.
std::string encodedPath(std::string_view path);

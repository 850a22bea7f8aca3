// Text within XML and HTML.
#pragma once

#include <string>
#include <string_view>

/// For text between tags, and for values between double quotes.
std::string escaped(std::string_view text);

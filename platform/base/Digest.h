// Short numbers that stand for long contents: other contents have others.
#pragma once

#include <string>
#include <string_view>

/// SHA-256 in hexadecimal digits.
std::string sha256(std::string_view bytes);

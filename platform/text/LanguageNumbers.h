// Languages by the numbers that other programs and macros know them by.
#pragma once

#include <string>
#include <string_view>

namespace text {

/// 1033 for "en-US"; 0 for a language without a number.
int numberOfLanguage(std::string_view language);
/// Empty for a number that stands for none.
std::string languageOfNumber(int number);

/// Which letters a language is written in, by the numbers of old fonts: 0 Western, 204 Cyrillic.
int characterSetOf(std::string_view language);

}  // namespace text

// Languages by the numbers that other programs and macros know them by, and by countries.
#pragma once

#include <string>
#include <string_view>

namespace text {

/// 1033 for "en-US"; 0 for a language without a number.
int numberOfLanguage(std::string_view language);
/// Empty for a number that stands for none.
std::string languageOfNumber(int number);

/// That of most people there: "de-AT" for "at". Empty for what is no country.
std::string languageOfCountry(std::string_view country);

/// Which letters a language is written in, by the numbers of old fonts: 0 Western, 204 Cyrillic.
int characterSetOf(std::string_view language);

}  // namespace text

// Languages by the names and numbers that other parties have for them. Texts name theirs as in
// "en-GB".
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace spelling {

/// Two letters for a language as a country speaks it: "UK" for British English.
using LanguageCode = std::string;

/// As macros count them: the upper six bits tell the country. None for one that is unknown.
std::optional<std::uint16_t> LanguageCodeToLangId(const LanguageCode& code);
/// That of the very country, or else of the language; "XX" for one that is unknown.
LanguageCode LangIdToLanguageCode(std::uint16_t langId);
/// "EN" for all that is English.
LanguageCode DialectToLanguage(const LanguageCode& code);

/// The same for the language of a text; empty where there is none.
std::string languageOf(std::uint16_t langId);

/// Those that a text can be given, by their names for the user.
std::vector<std::string> languagesOfTexts();

}  // namespace spelling

// Text is UTF-8 in a std::string everywhere. UTF-16 appears only where another party counts in it:
// macros, the text engine's libraries and old settings.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

std::u16string toUtf16(std::string_view text);

/// Broken surrogate pairs become U+FFFD.
std::string toUtf8(std::u16string_view text);

/// Whole characters, for code that looks at one after the other. What is no character becomes
/// U+FFFD.
std::u32string toUtf32(std::string_view text);
std::string toUtf8(std::u32string_view text);

/// The beginning of a text: so many whole characters, or fewer.
std::string firstLetters(std::string_view text, std::size_t count);

/// Whether the bytes are well-formed UTF-8.
bool isUtf8(std::string_view text);

/// Compares without regard to case, in every script.
bool equalsIgnoringCase(std::string_view a, std::string_view b);
bool startsWithIgnoringCase(std::string_view text, std::string_view start);
bool endsWithIgnoringCase(std::string_view text, std::string_view end);

std::string toUpper(std::string_view text);
std::string toLower(std::string_view text);
std::string_view trimmed(std::string_view text);
std::vector<std::string> split(std::string_view text, char separator);

/// Order of two texts as a user of the current language expects it: below 0, 0 or above 0.
int compareForUser(std::string_view a, std::string_view b);

/// Fills the places %1 to %9 of a text from the resources. An argument's own signs stay as they
/// are.
std::string filled(std::string_view pattern, std::initializer_list<std::string_view> arguments);

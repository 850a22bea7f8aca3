// What the user's country and language have to say about lists and names.
#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

/// Between the numbers of a list: a semicolon where they have commas themselves.
std::string GetListSeparator();

/// As texts have it: "en-GB"; "en-US" where the system has none.
std::string languageOfUser();
/// "English" for "en-US"; the code itself when it is unknown.
std::string languageName(std::string_view code);
/// "English (United States)" for "en-US".
std::string nameOfDialect(std::string_view code);

/// "1,234,567"
std::string withSeparators(std::int64_t number);
/// In the time of this place.
std::string dateAndTime(std::chrono::system_clock::time_point time);

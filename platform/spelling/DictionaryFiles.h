// Where the dictionaries of a language lie.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace spelling {

enum class DictionaryKind { spelling, thesaurus };

/// The file with the words: that of the language as in "en-GB", or else of another country that
/// speaks it. Empty where none is installed. The user's own folder comes first.
std::filesystem::path dictionaryFile(DictionaryKind kind, const std::string& language);

/// The languages whose spelling can be checked, as in "en-US", in the order of their names.
std::vector<std::string> languages();

}  // namespace spelling

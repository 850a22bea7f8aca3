// The files that keywords lead to, put together from the hits of single words.
#pragma once

#include "medialibrary/SearchLibrary.h"

namespace medialibrary {

/// All files whose words begin with the keyword; nothing when no word does. A file with several
/// such words has the mean of their relevances, in which the nearer ones count more. Only nine
/// tenths of that are left while names of files are searched too.
std::optional<HITLIST> hitsOf(const SearchLibrary& library, std::string_view keyword,
                              bool withFileNames);

/// Adds what a further keyword has found. Files that have been found by one side only lose a tenth.
void MergeHitLists(HITLIST& all, const HITLIST& further);

}  // namespace medialibrary

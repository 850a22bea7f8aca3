// Sizes and signs that the files of a media library are made of. All numbers have their lowest byte
// first.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

namespace medialibrary {

/// Both are held in memory.
constexpr std::uint64_t largestFile = std::uint64_t(1) << 30;

// The list: a version text, an unused number, and records. These begin with the length of a text;
// behind it stands the place of the folder's record, or for a folder the number of its volume.
inline const std::string listStart = "Nubix Image List Version ";
constexpr std::size_t listVersionSize = 32, listHeaderSize = 36;
constexpr std::size_t lengthSize = 2, folderPlaceSize = 4, volumeSize = 1;
constexpr int longestText = 260;

// The index: a version text, what the library is, the words, and for each word the files that have
// it, sorted by their groups.
inline const std::string indexStart = "Nubix Image Index Version ";
constexpr std::size_t indexVersionSize = 30, oldHeaderSize = 42, headerSize = 78;
/// Of names and labels, with the zero at their end.
constexpr std::size_t nameSize = 30;
constexpr std::size_t nameAt = 34, volumesAt = 64, groupsAt = 66, wordsAt = 70, wordCountAt = 74;
constexpr std::size_t longestWord = 255, numberSize = 4;
constexpr std::size_t oldGroupsAt = 32, oldWordsAt = 34, oldWordCountAt = 38;

}  // namespace medialibrary

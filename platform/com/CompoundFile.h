// The numbers that the reader and the writer of compound files share. A file is a row of equal
// sectors behind a header; a table names for each sector the one that follows it in its stream.
// Short streams lie in a stream of their own, in small sectors with a table of their own.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace com::compound {

constexpr std::string_view signature = "\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1";

// Marks in the tables in place of a following sector.
constexpr std::uint32_t lastSector = 0xFFFFFFFA;
constexpr std::uint32_t tableOfTables = 0xFFFFFFFC;
constexpr std::uint32_t table = 0xFFFFFFFD;
constexpr std::uint32_t end = 0xFFFFFFFE;
constexpr std::uint32_t none = 0xFFFFFFFF;

constexpr std::uint32_t headerSize = 512;
constexpr std::uint32_t tablesInHeader = 109;
constexpr std::uint32_t entrySize = 128;
constexpr std::uint32_t smallShift = 6;
constexpr std::uint64_t smallLimit = 4096;  // streams from this size on lie in ordinary sectors
constexpr std::size_t longestName = 31;

enum class Kind : std::uint8_t { unused = 0, storage = 1, stream = 2, root = 5 };

inline bool isName(std::u16string_view name) {
  return !name.empty() && name.size() <= longestName &&
         name.find_first_of(u"/\\:!") == std::u16string_view::npos;
}

}  // namespace com::compound

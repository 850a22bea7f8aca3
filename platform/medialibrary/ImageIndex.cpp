/*
 * Reads an index that is held whole in memory. The header is parsed once and leaves the places of
 * the words and their number; the dictionary and the hits are decoded from the same bytes when
 * they are asked for. An entry from ReadDictionary() carries the place that ReadHitLists() starts
 * from, so it belongs to the index it came from. Places and counts come from the file and are
 * compared with its size before they are followed.
 */
#include "medialibrary/ImageIndex.h"

#include <algorithm>

#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "medialibrary/Formats.h"
#include "medialibrary/ImageList.h"
#include "names/texts/media-library.h"

namespace medialibrary {

namespace {

/// Up to its zero.
std::string nameFrom(std::string_view bytes) {
  return fromListText(bytes.substr(0, bytes.find('\0')));
}

}  // namespace

Outcome<ImageIndex> ImageIndex::open(const std::filesystem::path& path) {
  auto bytes = readFile(path, largestFile);
  if (!bytes) return bytes.result();
  if (auto index = from(*std::move(bytes))) return *std::move(index);
  return Result::failure(filled(loadString(texts::libraryNoIndex), {path.string()}));
}

std::optional<ImageIndex> ImageIndex::from(std::string bytes) {
  ImageIndex index;
  index.bytes_ = std::move(bytes);
  // The bytes have to be in the index by now, as the header is read from there.
  if (!index.ReadIndexHeader()) return std::nullopt;
  return index;
}

bool ImageIndex::ReadIndexHeader() {
  const std::string_view bytes = bytes_;
  const auto isVersion = [&](const char* number) {
    // The start and the number fill 29 bytes, so the zero must be the thirtieth. The size has to
    // be checked before this is called.
    return bytes.starts_with(indexStart + number) && bytes[indexVersionSize - 1] == '\0';
  };
  if (bytes.size() < oldHeaderSize) return false;
  if (isVersion("1.0")) {
    constexpr unsigned groupsOfOld = 0x1F;
    version_ = 1000;
    groups_ = numberAt<std::uint8_t>(bytes, oldGroupsAt) & groupsOfOld;
    words_ = numberAt<std::uint32_t>(bytes, oldWordsAt);
    wordCount_ = numberAt<std::uint32_t>(bytes, oldWordCountAt);
    return true;
  }
  if (!isVersion("2.0") || bytes.size() < headerSize) return false;
  version_ = 2000;
  name_ = nameFrom(bytes.substr(nameAt, nameSize));
  groups_ = numberAt<std::uint16_t>(bytes, groupsAt);
  words_ = numberAt<std::uint32_t>(bytes, wordsAt);
  wordCount_ = numberAt<std::uint32_t>(bytes, wordCountAt);
  const std::size_t volumes = numberAt<std::uint8_t>(bytes, volumesAt);
  // Labels follow the header in steps of 30 bytes: the third begins at 78 + 60 = 138.
  if (bytes.size() - headerSize < volumes * nameSize) return false;
  for (std::size_t i = 0; i < volumes; ++i)
    volumeLabels_.push_back(nameFrom(bytes.substr(headerSize + i * nameSize, nameSize)));
  return true;
}

std::optional<std::vector<DictionaryEntry>> ImageIndex::ReadDictionary() const {
  // Keeps the subtractions below from wrapping around; the checks in the loop keep the place
  // within the bytes from there on.
  if (words_ > bytes_.size()) return std::nullopt;
  const std::string_view bytes = bytes_;
  const std::size_t lengthSize = version_ == 1000 ? 2 : 1;
  std::size_t place = words_;
  std::vector<DictionaryEntry> entries;
  // Each word takes more than four bytes, so a count that is too high cannot reserve more than the
  // file could hold.
  entries.reserve(std::min<std::size_t>(wordCount_, (bytes.size() - place) / numberSize));
  for (std::uint32_t i = 0; i < wordCount_; ++i) {
    if (bytes.size() - place < lengthSize) return std::nullopt;
    const std::size_t length = version_ == 1000 ? numberAt<std::uint16_t>(bytes, place)
                                                : numberAt<std::uint8_t>(bytes, place);
    place += lengthSize;
    if (length > longestWord || bytes.size() - place < length + numberSize) return std::nullopt;
    entries.push_back(
        {nameFrom(bytes.substr(place, length)), numberAt<std::uint32_t>(bytes, place + length)});
    // In the new version a word of five letters at place 100 has its length at 100, its text at
    // 101 and its number at 106; the next word begins at 110.
    place += length + numberSize;
  }
  return entries;
}

bool ImageIndex::ReadHitLists(const DictionaryEntry& entry, std::uint16_t relevance,
                              HITLIST& hits) const {
  const std::size_t countSize = version_ == 1000 ? 2 : 1, groupSize = version_ == 1000 ? 4 : 1;
  // The size is compared first, because the subtraction would wrap around in a file shorter than
  // the count.
  if (bytes_.size() < countSize || entry.hits > bytes_.size() - countSize) return false;

  // First whether all of them are whole, then their hits.
  for (const bool isTaken : {false, true}) {
    std::size_t place = entry.hits + countSize;
    // The old version has wider fields for the count and the group, of which the lowest byte is
    // read.
    for (int i = numberAt<std::uint8_t>(bytes_, entry.hits); i > 0; --i) {
      if (bytes_.size() - place < groupSize + numberSize) return false;
      const std::size_t group = numberAt<std::uint8_t>(bytes_, place);
      const std::size_t count = numberAt<std::uint32_t>(bytes_, place + groupSize);
      place += groupSize + numberSize;
      // The group becomes an index into the array. Dividing the bytes that are left avoids
      // multiplying a count that has not been checked.
      if (group >= groupCount || count > (bytes_.size() - place) / numberSize) return false;
      const std::size_t end = place + count * numberSize;
      if (isTaken) {
        for (; place < end; place += numberSize)
          hits[group].push_back({numberAt<std::uint32_t>(bytes_, place), relevance});
      }
      place = end;
    }
  }
  return true;
}

}  // namespace medialibrary

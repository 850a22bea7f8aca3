/*
 * Builds the two files of a media library in memory and puts them on disk as a pair. libraryOf()
 * hands the files to a ListWriter, which appends folders and records to the list and answers with
 * the byte offset of a record. These offsets are gathered by word and group, and the index is laid
 * out from them. writeLibrary() first writes both into an unfinished folder, then renames them
 * into place under a lock. As the index holds offsets into the list, the two must come from the
 * same call of libraryOf().
 */
#include "medialibrary/LibraryWriter.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <map>
#include <unordered_map>

#include "base/FileLock.h"
#include "base/Files.h"
#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/UnfinishedFolder.h"
#include "medialibrary/Formats.h"
#include "names/texts/files.h"

namespace medialibrary {

namespace {

/// The start of a text, in whole characters.
std::string_view startOf(std::string_view text, std::size_t most) {
  // Leaving here also keeps text[most] below within the text. The loop steps back over the later
  // bytes of a UTF-8 character: of "aé" (61 C3 A9) with most = 2, text[2] is such a byte and
  // text[1] is not, so "a" remains.
  if (text.size() <= most) return text;
  while (most > 0 && (text[most] & 0xC0) == 0x80) --most;
  return text.substr(0, most);
}

// At least one zero byte follows the text, as it gets no more than size - 1 bytes. A size of 0
// would wrap around.
std::string padded(std::string_view text, std::size_t size) {
  std::string bytes(startOf(text, size - 1));
  bytes.resize(size, '\0');
  return bytes;
}

/// The complete path of a folder as the list has it. Readers drop its first sign.
std::string listed(const std::filesystem::path& folder) {
  // "/media/art" becomes "\\media\art\": one backslash is put in front, the other is the root's
  // own slash turned round.
  std::string path = '\\' + folder.string();
  if (!path.ends_with('/')) path += '/';
  std::ranges::replace(path, '/', '\\');
  return path;
}

// The size of bytes_ before something is appended is the place of that thing. Bytes are never
// inserted or removed in between, so places given out earlier stay right until take() empties the
// writer.
class ListWriter {
 public:
  ListWriter() : bytes_(padded(listStart + "4.0", listVersionSize)) {
    // Records start right behind this header, so the first place is listHeaderSize.
    bytes_.resize(listHeaderSize, '\0');
  }

  /// The place of its record; nothing for a file that can't have one.
  std::optional<std::uint32_t> add(const MediaFile& file) {
    std::string text = file.path.filename().string();
    const std::filesystem::path folder = file.path.parent_path();
    // A '|' parts the name from the title and a '\' parts folders, so neither could be told from a
    // real separator later. A file refused here or by placeOf() leaves no bytes in the list.
    if (text.find_first_of("|\\") != std::string::npos || text.size() > longestText ||
        folder.native().find('\\') != std::string::npos || !isUtf8(file.path.native())) {
      return std::nullopt;
    }
    // The title gets what the name and the bar leave over, and the test keeps that at one byte or
    // more. If longestText were 10, a name of 7 bytes would leave 2 for the title, and one of 9
    // none.
    if (!file.title.empty() && text.size() + 1 < longestText) {
      std::string title(startOf(file.title, longestText - text.size() - 1));
      // ReadResultRecord() takes what stands before the last backslash of a title for a folder.
      std::ranges::replace(title, '\\', '/');
      text += '|' + title;
    }
    // This may append the folder, so it has to come before the record's own place is taken.
    const auto place = placeOf(folder);
    if (!place) return std::nullopt;
    const auto record = std::uint32_t(bytes_.size());
    append(text);
    appendNumber(bytes_, *place);
    return record;
  }
  std::string take() { return std::move(bytes_); }

 private:
  std::optional<std::uint32_t> placeOf(const std::filesystem::path& folder) {
    const std::string path = listed(folder);
    if (path.size() > longestText) return std::nullopt;
    // The size is read before the folder is appended and so is its place. A folder met before
    // keeps its first place and isn't written again.
    const auto [known, isNew] = folders_.try_emplace(path, std::uint32_t(bytes_.size()));
    if (isNew) {
      append(path);
      bytes_ += '\0';  // on no disc of its own
    }
    return known->second;
  }
  void append(const std::string& text) {
    appendNumber(bytes_, std::uint16_t(text.size()));
    bytes_ += text;
  }

  std::string bytes_;
  std::unordered_map<std::string, std::uint32_t> folders_;
};

using Groups = std::array<std::vector<std::uint32_t>, groupCount>;

// Two records in group 1 alone give 14 bytes: the number of groups (1), the group (1), the count 2
// in four bytes and twice four bytes of records.
std::string hitsOf(const Groups& groups) {
  std::string bytes;
  appendNumber(bytes, std::uint8_t(std::ranges::count_if(
                          groups, [](const auto& records) { return !records.empty(); })));
  for (std::size_t i = 0; i < groupCount; ++i) {
    if (groups[i].empty()) continue;
    appendNumber(bytes, std::uint8_t(i));
    appendNumber(bytes, std::uint32_t(groups[i].size()));
    for (const std::uint32_t record : groups[i]) appendNumber(bytes, record);
  }
  return bytes;
}

}  // namespace

// One byte is kept for the zero that padded() leaves at the end. `further` must be less than
// nameSize, or the difference wraps around.
std::string_view fittingName(std::string_view name, std::size_t further) {
  return startOf(name, nameSize - 1 - further);
}

LibraryFiles libraryOf(std::string_view name, const std::vector<MediaFile>& files) {
  LibraryFiles made;
  ListWriter list;
  // The map keeps the words in the order of their bytes, which is the order that SearchLibrary
  // looks them up in.
  std::map<std::string, Groups> words;
  MediaGroups all;
  for (const MediaFile& file : files) {
    const auto record = list.add(file);
    if (!record) continue;
    ++made.count;
    all.set(std::size_t(file.group));
    for (const std::string& word : file.words) {
      const std::string inCapitals = toUpper(word);
      // Words that are too long are left out whole, not cut: their length has to go into a single
      // byte of the dictionary.
      if (inCapitals.empty() || inCapitals.size() > longestWord) continue;
      std::vector<std::uint32_t>& records = words[inCapitals][std::size_t(file.group)];
      // All words of one file come before those of the next, so a repeated one finds its record at
      // the back. "sun" and "Sun" both become "SUN" and give one record.
      if (records.empty() || records.back() != *record) records.push_back(*record);
    }
  }
  made.list = list.take();

  std::size_t dictionarySize = 0;
  // The hits follow the dictionary, so its size must be known before the first entry can point to
  // them. With a numberSize of 4, "SEA" and "SUN" take 16 bytes: the hits of "SEA" start at
  // headerSize + 16 and, if they take 14 bytes, those of "SUN" at headerSize + 30.
  for (const auto& [word, groups] : words) dictionarySize += 1 + word.size() + numberSize;
  std::string dictionary, hits;
  for (const auto& [word, groups] : words) {
    appendNumber(dictionary, std::uint8_t(word.size()));
    dictionary += word;
    appendNumber(dictionary, std::uint32_t(headerSize + dictionarySize + hits.size()));
    hits += hitsOf(groups);
  }
  made.index = padded(indexStart + "2.0", indexVersionSize);
  // The resizes fill up with zeros to the fixed places of the header. They would cut off bytes if
  // an earlier part reached beyond the next place.
  made.index.resize(nameAt, '\0');
  made.index += padded(name, nameSize);
  made.index.resize(groupsAt, '\0');
  // Bit n stands for group n: photos (1) and sounds (8) give 2 + 256 = 258.
  appendNumber(made.index, std::uint16_t(all.to_ulong()));
  made.index.resize(wordsAt, '\0');
  appendNumber(made.index, std::uint32_t(headerSize));
  appendNumber(made.index, std::uint32_t(words.size()));
  made.index += dictionary + hits;
  return made;
}

Result writeLibrary(const std::filesystem::path& index, const LibraryFiles& files) {
  const std::filesystem::path list = std::filesystem::path(index).replace_extension(".lst");
  // The index leads into the list, so neither may stay behind when the disk is full.
  const auto folder = UnfinishedFolder::in(index.parent_path());
  if (!folder) return folder.result();
  const std::filesystem::path newIndex = folder->path() / "index",
                              newList = folder->path() / "list";
  if (const Result written = replaceFile(newIndex, files.index); !written) return written;
  if (const Result written = replaceFile(newList, files.list); !written) return written;
  // The lock is held for the renames but not for the slow writing before. OpenLibrary() locks the
  // same folder while it reads the pair.
  const FileLock turn(index.parent_path());
  if (turn.isBusy())
    return Result::failure(filled(loadString(texts::fileBusy), {index.string()}), EWOULDBLOCK);
  std::error_code error;
  // If the list can't be put in place, the index isn't touched either, and the old pair stays
  // together.
  std::filesystem::rename(newList, list, error);
  if (!error) std::filesystem::rename(newIndex, index, error);
  return error ? Result::failure(error.message(), error.value()) : Result();
}

}  // namespace medialibrary

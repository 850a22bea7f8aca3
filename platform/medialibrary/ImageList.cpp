/*
 * Finds records in a list that is held whole in memory. Files are reached by walking from the
 * header on, or directly by a place, which is how hits name them; a file's record then leads to
 * that of its folder. textAt() checks the length and text for both ways, and callers check what
 * stands behind. Lists of version 1000 hold lines of text instead and are read by place alone.
 */
#include "medialibrary/ImageList.h"

#include "base/LittleEndian.h"
#include "base/Text.h"
#include "medialibrary/Formats.h"

namespace medialibrary {

namespace {

/// The text of a record, when that and what stands behind it are whole.
std::optional<std::string_view> textAt(std::string_view bytes, std::size_t place) {
  // A place beyond the end must be refused first, or the subtraction would wrap around.
  if (place > bytes.size() || bytes.size() - place < lengthSize) return std::nullopt;
  const auto length = numberAt<std::int16_t>(bytes, place);
  const std::string_view rest = bytes.substr(place + lengthSize);
  if (length < 0 || length > longestText || rest.size() < std::size_t(length)) return std::nullopt;
  return rest.substr(0, std::size_t(length));
}

/// Folders have a '\' outside of a title.
bool isFolder(std::string_view text) {
  // "ART\PETS" is a folder; "cat.bmp|black\white" is a file, as its '\' stands in the title.
  return text.substr(0, text.find('|')).find('\\') != std::string_view::npos;
}

}  // namespace

int GetImageListVersion(std::string_view header) {
  const std::string_view start = header.substr(0, listVersionSize);
  const std::string_view text = start.substr(0, start.find('\0'));
  for (int version = 4; version > 0; --version) {
    // The whole text up to the zero has to match, so "4.01" is not taken for 4.0.
    if (text == listStart + std::to_string(version) + ".0") return version * 1000;
  }
  return 0;
}

std::string fromListText(std::string_view bytes) {
  if (isUtf8(bytes)) return std::string(bytes);
  std::u16string text;
  // Each byte becomes the character of the same number, 0xE9 for instance "é". Without the cast, a
  // signed char would turn it into 0xFFE9.
  for (const char c : bytes) text += static_cast<unsigned char>(c);
  return toUtf8(text);
}

Outcome<ImageList> ImageList::open(const std::filesystem::path& path) {
  auto bytes = readFile(path, largestFile);
  if (!bytes) return bytes.result();
  return ImageList(*std::move(bytes));
}

std::string_view ImageList::FileRecord::baseName(int version) const {
  const std::size_t end = name.find('.');
  if (end != std::string_view::npos) return name.substr(0, end);
  return version == 3000 ? name.substr(0, name.find('|')) : name;
}

void ImageList::WalkFileRecords(const std::function<void(const FileRecord&)>& visit) const {
  if (version_ == 1000) return;
  for (std::size_t place = listHeaderSize; const auto text = textAt(bytes_, place);) {
    const std::size_t end = place + lengthSize + text->size();
    if (isFolder(*text)) {
      // This may lie one byte past the end when the volume is cut off; textAt() then ends the
      // walk.
      place = end + volumeSize;
      continue;
    }
    if (bytes_.size() - end < folderPlaceSize) return;
    // The name points into the bytes of the list, so a visitor that keeps it for longer has to
    // copy it.
    visit({*text, std::uint32_t(place), numberAt<std::uint32_t>(bytes_, end)});
    place = end + folderPlaceSize;
  }
}

std::optional<ImageList::Folder> ImageList::ReadFolderRecord(std::uint32_t place) const {
  const auto text = textAt(bytes_, place);
  if (!text) return std::nullopt;
  const std::size_t end = place + lengthSize + text->size();
  // The byte behind the text is the volume and has to be there.
  if (end >= bytes_.size()) return std::nullopt;
  std::string path = fromListText(*text);
  if (!path.starts_with('\\')) path.insert(0, 1, '\\');
  return Folder{std::move(path), numberAt<std::uint8_t>(bytes_, end)};
}

std::optional<ImageList::Entry> ImageList::ReadFileRecord(std::uint32_t place) const {
  if (version_ == 1000) {
    if (place >= bytes_.size()) return std::nullopt;
    const std::string_view rest = std::string_view(bytes_).substr(place);
    const std::string line = fromListText(rest.substr(0, rest.find_first_of("\r\n")));
    if (line.empty()) return std::nullopt;
    // "C:\ART\CAT.BMP|Cat" is parted into "C:\ART\" and "CAT.BMP|Cat". Without a '\' the search
    // gives npos, which plus one is 0, and the folder stays empty.
    const std::size_t name = line.substr(0, line.find('|')).rfind('\\') + 1;
    return Entry{{line.substr(0, name), 0}, line.substr(name)};
  }
  const auto text = textAt(bytes_, place);
  if (!text) return std::nullopt;
  const std::size_t end = place + lengthSize + text->size();
  if (bytes_.size() - end < folderPlaceSize) return std::nullopt;
  // The four bytes behind the text are the place of the folder's record in the same list.
  auto folder = ReadFolderRecord(numberAt<std::uint32_t>(bytes_, end));
  if (!folder) return std::nullopt;
  return Entry{*std::move(folder), fromListText(*text)};
}

}  // namespace medialibrary

#include "module/albums/Shortcuts.h"

#include <algorithm>
#include <optional>

#include "base/Files.h"
#include "base/LittleEndian.h"
#include "base/Text.h"

namespace albums {

namespace fs = std::filesystem;

namespace {

constexpr std::uint64_t largest = 1 << 16;
constexpr std::size_t headerSize = 76, placeOfFlags = 20;

enum Part : std::uint32_t {
  items = 1,
  information = 2,
  description = 4,
  relativePath = 8,
  wideLetters = 128
};

/// With the folders as the other system parts them.
std::optional<std::string> relativePathIn(std::string_view bytes) {
  if (bytes.size() < headerSize || numberAt<std::uint32_t>(bytes, 0) != headerSize)
    return std::nullopt;
  const auto flags = numberAt<std::uint32_t>(bytes, placeOfFlags);
  if ((flags & relativePath) == 0) return std::nullopt;
  bytes.remove_prefix(headerSize);
  const auto take = [&bytes](std::size_t size) {
    const std::string_view taken = bytes.substr(0, size);
    bytes.remove_prefix(taken.size());
    return taken;
  };
  const auto count = [&take]() -> std::size_t {
    const std::string_view number = take(2);
    return number.size() == 2 ? numberAt<std::uint16_t>(number, 0) : 0;
  };
  if (flags & items) take(count());
  if ((flags & information) && bytes.size() >= 4) take(numberAt<std::uint32_t>(bytes, 0));
  const std::size_t letterSize = flags & wideLetters ? 2 : 1;
  if (flags & description) take(count() * letterSize);
  const std::string_view letters = take(count() * letterSize);
  if (letterSize == 1) return std::string(letters);
  std::u16string path;
  for (std::size_t at = 0; at + 1 < letters.size(); at += 2)
    path += char16_t(numberAt<std::uint16_t>(letters, at));
  return toUtf8(path);
}

}  // namespace

fs::path behindShortcut(const fs::path& file) {
  if (!equalsIgnoringCase(file.extension().string(), ".lnk")) return file;
  const auto bytes = readFile(file, largest);
  std::optional<std::string> path = bytes ? relativePathIn(*bytes) : std::nullopt;
  if (!path) return file;
  std::ranges::replace(*path, '\\', '/');
  const fs::path target = (file.parent_path() / *path).lexically_normal();
  std::error_code none;
  return fs::is_regular_file(target, none) ? target : file;
}

}  // namespace albums

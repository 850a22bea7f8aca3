#include "module/links/FileThumbnail.h"

#include <algorithm>

#include "base/Files.h"
#include "base/LittleEndian.h"
#include "filters/ForeignPicture.h"
#include "filters/foreign/Unpack.h"
#include "raster/Transform.h"

namespace links {

namespace {

constexpr std::string_view names[] = {"Thumbnails/thumbnail.png", "docProps/thumbnail.jpeg",
                                      "docProps/thumbnail.jpg", "docProps/thumbnail.png"};
/// Larger ones were made to fill the memory.
constexpr std::size_t largestList = 16 << 20, largestPicture = 8 << 20;

Outcome<std::string> damaged() {
  return Result::failure("damaged archive");
}

/// The list of all files in the archive, which stands at its end.
Outcome<std::string> listOf(const InputFile& archive) {
  constexpr std::string_view sign = "PK\x05\x06";
  constexpr std::size_t size = 22, longestRemark = 0xFFFF;
  const auto rest = std::size_t(std::min<std::uint64_t>(archive.size(), size + longestRemark));
  const auto end = archive.read(archive.size() - rest, rest);
  const std::size_t at = end ? end->rfind(sign) : std::string::npos;
  if (at == std::string::npos || at + size > end->size()) return damaged();
  const auto length = numberAt<std::uint32_t>(*end, at + 12);
  const auto start = numberAt<std::uint32_t>(*end, at + 16);
  return length > largestList ? damaged() : archive.read(start, length);
}

struct Entry {
  std::uint32_t place = 0;
  std::uint32_t size = 0;
  bool isPacked = false;
};

std::optional<Entry> findIn(std::string_view list) {
  constexpr std::size_t head = 46;
  while (list.size() >= head && list.starts_with("PK\x01\x02")) {
    const std::size_t name = numberAt<std::uint16_t>(list, 28);
    const std::size_t whole =
        head + name + numberAt<std::uint16_t>(list, 30) + numberAt<std::uint16_t>(list, 32);
    if (whole > list.size()) break;
    if (std::ranges::count(names, list.substr(head, name)) > 0) {
      return Entry{numberAt<std::uint32_t>(list, 42), numberAt<std::uint32_t>(list, 20),
                   numberAt<std::uint16_t>(list, 10) != 0};
    }
    list.remove_prefix(whole);
  }
  return std::nullopt;
}

Outcome<std::string> contentOf(const InputFile& archive, const Entry& entry) {
  constexpr std::size_t head = 30;
  const auto start = archive.read(entry.place, head);
  if (!start || entry.size > largestPicture) return damaged();
  const std::size_t names =
      numberAt<std::uint16_t>(*start, 26) + numberAt<std::uint16_t>(*start, 28);
  auto bytes = archive.read(entry.place + head + names, entry.size);
  if (!bytes || !entry.isPacked) return bytes;
  // The same packing as in such a file, whose head archives leave out.
  const std::string gzipHead("\x1F\x8B\x08\0\0\0\0\0\0\0", 10);
  return foreign::unpacked(gzipHead + *bytes, largestPicture);
}

/// Most of a page is empty, and would hide what lies behind it.
raster::ImagePtr withoutMargins(const raster::ImagePtr& picture) {
  if (picture->kind() != raster::Kind::rgb) return picture;
  constexpr int margin = 2;
  constexpr std::uint8_t white = 250;
  PixelRect area;
  for (int y = 0; y < picture->height(); ++y) {
    const std::uint8_t* const row = picture->row(y);
    for (int x = 0; x < picture->width(); ++x) {
      if (std::any_of(row + 3 * x, row + 3 * x + 3,
                      [](std::uint8_t level) { return level < white; }))
        area = area.united({x - margin, y - margin, x + margin + 1, y + margin + 1});
    }
  }
  if (area.isEmpty()) return picture;
  const auto rest = raster::cropped(*picture, area.intersected(picture->area()));
  return rest ? *rest : picture;
}

}  // namespace

raster::ImagePtr thumbnailIn(const std::filesystem::path& path) {
  const auto archive = InputFile::open(path);
  if (!archive) return nullptr;
  const auto list = listOf(*archive);
  const auto entry = list ? findIn(*list) : std::nullopt;
  const auto bytes = entry ? contentOf(*archive, *entry) : damaged();
  constexpr int longestSide = 2048;
  const auto picture = bytes ? filters::readSmallPicture(*bytes, longestSide) : bytes.result();
  if (!picture) return nullptr;
  // As large as on a screen, whatever the file says.
  raster::Properties properties = (*picture)->properties();
  properties.horizontal = properties.vertical = Resolution::perInch(96);
  return withoutMargins((*picture)->with(std::move(properties)));
}

}  // namespace links

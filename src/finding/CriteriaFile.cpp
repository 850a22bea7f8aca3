/*
 * Turns a search into the bytes of a criteria file and back, and saves and opens such files. A
 * padded signature, two version numbers and a tag come first, then the blocks of storeCriteria(),
 * and behind a mark a list of numbered fields. Writing uses the newest format. Reading takes the
 * format from the version numbers, or the oldest one if there is no signature and the file is long
 * enough, and then lets the fields add to the blocks or replace their values. A search from an
 * older format, or one that lost something unknown, is marked as partial.
 */
#include "module/finding/CriteriaFile.h"

#include <algorithm>

#include "base/Files.h"
#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/Wire.h"
#include "colour/FixedPalettes.h"
#include "fills/Stored.h"
#include "module/finding/CriteriaBlocks.h"
#include "names/texts/finding.h"

namespace finding {

namespace {

constexpr std::size_t signatureSize = 20;
constexpr std::size_t tagSize = 16;
constexpr std::string_view signature = "FRW NUBIX PLXD";
constexpr std::string_view tag = "SRCHTOOL_RLS";
constexpr int majorVersion = 12;
constexpr int minorVersion = 5;
/// All that the oldest files have before their sample fills.
constexpr std::size_t headerlessSize = 9'668;
/// Nobody describes a search with more; sample fills may hold pictures.
constexpr std::uint64_t largestFile = 256 << 20;

// Fills up with zeros: six behind the 14 characters of the signature, four behind the 12 of the
// tag.
std::string padded(std::string_view text, std::size_t size) {
  std::string bytes(text);
  bytes.resize(size);
  return bytes;
}

/// What has no place among the numbers stands behind them, where older programs do not look.
namespace more {
// Fonts take 1 to 3 and colours 4 and 5. The numbers stand in files, so a new field needs one that
// is not taken yet.
enum : std::uint32_t {
  firstFont = 1,
  firstColour = 4,
  fillPalette = 6,
  outlinePalette = 7,
  styleName = 8,
};
constexpr std::string_view mark = "PLX+";

// The order decides the field, 1 for artistic text, 2 for paragraphs and 3 for text on a path, in
// writing and in reading.
std::array<LetterTest CFindInfo::*, 3> letters() {
  return {&CFindInfo::artisticText, &CFindInfo::paragraphText, &CFindInfo::textOnPath};
}

std::string toBytes(const CFindInfo& info) {
  wire::Writer out;
  std::uint32_t field = firstFont;
  for (const auto member : letters()) out.text(field++, (info.*member).family.value);
  fills::write(out, firstColour, info.lens.first.value);
  fills::write(out, firstColour + 1, info.lens.second.value);
  // Each palette is a field of its own under the same number, and read() inserts them one by one.
  for (const int palette : info.fillColours.palettes) out.integer(fillPalette, palette);
  for (const int palette : info.outlineColours.palettes) out.integer(outlinePalette, palette);
  out.text(styleName, info.name.styleName);
  return out.take();
}

bool read(std::string_view bytes, CFindInfo& info) {
  wire::Reader in(bytes);
  while (in.next()) {
    switch (in.field()) {
      case firstFont:
      case firstFont + 1:
      case firstFont + 2:
        (info.*letters()[in.field() - firstFont]).family.value = in.text();
        break;
      case firstColour:
      case firstColour + 1:
        fills::read(in, in.field() == firstColour ? info.lens.first.value : info.lens.second.value);
        break;
      case fillPalette:
        info.fillColours.palettes.insert(in.integer<int>());
        break;
      case outlinePalette:
        info.outlineColours.palettes.insert(in.integer<int>());
        break;
      case styleName:
        // Replaces the name from the block, which was cut to 31 units.
        info.name.styleName = in.text();
        break;
      // A field with another number is passed over and is no damage.
      default:
        break;
    }
  }
  return in.ok();
}
}  // namespace more

std::optional<Format> formatOf(int major, int minor) {
  switch (major) {
    case 8:
      return Format::v8;
    case 9:
      return Format::v9;
    case 10:
    case 11:
      return Format::v10;
    case majorVersion:
      // 12.3 gives v12 and 12.5 gives now. Higher versions have been turned away by searchFrom()
      // before this.
      return minor < minorVersion ? Format::v12 : Format::now;
    default:
      return std::nullopt;
  }
}

/// Nothing here can meet a condition for what the program has not got, and no page shows it.
/// Answers whether there was any.
bool dropUnknown(CFindInfo& info) {
  const CFindInfo before = info;
  for (ColourGroups* const colours : {&info.fillColours, &info.outlineColours})
    std::erase_if(colours->palettes, [](int number) { return !colour::fixedPalette(number); });
  if (info.linearDimension.style.value >= numberStyles)
    info.linearDimension.style = info.linearDimension.precision = {};
  return info != before;
}

}  // namespace

std::string toBytes(const CFindInfo& info) {
  CriteriaBlock block;
  std::string text = padded(signature, signatureSize);
  block.raw(text, signatureSize);
  for (int number : {majorVersion, minorVersion}) block.number(number, 0, 99);
  text = padded(tag, tagSize);
  block.raw(text, tagSize);
  // storeCriteria() changes the search even when it writes, so it gets a copy. The fields behind
  // the mark are made from the search as it came.
  CFindInfo stored = info;
  storeCriteria(block, stored);
  std::string mark(more::mark);
  block.raw(mark, mark.size());
  std::string rest = more::toBytes(info);
  block.counted(rest);
  return block.bytes();
}

Outcome<StoredSearch> searchFrom(std::string_view bytes, const std::string& fileName) {
  const Result damaged = Result::failure(filled(loadString(texts::searchNotASearch), {fileName}));
  std::optional<Format> format;
  const bool hasHeader = bytes.starts_with(signature);
  if (hasHeader) {
    // Has to come before the numbers at 20 and 24 are read. The whole header is 20 + 8 + 16 = 44
    // bytes.
    if (bytes.size() < signatureSize + 8 + tagSize) return damaged;
    const int major = numberAt<std::int32_t>(bytes, signatureSize);
    const int minor = numberAt<std::int32_t>(bytes, signatureSize + 4);
    // 12.6 and 13.0 get a message of their own, while versions below 8 have no format and count as
    // damaged.
    if (major > majorVersion || (major == majorVersion && minor > minorVersion))
      return Result::failure(filled(loadString(texts::searchTooNew), {fileName}));
    format = formatOf(major, minor);
    bytes.remove_prefix(signatureSize + 8);
  } else if (bytes.size() >= headerlessSize) {
    format = Format::headerless;
  }
  // Compares all 16 bytes, zeros included. A file without a signature starts with the tag at once.
  if (!format || !bytes.starts_with(padded(tag, tagSize))) return damaged;
  bytes.remove_prefix(tagSize);

  StoredSearch search;
  search.isPartial = *format != Format::now;
  CriteriaBlock block(bytes, *format);
  storeCriteria(block, search.info);
  if (!block.ok()) return damaged;
  // Without the mark the blocks alone make the search. With it, a list that is cut off or cannot
  // be read makes the file damaged.
  if (std::string_view rest = block.rest(); !search.isPartial && rest.starts_with(more::mark)) {
    CriteriaBlock behind(rest.substr(more::mark.size()), *format);
    std::string own;
    behind.counted(own);
    if (!behind.ok() || !more::read(own, search.info)) return damaged;
  }
  // dropUnknown() has to stand first: behind the || it would not run for a search that is partial
  // already.
  search.isPartial = dropUnknown(search.info) || search.isPartial;
  return search;
}

Result saveSearch(const std::filesystem::path& path, const CFindInfo& info) {
  return replaceFile(path, toBytes(info));
}

Outcome<StoredSearch> openSearch(const std::filesystem::path& path) {
  const auto bytes = readFile(path, largestFile);
  if (!bytes) return bytes.result();
  // Messages name the file without its folder.
  return searchFrom(*bytes, path.filename().string());
}

}  // namespace finding

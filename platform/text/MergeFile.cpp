/*
 * Turns a title and its texts into the bytes of a merge file and back. Writing builds everything
 * as UTF-16 units and splits them into bytes at the end. Reading first brings the bytes to UTF-16
 * with bare line feeds, so that the parsing knows only one line end. A single Reader then moves
 * forward through the title line and from one "@" header to the next, lent by reference to the
 * function for each kind of text. One text that can't be read makes the whole read fail.
 */
#include "text/MergeFile.h"

#include <algorithm>

#include "base/Text.h"
#include "text/Story.h"

namespace text {

namespace {

using Unit = char16_t;
constexpr std::u16string_view textEnd = u"<KVT>";
constexpr std::u16string_view paragraphMark = u"<P:";

void append(std::u16string& file, std::u32string_view characters) {
  file += toUtf16(toUtf8(characters));
}

/// Whatever an editor has made of the encoding and of the ends of lines.
std::optional<std::u16string> unitsOf(std::string_view file) {
  std::u16string units;
  const bool isOtherWay = file.starts_with("\xFE\xFF");
  // The writer puts no byte order mark in front, so a zero byte near the start also counts as
  // UTF-16. The "#" or "\r" of the first line brings one.
  const bool isUtf16 = isOtherWay || file.starts_with("\xFF\xFE") ||
                       file.substr(0, 4000).find('\0') != std::string_view::npos;
  if (!isUtf16) {
    if (!isUtf8(file)) return std::nullopt;
    units = toUtf16(file);
  } else {
    if (file.size() % 2 != 0) return std::nullopt;
    units.reserve(file.size() / 2);
    for (std::size_t i = 0; i < file.size(); i += 2) {
      const auto low = std::uint8_t(file[i + (isOtherWay ? 1 : 0)]);
      const auto high = std::uint8_t(file[i + (isOtherWay ? 0 : 1)]);
      units += Unit(high << 8 | low);
    }
  }
  // Left in, the mark would count as a character of the title line and upset its pairs.
  if (units.starts_with(u'\uFEFF')) units.erase(0, 1);
  std::u16string lines;
  lines.reserve(units.size());
  for (std::size_t i = 0; i < units.size(); ++i) {
    // Drops the "\r" of a pair and turns a lone one into a feed: "a\r\nb\rc" becomes "a\nb\nc".
    const bool isBeforeFeed = units[i] == u'\r' && i + 1 < units.size() && units[i + 1] == u'\n';
    if (!isBeforeFeed) lines += units[i] == u'\r' ? u'\n' : units[i];
  }
  return lines;
}

/// Reads from one place on.
class Reader {
 public:
  // The parts handed out are views into this text, which must outlive them and the reader.
  explicit Reader(std::u16string_view all) : rest_(all) {}

  /// Up to a mark, which is passed; nothing when it never comes.
  std::optional<std::u16string_view> upTo(std::u16string_view mark) {
    const std::size_t end = rest_.find(mark);
    if (end == std::u16string_view::npos) return std::nullopt;
    const std::u16string_view part = rest_.substr(0, end);
    rest_.remove_prefix(end + mark.size());
    return part;
  }
  bool takes(std::u16string_view mark) {
    if (!rest_.starts_with(mark)) return false;
    rest_.remove_prefix(mark.size());
    return true;
  }

 private:
  std::u16string_view rest_;
};

std::u32string charactersOf(std::u16string_view units) {
  return toUtf32(toUtf8(units));
}

/// Free text is one paragraph, with breaks of lines in it.
std::optional<MergedText> readFree(Reader& reader) {
  // An empty text has nothing between its first line and its end.
  auto words =
      reader.takes(textEnd) ? std::u16string_view() : reader.upTo(u"\n" + std::u16string(textEnd));
  if (!words) return std::nullopt;
  std::u32string characters = charactersOf(*words);
  std::ranges::replace(characters, U'\n', lineBreak);
  return MergedText{.paragraphs = {std::move(characters)}};
}

std::optional<MergedText> readFramed(Reader& reader) {
  MergedText text{.isFramed = true};
  const std::u16string next = u"\n" + std::u16string(paragraphMark);
  if (!reader.takes(paragraphMark)) return std::nullopt;
  for (;;) {
    const auto number = reader.upTo(u">");
    if (!number || number->empty()) return std::nullopt;
    // A number made of dashes closes the list; the others must be digits, but their order and
    // values aren't checked.
    if (std::ranges::all_of(*number, [](Unit c) { return c == u'-'; })) break;
    if (!std::ranges::all_of(*number, [](Unit c) { return c >= u'0' && c <= u'9'; }))
      return std::nullopt;
    const auto words = reader.upTo(next);
    if (!words) return std::nullopt;
    // Lines that were added in an editor are paragraphs of their own.
    std::u32string characters = charactersOf(*words);
    // "ab\ncd" gives "ab" and "cd". The `<=` lets empty words still give one empty paragraph.
    for (std::size_t begin = 0; begin <= characters.size();) {
      const std::size_t end = std::min(characters.find(U'\n', begin), characters.size());
      text.paragraphs.push_back(characters.substr(begin, end - begin));
      begin = end + 1;
    }
  }
  const bool isWhole = reader.upTo(textEnd).has_value() && !text.paragraphs.empty();
  return isWhole ? std::optional(std::move(text)) : std::nullopt;
}

/// Behind the word that tells the kind; 0 for anything else.
std::uint64_t numberIn(std::u16string_view header) {
  std::uint64_t number = 0;
  constexpr std::uint64_t most = std::uint64_t(1) << 60;
  const std::size_t blank = header.find(u' ');
  // Without a blank this starts at the header's end, so the result is 0. The header must not be
  // empty, or size() - 1 would wrap; the caller's test of the kind sees to that.
  for (const Unit digit : header.substr(std::min(blank, header.size() - 1) + 1)) {
    // Tested before multiplying, so the number can't overflow 64 bits.
    if (digit < u'0' || digit > u'9' || number > most / 10) return 0;
    number = number * 10 + (digit - u'0');
  }
  return number;
}

}  // namespace

std::string writeMergeFile(const MergeFile& merge) {
  std::u16string file;
  const std::u32string title = toUtf32(merge.title);
  // Last character first, each with a "#" behind it: "ab" becomes "b#a#".
  for (auto letter = title.rbegin(); letter != title.rend(); ++letter) {
    append(file, {&*letter, 1});
    file += u'#';
  }
  file += u"\r\n";
  for (const MergedText& each : merge.texts) {
    file += each.isFramed ? u"@PTXT" : u"@ATXT";
    if (each.number != 0) file += toUtf16(" " + std::to_string(each.number));
    file += u"\r\n";
    if (!each.isFramed) {
      for (const std::u32string& paragraph : each.paragraphs) {
        // Breaks become ends of lines here, which readFree turns back into breaks.
        for (const char32_t c : paragraph)
          c == lineBreak ? void(file += u"\r\n") : append(file, {&c, 1});
        file += u"\r\n";
      }
    } else {
      for (std::size_t i = 0; i < each.paragraphs.size(); ++i) {
        std::string number = std::to_string(i + 1);
        // Pads to four digits, 7 to "0007"; the maximum keeps the subtraction from wrapping for
        // longer numbers.
        number.insert(0, std::max<std::size_t>(4, number.size()) - number.size(), '0');
        file += toUtf16("<P:" + number + '>');
        append(file, each.paragraphs[i]);
        file += u"\r\n";
      }
      file += u"<P:---->\r\n";
    }
    file += u"<KVT>\r\n\r\n";
  }
  std::string bytes;
  bytes.reserve(file.size() * 2);
  for (const Unit unit : file) {
    // Low byte first, as unitsOf expects when there is no mark.
    bytes += char(unit & 0xFF);
    bytes += char(unit >> 8);
  }
  return bytes;
}

std::optional<MergeFile> readMergeFile(std::string_view bytes) {
  const auto units = unitsOf(bytes);
  if (!units) return std::nullopt;
  Reader reader(*units);
  const auto name = reader.upTo(u"\n");
  if (!name) return std::nullopt;
  const std::u32string marked = charactersOf(*name);
  if (marked.size() % 2 != 0) return std::nullopt;
  std::u32string title;
  // Walks the pairs from the end, which undoes the reversal: "b#a#" gives "a", then "b".
  for (std::size_t i = marked.size(); i >= 2; i -= 2) {
    if (marked[i - 1] != U'#') return std::nullopt;
    title += marked[i - 2];
  }
  MergeFile file{toUtf8(title), {}};
  // Skips whatever stands between texts, such as the empty line after each; no further "@" ends
  // the file normally.
  while (reader.upTo(u"@")) {
    const auto header = reader.upTo(u"\n");
    const Unit kind = header && !header->empty() ? header->front() : u' ';
    std::optional<MergedText> text;
    if (kind == u'A' || kind == u'a') text = readFree(reader);
    if (kind == u'P' || kind == u'p') text = readFramed(reader);
    if (!text) return std::nullopt;
    text->number = numberIn(*header);
    file.texts.push_back(std::move(*text));
  }
  return file;
}

}  // namespace text

/*
 * Parses ini text into sections of lines and edits it in place, keeping each untouched line as it
 * was written, comments and odd spacing included. Beside its text, a line holds its key, a
 * lower-case form for lookups and the unquoted value; headings, comments and blank lines have an
 * empty key. The first section has no name and takes what stands above the first heading. Parsing,
 * adding and listing rely on its being there.
 */
#include "base/IniText.h"

#include <algorithm>

#include "base/Text.h"

namespace {

/// The form in which names are compared.
std::string sorted(std::string_view name) {
  std::string lower(name);
  for (char& c : lower) {
    // One byte outside ASCII hands the whole name to toLower(), as single bytes can't be folded
    // there.
    if (static_cast<unsigned char>(c) >= 0x80) return toLower(name);
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
  }
  return lower;
}

// A line break inside a value would split it, and "a\n[b]" would come back as a heading. A zero
// byte would make parse() refuse the file.
std::string oneLine(std::string_view text) {
  std::string line(text);
  std::ranges::replace_if(
      line, [](char c) { return c == '\n' || c == '\r' || c == '\0'; }, ' ');
  return line;
}

bool isQuoted(std::string_view text) {
  // The size test keeps a lone quote from counting as both ends.
  return text.size() >= 2 && text.front() == '"' && text.back() == '"';
}

std::u16string utf16(std::string_view bytes, bool bigEndian) {
  // An odd byte at the end is dropped.
  std::u16string text(bytes.size() / 2, u'\0');
  for (std::size_t i = 0; i < text.size(); ++i) {
    const auto first = static_cast<unsigned char>(bytes[2 * i]);
    const auto second = static_cast<unsigned char>(bytes[2 * i + 1]);
    text[i] = static_cast<char16_t>(bigEndian ? first << 8 | second : second << 8 | first);
  }
  return text;
}

std::string decoded(std::string_view bytes) {
  // The marks are tested before the UTF-8 check. Text that is neither marked nor valid UTF-8 is
  // taken byte by byte as Latin-1, so 0xE9 becomes é.
  if (bytes.starts_with("\xFF\xFE")) return toUtf8(utf16(bytes.substr(2), false));
  if (bytes.starts_with("\xFE\xFF")) return toUtf8(utf16(bytes.substr(2), true));
  if (bytes.starts_with("\xEF\xBB\xBF")) bytes.remove_prefix(3);
  if (isUtf8(bytes)) return std::string(bytes);
  std::u16string text;
  for (const char c : bytes) text += static_cast<unsigned char>(c);
  return toUtf8(text);
}

}  // namespace

std::optional<IniText> IniText::parse(std::string_view bytes) {
  const std::string text = decoded(bytes);
  const auto isNoText = [](char c) {
    return static_cast<unsigned char>(c) < ' ' && c != '\n' && c != '\r' && c != '\t' && c != '\f';
  };
  // Checked after decoding, because UTF-16 has a zero byte in every ASCII letter.
  if (std::ranges::any_of(text, isNoText)) return std::nullopt;

  IniText parsed;
  std::string_view rest = text;
  while (!rest.empty()) {
    const std::size_t end = std::min(rest.find('\n'), rest.size());
    std::string_view line = rest.substr(0, end);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    if (line.ends_with('\r')) line.remove_suffix(1);

    const std::string_view content = trimmed(line);
    const std::size_t sign = content.find('=');
    // Tested before the equals sign counts, so "[a=b]" is a heading. The last bracket ends the
    // name: "[a]b]" is called "a]b".
    if (content.starts_with('[') && content.rfind(']') != std::string_view::npos) {
      const std::string_view name = trimmed(content.substr(1, content.rfind(']') - 1));
      parsed.sections_.push_back({std::string(name), sorted(name), {}});
      parsed.sections_.back().lines.push_back({std::string(line), {}, {}, {}});
    } else if (content.starts_with(';') || sign == std::string_view::npos || sign == 0) {
      // Kept for toText() alone; the empty key hides it from lookups.
      parsed.sections_.back().lines.push_back({std::string(line), {}, {}, {}});
    } else {
      const std::string_view key = trimmed(content.substr(0, sign));
      std::string_view value = trimmed(content.substr(sign + 1));
      // Trimming came first, so blanks inside the quotes survive. Just the outer pair goes: ""x""
      // yields "x" with its own quotes.
      if (isQuoted(value)) value = value.substr(1, value.size() - 2);
      parsed.sections_.back().lines.push_back(
          {std::string(line), std::string(key), sorted(key), std::string(value)});
    }
  }
  return parsed;
}

std::string IniText::toText() const {
  std::string text;
  for (const Section& section : sections_) {
    for (const Line& line : section.lines) text.append(line.text).append("\n");
  }
  return text;
}

const IniText::Section* IniText::find(std::string_view section) const {
  // Where a heading is repeated, the first one answers.
  const auto found = std::ranges::find(sections_, sorted(section), &Section::sortedName);
  return found == sections_.end() ? nullptr : &*found;
}

std::optional<std::string> IniText::value(std::string_view section, std::string_view key) const {
  const Section* in = find(section);
  // An empty key would match the heading line.
  if (!in || key.empty()) return std::nullopt;
  const auto line = std::ranges::find(in->lines, sorted(key), &Line::sortedKey);
  if (line == in->lines.end()) return std::nullopt;
  return line->value;
}

IniText::Line IniText::lineOf(std::string_view key, std::string_view value) {
  Line line{{}, oneLine(key), sorted(oneLine(key)), oneLine(value)};
  // Quotes keep the blanks at the ends, and a value's own quotes.
  const bool needsQuotes = trimmed(line.value).size() != line.value.size() || isQuoted(line.value);
  const std::string_view quote = needsQuotes ? "\"" : "";
  line.text.append(line.key).append("=").append(quote).append(line.value).append(quote);
  return line;
}

void IniText::set(std::string_view name, std::string_view key, std::string_view value) {
  auto section = std::ranges::find(sections_, sorted(name), &Section::sortedName);
  if (section == sections_.end()) {
    // An empty line parts the sections for whoever reads the file.
    if (auto& before = sections_.back().lines; !before.empty() && !before.back().text.empty()) {
      before.emplace_back();
    }
    const std::string heading = oneLine(name);
    // Inserting may move the sections, so the iterator is taken anew.
    section = sections_.insert(section, {heading, sorted(heading), {}});
    section->lines.push_back({"[" + heading + "]", {}, {}, {}});
  }
  Line line = lineOf(key, value);
  auto& lines = section->lines;
  auto place = std::ranges::find(lines, line.sortedKey, &Line::sortedKey);
  if (place != lines.end()) {
    // An equal value leaves the line's spacing and quotes alone; a different one rewrites it
    // whole, "Key = 1" becoming "key=2" if the caller writes it so.
    if (place->value != line.value) *place = std::move(line);
    return;
  }
  while (place != lines.begin() && std::prev(place)->text.empty()) --place;
  // The place was moved up past blank lines at the end, so the gap before the next heading stays
  // below the new entry.
  lines.insert(place, std::move(line));
}

void IniText::remove(std::string_view name, std::string_view key) {
  const auto section = std::ranges::find(sections_, sorted(name), &Section::sortedName);
  // Without the test for an empty key, the heading, comments and blank lines would all be erased.
  if (section == sections_.end() || key.empty()) return;
  std::erase_if(section->lines,
                [key = sorted(key)](const Line& line) { return line.sortedKey == key; });
}

void IniText::removeSection(std::string_view name) {
  std::erase_if(sections_, [name = sorted(name)](const Section& section) {
    // Removes every section of that name, repeated ones too. An empty name is refused, which keeps
    // the nameless first section.
    return !name.empty() && section.sortedName == name;
  });
}

std::vector<std::string> IniText::sections() const {
  std::vector<std::string> names;
  // Starts at 1 to skip the nameless section; a repeated heading is listed again.
  for (std::size_t i = 1; i < sections_.size(); ++i) names.push_back(sections_[i].name);
  return names;
}

std::vector<std::string> IniText::keys(std::string_view section) const {
  std::vector<std::string> names;
  if (const Section* in = find(section)) {
    for (const Line& line : in->lines) {
      if (!line.key.empty()) names.push_back(line.key);
    }
  }
  return names;
}

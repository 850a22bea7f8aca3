/*
 * Turns the lines that FTP servers send for a folder into entries, and their names into local
 * ones. entryOf reads facts that stand before a name. entryOfList tells by the first character
 * whether a line is of the Unix kind or one for entryOfOther. A line of the wrong form gives no
 * entry, while an unreadable size or an impossible date is just left empty. Both ways check names
 * with isPlainName, so that no entry has a slash in its name.
 */
#include "transfer/FtpListing.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>
#include <vector>

#include "base/Text.h"

namespace transfer {

namespace {

using Time = std::chrono::system_clock::time_point;

// All of the text must be the number: "", "12a", " 12" and what overflows give none.
template <class Number>
std::optional<Number> numberIn(std::string_view text) {
  Number number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

std::optional<Time> timeAt(int year, unsigned month, unsigned day, int hour, int minute,
                           int second = 0) {
  const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(month),
                                         std::chrono::day(day)};
  const bool isTime = hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0;
  // These years keep the sum within a clock that counts nanoseconds in 64 bits, which ends in
  // 2262.
  if (!date.ok() || !isTime || year < 1900 || year > 2200) return std::nullopt;
  return std::chrono::sys_days(date) + std::chrono::hours(hour) + std::chrono::minutes(minute) +
         std::chrono::seconds(second);
}

/// "20200112103000", perhaps with parts of a second.
std::optional<Time> timeOfFact(std::string_view text) {
  // Only the first 14 characters are read, here as 2020, 01, 12, 10, 30 and 00.
  if (text.size() < 14) return std::nullopt;
  const auto part = [text](std::size_t from, std::size_t size) {
    return numberIn<unsigned>(text.substr(from, size)).value_or(99);
  };
  const auto year = numberIn<int>(text.substr(0, 4));
  return year ? timeAt(*year, part(4, 2), part(6, 2), int(part(8, 2)), int(part(10, 2)),
                       int(part(12, 2)))
              : std::nullopt;
}

}  // namespace

bool isPlainName(std::string_view name) {
  // Without the cast, bytes of UTF-8 letters could be negative and count as control characters.
  return !name.empty() && name != "." && name != ".." && std::ranges::none_of(name, [](char each) {
    return each == '/' || static_cast<unsigned char>(each) < ' ';
  });
}

std::optional<FtpEntry> entryOf(std::string_view line) {
  while (line.ends_with('\r') || line.ends_with('\n')) line.remove_suffix(1);
  // The first blank ends the facts; further ones belong to the name.
  const std::size_t blank = line.find(' ');
  if (blank == line.npos) return std::nullopt;
  FtpEntry entry{.name = std::string(line.substr(blank + 1))};
  if (!isPlainName(entry.name)) return std::nullopt;
  for (const std::string& fact : split(line.substr(0, blank), ';')) {
    // The first sign splits, so "type=OS.unix=slink:x" has the value "OS.unix=slink:x" and counts
    // as a link.
    const std::size_t sign = fact.find('=');
    if (sign == fact.npos) continue;
    const std::string name = toLower(fact.substr(0, sign)), value = fact.substr(sign + 1);
    if (name == "type") {
      const std::string type = toLower(value);
      if (type == "cdir" || type == "pdir") return std::nullopt;
      entry.isFolder = type == "dir";
      entry.isLink = type.find("link") != type.npos;
    } else if (name == "size") {
      entry.size = numberIn<std::uint64_t>(value);
    } else if (name == "modify") {
      entry.changed = timeOfFact(value);
    }
  }
  // Waits for the end of the loop, since the facts may come in any order.
  if (entry.isFolder) entry.size.reset();
  return entry;
}

namespace {

/// From one blank to the next, and where the line goes on.
struct Word {
  std::string_view text;
  std::size_t end = 0;
};

// Stops after `most` words; the end of the last one then shows where a name with blanks begins.
std::vector<Word> wordsOf(std::string_view line, std::size_t most) {
  std::vector<Word> words;
  for (std::size_t at = 0; words.size() < most;) {
    at = line.find_first_not_of(' ', at);
    if (at == line.npos) break;
    const std::size_t end = std::min(line.find(' ', at), line.size());
    words.push_back({line.substr(at, end - at), end});
    at = end;
  }
  return words;
}

unsigned monthOf(std::string_view name) {
  constexpr std::array<std::string_view, 12> months{"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                                    "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
  const auto found = std::ranges::find(months, name);
  return found == months.end() ? 0 : unsigned(found - months.begin()) + 1;
}

/// `last` is "10:30" or "2020".
std::optional<Time> timeOfList(unsigned month, unsigned day, std::string_view last, Time now) {
  const std::size_t colon = last.find(':');
  // With a year there is no time, so midnight is taken. An unreadable year becomes 0, which timeAt
  // refuses.
  if (colon == last.npos) return timeAt(numberIn<int>(last).value_or(0), month, day, 0, 0);
  const int hour = numberIn<int>(last.substr(0, colon)).value_or(-1);
  const int minute = numberIn<int>(last.substr(colon + 1)).value_or(-1);
  const std::chrono::year_month_day today(std::chrono::floor<std::chrono::days>(now));
  // On 5 January 2021, "Dec 30 10:30" would be in the future, so it is taken for 2020. A 29
  // February that this year lacks is tried in the last one too.
  const auto time = timeAt(int(today.year()), month, day, hour, minute);
  // The server's clock may be in another part of the world.
  const bool isToCome = !time || *time > now + std::chrono::days(1);
  return isToCome ? timeAt(int(today.year()) - 1, month, day, hour, minute) : time;
}

/// "01-12-20", "10:30AM", "<DIR>" or a size, and the name.
std::optional<FtpEntry> entryOfOther(std::string_view line) {
  const std::vector<Word> words = wordsOf(line, 3);
  if (words.size() < 3) return std::nullopt;
  const std::string start(line.substr(0, words[1].end));
  unsigned month = 0, day = 0;
  int year = 0, hour = 0, minute = 0;
  char half = 0;
  // Five fields are enough, as times of 24 hours have no letter after them.
  if (std::sscanf(start.c_str(), "%2u-%2u-%4d %2d:%2d%c", &month, &day, &year, &hour, &minute,
                  &half) < 5) {
    return std::nullopt;
  }
  // 20 becomes 2020 and 98 becomes 1998; four digits stay.
  if (year < 100) year += year < 70 ? 2000 : 1900;
  // 12AM becomes 0, 12PM stays 12 and 1PM becomes 13.
  if (half == 'P' || half == 'A') hour = hour % 12 + (half == 'P' ? 12 : 0);
  FtpEntry entry{.isFolder = words[2].text == "<DIR>",
                 .size = numberIn<std::uint64_t>(words[2].text),
                 .changed = timeAt(year, month, day, hour, minute)};
  const std::size_t name = line.find_first_not_of(' ', words[2].end);
  if (name != line.npos) entry.name = line.substr(name);
  return entry;
}

}  // namespace

std::optional<FtpEntry> entryOfList(std::string_view line, Time now) {
  while (line.ends_with('\r') || line.ends_with('\n')) line.remove_suffix(1);
  const auto plain = [](std::optional<FtpEntry> entry) {
    return entry && isPlainName(entry->name) ? entry : std::nullopt;
  };
  if (line.empty() || std::string_view("-dl").find(line.front()) == line.npos)
    return plain(entryOfOther(line));
  // Some leave out the group, so the date tells where the columns are.
  const std::vector<Word> words = wordsOf(line, 9);
  // Looks for a month followed by a number. In "-rw-r--r-- 1 me users 12 Jan 12 10:30 a.svg" that
  // is word 5, counted from 0, so word 4 is the size and the name follows word 7. Without the
  // group each is one earlier.
  for (std::size_t i = 3; i + 2 < words.size(); ++i) {
    const unsigned month = monthOf(words[i].text);
    const auto day = numberIn<unsigned>(words[i + 1].text);
    if (month == 0 || !day) continue;
    FtpEntry entry{.isFolder = line.front() == 'd',
                   .isLink = line.front() == 'l',
                   .changed = timeOfList(month, *day, words[i + 2].text, now)};
    if (!entry.isFolder) entry.size = numberIn<std::uint64_t>(words[i - 1].text);
    // Skips just one blank, so that a name keeps those at its start.
    if (words[i + 2].end < line.size()) entry.name = line.substr(words[i + 2].end + 1);
    // "a -> parts/b" becomes "a"; with the target left on, its slash would make isPlainName refuse
    // the entry.
    if (entry.isLink) entry.name = entry.name.substr(0, entry.name.find(" -> "));
    return plain(entry);
  }
  return std::nullopt;
}

std::string localNameOf(std::string_view name) {
  if (const std::size_t last = name.find_last_of("/\\"); last != name.npos)
    name.remove_prefix(last + 1);
  // What is no character becomes one that can be read.
  std::string local = toUtf8(toUtf32(name));
  // A control character left in would fail isPlainName below, and the whole name would be lost.
  std::ranges::replace_if(
      local,
      [](char each) {
        return static_cast<unsigned char>(each) < ' ' || each == ':' || each == '"';
      },
      '_');
  constexpr std::size_t longest = 200;  // bytes; file systems end at 255
  if (local.size() > longest) {
    const std::size_t dot = local.rfind('.');
    const std::string ending =
        dot != local.npos && local.size() - dot < 20 ? local.substr(dot) : "";
    // A name of 250 bytes that ends in ".svg" keeps its first 196 bytes and the ending, 200 in
    // all. The loop goes back further where the cut would split a character.
    std::size_t end = longest - ending.size();
    while (!isUtf8(std::string_view(local).substr(0, end))) --end;
    local = local.substr(0, end) + ending;
  }
  // Catches "..", and names like "a/" of which nothing is left.
  return isPlainName(local) ? local : "_";
}

}  // namespace transfer

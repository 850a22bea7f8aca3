// Format: numbers, dates and texts by patterns such as "#,##0.00;(0)" and "yyyy-mm-dd".
#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/Text.h"
#include "com/Dispatch.h"
#include "com/WrittenValues.h"
#include "macros/library/Calendar.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

struct Named {
  std::string_view name, pattern;
};
// format() puts these patterns in place of their names and goes on as with any other. The second
// section of "Currency" has no minus, so -5 becomes "($5.00)".
constexpr Named namedNumbers[] = {
    {"Currency", "$#,##0.00;($#,##0.00)"},
    {"Fixed", "0.00"},
    {"Standard", "#,##0.00"},
    {"Percent", "0.00%"},
    {"Scientific", "0.00E+00"},
};
constexpr Named namedDates[] = {
    {"Long Date", "dddd, mmmm d, yyyy"},
    {"Medium Date", "dd-mmm-yy"},
    {"Short Date", "yyyy-mm-dd"},
    {"Long Time", "hh:nn:ss"},
    {"Medium Time", "hh:nn AM/PM"},
    {"Short Time", "hh:nn"},
    {"General Date", "c"},
};
constexpr Named namedTruths[] = {
    {"Yes/No", "Yes/No"}, {"True/False", "True/False"}, {"On/Off", "On/Off"}};

// The result points into the list, so the list has to outlive it; the tables above are constants.
// A name that isn't there gives null.
const Named* find(std::span<const Named> list, std::string_view name) {
  const auto found =
      std::ranges::find_if(list, [&](const Named& each) { return com::sameName(each.name, name); });
  return found == list.end() ? nullptr : &*found;
}

/// The parts of a pattern between semicolons that are no literal.
std::vector<std::string_view> sectionsOf(std::string_view pattern) {
  std::vector<std::string_view> sections;
  std::size_t begin = 0;
  bool isQuoted = false;
  for (std::size_t i = 0; i < pattern.size(); ++i) {
    // Semicolons in quotes or behind a backslash don't cut: 0;"a;b" has two sections.
    if (pattern[i] == '"') isQuoted = !isQuoted;
    if (pattern[i] == '\\')
      ++i;
    else if (pattern[i] == ';' && !isQuoted) {
      sections.push_back(pattern.substr(begin, i - begin));
      begin = i + 1;
    }
  }
  // Added even when empty, so there is at least one section and callers may use sections[0]
  // unchecked. The views point into the pattern.
  sections.push_back(pattern.substr(std::min(begin, pattern.size())));
  return sections;
}

/// A pattern cut into its letters; literals are marked.
struct Letter {
  char c;
  bool isLiteral;
};
// Quotes and escaping backslashes vanish, and what they covered is marked: 0\%"x" becomes "0" as a
// place, then "%" and "x" as literals. It works by bytes, so a character of several bytes becomes
// several entries. A backslash at the very end stands for itself.
std::vector<Letter> lettersOf(std::string_view pattern) {
  std::vector<Letter> letters;
  bool isQuoted = false;
  for (std::size_t i = 0; i < pattern.size(); ++i) {
    if (pattern[i] == '"')
      isQuoted = !isQuoted;
    else if (pattern[i] == '\\' && !isQuoted && i + 1 < pattern.size())
      letters.push_back({pattern[++i], true});
    else
      letters.push_back({pattern[i], isQuoted});
  }
  return letters;
}

// ---- Numbers

struct NumberPattern {
  std::vector<Letter> letters;
  int whole = 0;      // places for digits before the point
  // Counts from the first "0" on, "#" included: "#0##" has three.
  int zeros = 0;      // those that are always written
  int decimals = 0;   // behind it
  int exponent = 0;   // places behind "E+"
  int thousands = 0;  // divisions by a thousand
  bool isGrouped = false;
  int percents = 0;  // multiplications by a hundred
};

NumberPattern numberPatternOf(std::string_view section) {
  NumberPattern pattern{lettersOf(section)};
  bool isBehindPoint = false, hasZero = false;
  int commas = 0;
  for (std::size_t i = 0; i < pattern.letters.size(); ++i) {
    const auto [c, isLiteral] = pattern.letters[i];
    if (isLiteral) continue;
    if (c == '%') ++pattern.percents;
    // Counts the commas since the last digit place. If another place follows, they group; if none
    // does before the point, they divide.
    if (c == ',' && !isBehindPoint) ++commas;
    if (c == '.' && !isBehindPoint) isBehindPoint = true;
    if ((c == 'E' || c == 'e') && i + 1 < pattern.letters.size() &&
        (pattern.letters[i + 1].c == '+' || pattern.letters[i + 1].c == '-')) {
      for (std::size_t k = i + 2; k < pattern.letters.size() &&
                                  (pattern.letters[k].c == '0' || pattern.letters[k].c == '#');
           ++k)
        ++pattern.exponent;
      // Places behind the exponent belong to it and must not count as decimals.
      break;
    }
    if (c != '0' && c != '#') continue;
    if (isBehindPoint) {
      ++pattern.decimals;
      continue;
    }
    if (commas > 0 && pattern.whole > 0) pattern.isGrouped = true;
    commas = 0;
    ++pattern.whole;
    hasZero |= c == '0';
    if (hasZero) ++pattern.zeros;
  }
  // Commas behind the last digit divide.
  if (pattern.whole > 0) pattern.thousands = commas;
  return pattern;
}

/// A number as people write it: 0.DIGITS times ten to the power of `point`. So no rounding in
/// binary gets in.
struct WrittenNumber {
  std::string digits;
  int point = 0;
};

WrittenNumber writtenNumberOf(const VARIANT& value) {
  constexpr int digitsOfWhole = 17;
  const VARTYPE type = value.type();
  // These types can hold more digits than a double, such as 9007199254740993, so their digits are
  // taken from their text.
  const bool isExact = type == VT_CY || type == VT_DECIMAL || type == VT_I8;
  const double number = isExact ? 0 : value.toDouble();
  const std::string text =
      isExact ? value.toText()
              : com::written(number,
                             number == std::trunc(number) ? digitsOfWhole : com::digitsOfDouble);
  WrittenNumber written;
  bool isBehindPoint = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == 'E') {
      // For "1.5E+20" the digits are "15" and the point moves from 1 to 21.
      written.point += std::stoi(text.substr(i + 1));
      break;
    }
    isBehindPoint |= text[i] == '.';
    if (text[i] < '0' || text[i] > '9') continue;
    if (!isBehindPoint) ++written.point;
    written.digits += text[i];
  }
  // Zeros in front go and the point moves with them: "0.05" gives the digit "5" with point -1.
  // Zero itself ends with no digits and point 0. The sign is lost here, so the callers of
  // formatNumber decide about it.
  const std::size_t zeros = std::min(written.digits.find_first_not_of('0'), written.digits.size());
  written.digits.erase(0, zeros);
  written.point = written.digits.empty() ? 0 : written.point - int(zeros);
  return written;
}

/// Halves go away from zero.
void round(WrittenNumber& number, int decimals) {
  // `end` is how many digits stay. 2.345 with two decimals keeps three of "2345", and the "5"
  // behind them makes it 2.35. If it is negative, the number lies below a half of the last place
  // and becomes zero.
  const int end = number.point + decimals;
  if (end >= int(number.digits.size())) return;
  bool isUp = end >= 0 && number.digits[std::size_t(end)] >= '5';
  number.digits.resize(std::size_t(std::max(end, 0)));
  // Carries to the left as long as there are nines. If the carry passes the first digit, a new "1"
  // is put in front: 9.99 to one decimal becomes "100" with point 2. With no digits left, 0.5
  // becomes 1 the same way.
  for (std::size_t i = number.digits.size(); isUp && i-- > 0;) {
    isUp = number.digits[i] == '9';
    number.digits[i] = isUp ? '0' : char(number.digits[i] + 1);
  }
  if (!isUp) return;
  number.digits.insert(0, 1, '1');
  ++number.point;
}

std::string formatNumber(const VARIANT& given, std::string_view section, bool showsSign) {
  const NumberPattern pattern = numberPatternOf(section);
  WrittenNumber number = writtenNumberOf(given);
  int exponent = 0;
  if (!number.digits.empty()) {
    // Moving the point multiplies without arithmetic in binary: 0.125 with one "%" becomes 12.5.
    number.point += 2 * pattern.percents - 3 * pattern.thousands;
    const int whole = std::max(pattern.whole, 1);
    // The exponent takes up what doesn't fit the places before the point: 12345 in "0.00E+00" has
    // point 5 and one place, so exponent 4 and "1.23E+04". Zero has no digits, skips this and
    // keeps exponent 0.
    if (pattern.exponent > 0) exponent = number.point - whole;
    number.point -= exponent;
    round(number, pattern.decimals);
    // 9.99 may have become 10.0.
    if (pattern.exponent > 0 && number.point > whole) {
      ++exponent;
      --number.point;
    }
  }
  // The point has to lie at or before the first digit for the cut below: "5" with point -1 becomes
  // "05" behind the point.
  if (number.point < 0) number.digits.insert(0, std::size_t(-number.point), '0');
  const std::size_t wholes = std::size_t(std::max(number.point, 0));
  // Fills up so that `behind` has a digit for each decimal place; the loop below reads
  // behind[decimal] without a check.
  number.digits.resize(std::max(number.digits.size(), wholes + std::size_t(pattern.decimals)), '0');
  std::string digits = number.digits.substr(0, wholes);
  const std::string behind = number.digits.substr(wholes);
  if (int(digits.size()) < pattern.zeros)
    digits.insert(0, std::size_t(pattern.zeros) - digits.size(), '0');

  std::string text;
  // Tested after rounding, so -0.001 in "0.00" is written without a minus.
  const bool isZero =
      digits.find_first_not_of('0') == digits.npos && behind.find_first_not_of('0') == behind.npos;
  if (showsSign && !isZero) text += '-';
  int place = 0;
  std::size_t decimal = 0;
  bool isBehindPoint = false;
  const auto addWhole = [&](std::size_t begin, std::size_t end) {
    for (std::size_t i = begin; i < end; ++i) {
      text += digits[i];
      const std::size_t left = digits.size() - i - 1;
      if (pattern.isGrouped && left > 0 && left % 3 == 0) text += ',';
    }
  };
  for (std::size_t i = 0; i < pattern.letters.size(); ++i) {
    const auto [c, isLiteral] = pattern.letters[i];
    if (isLiteral) {
      text += c;
    } else if (c == '0' || c == '#') {
      if (isBehindPoint) {
        // "#" leaves out zeros at the end.
        const bool isEnd = behind.find_first_not_of('0', decimal) == behind.npos;
        if (c == '0' || !isEnd) text += behind[decimal];
        ++decimal;
        continue;
      }
      // How many places are left up to the point, this one included.
      const int left = pattern.whole - place++;
      const int size = int(digits.size());
      // The first place also takes the digits for which there is no place: 1234 in "0-00" gives
      // "12-34". A place with no digit for it writes nothing, as the zeros were filled in above.
      if (left == pattern.whole && size > left) addWhole(0, std::size_t(size - left));
      if (size >= left) addWhole(std::size_t(size - left), std::size_t(size - left + 1));
    } else if (c == '.' && !isBehindPoint) {
      isBehindPoint = true;
      // Without a place before the point the whole digits still have to be written: 12.5 in ".00"
      // gives "12.50", and 0.5 gives ".50".
      if (pattern.whole == 0) addWhole(0, digits.size());
      text += '.';
    } else if ((c == 'E' || c == 'e') && pattern.exponent > 0) {
      std::string power = std::to_string(std::abs(exponent));
      if (int(power.size()) < pattern.exponent)
        power.insert(0, std::size_t(pattern.exponent) - power.size(), '0');
      const bool showsPlus = pattern.letters[i + 1].c == '+';
      text += c;
      if (exponent < 0)
        text += '-';
      else if (showsPlus)
        text += '+';
      text += power;
      // Skips the sign and the places of the exponent, which would otherwise be taken for digits.
      i += std::size_t(1 + pattern.exponent);
    } else if (c != ',') {
      text += c;
    }
  }
  return text;
}

std::string formatNumber(const VARIANT& value, std::string_view pattern) {
  const auto sections = sectionsOf(pattern);
  const double number = value.toDouble();
  // The sections stand for positive, negative and zero. An empty or missing one falls back on the
  // first, which then shows the minus; the negative section has to bring its own sign, as in
  // "0;(0)".
  if (number == 0 && sections.size() > 2 && !sections[2].empty())
    return formatNumber(value, sections[2], false);
  if (number < 0 && sections.size() > 1 && !sections[1].empty())
    return formatNumber(value, sections[1], false);
  return formatNumber(value, sections[0], number < 0);
}

// ---- Dates

std::string padded(int number, int digits) {
  std::string text = std::to_string(number);
  if (int(text.size()) < digits) text.insert(0, std::size_t(digits) - text.size(), '0');
  return text;
}

// Writes one part of a date after the other. The parts have to be asked for from left to right, as
// isBehindHour carries over from one to the next.
struct DateFormatter {
  com::Date date;
  int firstDay, firstWeek;
  // Members are initialised in the order they are declared, so `date` has to stand before this
  // one.
  com::DateParts parts = com::partsOf(date);
  bool isHalfDay = false;
  bool isBehindHour = false;

  std::string part(char c, int count) {
    const int month = int(unsigned(parts.day.month())), day = int(unsigned(parts.day.day()));
    const int year = int(parts.day.year());
    // "m" means minutes right behind the hour and the month elsewhere: "hh:mm" but "yyyy-mm".
    // Separators don't come here, so the colon doesn't interrupt.
    const bool isMinute = c == 'm' && isBehindHour && count <= 2;
    // Set after it was read above; any part other than the hour resets it.
    isBehindHour = c == 'h';
    if (isMinute || c == 'n') return padded(parts.minute, std::min(count, 2));
    switch (c) {
      case 'd':
        if (count == 3 || count == 4) return nameOfWeekday(weekdayOf(date, 1), count == 3);
        if (count == 5) return format(date, "yyyy-mm-dd");
        if (count > 5) return format(date, "dddd, mmmm d, yyyy");
        return padded(day, count);
      case 'm':
        return count > 2 ? nameOfMonth(month, count == 3) : padded(month, count);
      case 'y':
        if (count == 1) return std::to_string(dayOfYear(date));
        return count == 2 ? padded(year % 100, 2) : padded(year, 4);
      case 'h': {
        // Hours 0 and 12 both become 12, and 13 becomes 24 % 12 + 1 = 1.
        const int hour = isHalfDay ? (parts.hour + 11) % 12 + 1 : parts.hour;
        return padded(hour, std::min(count, 2));
      }
      case 's':
        return padded(parts.second, std::min(count, 2));
      case 'q':
        // Months 1 to 3 give 1, month 4 gives 6 / 3 = 2.
        return std::to_string((month + 2) / 3);
      case 'w':
        return std::to_string(count == 1 ? weekdayOf(date, firstDay)
                                         : weekOfYear(date, firstDay, firstWeek));
      case 't':
        return format(date, "hh:nn:ss");
      case 'a':
        return nameOfWeekday(weekdayOf(date, 1), count == 3);
      default:
        // Of the letters that isDatePart lets through, "c" is the one left for this case.
        return com::written(date);
    }
  }
};

/// Letters that mean something only several at once: "ttttt" the time, "aaaa" the day of the week.
bool isDatePart(char c, std::size_t count) {
  if (c == 't') return count == 5;
  if (c == 'a') return count == 3 || count == 4;
  return std::string_view("dmyhnsqwc").find(c) != std::string_view::npos;
}

std::string formatDate(com::Date date, std::string_view pattern, int firstDay, int firstWeek) {
  DateFormatter formatter{date, firstDay, firstWeek};
  const std::string lower = toLower(pattern);
  constexpr std::string_view halves[] = {"am/pm", "a/p", "ampm"};
  // Looked up before the loop, as the hour mostly stands before the mark that makes it one of
  // twelve.
  formatter.isHalfDay = std::ranges::any_of(
      halves, [&](std::string_view half) { return lower.find(half) != lower.npos; });
  const std::vector<Letter> letters = lettersOf(pattern);
  std::string text;
  // The loop has no step of its own: each branch has to move `i`, or it would not end.
  for (std::size_t i = 0; i < letters.size();) {
    const char c = char(std::tolower(letters[i].c));
    const auto follows = [&](std::string_view word) {
      if (i + word.size() > letters.size()) return false;
      for (std::size_t k = 0; k < word.size(); ++k) {
        if (letters[i + k].isLiteral || std::tolower(letters[i + k].c) != word[k]) return false;
      }
      return true;
    };
    const bool isMorning = formatter.parts.hour < 12;
    // Tried before the runs of letters, where the "m" in "am/pm" would be taken for a month or
    // minutes.
    if (follows("am/pm") || follows("ampm")) {
      const bool isUpper = letters[i].c == 'A';
      text += isMorning ? (isUpper ? "AM" : "am") : (isUpper ? "PM" : "pm");
      i += follows("am/pm") ? 5 : 4;
    } else if (follows("a/p")) {
      // Writes the letter of the pattern itself, so its case is kept.
      text += isMorning ? letters[i].c : letters[i + 2].c;
      i += 3;
    } else {
      std::size_t end = i;
      // Ends at once on a literal, which is then copied by the last branch.
      while (end < letters.size() && !letters[end].isLiteral && std::tolower(letters[end].c) == c)
        ++end;
      if (end > i && isDatePart(c, end - i)) {
        text += formatter.part(c, int(end - i));
        i = end;
      } else {
        text += letters[i++].c;
      }
    }
  }
  return text;
}

// ---- Texts

std::string formatText(const std::string& value, std::string_view pattern) {
  const auto sections = sectionsOf(pattern);
  // The second section is for empty texts.
  const std::string_view section = value.empty() && sections.size() > 1 ? sections[1] : sections[0];
  std::vector<Letter> letters = lettersOf(section);
  const auto has = [&](char c) {
    return std::ranges::any_of(letters,
                               [&](Letter letter) { return !letter.isLiteral && letter.c == c; });
  };
  // Worked on as UTF-32, so that a place takes a whole code point and not one byte of it. If both
  // marks are there, "<" wins.
  const std::u32string given = toUtf32(has('<')   ? toLower(value)
                                       : has('>') ? toUpper(value)
                                                  : value);
  const auto isPlace = [](Letter letter) {
    return !letter.isLiteral && (letter.c == '@' || letter.c == '&');
  };
  const std::size_t places = std::size_t(std::ranges::count_if(letters, isPlace));
  if (places == 0 && !has('<') && !has('>')) return std::string(section);
  // Places are filled from the right, unless "!" stands there.
  std::size_t missing = !has('!') && given.size() < places ? places - given.size() : 0;
  std::size_t at = 0;
  std::string text;
  const auto add = [&](std::u32string_view more) { text += toUtf8(more); };
  for (const Letter letter : letters) {
    if (isPlace(letter)) {
      // "ab" in "@@@@" gives two spaces and then "ab", with "!" first "ab" and then the spaces.
      // "&" writes nothing where "@" writes a space.
      if (missing > 0 || at >= given.size()) {
        if (letter.c == '@') text += ' ';
        // Takes off 1 or 0, so the unsigned count can't wrap below zero.
        missing -= missing > 0;
      } else {
        add(std::u32string_view(given).substr(at++, 1));
      }
    } else if (letter.isLiteral ||
               std::string_view("<>!").find(letter.c) == std::string_view::npos) {
      text += letter.c;
    }
  }
  // What has no place follows at the end: "abcd" in "@-@" gives "a-bcd". With just ">" the whole
  // text is written here.
  if (at < given.size()) add(std::u32string_view(given).substr(at));
  return text;
}

/// What the first letter that means something is for.
enum class Meant { nothing, numbers, dates };
// The first match decides, so "0 d" is for numbers and "d 0" for dates. Literals don't count.
Meant meantBy(std::string_view pattern) {
  for (const Letter letter : lettersOf(pattern)) {
    if (letter.isLiteral) continue;
    if (std::string_view("0#").find(letter.c) != std::string_view::npos) return Meant::numbers;
    if (std::string_view("dmyhnswq").find(char(std::tolower(letter.c))) != std::string_view::npos)
      return Meant::dates;
  }
  return Meant::nothing;
}

}  // namespace

// The order of the cases matters: null first, then patterns with a name, whose letters would
// otherwise be read as places and date parts, and at last the type of the value together with what
// the pattern is meant for.
std::string format(const VARIANT& given, std::string_view pattern, int firstDay, int firstWeek) {
  const VARIANT value = given.type() == VT_DISPATCH ? com::defaultOf(given) : given;
  if (value.type() == VT_NULL) {
    const auto sections = sectionsOf(pattern);
    // Null is written by the fourth section, if there is one, and is empty otherwise.
    return sections.size() > 3 ? formatNumber(0, sections[3], false) : std::string();
  }
  if (value.type() == VT_EMPTY && pattern.empty()) return {};
  if (pattern.empty() || com::sameName(pattern, "General Number")) return value.toText();
  if (const Named* date = find(namedDates, pattern)) {
    return date->pattern == "c" ? com::written(value.toDate())
                                : formatDate(value.toDate(), date->pattern, firstDay, firstWeek);
  }
  if (const Named* truth = find(namedTruths, pattern)) {
    const std::size_t slash = truth->pattern.find('/');
    return std::string(value.toBool() ? truth->pattern.substr(0, slash)
                                      : truth->pattern.substr(slash + 1));
  }
  if (const Named* number = find(namedNumbers, pattern)) pattern = number->pattern;

  const Meant meant = meantBy(pattern);
  const bool isForTexts = pattern.find_first_of("@&<>!") != pattern.npos;
  double number = 0;
  bool isNumeric = true;
  try {
    // A text is read as a date here, inside the try, so one that is no date ends like one that is
    // no number.
    if (value.type() == VT_BSTR && meant == Meant::dates)
      return formatDate(value.toDate(), pattern, firstDay, firstWeek);
    number = value.toDouble();
  } catch (const com::Error&) {
    isNumeric = false;
  }
  // A text that doesn't suit the pattern comes back as it is: "abc" in "0.00" stays "abc".
  if (!isNumeric && !isForTexts && meant != Meant::nothing) return value.toText();
  // A text of digits stays a text if the pattern has marks for texts: "12" in "@@@@" gets two
  // spaces in front and is not formatted as a number.
  if (!isNumeric || (value.type() == VT_BSTR && isForTexts))
    return formatText(value.toText(), pattern);
  // Dates go by their type unless the pattern asks for digits, and numbers become dates if it asks
  // for date parts.
  if ((value.type() == VT_DATE && meant != Meant::numbers) || meant == Meant::dates ||
      com::sameName(pattern, "c"))
    return formatDate(VARIANT(number).toDate(), pattern, firstDay, firstWeek);
  if (pattern.find_first_of("@&") != pattern.npos) return formatText(value.toText(), pattern);
  return formatNumber(value, pattern);
}

}  // namespace macros::library

/*
 * Writes numbers, amounts and dates as text and reads them back. A date is written by way of
 * partsOf(), which splits the count of days into calendar day and clock time. It is read in a
 * fixed order: wordsOf() sorts the text, timeIn() takes the time out, dayIn() shares out the
 * numbers that are left, and dateOf() joins both. Plain numbers are tried as they stand, then once
 * more after plainAmount() has tidied them. Text that can't be read gives an empty optional.
 */
#include "com/WrittenValues.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <vector>

#include "base/Text.h"

namespace com {
namespace {

constexpr std::string_view months[] = {"january",   "february", "march",    "april",
                                       "may",       "june",     "july",     "august",
                                       "september", "october",  "november", "december"};

/// What a text of a date consists of, sorted by what it says about itself.
struct DateWords {
  // Runs in parallel with lengths, which holds how many digits each number was written with. What
  // removes from one must remove from the other.
  std::vector<int> numbers;
  std::vector<std::size_t> lengths;
  std::vector<int> times;
  int month = 0;
  bool hasDots = false;
  enum { none, morning, afternoon } half = none;
};

// Expects lower case. Three letters are enough to tell the months apart: "jun" gives 6, "jul" 7. 0
// means no month.
int monthNamed(std::string_view word) {
  if (word.size() < 3) return 0;
  const auto found =
      std::ranges::find_if(months, [&](std::string_view month) { return month.starts_with(word); });
  return found == std::end(months) ? 0 : int(found - std::begin(months)) + 1;
}

bool isDigit(char c) {
  return c >= '0' && c <= '9';
}
bool isLetter(char c) {
  return c >= 'a' && c <= 'z';
}

// Expects lower case. An unknown word or character refuses the whole text, and so does a second
// month or a second "am" or "pm".
std::optional<DateWords> wordsOf(std::string_view text) {
  DateWords words;
  std::size_t i = 0;
  // Stops after five digits, so the value can't overflow. It also pushes a length, which has to be
  // popped again when the value turns out to be a time.
  const auto number = [&] {
    const std::size_t begin = i;
    int value = 0;
    for (; i < text.size() && isDigit(text[i]) && i < begin + 5; ++i)
      value = value * 10 + (text[i] - '0');
    words.lengths.push_back(i - begin);
    return value;
  };
  while (i < text.size()) {
    if (isDigit(text[i])) {
      const int value = number();
      if (i < text.size() && text[i] == ':' && words.times.empty()) {
        words.lengths.pop_back();
        words.times.push_back(value);
        while (i + 1 < text.size() && text[i] == ':' && isDigit(text[i + 1])) {
          ++i;
          words.times.push_back(number());
          words.lengths.pop_back();
        }
      } else {
        words.numbers.push_back(value);
      }
    } else if (isLetter(text[i])) {
      const std::size_t begin = i;
      while (i < text.size() && isLetter(text[i])) ++i;
      const std::string_view word = text.substr(begin, i - begin);
      if (word == "am" || word == "pm") {
        if (words.half != DateWords::none) return std::nullopt;
        words.half = word == "am" ? DateWords::morning : DateWords::afternoon;
      } else if (const int month = monthNamed(word); month && !words.month) {
        words.month = month;
      } else {
        return std::nullopt;
      }
    } else if (std::string_view(" /-.,").find(text[i]) != std::string_view::npos) {
      // A dot counts right after a digit: "26.12.2026" has dots in this sense, "dec. 26" has not.
      words.hasDots |= text[i] == '.' && i > 0 && isDigit(text[i - 1]);
      ++i;
    } else {
      return std::nullopt;
    }
  }
  return words;
}

// Gives seconds after midnight, 0 without a time. Must run before dayIn(), which would otherwise
// take the hour of "6 pm" for a part of the day.
std::optional<double> timeIn(DateWords& words) {
  // "6 PM" has an hour alone.
  if (words.times.empty() && words.half != DateWords::none && !words.numbers.empty()) {
    words.times.push_back(words.numbers.back());
    words.numbers.pop_back();
    words.lengths.pop_back();
  }
  if (words.times.empty()) return 0;
  // Missing minutes and seconds become 0. A fourth part stays, so that the check below refuses it.
  words.times.resize(std::max<std::size_t>(words.times.size(), 3));
  int hour = words.times[0];
  const int minute = words.times[1], second = words.times[2];
  if (words.half != DateWords::none) {
    if (hour < 1 || hour > 12) return std::nullopt;
    // 12 counts as 0: "12 am" is hour 0, "12 pm" 12 and "6 pm" 18.
    hour = hour % 12 + (words.half == DateWords::afternoon ? 12 : 0);
  }
  if (words.times.size() > 3 || hour > 23 || minute > 59 || second > 59) return std::nullopt;
  return hour * 3600 + minute * 60 + second;
}

// Takes year, month and day out of copies of the lists, in this order; a number left over refuses
// the text. A missing day is the first: "12/2026" is 1 December 2026.
std::optional<std::chrono::sys_days> dayIn(const DateWords& words) {
  std::vector<int> numbers = words.numbers;
  std::vector<std::size_t> lengths = words.lengths;
  int month = words.month, day = 1;
  const auto take = [&](std::size_t place) {
    const int value = numbers[place];
    numbers.erase(numbers.begin() + std::ptrdiff_t(place));
    lengths.erase(lengths.begin() + std::ptrdiff_t(place));
    return value;
  };
  const auto thisYear = [] {
    const auto now = std::chrono::floor<std::chrono::days>(std::chrono::system_clock::now());
    return int(std::chrono::year_month_day(now).year());
  };
  if (numbers.empty() || numbers.size() > 3 || numbers.size() + (month != 0) < 2) {
    return std::nullopt;
  }
  std::optional<int> year;
  std::size_t yearLength = 0;
  const auto takeYear = [&](std::size_t place) {
    yearLength = lengths[place];
    year = take(place);
  };
  const auto longNumber = std::ranges::find_if(lengths, [](std::size_t size) { return size > 2; });
  // Worked out before takeYear() erases from lengths, which invalidates longNumber. "2026.12.26"
  // has dots, but its year stands first, so the month still precedes the day.
  const bool isDayFirst = words.hasDots && longNumber != lengths.begin();
  if (longNumber != lengths.end())
    takeYear(std::size_t(longNumber - lengths.begin()));
  else if (numbers.size() + (month != 0) == 3)
    takeYear(numbers.size() - 1);
  if (!month && !numbers.empty()) month = take(isDayFirst ? numbers.size() - 1 : 0);
  if (!numbers.empty()) day = take(0);
  if (!numbers.empty()) return std::nullopt;
  // "26/12/2026" arrives here as month 26 and day 12, which can only be meant the other way round.
  if (month > 12 && day <= 12) std::swap(month, day);
  // "29" becomes 2029 and "30" 1930, while "0029" has four digits and stays the year 29.
  if (year && yearLength <= 2) *year += *year < 30 ? 2000 : 1900;
  const auto date = std::chrono::year(year ? *year : thisYear()) / month / day;
  if (!date.ok()) return std::nullopt;
  return std::chrono::sys_days(date);
}

}  // namespace

std::string written(double number, int digits) {
  char letters[64];
  if (number == 0) return "0";
  const auto as = [&](std::chars_format format, int precision) {
    return std::string(letters,
                       std::to_chars(letters, std::end(letters), number, format, precision).ptr);
  };
  // "1.42857142857143E-02", but "0.00001", which needs no more places than there are digits.
  std::string text = as(std::chars_format::scientific, digits - 1);
  const std::size_t end = text.find('e');
  // Infinity and NaN have no exponent and are returned as they are.
  if (end == text.npos) return text;
  int exponent = 0;
  std::from_chars(text.data() + end + (text[end + 1] == '+' ? 2 : 1), text.data() + text.size(),
                  exponent);
  const std::size_t last = text.find_last_not_of('0', end - 1);
  const std::size_t point = text.find('.');
  // Decimal places that a fixed form needs. 0.00001 needs 0 + 5 = 5 and is written so; 1/70 needs
  // 14 + 2 = 16, more than 15, and stays scientific.
  const int places = std::max(int(last - point) - exponent, 0);
  if (exponent < digits && places <= digits) return as(std::chars_format::fixed, places);
  // Cuts the zeros at the end, and the point too when no digit is left after it:
  // "1.00000000000000e+20" becomes "1e+20".
  text.replace(last + (last != point), end - last - (last != point), "");
  text[text.find('e')] = 'E';
  return text;
}

std::string written(Currency amount) {
  const bool isNegative = amount.tenThousandths < 0;
  // Negated as unsigned, because the lowest 64-bit value has no positive counterpart.
  const auto all =
      isNegative ? 0 - std::uint64_t(amount.tenThousandths) : std::uint64_t(amount.tenThousandths);
  std::string text = (isNegative ? "-" : "") + std::to_string(all / 10000);
  if (all % 10000 == 0) return text;
  // The added 10000 keeps leading zeros: for 1.05 the rest is 500, "10500" loses its first digit,
  // and "0500" ends as "05".
  const std::string fraction = std::to_string(10000 + all % 10000).substr(1);
  return text + '.' + fraction.substr(0, fraction.find_last_not_of('0') + 1);
}

DateParts partsOf(Date date) {
  double days = std::trunc(date.days);
  auto seconds = std::llround(std::abs(date.days - days) * secondsOfDay);
  // Rounding to whole seconds can fill up the day; without the carry the hour would be 24.
  if (seconds == secondsOfDay) {
    seconds = 0;
    ++days;
  }
  return {firstDay + std::chrono::days(std::llround(days)), int(seconds / 3600),
          int(seconds / 60 % 60), int(seconds % 60)};
}

// Undoes partsOf(): 6:00 on day -1 is -1.25. Adding the time would give -0.75, which is 18:00 on
// day 0.
Date dateOf(std::chrono::sys_days day, double secondsAfterMidnight) {
  const double days = double((day - firstDay).count());
  const double time = secondsAfterMidnight / secondsOfDay;
  return {days < 0 ? days - time : days + time};
}

Date localDate(std::time_t time) {
  std::tm local{};
  ::localtime_r(&time, &local);
  // A leap second, which arrives as 60, is held at 59.
  return dateOf(std::chrono::year(local.tm_year + 1900) / (local.tm_mon + 1) / local.tm_mday,
                local.tm_hour * 3600 + local.tm_min * 60 + std::min(local.tm_sec, 59));
}

bool isWithinCalendar(double days) {
  // The upper bound is excluded, so that any time on 31 December 9999, day 2958465, still counts.
  constexpr double first = -657434, last = 2958466;
  return days >= first && days < last;
}

std::string written(Date date) {
  const DateParts parts = partsOf(date);
  // Day 0 stands for no day: 0.75 is written "18:00:00", and 0 "00:00:00" rather than as an empty
  // text.
  const bool hasDay = parts.day != std::chrono::year_month_day(firstDay);
  const bool hasTime = parts.hour || parts.minute || parts.second;
  char text[64] = "";
  std::string both;
  if (hasDay) {
    std::snprintf(text, sizeof text, "%04d-%02u-%02u", int(parts.day.year()),
                  unsigned(parts.day.month()), unsigned(parts.day.day()));
    both = text;
  }
  if (hasTime || !hasDay) {
    std::snprintf(text, sizeof text, "%02d:%02d:%02d", parts.hour, parts.minute, parts.second);
    both.append(both.empty() ? "" : " ").append(text);
  }
  return both;
}

namespace {

/// As in "12,5", "0,125" and "1.234,5". That of "1,234" parts thousands.
bool hasDecimalComma(std::string_view text) {
  constexpr std::string_view digits = "0123456789";
  const std::size_t comma = text.find(','), point = text.rfind('.');
  const std::size_t first = text.find_first_of(digits), last = text.find_last_of(digits);
  if (comma == text.npos || comma != text.rfind(',') || first > comma || last < comma) return false;
  if (point != text.npos) return point < comma;
  // Without a point, exactly three digits after the comma suggest thousands, unless a 0 leads or
  // more than three digits stand before it, as in "1234,567".
  return text[first] == '0' || comma - first > 3 || last - comma != 3;
}

/// "-$1,234.50" without what only people need; nothing when there is none of it. "(5)" and "5-" are
/// below zero.
std::string plainAmount(std::string_view text) {
  std::string plain;
  const bool isInParentheses = text.starts_with('(') && text.ends_with(')');
  if (isInParentheses || text.ends_with('-')) {
    text.remove_suffix(1);
    text.remove_prefix(isInParentheses);
    // A second sign or parenthesis inside, as in "(-5)", refuses the text.
    const bool isSigned = text.find_first_of("+-(") != text.npos;
    return isSigned || text.empty() ? plain : plain.append("-").append(text);
  }
  const bool hasComma = hasDecimalComma(text);
  const char decimal = hasComma ? ',' : '.', grouping = hasComma ? '.' : ',';
  const std::size_t point = std::min(text.find(decimal), text.size());
  for (std::size_t i = 0; i < text.size(); ++i) {
    // Other grouping marks stay and make the number unreadable, as in "1,,234". The test against
    // point also keeps text[i + 1] within the text.
    const bool parts = text[i] == grouping && i > 0 && i + 1 < point && isDigit(text[i - 1]) &&
                       isDigit(text[i + 1]);
    const bool isMoney = text[i] == '$' && plain.find_first_not_of("+-") == plain.npos;
    if (!parts && !isMoney) plain += i == point ? '.' : text[i];
  }
  return plain == text ? std::string() : plain;
}

}  // namespace

std::optional<double> readNumber(std::string_view text) {
  text = trimmed(text);
  int base = 10;
  if (startsWithIgnoringCase(text.substr(0, 2), "&H")) base = 16;
  if (startsWithIgnoringCase(text.substr(0, 2), "&O")) base = 8;
  if (base != 10) text.remove_prefix(2);
  const char* const end = text.data() + text.size();
  if (base != 10) {
    std::uint32_t number = 0;
    const auto [stop, error] = std::from_chars(text.data(), end, number, base);
    if (error != std::errc() || stop != end) return std::nullopt;
    // Read as 32 bits with a sign: "&HFFFFFFFF" is -1.
    return double(std::int32_t(number));
  }
  if (text.starts_with('+')) text.remove_prefix(1);
  if (text.starts_with("+-")) return std::nullopt;
  double number = 0;
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc() || stop != end) {
    const std::string plain = plainAmount(text);
    // "($1,234.50)" comes back as "-$1,234.50", then as "-1234.50". This ends because
    // plainAmount() gives an empty text once nothing changes.
    return plain.empty() ? std::nullopt : readNumber(plain);
  }
  // from_chars() also accepts "inf" and "nan".
  if (!std::isfinite(number)) return std::nullopt;
  return number;
}

std::optional<Currency> readCurrency(std::string_view text) {
  text = trimmed(text);
  const std::size_t point = text.find('.');
  const std::string_view fraction =
      point == text.npos ? std::string_view() : text.substr(point + 1);
  // A double holds fifteen digits; longer amounts are read as whole numbers.
  if (text.size() <= digitsOfDouble || fraction.size() > 4 ||
      text.find_first_not_of("+-.0123456789") != text.npos) {
    const auto number = readNumber(text);
    if (!number) return std::nullopt;
    const double amount = std::nearbyint(*number * 10000);
    // Casting a magnitude of 2 to the 63rd or more could overflow the 64-bit integer.
    if (!(std::abs(amount) < 0x1p63)) return std::nullopt;
    return Currency{std::int64_t(amount)};
  }
  // "123456789012345.67" becomes "123456789012345" + "67" + "00", a whole number of
  // ten-thousandths. Without a dot, point is npos and substr() runs to the end.
  std::string digits(text.substr(text.starts_with('+'), point - text.starts_with('+')));
  digits.append(fraction).append(4 - fraction.size(), '0');
  std::int64_t amount = 0;
  const char* const end = digits.data() + digits.size();
  const auto [stop, error] = std::from_chars(digits.data(), end, amount);
  if (error != std::errc() || stop != end) return std::nullopt;
  return Currency{amount};
}

std::optional<Date> readDate(std::string_view text) {
  const std::string lower = toLower(trimmed(text));
  std::string_view rest = lower;
  // A date before the year 100 can't be meant; a leading minus is a number.
  if (rest.empty() || rest.starts_with('-')) return std::nullopt;
  // "2026-12-26T18:00:00"
  std::string spaced;
  // wordsOf() would refuse the "t" as a word. Finding it at 10 also guarantees that rest[4]
  // exists.
  if (const auto t = rest.find('t'); t == 10 && rest[4] == '-') {
    spaced = std::string(rest).replace(t, 1, " ");
    rest = spaced;
  }
  auto words = wordsOf(rest);
  if (!words) return std::nullopt;
  const auto time = timeIn(*words);
  if (!time) return std::nullopt;
  if (words->numbers.empty() && !words->month) {
    // A time alone is a fraction of day 0: "18:00" gives 64800 / 86400 = 0.75.
    return words->times.empty() ? std::nullopt : std::optional(Date{*time / secondsOfDay});
  }
  const auto day = dayIn(*words);
  if (!day) return std::nullopt;
  const Date date = dateOf(*day, *time);
  return isWithinCalendar(date.days) ? std::optional(date) : std::nullopt;
}

}  // namespace com

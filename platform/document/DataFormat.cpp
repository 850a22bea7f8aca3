/*
 * Turns a pattern such as "#,##0.00 kg" or "dd.MM.yyyy" into a format, and by it writes values as
 * text and reads typed text back. read() sorts the pattern into general, date, length or number
 * and keeps the decimals, unit and surrounding words that writing and reading depend on. Dates go
 * through writeDate() and dateOf(), which walk the same pattern by symbolAt(); numbers are
 * formatted and parsed by the functions of units. Typed text that can't be read as a number stays
 * a text, while a date that doesn't fit its pattern is refused. valueFrom() carries a value over
 * from one format to another.
 */
#include "document/DataFormat.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>
#include <chrono>
#include <cmath>
#include <cstring>

#include "base/Text.h"
#include "document/Draft.h"
#include "names/texts/operations.h"

namespace document {

namespace {

using Days = std::chrono::sys_days;
// Day zero of all date values: 1 January 1900 is day 2, and earlier dates than this one are
// negative.
constexpr Days firstDay = std::chrono::year(1899) / 12 / 30;
constexpr int secondsOfDay = 24 * 60 * 60;

/// Year, month, day, hour, minute, second.
using Moment = std::array<int, 6>;

// `part` is an index into a Moment, `digits` the length of the run of equal letters: "yyyy" gives
// 0 and 4.
struct Symbol {
  std::size_t part;
  int digits;
};

/// What stands at a place of a date's pattern; nothing for signs between the numbers. Minutes are
/// written as months are, behind hours.
std::optional<Symbol> symbolAt(std::string_view pattern, std::size_t at) {
  // The letters stand in the order of a Moment, so the place where one is found is its index
  // there. Both have to change together.
  constexpr std::string_view letters = "yMdhms";
  const char letter = pattern[at] == 'H' ? 'h' : pattern[at];
  std::size_t part = letters.find(letter);
  if (part == std::string_view::npos) return std::nullopt;
  const std::size_t end = std::min(pattern.find_first_not_of(pattern[at], at), pattern.size());
  // In "dd.mm.yyyy" the mm is the month, in "hh:mm" the minute, since an h stands somewhere before
  // it.
  if (letter == 'm' && pattern.substr(0, at).find_first_of("hH") == std::string_view::npos)
    part = 1;
  return Symbol{part, int(end - at)};
}

/// Blanks stand for all that is in quotes, which is no part of a pattern.
std::string withoutWords(std::string_view text) {
  // The result keeps the length of the text, so a place found in it holds in the original too.
  // read() and writeDate() rely on that.
  std::string open(text);
  bool isQuoted = false;
  for (char& letter : open) {
    if (letter == '"') isQuoted = !isQuoted;
    if (isQuoted || letter == '"') letter = ' ';
  }
  return open;
}

/// "6-10" and "2026-04-05", but not 3-1/2", which is one length.
bool isRange(std::string_view text) {
  const auto isFigure = [](char sign) { return sign >= '0' && sign <= '9'; };
  for (std::size_t dash = text.find('-'); dash != text.npos; dash = text.find('-', dash + 1)) {
    const std::string_view before = trimmed(text.substr(0, dash));
    const std::string_view behind = trimmed(text.substr(dash + 1));
    // The dash of "-5" has nothing before it and that of "1e-5" a letter, so neither makes a
    // range.
    if (before.empty() || behind.empty() || !isFigure(before.back()) || !isFigure(behind[0]))
      continue;
    const std::size_t end = behind.find_first_not_of("0123456789");
    if (end == behind.npos || behind[end] != '/') return true;
  }
  return false;
}

std::string unquoted(std::string_view text) {
  std::string plain(text);
  std::erase(plain, '"');
  return plain;
}

/// In grams; 0 for any other word.
double weightOf(std::string_view unit) {
  constexpr std::pair<std::string_view, double> weights[] = {
      {"mg", 0.001},        {"g", 1},         {"kg", 1000}, {"t", 1'000'000},
      {"oz", 28.349523125}, {"lb", 453.59237}};
  // The spelling has to match exactly: "KG" is no weight.
  const auto known = std::ranges::find(weights, unit, &std::pair<std::string_view, double>::first);
  return known == std::end(weights) ? 0 : known->second;
}

/// The letters at its end.
std::string_view lastWordOf(std::string_view text) {
  std::size_t start = text.size();
  while (start > 0 && std::isalpha(static_cast<unsigned char>(text[start - 1]))) --start;
  return text.substr(start);
}

/// Whether it has more figures than macros tell of a number.
bool hasManyFigures(std::string_view text) {
  constexpr std::ptrdiff_t most = 15;
  return std::ranges::count_if(text, [](unsigned char each) { return std::isdigit(each); }) > most;
}

/// Whether a text names a part, though it could be read as a number: it would come back otherwise.
bool isName(std::string_view text) {
  const bool beginsWithZero = text.size() > 1 && text[0] == '0' && std::isdigit(text[1]);
  // "10-20" was no calculation.
  return beginsWithZero || hasManyFigures(text) || text.find_first_of("+-*/", 1) != text.npos;
}

}  // namespace

Outcome<DataFormat> DataFormat::read(std::string_view text) {
  text = trimmed(text);
  DataFormat format;
  if (text.empty() || equalsIgnoringCase(text, "general")) return format;
  const auto refusal = [] { return refused(texts::operationNoFormat); };
  const std::string open = withoutWords(text);
  // The first place for a digit decides: without one outside quotation marks the pattern can only
  // be that of a date.
  const std::size_t first = open.find_first_of("0#");
  if (first == std::string::npos) {
    // Letters that stand for no part of a date, and signs beyond ASCII, are accepted only within
    // quotation marks, where `open` has blanks instead.
    const auto isStrange = [](unsigned char sign) {
      return (std::isalpha(sign) && !std::strchr("yMmdhHs", sign)) || sign > 127;
    };
    if (trimmed(open).empty() || std::ranges::any_of(open, isStrange)) return refusal();
    format.type_ = Type::date;
    format.pattern_ = text;
    return format;
  }
  const std::size_t end = std::min(open.find_first_not_of("0#,.", first), open.size());
  std::string digits = open.substr(first, end - first);
  // "0,00" and "#.##0,00" are written so where a comma is the decimal sign; "#,##0" groups.
  constexpr std::size_t group = 4;
  // Afterwards the point is the decimal sign. "0,00" has 3 signs from its comma on, not 4, and
  // becomes "0.00"; "#,##0" has 4 and stays; in "#.##0,00" the comma is the last of both, so the
  // two are exchanged.
  const std::size_t comma = digits.rfind(',');
  if (comma != std::string::npos &&
      (digits.find('.') == std::string::npos ? digits.size() - comma != group
                                             : comma > digits.rfind('.')))
    for (char& sign : digits) sign = sign == ',' ? '.' : sign == '.' ? ',' : sign;
  const std::size_t point = digits.find('.');
  // A second run of digits, as in "0 x 0", or a second decimal sign leaves no single number to
  // write.
  if (open.find_first_of("0#", end) != std::string::npos || std::ranges::count(digits, '.') > 1) {
    return refusal();
  }
  format.type_ = Type::number;
  // "0.00" gives 2, "0.##" gives -2, and "0.0#" gives 2, as one zero behind the point is enough
  // for padding.
  format.decimals_ = point == std::string::npos ? 0 : int(digits.size() - point - 1);
  // As a negative number: they are there only when a value has them.
  if (format.decimals_ > 0 && digits.find('0', point) == std::string::npos)
    format.decimals_ = -format.decimals_;
  format.isGrouped_ = digits.find(',') != std::string::npos;
  // Taken from `text`, since `open` has lost the quoted words; the places are the same in both.
  format.before_ = unquoted(text.substr(0, first));
  format.after_ = unquoted(text.substr(end));
  const std::string_view word = trimmed(format.after_);
  format.isPercentage_ = word == "%";
  format.weight_ = weightOf(word);
  // A unit of length behind the digits changes the type: "0.00 mm" is a length in mm, while "0.00
  // kg" stays a number with a weight.
  for (const Unit unit : units::lengths()) {
    if (word != units::name(unit)) continue;
    format.type_ = Type::length;
    format.unit_ = unit;
  }
  return format;
}

// The order of the cases matters. A date in a format for numbers is written by a date format made
// for it, which ends in writeDate(). Only numbers reach writePlainly() from here, and it sends
// back only what isn't one or belongs to a date format, so the two can't call each other forever.
std::string DataFormat::write(const DataValue& value) const {
  if (value.kind == DataValue::Kind::text) return value.text;
  if (type_ == Type::date) return writeDate(value.number);
  if (value.kind == DataValue::Kind::date) return DataFormat::read("yyyy-MM-dd")->write(value);
  if (type_ == Type::general) return writePlainly(value);
  return before_ +
         units::format(value.number * (isPercentage_ ? 100 : 1), unit_,
                       {.decimals = std::abs(decimals_),
                        .withName = false,
                        .grouped = isGrouped_,
                        .padded = decimals_ >= 0}) +
         after_;
}

std::string DataFormat::writePlainly(const DataValue& value) const {
  if (value.kind != DataValue::Kind::number || type_ == Type::date) return write(value);
  constexpr int exact = 9;
  // Up to 9 decimals, whatever the pattern says, so that rounding for display isn't taken over.
  return units::format(value.number * (isPercentage_ ? 100 : 1), unit_,
                       {.decimals = exact, .withName = false});
}

double DataFormat::amountOf(double number) const {
  return units::fromBase(number, unit_) * (isPercentage_ ? 100 : 1);
}

// The way back from amountOf(), with its steps in reverse order: 19 in a percentage is divided by
// 100 before the unit is applied.
DataValue DataFormat::valueOfAmount(double amount) const {
  return {DataValue::Kind::number, units::toBase(amount / (isPercentage_ ? 100 : 1), unit_)};
}

Outcome<DataValue> DataFormat::valueOf(std::string_view text) const {
  // Nobody sees blanks at the ends: they would make another part of it.
  text = trimmed(text);
  if (type_ == Type::date) return dateOf(text);
  std::string_view number = text;
  // Somebody writes 500 g where others write kilograms.
  const double weight = weight_ > 0 ? weightOf(lastWordOf(number)) : 0;
  // Only a known weight is cut off here. In a format for kilograms "500 g" leaves "500", which
  // becomes 500 * 1 / 1000 = 0.5 below.
  if (weight > 0) number = trimmed(number.substr(0, number.size() - lastWordOf(number).size()));
  for (const std::string& around : {before_, after_}) {
    const std::string_view word = trimmed(around);
    if (word.empty()) continue;
    // Either word may be typed at either end, or left out: with "€" behind the digits in the
    // pattern, "€ 5" and "5 €" both leave "5".
    if (number.starts_with(word)) number = trimmed(number.substr(word.size()));
    if (number.ends_with(word)) number = trimmed(number.substr(0, number.size() - word.size()));
  }
  // Keeps all that was typed, with the words that were cut off from `number`.
  const DataValue asText{.text = std::string(text)};
  const auto parsed = units::parse(number, unit_);
  if (!parsed || !std::isfinite(*parsed) || isRange(number)) return asText;
  const double inUnits = weight > 0 ? *parsed * weight / weight_ : *parsed;
  const DataValue value{DataValue::Kind::number, inUnits / (isPercentage_ ? 100 : 1)};
  // "007" and "10-20" name parts.
  if (type_ == Type::general && (hasManyFigures(text) || writePlainly(value) != text))
    return asText;
  // A general format gets here only if writing the value gives back just what was typed. "007"
  // would come back as "7" and so has stayed a text.
  return value;
}

DataValue DataFormat::valueFrom(const DataFormat& before, const DataValue& value) const {
  if (value.kind == DataValue::Kind::number) {
    // Weights are stored in the unit of their format, so 2 in kilograms becomes 2 * 1000 / 1 =
    // 2000 in grams.
    if (weight_ > 0 && before.weight_ > 0)
      return {DataValue::Kind::number, value.number * before.weight_ / weight_};
    // Between a length and another number the amount is kept that was seen: 25 mm becomes 25, not
    // its measure in document units.
    const bool isSameKind = (type_ == Type::length) == (before.type_ == Type::length);
    return isSameKind ? value : valueOfAmount(before.amountOf(value.number));
  }
  if (value.kind != DataValue::Kind::text || (type_ != Type::date && isName(value.text)))
    return value;
  // Only a date format can refuse the text, which then stays as it was.
  const auto typed = valueOf(value.text);
  return typed ? *typed : value;
}

std::string DataFormat::writeDate(double days) const {
  constexpr double farthest = 3'000'000;
  // Written as a negation so that NaN is caught too; it gives an empty text, as dates too far away
  // do.
  if (!(std::abs(days) < farthest)) return {};
  // Rounded to whole seconds before it is split, so that a time just short of midnight moves to
  // the next day instead of showing 24 hours. Rounding down to the day keeps the time positive:
  // -0.25 is 18:00 on 29 December 1899.
  const auto seconds = std::int64_t(std::llround(days * secondsOfDay));
  const auto day = std::int64_t(std::floor(double(seconds) / secondsOfDay));
  const int time = int(seconds - day * secondsOfDay);
  const std::chrono::year_month_day date(firstDay + std::chrono::days(day));
  const Moment moment{int(date.year()),
                      int(unsigned(date.month())),
                      int(unsigned(date.day())),
                      time / 3600,
                      time / 60 % 60,
                      time % 60};
  std::string text;
  const std::string open = withoutWords(pattern_);
  for (std::size_t at = 0; at < pattern_.size();) {
    const auto symbol = symbolAt(open, at);
    if (!symbol) {
      if (pattern_[at] != '"') text += pattern_[at];
      ++at;
      continue;
    }
    // "yy" writes 2026 as 26; from three letters on the year is written in full.
    const bool isShortYear = symbol->part == 0 && symbol->digits <= 2;
    std::string number = std::to_string(isShortYear ? moment[0] % 100 : moment[symbol->part]);
    while (int(number.size()) < symbol->digits) number.insert(0, "0");
    text += number;
    at += std::size_t(symbol->digits);
  }
  return text;
}

Outcome<DataValue> DataFormat::dateOf(std::string_view text) const {
  const auto refusal = [] { return refused(texts::operationNoDate); };
  std::vector<int> numbers;
  for (std::size_t at = 0; at < text.size();) {
    int number = 0;
    const auto read = std::from_chars(text.data() + at, text.data() + text.size(), number);
    if (read.ec == std::errc::result_out_of_range) return refusal();
    // from_chars() would read the "-04" of "2026-04-05" as -4. The dash is skipped like any other
    // separator instead, and the next round reads 4.
    if (read.ec == std::errc() && text[at] != '-') {
      numbers.push_back(number);
      at = std::size_t(read.ptr - text.data());
    } else {
      ++at;
    }
  }
  // Parts that the pattern lacks keep these values: "18:00" for "hh:mm" is day zero and gives
  // 0.75.
  Moment moment{1899, 12, 30, 0, 0, 0};
  std::size_t next = 0;
  // Other programs hand dates over with the year first.
  constexpr int fourFigures = 1000;
  std::string open = withoutWords(pattern_);
  const bool hasYearFirst = open.find_first_not_of(' ') == open.find('y');
  // With "dd.MM.yyyy", "2026-04-05" is still read as 5 April, because no day or month has four
  // figures.
  if (!hasYearFirst && numbers.size() == 3 && numbers.front() >= fourFigures) open = "yyyy-MM-dd";
  for (std::size_t at = 0; at < open.size();) {
    const auto symbol = symbolAt(open, at);
    at += symbol ? std::size_t(symbol->digits) : 1;
    if (!symbol) continue;
    if (next == numbers.size()) return refusal();
    int number = numbers[next++];
    constexpr int firstOfShortYears = 1930;
    // 29 becomes 2029 and 30 becomes 1930; years from 100 on are taken as typed.
    if (symbol->part == 0 && number < 100) number += number < firstOfShortYears % 100 ? 2000 : 1900;
    moment[symbol->part] = number;
  }
  const auto [year, month, day, hour, minute, second] = moment;
  const auto date = std::chrono::year(year) / month / day;
  // Numbers left over are refused like missing ones, and so are days that don't exist, such as 31
  // April.
  if (next != numbers.size() || !date.ok() || year < 1 || year > 9999 || hour > 23 || minute > 59 ||
      second > 59) {
    return refusal();
  }
  const double days = double((Days(date) - firstDay).count());
  const double time = (hour * 3600 + minute * 60 + second) / double(secondsOfDay);
  return DataValue{DataValue::Kind::date, days + time};
}

}  // namespace document

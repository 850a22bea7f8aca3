#include "base/Units.h"

#include <QLocale>
#include <QRegularExpression>
#include <algorithm>
#include <atomic>
#include <charconv>
#include <cmath>
#include <memory>

#include "base/Geometry.h"
#include "base/Rounding.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/units.h"

namespace units {
namespace {

struct BuiltIn {
  Unit unit;
  double size;  // in document units; 0 for what is no length
  int divisions;
  int decimals;
  double step;
  std::string_view signs;  // understood in every language, parted by blanks
};

constexpr double inch = 254000;

constexpr BuiltIn builtIn[] = {
    {Unit::inch, inch, 8, 3, 0.1, "in \" inch inches"},
    {Unit::millimetre, 10000, 10, 3, 1, "mm"},
    {Unit::point, inch / 72, 6, 3, 1, "pt"},
    {Unit::centimetre, 100000, 10, 3, 0.1, "cm"},
    {Unit::pixel, 0, 10, 0, 1, "px"},
    {Unit::foot, 12 * inch, 6, 4, 0.1, "ft ' foot feet"},
    {Unit::mile, 63360 * inch, 8, 6, 0.1, "mi"},
    {Unit::metre, 1e7, 10, 5, 0.1, "m"},
    {Unit::kilometre, 1e10, 10, 6, 0.1, "km"},
    {Unit::degree, 0, 10, 3, 1, "° deg"},
    {Unit::didot, 3759.231496, 6, 3, 1, "dd"},
    {Unit::agate, inch / 14, 10, 3, 1, "ag"},
    {Unit::yard, 36 * inch, 6, 4, 0.1, "yd"},
    {Unit::count, 0, 10, 3, 1, ""},
    {Unit::plain, 0, 10, 3, 1, "%"},
    {Unit::integer, 0, 10, 0, 1, ""},
    {Unit::pica, inch / 6, 10, 3, 1, "pc pi"},
    {Unit::cicero, 12 * 3759.231496, 10, 3, 1, "cc"},
    {Unit::q, 2500, 10, 3, 1, "q"},
    {Unit::ha, 2500, 10, 3, 1, "ha"},
};

const BuiltIn* entryOf(Unit unit) {
  // Two units have a second, older code.
  if (unit == Unit(3)) unit = Unit::pica;
  if (unit == Unit(12)) unit = Unit::cicero;
  const auto found = std::ranges::find(builtIn, unit, &BuiltIn::unit);
  return found == std::end(builtIn) ? nullptr : found;
}

// A list is never changed, only replaced, so that drawing threads can convert meanwhile.
using CustomList = std::vector<Custom>;
std::atomic<std::shared_ptr<const CustomList>> customList = std::make_shared<const CustomList>();

Unit codeOf(std::size_t place) {
  return Unit(static_cast<int>(Unit::firstCustom) + static_cast<int>(place));
}

double sizeOf(Unit unit, Resolution resolution) {
  if (unit == Unit::pixel) {
    // Without a resolution a pixel is as large as in a new drawing.
    const double dots = resolution.perMetre() > 0 ? resolution.perMetre() : Resolution().perMetre();
    return 1e7 / dots;
  }
  if (const BuiltIn* entry = entryOf(unit)) return entry->size > 0 ? entry->size : 1;
  if (const auto own = custom(unit)) return own->amount * sizeOf(own->of, resolution);
  // A drawing may come from somebody who has defined a unit that is not known here.
  return unit >= Unit::firstCustom ? unitsPerMillimetre : 1;
}

/// The names under which a user may write a unit, each with its unit; the longest first.
std::vector<std::pair<std::string, Unit>> namesFor(Unit wanted) {
  std::vector<std::pair<std::string, Unit>> names;
  const auto add = [&](Unit unit) {
    names.emplace_back(toLower(name(unit, Form::abbreviation)), unit);
    names.emplace_back(toLower(name(unit, Form::full)), unit);
    if (const BuiltIn* entry = entryOf(unit)) {
      for (const std::string& sign : split(entry->signs, ' ')) names.emplace_back(sign, unit);
    }
  };
  if (isLength(wanted)) {
    std::ranges::for_each(lengths(), add);
  } else {
    add(wanted);
  }
  std::erase_if(names, [](const auto& entry) { return entry.first.empty(); });
  std::ranges::stable_sort(names, std::greater(), [](const auto& n) { return n.first.size(); });
  return names;
}

/// Where feet and inches are usual, a dash joins them, and fractions: 10'-6", 3-1/2".
std::string withoutJoints(const std::string& text) {
  if (text.find('-') == text.npos) return text;
  static const QRegularExpression feet("'-(?=[0-9.])"),
      fraction("(?<![0-9.,/*])([0-9]+)-(?=[0-9]+/[0-9]+\")"),
      // Behind feet, it is one before the sign for inches is typed.
      begun("(' *[0-9]+)-(?=[0-9/]*$)");
  return QString::fromStdString(text)
      .replace(feet, "' ")
      .replace(fraction, "\\1 ")
      .replace(begun, "\\1 ")
      .toStdString();
}

/// In many countries a blank parts thousands, "12 500", and tables write it as a narrow one. What
/// stands before a fraction is a number of its own.
std::string withoutGroupBlanks(const std::string& text) {
  const auto isSign = [](char c) { return c == ' ' || static_cast<unsigned char>(c) >= 0x80; };
  if (std::ranges::none_of(text, isSign)) return text;
  static const QRegularExpression blank(
      "(?<=(?<![0-9.,])[0-9]|(?<![0-9.,])[0-9]{2}|(?<![0-9.,])[0-9]{3})"
      "[ \\x{a0}\\x{2009}\\x{202f}\\x{2019}](?=[0-9]{3}(?![0-9]| *\\/))");
  return QString::fromStdString(text).remove(blank).toStdString();
}

/// A sum of lengths: 3 1/2 in + 2*10mm - (0.5 + 2)/3. Signs and numbers as in the user's country or
/// with a decimal point.
class Parser {
 public:
  Parser(std::string_view text, Unit unit, Resolution resolution)
      : text_(withoutJoints(withoutGroupBlanks(toLower(trimmed(text))))),
        unit_(unit),
        resolution_(resolution),
        names_(namesFor(unit)) {
    const QLocale locale;
    comma_ = locale.decimalPoint() == ",";
  }

  std::optional<double> parse() {
    const auto sum = parseSum();
    return isAtEnd() ? sum : std::nullopt;
  }

  /// After a failure: whether the text was right as far as it went.
  bool isAtEnd() {
    while (at_ < text_.size() && text_[at_] == ' ') ++at_;
    return at_ == text_.size();
  }

 private:
  char next() { return isAtEnd() ? '\0' : text_[at_]; }

  bool skip(char sign) {
    if (next() != sign) return false;
    ++at_;
    return true;
  }

  bool isNumberNext() {
    const char c = next();
    return (c >= '0' && c <= '9') || c == '.' || c == ',';
  }

  std::optional<double> parseSum() {
    double sum = 0;
    for (double sign = 1;;) {
      while (skip('-')) sign = -sign;
      skip('+');
      const auto term = parseTerm();
      if (!term) return std::nullopt;
      sum += sign * *term;
      if (next() != '+' && next() != '-') return sum;
      sign = 1;
    }
  }

  /// A number, or several side by side that each have a unit: 5 ft 3 1/2 in. All of it may be
  /// scaled: 10 mm * 3.
  std::optional<double> parseTerm() {
    double sum = 0;
    for (bool isFirst = true;; isFirst = false) {
      const auto number = parseNumber();
      if (!number) return std::nullopt;
      const auto unit = parseUnit();
      if (!unit && !isFirst) return std::nullopt;
      sum += toBase(*number, unit.value_or(unit_), resolution_);
      if (!unit || !isNumberNext()) return scaled(sum);
    }
  }

  std::optional<double> scaled(double value) {
    while (next() == '*' || next() == '/') {
      const bool grows = text_[at_++] == '*';
      const double sign = skip('-') ? -1 : 1;
      const auto factor = parseDecimal();
      if (!factor || (!grows && *factor == 0)) return std::nullopt;
      value = sign * (grows ? value * *factor : value / *factor);
    }
    return value;
  }

  std::optional<double> parseNumber() {
    const auto whole = parseDecimal();
    if (!whole) return std::nullopt;
    const std::size_t behindWhole = at_;
    if (!isNumberNext()) return scaled(*whole);
    // "3 1/2" is one number, "5 3" is none.
    const auto part = parseDecimal();
    if (part && skip('/')) {
      const auto denominator = parseDecimal();
      if (!denominator || *denominator == 0) return std::nullopt;
      return *whole + *part / *denominator;
    }
    if (!isAtEnd()) at_ = behindWhole;
    return std::nullopt;
  }

  /// So many of the field's own unit: a unit behind the bracket goes for all numbers in it.
  std::optional<double> parseBracket() {
    constexpr int deepest = 20;
    if (++depth_ > deepest) return std::nullopt;
    const auto sum = parseSum();
    if (!sum || !skip(')')) return std::nullopt;
    --depth_;
    return fromBase(*sum, unit_, resolution_);
  }

  std::optional<double> parseDecimal() {
    if (skip('(')) return parseBracket();
    if (!isNumberNext()) return std::nullopt;
    const std::size_t end = std::min(text_.find_first_not_of("0123456789.,", at_), text_.size());
    std::string digits = text_.substr(at_, end - at_);
    // Where the country writes 1.234,5 a point before three digits parts thousands; anywhere else
    // it can only be meant as the decimal sign. Of both signs the last one is that in any country.
    const std::size_t point = digits.rfind('.'), comma = digits.rfind(',');
    const bool hasBoth = point != std::string::npos && comma != std::string::npos;
    const bool isComma = hasBoth ? comma > point : comma_;
    const char decimal = isComma ? ',' : '.';
    const char grouping = isComma ? '.' : ',';
    if (isGrouped(digits, grouping, decimal)) std::erase(digits, grouping);
    std::ranges::replace(digits, ',', '.');
    double value = 0;
    const char* const last = digits.data() + digits.size();
    const auto [stop, error] =
        std::from_chars(digits.data(), last, value, std::chars_format::fixed);
    if (digits == ".") at_ = end;  // the beginning of a number
    if (error != std::errc() || stop != last) return std::nullopt;
    at_ = end;
    return value;
  }

  static bool isGrouped(std::string_view digits, char grouping, char decimal) {
    const std::vector<std::string> groups = split(digits.substr(0, digits.find(decimal)), grouping);
    return !groups[0].empty() && groups[0] != "0" && groups[0].size() <= 3 &&
           std::all_of(groups.begin() + 1, groups.end(),
                       [](const std::string& group) { return group.size() == 3; });
  }

  /// "m" is no unit in "5 millim".
  static bool isWithinWord(std::string_view text, std::size_t at) {
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || c < 0; };
    return at < text.size() && isLetter(text[at - 1]) && isLetter(text[at]);
  }

  std::optional<Unit> parseUnit() {
    if (isAtEnd()) return std::nullopt;
    const std::string_view rest = std::string_view(text_).substr(at_);
    for (const auto& [name, unit] : names_) {
      if (!rest.starts_with(name) || isWithinWord(rest, name.size())) continue;
      at_ += name.size();
      return unit;
    }
    // The beginning of a name at the very end is no unit yet, but no mistake either.
    const auto begins = [&](const auto& entry) { return entry.first.starts_with(rest); };
    if (std::ranges::any_of(names_, begins)) at_ = text_.size();
    return std::nullopt;
  }

  std::string text_;
  std::size_t at_ = 0;
  int depth_ = 0;
  Unit unit_;
  Resolution resolution_;
  std::vector<std::pair<std::string, Unit>> names_;
  bool comma_ = false;
};

}  // namespace

bool isCustom(Unit unit) {
  return custom(unit).has_value();
}

bool isValid(Unit unit) {
  return entryOf(unit) || isCustom(unit);
}

bool isLength(Unit unit) {
  const BuiltIn* entry = entryOf(builtInBelow(unit));
  return entry && (entry->size > 0 || entry->unit == Unit::pixel);
}

std::optional<Custom> custom(Unit unit) {
  const auto list = customList.load();
  const auto place = static_cast<std::int64_t>(unit) - static_cast<int>(Unit::firstCustom);
  if (place < 0 || place >= std::ssize(*list)) return std::nullopt;
  return (*list)[static_cast<std::size_t>(place)];
}

Unit builtInBelow(Unit unit) {
  // Every custom unit rests on an older one, so this ends.
  while (const auto own = custom(unit)) unit = own->of;
  return unit;
}

Outcome<Unit> define(const Custom& unit) {
  const auto isTaken = [&](Unit other) {
    return equalsIgnoringCase(name(other, Form::full), unit.name) ||
           equalsIgnoringCase(name(other), unit.abbreviation);
  };
  if (trimmed(unit.name).empty() || trimmed(unit.abbreviation).empty()) {
    return Result::failure(texts::unitNoName);
  }
  if (std::ranges::any_of(lengths(), isTaken)) {
    return Result::failure(texts::unitNameTaken);
  }
  if (!(unit.amount > 0) || !std::isfinite(unit.amount) || !isLength(unit.of)) {
    return Result::failure(texts::unitNoSize);
  }
  CustomList list = customUnits();
  list.push_back(unit);
  customList = std::make_shared<const CustomList>(std::move(list));
  return codeOf(customUnits().size() - 1);
}

std::vector<Custom> customUnits() {
  return *customList.load();
}

Result setCustomUnits(const std::vector<Custom>& list) {
  const auto old = customList.exchange(std::make_shared<const CustomList>());
  for (const Custom& unit : list) {
    // To leave one out would give its code to the next, and change what drawings mean by it.
    if (const auto defined = define(unit); !defined) {
      customList = old;
      return defined.result();
    }
  }
  return {};
}

double toBase(double value, Unit unit, Resolution resolution) {
  return value * sizeOf(unit, resolution);
}

double fromBase(double base, Unit unit, Resolution resolution) {
  return base / sizeOf(unit, resolution);
}

double convert(double value, Unit from, Unit to, Resolution resolution) {
  return from == to ? value : value * sizeOf(from, resolution) / sizeOf(to, resolution);
}

std::string name(Unit unit, Form form) {
  if (const auto own = custom(unit)) return form == Form::full ? own->name : own->abbreviation;
  const BuiltIn* entry = entryOf(unit);
  if (!entry) return {};
  const std::string id = "unit." + std::to_string(static_cast<int>(entry->unit));
  return loadString(form == Form::full ? id + ".full" : id);
}

std::vector<Unit> lengths() {
  std::vector<Unit> list;
  for (const BuiltIn& entry : builtIn) {
    if (isLength(entry.unit)) list.push_back(entry.unit);
  }
  for (std::size_t i = 0; i < customUnits().size(); ++i) list.push_back(codeOf(i));
  return list;
}

Unit ofCountry() {
  return QLocale().measurementSystem() == QLocale::MetricSystem ? Unit::millimetre : Unit::inch;
}

int divisions(Unit unit) {
  const BuiltIn* entry = entryOf(builtInBelow(unit));
  return entry ? entry->divisions : 10;
}

double step(Unit unit, int fineness) {
  const BuiltIn* entry = entryOf(builtInBelow(unit));
  // A whole number has no finer step.
  if (!entry || unit == Unit::integer) return 1;
  return entry->step / std::pow(10, std::clamp(fineness, 0, 2));
}

namespace {

/// A limit as it is told to the user, which must not be refused itself.
std::string written(double limit, double (*inwards)(double), Unit unit, Resolution resolution) {
  const BuiltIn* entry = entryOf(builtInBelow(unit));
  const double parts = std::pow(10, entry ? entry->decimals : 0);
  const double value = fromBase(limit, unit, resolution) * parts;
  // What only computing has added or taken away does not count.
  const bool isWhole = std::abs(value - std::round(value)) < 1e-6;
  const double told = isWhole ? std::round(value) : inwards(value);
  return format(toBase(told / parts, unit, resolution), unit, {}, resolution);
}

}  // namespace

Outcome<double> parse(std::string_view text, Unit unit, Resolution resolution, Range range) {
  const auto value = Parser(text, unit, resolution).parse();
  if (!value || !std::isfinite(*value)) {
    return Result::failure(filled(loadString(texts::unitNoNumber), {text}));
  }
  if (*value < range.lowest || *value > range.highest) {
    const bool hasBoth = std::isfinite(range.lowest) && std::isfinite(range.highest);
    const TextId pattern = hasBoth                 ? texts::unitNotBetween
                           : *value < range.lowest ? texts::unitTooSmall
                                                   : texts::unitTooLarge;
    return Result::failure(
        filled(loadString(pattern), {written(range.lowest, &std::ceil, unit, resolution),
                                     written(range.highest, &std::floor, unit, resolution)}));
  }
  return *value;
}

bool isBeginning(std::string_view text, Unit unit) {
  Parser parser(text, unit, {});
  return parser.parse() || parser.isAtEnd();
}

std::string format(double base, Unit unit, Format how, Resolution resolution) {
  const BuiltIn* entry = entryOf(builtInBelow(unit));
  const int decimals = how.decimals >= 0 ? std::min(how.decimals, 15) : entry ? entry->decimals : 0;
  QLocale locale;
  if (!how.grouped) locale.setNumberOptions(QLocale::OmitGroupSeparator);
  const double value = withWholeHalves(fromBase(base, unit, resolution), decimals);
  QString text = locale.toString(value, 'f', decimals);
  if (decimals > 0 && !how.padded) {
    while (text.endsWith(locale.zeroDigit())) text.chop(1);
    if (text.endsWith(locale.decimalPoint())) text.chop(locale.decimalPoint().size());
  }
  if (text.startsWith(locale.negativeSign()) && locale.toDouble(text) == 0) {
    text.remove(0, locale.negativeSign().size());
  }
  const std::string sign = how.withName ? name(unit) : std::string();
  const bool isApart = !sign.empty() && unit != Unit::degree;
  return text.toStdString() + (isApart ? " " : "") + sign;
}

}  // namespace units

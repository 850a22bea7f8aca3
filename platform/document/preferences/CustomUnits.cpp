/*
 * Writes the user's units as lines of text, reads them back, and finds the code that a drawing's
 * unit has here. StoredUnits::here looks for an equal unit first, defines one if there is none,
 * and remembers the answer for later calls.
 */
#include "document/preferences/CustomUnits.h"

#include <algorithm>
#include <charconv>

#include "base/Text.h"

namespace document {

namespace {

// A line for each unit, with its fields between tabs. The names come last.
constexpr char separator = '\t';

// std::to_chars ignores the locale, and std::from_chars gets the same number back from its text.
std::string textOf(const units::Custom& unit) {
  char amount[32];
  const char* const end = std::to_chars(amount, std::end(amount), unit.amount).ptr;
  return std::string(amount, std::size_t(end - amount)) + separator + std::to_string(int(unit.of)) +
         separator + unit.name + separator + unit.abbreviation + '\n';
}

std::optional<units::Custom> unitOf(const std::string& line) {
  const std::vector<std::string> fields = split(line, separator);
  // An empty line has fewer fields, so it gives no unit.
  if (fields.size() != 4) return std::nullopt;
  units::Custom unit{.name = fields[2], .abbreviation = fields[3]};
  int of = 0;
  const auto read = [](const std::string& text, auto& number) {
    const char* const end = text.data() + text.size();
    // The number must fill the whole field: "12x" is refused.
    return std::from_chars(text.data(), end, number) == std::from_chars_result{end, std::errc()};
  };
  if (!read(fields[0], unit.amount) || !read(fields[1], of)) return std::nullopt;
  unit.of = Unit(of);
  return unit;
}

Unit codeAt(std::size_t place) {
  return Unit(int(Unit::firstCustom) + int(place));
}

}  // namespace

std::string customUnitsText() {
  std::string text;
  for (const units::Custom& unit : units::customUnits()) text += textOf(unit);
  return text;
}

std::vector<units::Custom> customUnitsFrom(const std::string& text) {
  std::vector<units::Custom> all;
  for (const std::string& line : split(text, '\n'))
    if (auto unit = unitOf(line)) all.push_back(*std::move(unit));
  return all;
}

bool StoredUnits::areKnown() const {
  const std::vector<units::Custom> present = units::customUnits();
  // Units that the user has beyond the drawing's list do no harm, as the codes before them stay
  // the same.
  return all_.size() <= present.size() && std::equal(all_.begin(), all_.end(), present.begin());
}

Unit StoredUnits::here(Unit stored) {
  const std::int64_t place = std::int64_t(stored) - int(Unit::firstCustom);
  if (place < 0 || place >= std::ssize(all_)) return stored;
  if (const auto known = here_.find(stored); known != here_.end()) return known->second;
  units::Custom unit = all_[std::size_t(place)];
  // Each rests on an older one.
  if (unit.of >= stored) return stored;
  // Translated before the comparison: if the drawing's first unit has place 3 here, a unit that
  // rests on it must rest on firstCustom + 3 to be found.
  unit.of = here(unit.of);
  Unit code = stored;
  constexpr int mostNames = 100;
  // The first round tries the plain name. If "Rod" is taken, "Rod2" and "Rod3" follow, built from
  // the stored name and not from the last attempt.
  for (int i = 2; i < mostNames; ++i) {
    const std::vector<units::Custom> present = units::customUnits();
    const auto same = std::ranges::find(present, unit);
    if (same != present.end()) {
      code = codeAt(std::size_t(same - present.begin()));
      break;
    }
    if (const auto defined = units::define(unit)) {
      code = *defined;
      break;
    }
    // Another unit has its name.
    unit.name = all_[std::size_t(place)].name + std::to_string(i);
    unit.abbreviation = all_[std::size_t(place)].abbreviation + std::to_string(i);
  }
  return here_[stored] = code;
}

}  // namespace document

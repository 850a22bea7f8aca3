// Measuring units: their names, conversion, and lengths as a user writes and reads them.
#pragma once

#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Resolution.h"
#include "base/Result.h"

/// The codes stand in documents, settings and macros. Codes from firstCustom on are units that the
/// user has defined.
enum class Unit : int {
  base = -1,  // document units of 0.1 micrometre
  inch = 1,
  millimetre = 2,
  point = 4,
  centimetre = 5,
  pixel = 6,
  foot = 7,
  mile = 8,
  metre = 9,
  kilometre = 10,
  degree = 11,
  didot = 13,
  agate = 14,
  yard = 16,
  count = 17,    // a plain number
  plain = 22,    // a plain number or per cent
  integer = 23,  // a whole number
  pica = 24,
  cicero = 25,
  q = 37,
  ha = 38,
  // Old settings also name picas 3 and ciceros 12.
  newCustom = 40,  // the entry of a unit list that defines a new unit
  firstCustom = 41
};

namespace units {

/// A unit defined by the user: `amount` of another one.
struct Custom {
  std::string name;
  std::string abbreviation;
  double amount = 1;
  Unit of = Unit::millimetre;

  friend bool operator==(const Custom&, const Custom&) = default;
};

/// Built in or defined by the user.
bool isValid(Unit unit);
bool isCustom(Unit unit);
bool isLength(Unit unit);
std::optional<Custom> custom(Unit unit);
/// The built-in unit that a custom one rests on in the end.
Unit builtInBelow(Unit unit);
/// Refused: empty or taken names, amounts that are not above 0, unknown units.
Outcome<Unit> define(const Custom& unit);
/// All custom units, to keep them between runs. A unit's place tells its code.
std::vector<Custom> customUnits();
/// Takes all or, when one is refused, none.
Result setCustomUnits(const std::vector<Custom>& units);

/// Values that are no lengths (plain numbers, degrees) stay as they are.
double toBase(double value, Unit unit, Resolution resolution = {});
double fromBase(double base, Unit unit, Resolution resolution = {});
double convert(double value, Unit from, Unit to, Resolution resolution = {});

enum class Form { abbreviation, full };
/// "mm" or "millimetres", in the user's language.
std::string name(Unit unit, Form form = Form::abbreviation);
/// The units to choose from for lengths: built in, then custom.
std::vector<Unit> lengths();
/// Millimetres or inches, as the user's country has it.
Unit ofCountry();
/// By how much the arrows of a numeric box change it, in the unit itself. Finer ones: 1, 2.
double step(Unit unit, int fineness = 0);
/// The parts into which rulers divide it: 8 for inches and miles, 6 for feet and points, else 10.
int divisions(Unit unit);

struct Range {
  double lowest = -std::numeric_limits<double>::infinity();
  double highest = std::numeric_limits<double>::infinity();

  friend bool operator==(const Range&, const Range&) = default;
};

/// Reads what a user types: "12.5", "12.5 mm", "3 1/2 in", "10+2.5mm", 5' 3". A number without a
/// unit is in `unit`. The answer and the range are in document units (plain numbers as they are).
/// A failure says what is wrong; the caller then keeps the old value.
Outcome<double> parse(std::string_view text, Unit unit, Resolution resolution = {},
                      Range range = {});
/// Whether the text is a value, or more typing can make one of it.
bool isBeginning(std::string_view text, Unit unit);

struct Format {
  int decimals = -1;  // at most so many; -1: fit for the unit
  bool withName = true;
  bool grouped = false;
  bool padded = false;  // always as many decimals: "45.90"

  friend bool operator==(const Format&, const Format&) = default;
};
/// A value in document units, written in a unit with the signs of the user's country.
std::string format(double base, Unit unit, Format how = {}, Resolution resolution = {});

}  // namespace units

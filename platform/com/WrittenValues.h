// Numbers and dates as macros write and read them: the same in every country, so that a macro does
// the same on every machine.
#pragma once

#include <chrono>
#include <ctime>
#include <optional>
#include <string>
#include <string_view>

#include "com/Variant.h"

namespace com {

/// A row of bytes. Macros assign it to texts and back as both stand in memory.
constexpr VARTYPE bytesType = VARTYPE(VT_ARRAY | VT_UI1);

constexpr int digitsOfSingle = 7, digitsOfDouble = 15;

/// "0.1", "-12", "1E+20", "1.42857142857143E-02"
std::string written(double number, int digits = digitsOfDouble);
std::string written(Currency amount);
/// "2026-12-26", "09:30:00" or both with a blank between.
std::string written(Date date);

/// Also "&H1F", "&O17", "1,234.5", "12,5", "$5" and "(5)".
std::optional<double> readNumber(std::string_view text);
/// Exact to the ten-thousandth; what is finer is rounded. Nothing when it does not fit.
std::optional<Currency> readCurrency(std::string_view text);
/// "2026-12-26 18:00", "12/26/2026 6:00 PM", "26.12.2026", "26 December 2026", "18:00:30". Where
/// only numbers stand and the year is not the first, the month is, but for numbers with dots.
std::optional<Date> readDate(std::string_view text);

constexpr std::chrono::sys_days firstDay = std::chrono::year(1899) / 12 / 30;
constexpr int secondsOfDay = 86400;

struct DateParts {
  std::chrono::year_month_day day;
  int hour = 0, minute = 0, second = 0;
};
DateParts partsOf(Date date);
/// Time of day counts forwards on days before the first one too.
Date dateOf(std::chrono::sys_days day, double secondsAfterMidnight = 0);
/// What clocks show here at a time that is counted in seconds since 1970.
Date localDate(std::time_t time);
/// Years 100 to 9999, as far as dates can be written.
bool isWithinCalendar(double days);

}  // namespace com

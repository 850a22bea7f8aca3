/*
 * Places a date within its week and year, and gives the English names of days and months.
 * `weekOfYear` uses `weekdayOf` to find the day on which week 1 begins and counts in sevens from
 * there. The names are looked up without a range check, so callers must pass 1 to 7 or 1 to 12.
 */
#include "macros/library/Calendar.h"

#include <cmath>

#include "com/WrittenValues.h"

namespace macros::library {

int weekdayOf(com::Date date, int firstDay) {
  if (firstDay < 0 || firstDay > 7) com::fail(E_INVALIDARG);
  // The first day was a Saturday.
  const int sunday = (int(std::trunc(date.days)) % 7 + 7 + 6) % 7;
  // A `firstDay` of 0 counts as Sunday. Day 0 gives `sunday` 6, so with Monday (2) first it is (6
  // - 1 + 7) % 7 + 1 = 6.
  return (sunday - (std::max(firstDay, 1) - 1) + 7) % 7 + 1;
}

int dayOfYear(com::Date date) {
  const auto day = com::partsOf(date).day;
  return int((std::chrono::sys_days(day) - std::chrono::sys_days(day.year() / 1 / 1)).count()) + 1;
}

int weekOfYear(com::Date date, int firstDay, int firstWeek) {
  const int year = int(com::partsOf(date).day.year());
  const auto beginOf = [&](int year) {
    const com::Date first = com::dateOf(std::chrono::year(year) / 1 / 1);
    const int daysBefore = weekdayOf(first, firstDay) - 1;
    const bool isNext = (firstWeek == 2 && daysBefore > 3) || (firstWeek == 3 && daysBefore > 0);
    return first.days - daysBefore + (isNext ? 7 : 0);
  };
  const double day = std::trunc(date.days);
  double begin = beginOf(year);
  // Days at either end may belong to a neighbouring year's weeks. With Monday first and
  // `firstWeek` 2, 31 December 2024 is in week 1, which began on the 30th.
  if (day < begin)
    begin = beginOf(year - 1);
  else if (firstWeek > 1 && day >= beginOf(year + 1))
    begin = beginOf(year + 1);
  return int((day - begin) / 7) + 1;
}

// Macros read these names back, so they are the same in every language.

std::string nameOfWeekday(int day, bool isShort) {
  constexpr std::string_view names[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                        "Thursday", "Friday", "Saturday"};
  return std::string(names[day - 1].substr(0, isShort ? 3 : std::string_view::npos));
}

std::string nameOfMonth(int month, bool isShort) {
  constexpr std::string_view names[] = {"January",   "February", "March",    "April",
                                        "May",       "June",     "July",     "August",
                                        "September", "October",  "November", "December"};
  return std::string(names[month - 1].substr(0, isShort ? 3 : std::string_view::npos));
}

}  // namespace macros::library

// Functions for dates and times.
#include <algorithm>
#include <chrono>
#include <cmath>
#include <ctime>

#include "base/Text.h"
#include "com/Automation.h"
#include "com/WrittenValues.h"
#include "macros/library/Calendar.h"
#include "macros/library/Functions.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

using com::Date;
using std::chrono::sys_days;

// The date functions of macros, bound to their names in `type`. A Date is a number of days with
// the time as its fraction; `com::partsOf` splits it for the calendar units, while `linear` and
// `fromLinear` serve the arithmetic in seconds. The object has no fields of its own, and computed
// dates pass through `checked` before they leave.
class Dates : public Functions<Dates> {
 public:
  Dates() : Functions(type()) {}
  static const com::Class& type();

  // Drops the part of a second that `today` has, so macros see whole seconds; `timer` keeps
  // hundredths.
  Date now() { return {std::floor(today() * com::secondsOfDay) / com::secondsOfDay}; }
  Date date() { return {std::floor(today())}; }
  Date time() { return {now().days - std::floor(now().days)}; }
  double timer() {
    const double days = today();
    return std::round((days - std::floor(days)) * com::secondsOfDay * 100) / 100;
  }

  using Number = com::Exactly<std::int16_t>;
  Number year(Date date) { return {std::int16_t(int(com::partsOf(date).day.year()))}; }
  Number month(Date date) { return {std::int16_t(unsigned(com::partsOf(date).day.month()))}; }
  Number day(Date date) { return {std::int16_t(unsigned(com::partsOf(date).day.day()))}; }
  Number hour(Date date) { return {std::int16_t(com::partsOf(date).hour)}; }
  Number minute(Date date) { return {std::int16_t(com::partsOf(date).minute)}; }
  Number second(Date date) { return {std::int16_t(com::partsOf(date).second)}; }
  Number weekday(Date date, std::int32_t first) { return {std::int16_t(weekdayOf(date, first))}; }
  /// There is but one calendar.
  std::int32_t calendar() { return 0; }
  // Only vbCalGreg (0) is accepted; vbCalHijri (1) fails, and the getter can therefore return a
  // fixed 0.
  void setCalendar(std::int32_t calendar) {
    if (calendar != 0) com::fail(E_INVALIDARG);
  }
  std::string weekdayName(std::int32_t day, bool isShort, std::int32_t first) {
    if (day < 1 || day > 7) com::fail(E_INVALIDARG);
    // `day` counts from `first`, but the table of names starts on Sunday. With Monday (2) first,
    // day 1 gives (0 + 2 - 1) % 7 + 1 = 2, Monday, and day 7 gives 1, Sunday.
    return nameOfWeekday((day - 1 + std::max(first, 1) - 1) % 7 + 1, isShort);
  }
  std::string monthName(std::int32_t month, bool isShort) {
    // `nameOfMonth` indexes its table unchecked, so the range has to be ensured here.
    if (month < 1 || month > 12) com::fail(E_INVALIDARG);
    return nameOfMonth(month, isShort);
  }

  Date dateSerial(std::int32_t year, std::int32_t month, std::int32_t day) {
    // Years of two digits fall between 1930 and 2029: 29 becomes 2029 and 30 becomes 1930. From
    // 100 on they are taken as written.
    if (year >= 0 && year < 30)
      year += 2000;
    else if (year >= 30 && year < 100)
      year += 1900;
    // Months and days out of range carry over instead of failing. For 2024, 3, 0 the months lead
    // to 1 March, and adding -1 day gives 29 February 2024.
    return checked(com::dateOf(monthsAfter(std::chrono::year(year) / 1 / 1, month - 1) +
                               std::chrono::days(day - 1)));
  }
  Date timeSerial(std::int32_t hour, std::int32_t minute, std::int32_t second) {
    // Calculated in floating point, so large arguments don't overflow an integer. Hours past 24
    // run into the next day: 25 hours are 90000 / 86400, one day and one hour.
    return checked({(hour * 3600.0 + minute * 60.0 + second) / com::secondsOfDay});
  }
  Date dateValue(Date date) { return {std::trunc(date.days)}; }
  // Before day 0 the fraction is negative but still means a time counted forwards: -1.25 gives
  // 0.25, six in the morning.
  Date timeValue(Date date) { return {std::abs(date.days - std::trunc(date.days))}; }

  Date add(const std::string& interval, double number, Date date) {
    const com::DateParts parts = com::partsOf(date);
    const std::string unit = toLower(interval);
    const double count = std::trunc(number);
    // Written as a negation so that NaN fails too. The limit also makes the later conversion of
    // `count` to int valid.
    if (!(std::abs(count) < 1e9)) com::fail(DISP_E_OVERFLOW);
    const int months = unit == "yyyy" ? 12 : unit == "q" ? 3 : unit == "m" ? 1 : 0;
    if (months > 0) {
      // Keeps `int(count) * months` far from overflowing: at most 120000 * 12 = 1440000.
      if (std::abs(count) > 120000) com::fail(DISP_E_OVERFLOW);
      // The 31st becomes the last day of a shorter month.
      const sys_days first =
          monthsAfter(parts.day.year() / parts.day.month() / 1, int(count) * months);
      // Every month has a 1st, so counting from there can't skip a short month. 31 January 2023
      // plus one month leads to 1 February, whose last day is 28, hence 28 February.
      const std::chrono::year_month_day month(first);
      const auto last = (month.year() / month.month() / std::chrono::last).day();
      const sys_days day = month.year() / month.month() / std::min(parts.day.day(), last);
      return checked(com::dateOf(day, parts.hour * 3600 + parts.minute * 60 + parts.second));
    }
    // Here "w" and "y" add single days just like "d"; only "ww" adds seven. An unknown unit fails
    // in `secondsIn`.
    const double seconds = secondsIn(unit);
    // Counted in seconds, so that a thousand minutes are no rounding error away.
    const double moment = std::round(linear(date) * com::secondsOfDay) + count * seconds;
    return checked(fromLinear(moment / com::secondsOfDay));
  }

  // Counts the boundaries crossed, not the time elapsed: from 31 December 2023 to 1 January 2024
  // is 1 for "yyyy", "q" and "m" alike. The last parameter is unnamed because it has no effect; it
  // is there for the FirstWeekOfYear that macros may pass.
  std::int32_t difference(const std::string& interval, Date from, Date to, std::int32_t firstDay,
                          std::int32_t) {
    const std::string unit = toLower(interval);
    const com::DateParts a = com::partsOf(from), b = com::partsOf(to);
    const int years = int(b.day.year()) - int(a.day.year());
    const int months = years * 12 + int(unsigned(b.day.month())) - int(unsigned(a.day.month()));
    if (unit == "yyyy") return years;
    if (unit == "m") return months;
    if (unit == "q") return years * 4 + quarter(b) - quarter(a);
    const auto days = (sys_days(b.day) - sys_days(a.day)).count();
    if (unit == "d" || unit == "y") return std::int32_t(days);
    // Full spans of seven days, so 13 days give 1. "ww" counts the beginnings of weeks instead:
    // from a Saturday to the next day it gives 1 if weeks begin on Sunday.
    if (unit == "w") return std::int32_t(days / 7);
    if (unit == "ww") {
      const auto weekOf = [&](Date date) {
        // Subtracting the weekday gives the same number for all days of one week, the day before
        // it begins.
        return std::floor((std::floor(date.days) - weekdayOf(date, firstDay)) / 7);
      };
      return std::int32_t(weekOf(to) - weekOf(from));
    }
    const double seconds = secondsIn(unit);
    const auto unitsOf = [&](Date date) {
      // Rounded to seconds first, since fractions of a day are seldom exact and a full hour could
      // otherwise fall just below its boundary. From 9:59 to 10:01 is one hour.
      return std::floor(std::round(linear(date) * com::secondsOfDay) / seconds);
    };
    const double count = unitsOf(to) - unitsOf(from);
    // Seconds reach this limit after about 68 years.
    if (std::abs(count) > INT32_MAX) com::fail(DISP_E_OVERFLOW);
    return std::int32_t(count);
  }

  std::int32_t part(const std::string& interval, Date date, std::int32_t firstDay,
                    std::int32_t firstWeek) {
    const std::string unit = toLower(interval);
    const com::DateParts parts = com::partsOf(date);
    if (unit == "yyyy") return int(parts.day.year());
    if (unit == "q") return quarter(parts);
    if (unit == "m") return std::int32_t(unsigned(parts.day.month()));
    if (unit == "y") return dayOfYear(date);
    if (unit == "d") return std::int32_t(unsigned(parts.day.day()));
    if (unit == "w") return weekdayOf(date, firstDay);
    if (unit == "ww") return weekOfYear(date, firstDay, firstWeek);
    if (unit == "h") return parts.hour;
    if (unit == "n") return parts.minute;
    if (unit == "s") return parts.second;
    com::fail(E_INVALIDARG);
  }

 private:
  // The clock is read twice: `std::time` gives the second that becomes local time, the other
  // reading only the fraction. The clamp keeps the result within that second when the clock has
  // moved on in between.
  static double today() {
    const std::time_t now = std::time(nullptr);
    const double fraction =
        std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count() -
        double(now);
    return com::localDate(now).days + std::clamp(fraction, 0.0, 0.999) / com::secondsOfDay;
  }
  static Date checked(Date date) {
    if (!com::isWithinCalendar(date.days)) com::fail(E_INVALIDARG);
    return date;
  }
  // Counts months from January of year 0 and splits the sum again, rounding the year down below
  // zero as well. January 2024 less one month is 24287, thus year 2023 and month 11 + 1 = 12.
  // `day` must exist in the month reached, so callers pass the 1st.
  static sys_days monthsAfter(std::chrono::year_month_day day, int months) {
    const int count = int(day.year()) * 12 + int(unsigned(day.month())) - 1 + months;
    const int year = count >= 0 ? count / 12 : -((11 - count) / 12);
    // `std::chrono::year` holds no more than ±32767, so this has to come before the conversion.
    if (year < -30000 || year > 30000) com::fail(E_INVALIDARG);
    return std::chrono::year(year) / unsigned(count - year * 12 + 1) / day.day();
  }
  static int quarter(const com::DateParts& parts) {
    return (int(unsigned(parts.day.month())) + 2) / 3;
  }
  static double secondsIn(const std::string& unit) {
    if (unit == "d" || unit == "y" || unit == "w") return com::secondsOfDay;
    if (unit == "ww") return 7.0 * com::secondsOfDay;
    if (unit == "h") return 3600;
    if (unit == "n") return 60;
    if (unit == "s") return 1;
    com::fail(E_INVALIDARG);
  }
  // Before the first day the time of day is counted forwards, from a number that falls.
  static double linear(Date date) {
    // -1.25 is six in the morning of day -1 and becomes -1 + 0.25 = -0.75, so that later moments
    // have greater numbers and can be added to and subtracted.
    const double days = std::trunc(date.days);
    return days + std::abs(date.days - days);
  }
  static Date fromLinear(double moment) {
    const double days = std::floor(moment);
    // The reverse of `linear`: -0.75 has the floor -1 and the time 0.25, which gives -1 - 0.25 =
    // -1.25.
    return {days < 0 ? days - (moment - days) : moment};
  }
};

// Built on the first call and then shared by every `Dates`. The texts list the parameters in the
// order of the C++ methods, with the defaults for those that may be left out, so both must be
// changed together.
const com::Class& Dates::type() {
  using D = Dates;
  using com::method;
  static const com::Class type(
      "DateTime",
      {
          method("Now", &D::now),
          method("Date", &D::date),
          method("Time", &D::time),
          method("Timer", &D::timer),
          method("Year", orNull<&D::year>(), "Date"),
          method("Month", orNull<&D::month>(), "Date"),
          method("Day", orNull<&D::day>(), "Date"),
          method("Hour", orNull<&D::hour>(), "Time"),
          method("Minute", orNull<&D::minute>(), "Time"),
          method("Second", orNull<&D::second>(), "Time"),
          method("Weekday", orNull<&D::weekday>(), "Date, FirstDayOfWeek=1"),
          com::property("Calendar", &D::calendar, &D::setCalendar),
          method("WeekdayName", &D::weekdayName, "Weekday, Abbreviate=False, FirstDayOfWeek=1"),
          method("MonthName", &D::monthName, "Month, Abbreviate=False"),
          method("DateSerial", &D::dateSerial, "Year, Month, Day"),
          method("TimeSerial", &D::timeSerial, "Hour, Minute, Second"),
          method("DateValue", &D::dateValue, "Date"),
          method("TimeValue", &D::timeValue, "Time"),
          method("DateAdd", &D::add, "Interval, Number, Date"),
          method("DateDiff", &D::difference,
                 "Interval, Date1, Date2, FirstDayOfWeek=1, FirstWeekOfYear=1"),
          method("DatePart", &D::part, "Interval, Date, FirstDayOfWeek=1, FirstWeekOfYear=1"),
      });
  return type;
}

}  // namespace

ComPtr<IDispatch> makeDates() {
  return makeCom<Dates>();
}

}  // namespace macros::library

// Weeks, and the names of days and months.
#pragma once

#include <string>

#include "com/Variant.h"

namespace macros::library {

/// 1 to 7 from the first day on; 1 is Sunday.
int weekdayOf(com::Date date, int firstDay);
int dayOfYear(com::Date date);
/// `firstWeek`: 1 that with 1 January, 2 the first with four days, 3 the first whole one.
int weekOfYear(com::Date date, int firstDay, int firstWeek);

std::string nameOfWeekday(int day, bool isShort);
std::string nameOfMonth(int month, bool isShort);

}  // namespace macros::library

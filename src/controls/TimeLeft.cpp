/*
 * Writes a remaining time from its largest part down, leaving out days, hours and minutes that are
 * zero; seconds always stand.
 */
#include "module/controls/TimeLeft.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/status.h"

std::string timeLeftText(std::chrono::seconds left) {
  const auto days = std::chrono::floor<std::chrono::days>(left);
  // 93784 seconds leave 7384 after one day: 2 hours, 3 minutes and 4 seconds, written with 02, 03
  // and 04.
  const std::chrono::hh_mm_ss rest(left - days);
  const auto part = [](TextId text, std::int64_t count, bool hasTwoDigits = true) {
    const std::string number = std::to_string(count);
    return filled(loadString(text), {hasTwoDigits && count < 10 ? "0" + number : number});
  };
  std::string text;
  if (days.count() > 0) text += part(texts::leftDays, days.count(), false);
  if (rest.hours().count() > 0) text += part(texts::leftHours, rest.hours().count());
  if (rest.minutes().count() > 0) text += part(texts::leftMinutes, rest.minutes().count());
  return text + part(texts::leftSeconds, rest.seconds().count());
}

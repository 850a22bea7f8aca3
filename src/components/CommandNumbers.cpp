/*
 * Hands out spans of command numbers between firstComponentCommand and lastComponentCommand and
 * stores each in the settings as a first number and a count. The constructor reads earlier_,
 * placeFor proposes a span that clashes with nothing in taken_, take records it, and keep writes
 * taken_ back. Lookups between names and numbers go by earlier_ alone, so what take adds doesn't
 * change their answers.
 */
#include "module/components/CommandNumbers.h"

#include <algorithm>
#include <charconv>

#include "base/Log.h"
#include "base/Settings.h"
#include "module/app/WVGApp.h"
#include "names/commands.h"

namespace {

constexpr auto key = "Components/Commands";

using Range = CommandNumbers::Range;

/// "40960 2"
Range rangeIn(const std::string& text) {
  Range range;
  const char* const end = text.data() + text.size();
  const char* const blank = std::from_chars(text.data(), end, range.first).ptr;
  if (blank != end) std::from_chars(blank + 1, end, range.count);
  // The bounds of first are tested before the subtraction, which therefore can't wrap. A missing
  // or unreadable count stays 0 and fails too.
  const bool isOurs = range.first >= cmd::firstComponentCommand &&
                      range.first <= cmd::lastComponentCommand && range.count > 0 &&
                      range.count <= cmd::lastComponentCommand + 1 - range.first;
  return isOurs ? range : Range();
}

bool isFree(const Range& wanted, const std::string& component,
            const std::map<std::string, Range>& others) {
  // Spans are half-open: 40960 2 holds 40960 and 40961, so one that begins at 40962 doesn't clash
  // with it. The component's own entry is passed over.
  return std::ranges::none_of(others, [&](const auto& other) {
    const auto& [name, range] = other;
    return name != component && wanted.first < range.first + range.count &&
           range.first < wanted.first + wanted.count;
  });
}

}  // namespace

CommandNumbers::CommandNumbers() {
  const Settings settings(g_pVGApp->settingsFile());
  for (const std::string& name : settings.names(key)) {
    if (const Range range = rangeIn(settings.text(key, name).value_or("")); range.count > 0)
      earlier_.emplace(name, range);
  }
}

void CommandNumbers::keep() const {
  Settings settings(g_pVGApp->settingsFile());
  // An absent component loses its entry only when a span taken in this run overlaps it; otherwise
  // the entry stays for its return.
  const auto isGone = [&](const auto& each) {
    return !taken_.contains(each.first) && !isFree(each.second, each.first, taken_);
  };
  for (const auto& each : earlier_)
    if (isGone(each)) settings.remove(key, each.first);
  for (const auto& [name, range] : taken_)
    settings.set(key, name, std::to_string(range.first) + ' ' + std::to_string(range.count));
  if (const Result saved = settings.save(); !saved) logWarning(saved.reason());
}

unsigned CommandNumbers::placeFor(const std::string& component, unsigned count) const {
  const auto earlier = earlier_.find(component);
  const auto suits = [&](unsigned first, bool sparesAbsent) {
    const Range wanted{first, count};
    return first + count <= cmd::lastComponentCommand + 1 && isFree(wanted, {}, taken_) &&
           (!sparesAbsent || isFree(wanted, component, earlier_));
  };
  // Those of components that are not there now are the last to be given away.
  for (const bool sparesAbsent : {true, false}) {
    // The old start is tried with the new count: a component that had 40960 2 and now asks for 3
    // stays at 40960 only if 40962 is free as well.
    if (earlier != earlier_.end() && suits(earlier->second.first, sparesAbsent))
      return earlier->second.first;
    for (unsigned first = cmd::firstComponentCommand; first <= cmd::lastComponentCommand; ++first)
      if (suits(first, sparesAbsent)) return first;
  }
  return 0;
}

void CommandNumbers::take(const std::string& component, Range numbers) {
  taken_.emplace(component, numbers);
}

std::string CommandNumbers::nameOf(unsigned command) const {
  for (const auto& [component, range] : earlier_) {
    // With Gears at 40960 2, the number 40961 gives Gears/1.
    if (command >= range.first && command - range.first < range.count)
      return component + '/' + std::to_string(command - range.first);
  }
  return {};
}

unsigned CommandNumbers::commandCalled(std::string_view name) const {
  // The last slash divides, so a component name may contain slashes itself.
  const std::size_t slash = name.rfind('/');
  if (slash == name.npos) return 0;
  const auto component = earlier_.find(std::string(name.substr(0, slash)));
  unsigned place = 0;
  const auto read = std::from_chars(name.data() + slash + 1, name.data() + name.size(), place);
  const bool isThere =
      component != earlier_.end() && read.ec == std::errc() && place < component->second.count;
  return isThere ? component->second.first + place : 0;
}

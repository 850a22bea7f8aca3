#include "com/Events.h"

#include <algorithm>
#include <exception>

namespace com {

void WEventSinkList::unadvise(const Sink& sink) {
  std::erase_if(sinks_, [&](const auto& each) { return each.get() == &sink; });
}

bool WEventSinkList::isHeard(int event) const {
  return std::ranges::any_of(sinks_, [&](const auto& sink) { return sink->handles(event); });
}

// Handlers may add and remove sinks: each round goes through those that were there.

std::vector<VARIANT> WEventSinkList::raise(int event, std::vector<VARIANT> arguments) const {
  std::exception_ptr failure;
  for (const auto& sink : std::vector(sinks_)) {
    if (!sink->handles(event)) continue;
    try {
      sink->hear(event, arguments);
    } catch (const std::exception&) {
      // The others hear of it all the same.
      if (!failure) failure = std::current_exception();
    }
  }
  if (failure) std::rethrow_exception(failure);
  return arguments;
}

bool WEventSinkList::isCancelled(int event, std::vector<VARIANT> arguments) const {
  arguments.push_back(false);
  std::exception_ptr failure;
  for (const auto& sink : std::vector(sinks_)) {
    if (!sink->handles(event)) continue;
    try {
      sink->hear(event, arguments);
      if (arguments.back().toBool()) return true;
    } catch (const std::exception&) {
      // One that fails forbids nothing.
      arguments.back() = false;
      if (!failure) failure = std::current_exception();
    }
  }
  if (failure) std::rethrow_exception(failure);
  return false;
}

}  // namespace com

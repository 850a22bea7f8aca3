#include "module/app/Occasions.h"

#include <algorithm>
#include <vector>

namespace {

std::vector<std::function<bool(const Announcement&)>>& listeners() {
  static std::vector<std::function<bool(const Announcement&)>> all;
  return all;
}

}  // namespace

bool announce(const Announcement& announcement) {
  return std::ranges::all_of(listeners(),
                             [&](const auto& listener) { return listener(announcement); });
}

void onOccasion(std::function<bool(const Announcement&)> listener) {
  listeners().push_back(std::move(listener));
}

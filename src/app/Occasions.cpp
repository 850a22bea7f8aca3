#include "module/app/Occasions.h"

#include <algorithm>
#include <vector>

namespace {

std::vector<std::function<bool(const Announcement&)>>& listeners() {
  static std::vector<std::function<bool(const Announcement&)>> all;
  return all;
}

std::vector<const WVGDoc*> keptOpen;

}  // namespace

KeepsOpen::KeepsOpen(const WVGDoc* document) {
  keptOpen.push_back(document);
}

KeepsOpen::~KeepsOpen() {
  keptOpen.pop_back();
}

bool KeepsOpen::isKept(const WVGDoc& document) {
  return std::ranges::count(keptOpen, &document) > 0;
}

bool announce(const Announcement& announcement) {
  const KeepsOpen keepsOpen(announcement.document);
  return std::ranges::all_of(listeners(),
                             [&](const auto& listener) { return listener(announcement); });
}

void onOccasion(std::function<bool(const Announcement&)> listener) {
  listeners().push_back(std::move(listener));
}

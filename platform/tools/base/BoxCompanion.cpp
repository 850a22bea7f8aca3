#include "tools/base/BoxCompanion.h"

#include <vector>

namespace tools {

namespace {

auto& makers() {
  static std::vector<std::function<std::unique_ptr<BoxCompanion>(CZozivorView&)>> all;
  return all;
}

}  // namespace

void addBoxCompanion(std::function<std::unique_ptr<BoxCompanion>(CZozivorView&)> make) {
  makers().push_back(std::move(make));
}

std::vector<std::unique_ptr<BoxCompanion>> makeBoxCompanions(CZozivorView& view) {
  std::vector<std::unique_ptr<BoxCompanion>> made;
  for (const auto& make : makers()) made.push_back(make(view));
  return made;
}

}  // namespace tools

/*
 * Keeps one list of makers for the whole program and, for a view, runs those added for the given
 * frame, in the order of adding.
 */
#include "tools/base/BoxCompanion.h"

#include <vector>

namespace tools {

namespace {

struct Maker {
  std::function<std::unique_ptr<BoxCompanion>(CZozivorView&)> make;
  FrameOf tool;
};

std::vector<Maker>& makers() {
  // Built at the first call, so that even a maker added during static initialisation finds it.
  static std::vector<Maker> all;
  return all;
}

}  // namespace

void addBoxCompanion(std::function<std::unique_ptr<BoxCompanion>(CZozivorView&)> make,
                     FrameOf tool) {
  makers().push_back({std::move(make), tool});
}

std::vector<std::unique_ptr<BoxCompanion>> makeBoxCompanions(CZozivorView& view, FrameOf tool) {
  std::vector<std::unique_ptr<BoxCompanion>> made;
  for (const Maker& maker : makers()) {
    if (maker.tool == tool) made.push_back(maker.make(view));
  }
  return made;
}

}  // namespace tools

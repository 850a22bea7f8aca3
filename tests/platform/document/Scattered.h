// Many objects that lie anywhere, for benchmarks.
#pragma once

#include <random>

#include "platform/document/Drawing.h"

namespace drawing {

/// So many curves in the places that they have in every run.
inline std::vector<document::Node> scattered(int count) {
  std::mt19937 random(1);
  std::uniform_int_distribution<int> place(-1'000'000, 1'000'000);
  std::vector<document::Node> nodes;
  for (int i = 0; i < count; ++i) {
    const int x = place(random);
    nodes.push_back(curve({x, place(random)}));
  }
  return nodes;
}

}  // namespace drawing

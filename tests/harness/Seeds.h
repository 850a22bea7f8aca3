// Walks do things in a random order, each seed in another one. Some always run; any others with
//
//   SEEDS=1-200 document_test --gtest_filter='*Walk*'
//
// A walk must be the same whatever compiler has built it. So no two arguments of one call may draw
// a number: each compiler works them out in an order of its own.
#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

inline auto seeds(int usual) {
  int first = 1, last = usual;
  if (const char* wanted = std::getenv("SEEDS")) {
    if (std::sscanf(wanted, "%d-%d", &first, &last) == 1) last = first;
  }
  return testing::Range(first, last + 1);
}

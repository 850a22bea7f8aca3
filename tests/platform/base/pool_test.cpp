#include "base/Pool.h"

#include <gtest/gtest.h>
#include <sys/mman.h>

#include <cerrno>
#include <set>
#include <vector>

#include "base/Memory.h"
#include "base/Threads.h"

namespace {

struct Thing {
  std::size_t number = 0;
  std::byte rest[100] = {};
};

bool isMapped(std::uintptr_t page) {
  unsigned char isInMemory = 0;
  return mincore(reinterpret_cast<void*>(page), 1, &isInMemory) == 0 || errno != ENOMEM;
}

}  // namespace

TEST(Pool, KeepsWhatThreadsExchangeAndGivesTheMemoryBack) {
  constexpr std::size_t threads = 8, each = 20'000;
  std::vector<std::shared_ptr<Thing>> things(threads * each);
  std::set<std::uintptr_t> pages;
  for (int round = 0; round < 3; ++round) {
    parallelFor(threads, [&](std::size_t thread) {
      for (std::size_t i = 0; i < each; ++i) {
        const std::size_t number = i * threads + thread;
        things[number] = makePooled<Thing>(number);
      }
    });
    pages.clear();
    for (const auto& thing : things) {
      pages.insert(reinterpret_cast<std::uintptr_t>(thing.get()) / largePage * largePage);
    }
    parallelFor(threads, [&](std::size_t thread) {
      for (std::size_t number = thread * each; number < (thread + 1) * each; ++number) {
        EXPECT_EQ(things[number]->number, number);
        things[number].reset();
      }
    });
  }
  pools::returnPages();
  returnFreeMemory();
  ASSERT_GT(pages.size(), 5u);
  // The next slots come from the last page. The first ones lay in the heap.
  if (pools::arePooled) EXPECT_LE(std::ranges::count_if(pages, isMapped), 2);
}

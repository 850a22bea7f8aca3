#include "base/Memory.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>
#include <fstream>
#include <limits>
#include <string>

std::optional<std::uint64_t> freeMemory() {
  std::ifstream table("/proc/meminfo");
  std::optional<std::uint64_t> sum;
  std::string name;
  for (std::uint64_t kilobytes = 0; table >> name >> kilobytes;) {
    if (name == "MemAvailable:" || name == "SwapFree:") sum = sum.value_or(0) + kilobytes * 1024;
    table.ignore(std::numeric_limits<std::streamsize>::max(), '\n');
  }
  return sum;
}

void useLargePages() {
  constexpr int megabyte = 1 << 20;
  constexpr std::uintptr_t page = 2 * megabyte;
  // Told one of its limits, malloc no longer finds the others by itself: these are where it would
  // end.
  mallopt(M_MMAP_THRESHOLD, 32 * megabyte);
  mallopt(M_TRIM_THRESHOLD, 64 * megabyte);
  mallopt(M_TOP_PAD, 48 * megabyte);
  // More than is left of the heap, so that it grows now.
  void* const block = std::malloc(megabyte);
  const std::uintptr_t first = (reinterpret_cast<std::uintptr_t>(block) + page - 1) / page * page;
  const auto end = reinterpret_cast<std::uintptr_t>(sbrk(0));
  if (block && end > first) madvise(reinterpret_cast<void*>(first), end - first, MADV_HUGEPAGE);
  std::free(block);
}

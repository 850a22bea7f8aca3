#include "base/LargePages.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>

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

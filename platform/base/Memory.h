// The memory of this machine and of this process.

#pragma once

#include <cstdint>
#include <optional>

/// How many bytes programs can still have, swap space included; none where the system does not
/// tell.
std::optional<std::uint64_t> freeMemory();

/// Gives the heap of this process its next memory in large pages, where the system has them. The
/// first touch of each page interrupts the program, some ten thousand times while it starts; of
/// large pages it needs a few. Call it once, before much is made.
void useLargePages();

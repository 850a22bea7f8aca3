// Memory in large pages. The first touch of each page interrupts the program, some ten thousand
// times while it starts; of large pages it needs a few.

#pragma once

/// Gives the heap of this process its next memory in large pages, where the system has them. Call
/// it once, before much is made.
void useLargePages();

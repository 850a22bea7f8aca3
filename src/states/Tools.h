// The tools that the program has.
#pragma once

/// Once, before any view is made.
void initializeTools();

// Files that tests read.
#pragma once

/// The folder in which the tests of this program stand. The build writes it.
extern const char* const testData;

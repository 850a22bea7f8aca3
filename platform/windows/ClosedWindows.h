// For macros that go through thousands of files.
#pragma once

/// The system removes a closed window when all that is going on has ended, and so not before a
/// macro has. This removes those of documents that were both opened and closed on this turn of
/// macros: nothing that has begun before can still be using them.
void removeClosedWindows();

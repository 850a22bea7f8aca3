// For users who want the desktop's plain pointers.
#pragma once

/// Tools then show a cross without their picture beside it.
void useClassicCursors(bool on);

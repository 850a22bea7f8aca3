// The last thing that a program does which has crashed.
#pragma once

/// Copies the changed drawings, and has a new start of the program offer them to the user: one that
/// has crashed can tell him nothing.
void RescueDrawings();

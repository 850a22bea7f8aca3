// Opens files for a user who has other drawings to go on with: what takes its time is read in a
// thread of its own, and its window opens when he has nothing in his hand.
#pragma once

#include "module/docview/files/Opening.h"

/// False when the file could not be opened; the user has been told why then.
bool OpenBesideWork(const std::string& path, const OpenChoice& choice = {});
/// Gives up what is still being read, at the end of the program.
void StopOpening();

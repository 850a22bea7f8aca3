// The last thing that a program does which has crashed, and the first of the one after it.
#pragma once

#include <string>

/// Copies the changed drawings, and starts the program again to tell the user: one that has crashed
/// can tell him nothing.
void RescueDrawings();

/// Says what a crash has cost, and asks for each copy whether to open it. Answers whether one was
/// opened.
bool OfferRescuedDrawings();
/// Asks the same of a drawing that is opened now, for a crash that nobody has been told of.
void OfferNewerCopyOf(const std::string& file);

// The last thing that a program does which has crashed, and the first of the one after it.
#pragma once

/// Copies the changed drawings, and starts the program again to tell the user: one that has crashed
/// can tell him nothing.
void RescueDrawings();

/// Says what a crash has cost, and asks for each copy whether to open it. Answers whether one was
/// opened.
bool OfferRescuedDrawings();

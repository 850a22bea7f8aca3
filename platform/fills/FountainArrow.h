// The direction of a fountain in plain numbers, for users and macros.
#pragma once

#include "fills/Placement.h"

namespace fills {

/// On the page, also of one that was laid by hand.
double degreesOnPage(const Fountain& fountain, const Frame& frame);
/// Of an arrow that was laid by hand only the direction stays: the numbers for angle, centre and
/// edge take over.
void dropArrow(Fountain& fountain, const Frame& frame);

}  // namespace fills

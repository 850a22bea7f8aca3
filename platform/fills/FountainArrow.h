// The direction of a fountain in plain numbers, for users and macros.
#pragma once

#include "fills/Placement.h"

namespace fills {

/// On the page, also of one that was laid by hand.
double degreesOnPage(const Fountain& fountain, const Frame& frame);
/// A fountain with its angle on the page, in place of that within an object; others stay as they
/// are, and so do arrows that were laid by hand.
Fill fillOnPage(Fill fill, const Matrix& toPage);
FillPtr fillOnPage(const FillPtr& fill, const Matrix& toPage);
/// The way back. What has become of the object's `own` is not rounded where it was not changed.
Fill fillInObject(Fill fill, const Matrix& toPage);
Fill fillInObject(Fill now, const Fill& own, const Matrix& toPage);

/// Of an arrow that was laid by hand only the direction stays: the numbers for angle, centre and
/// edge take over.
void dropArrow(Fountain& fountain, const Frame& frame);

}  // namespace fills

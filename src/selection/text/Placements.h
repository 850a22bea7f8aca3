// Text on a curve has a place on it where other text has an alignment: controls show and change the
// one as the other.
#pragma once

#include "text/Frame.h"

bool isOnClosedCurve(const text::Frame& frame);
text::Alignment MapFitTextPlacementToJustify(const text::Frame& frame);
void placeAsAligned(text::Frame& frame, text::Alignment alignment);

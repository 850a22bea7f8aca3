// Gradients as areas of their own, for drawings whose gradients could not hold all of their
// stripes.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

/// Only of opaque stops, and of circles around one centre.
bool canBeStriped(const Gradient& gradient);

/// The shape as a group of one area for each pair of stops, and its line.
void drawStriped(const Shape& shape, Port& port);

}  // namespace foreign

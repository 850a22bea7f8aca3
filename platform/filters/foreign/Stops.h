// The colours of gradients, and how clear they are.
#pragma once

#include <memory>
#include <vector>

#include "filters/foreign/Port.h"

namespace foreign {

/// Of gradients that were computed point by point: leaves out what lies on a straight way between
/// others.
void simplify(std::vector<Stop>& stops);

/// A gradient that fades in the same places as its colours change, as one gradient. Null for
/// others.
std::shared_ptr<const Gradient> faded(const Gradient& colours, const Gradient& fading);

}  // namespace foreign

// The colours of gradients that were computed point by point.
#pragma once

#include <vector>

#include "filters/foreign/Port.h"

namespace foreign {

/// Leaves out what lies on a straight way between others.
void simplify(std::vector<Stop>& stops);

}  // namespace foreign

// An exploded view of a flange, a bearing, its ring, a cover and four screws, with dimensions and
// callouts.
#pragma once

#include "document/Draft.h"

namespace samples {

document::Drawing bearingUnit();

}  // namespace samples

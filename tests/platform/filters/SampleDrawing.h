// Drawings for the tests and benchmarks of files.
#pragma once

#include "filters/Drawing.h"

namespace samples {

/// Small, with something of all that a drawing can hold.
filters::Drawing everything();

/// Curves of four to twelve segments, in layers, groups and colours as technical drawings have
/// them.
document::Drawing curves(int count);

}  // namespace samples

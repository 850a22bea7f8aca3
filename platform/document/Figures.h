// What dimensions say follows from their ends, and from the scale and the resolution of the
// drawing.
#pragma once

#include "document/Draft.h"

namespace document {

/// Whether dimensions say the same with both.
bool measureAlike(const WPrefsDoc& one, const WPrefsDoc& other);

/// Has all dimensions measure anew when these were others before. False when there is nothing to
/// do.
bool followScale(Draft& draft, const WPrefsDoc& before);

}  // namespace document

// What dimensions say follows from their ends, and from the scale and the resolution of the
// drawing; how text flows around objects from its preferences too.
#pragma once

#include "document/Draft.h"

namespace document {

/// Whether dimensions say the same with both.
bool measureAlike(const WPrefsDoc& one, const WPrefsDoc& other);

/// Has all dimensions measure anew, all text flow anew, all shadows be thrown anew and all sounds
/// last as many frames as they are heard where what they depend on was another before. False when
/// there is nothing to do.
bool followPreferences(Draft& draft, const WPrefsDoc& before);

}  // namespace document

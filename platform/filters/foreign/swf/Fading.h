// Things that fade from place to place. No player fades a group, so that each thing in it has to
// fade by itself.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign::swf {

/// Fill and line as shapes of their own, where both are there.
std::vector<Shape> faded(const Shape& shape, const Gradient& fading);
/// Nothing for one that is too large for the memory.
std::optional<Picture> faded(const Picture& picture, const Gradient& fading);

}  // namespace foreign::swf

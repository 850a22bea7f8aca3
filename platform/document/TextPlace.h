// Where text stands whose lines come to lie elsewhere in its own coordinates.
#pragma once

#include "document/Draft.h"

namespace document {

/// Text without a frame is aligned about its own origin. For who has given it another alignment, or
/// another direction: it is moved so that its lines stay where they were. Others stay as they are.
void stayInPlace(Draft& draft, const Node& before);

/// For who is about to move a text by the way, in its own coordinates, that its letters went back
/// there: what bends them does so where they are. False where it has to stay, since they fill an
/// envelope wherever they lie.
bool bendElsewhere(Draft& draft, NodeId text, RealPoint way);

}  // namespace document

// Where text stands whose lines are aligned in another way.
#pragma once

#include "document/Draft.h"

namespace document {

/// Text without a frame is aligned about its own origin. For who has given it another alignment, or
/// another direction: it is moved so that its lines stay where they were. Others stay as they are.
void stayInPlace(Draft& draft, const Node& before);

}  // namespace document

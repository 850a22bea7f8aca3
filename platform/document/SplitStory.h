// One story in linked frames becomes two.
#pragma once

#include "document/Draft.h"

namespace document {

/// The story ends before a frame, with which another one begins that has all the rest.
void splitStory(Draft& draft, NodeId at);

}  // namespace document

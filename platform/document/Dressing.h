// How new objects look that nobody has given a look.
#pragma once

#include "document/Version.h"

namespace document {

/// Gives an object the fill and the outline of the drawing's default style, where it has none.
void dress(Node& node, const Version& version);

}  // namespace document

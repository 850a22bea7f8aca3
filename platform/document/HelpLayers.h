// The layers of the grid and the guidelines. Whether they are shown is said twice, by the layer and
// by the drawing's preferences, and both always say the same.
#pragma once

#include "document/Draft.h"

namespace document {

/// The layer of that kind on a page; null when there is none.
const Node* helpLayer(const Version& version, const Node& page, PathType kind);

/// Shows and hides the layers as the preferences say. False when they are so already.
bool showHelpLayers(Draft& draft);
/// The reverse, after the layers of all pages have changed.
void takeOverHelpLayers(Draft& draft);

}  // namespace document

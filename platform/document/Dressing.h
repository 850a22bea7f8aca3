// How new objects look that nobody has given a look.
#pragma once

#include "document/Draft.h"
#include "styles/WStyle.h"

namespace document {

/// A layer may have a style for lines, as one for centre lines has. What is drawn there follows it;
/// elsewhere the default style says how new objects look. `layer` is the one in use unless another
/// one is given.
WStylePtr styleOfNew(const Version& version, const Node* layer = nullptr);
/// The user has chosen other lines: the layer in use has no style of its own any more.
void leaveStyleOfLayer(Draft& draft);

/// Gives an object a fill and an outline as new ones have, where it has none.
void dress(Node& node, const Version& version, const Node* layer = nullptr);

}  // namespace document

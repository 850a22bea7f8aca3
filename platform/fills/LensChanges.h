// What changes on a lens or a transparency that is not the one which a dialog has shown.
#pragma once

#include "fills/Lens.h"

namespace fills {

/// A wireframe shows one of its colours, or leaves the objects their own. It is kept meanwhile.
void showColour(Lens& lens, colour::Colour Lens::*which, bool isShown);

// Give what differs between two states to another one, and leave it the rest.

void takeOver(Transparency& own, const Transparency& shown, const Transparency& wanted);
void takeOver(Lens& own, const Lens& shown, const Lens& wanted);

}  // namespace fills

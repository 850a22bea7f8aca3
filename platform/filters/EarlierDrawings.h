// What files of earlier versions tell in another way, brought up to date as they are read.
//
// There the coordinates of an object began anew with each bend, groups did not know what had been
// done to them, and transparency lay upright on the page, however its object was turned.
#pragma once

#include <vector>

#include "document/Draft.h"

namespace filters {

/// Gives bent objects one transformation for all that was done to them. For nodes that nobody else
/// has yet.
void joinTransformations(const std::vector<document::Shared<document::Node>>& nodes);

/// Lets groups lie as their members do, and transparency with its object. All looks the same.
void layWithObjects(document::Drawing& drawing);

/// Members of cloned groups were free to move, and no clone of a group turned with it. They stay
/// where they are.
void keepClonesInPlace(document::Drawing& drawing);

/// A symbol made of one part did not say what that part says: its number, its name, its price.
void letSymbolsSayWhatTheyAre(document::Drawing& drawing);

/// Effects did not know how they lie, and so clones of them went along when their object was moved.
void layClonesWithEffects(document::Drawing& drawing);

}  // namespace filters

// Files of other programs come into a drawing by hand, one after the other: a click puts the
// objects of one there, a drag also gives them their size.
#pragma once

#include <string>
#include <vector>

/// In the active view.
void placeByHand(const std::vector<std::string>& paths);
/// Once, before any view is made.
void initializeImportPlacing();

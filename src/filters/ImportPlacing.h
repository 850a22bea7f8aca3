// Files of other programs come into a drawing by hand, one after the other: a click puts the
// objects of one there, a drag also gives them their size.
#pragma once

#include <string>
#include <vector>

#include "module/filters/Importing.h"

/// In the active view, after those that wait there. `kept` goes when it has been read.
void placeByHand(const std::vector<std::string>& paths, const ImportOptions& options = {},
                 const std::optional<TemporaryFile>& kept = {});
/// Whether a file waits for its place there, maybe until the user has looked around.
bool isPlacingByHand();
/// Once, before any view is made.
void initializeImportPlacing();

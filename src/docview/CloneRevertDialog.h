// What clones are to take over from their originals again.
#pragma once

#include <optional>

#include "document/Links.h"

/// Only what the clones keep for themselves can be chosen. Nothing when the user cancels.
std::optional<document::OwnOfClone> ChooseCloneParts(document::OwnOfClone own);

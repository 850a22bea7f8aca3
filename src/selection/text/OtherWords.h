// Other words in a text, wherever they come from.
#pragma once

#include <memory>

#include "document/WNodeHandle.h"
#include "text/Story.h"

/// Gives a text other words. A free text without letters would be nothing that anybody sees: it
/// goes, and its clones with it.
Result logOtherWords(WNodeHandle text, const std::shared_ptr<const text::Story>& story);

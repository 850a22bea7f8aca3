// What the user is drawing on a layer that others are about to lock or hide.
#pragma once

#include "document/WNodeHandle.h"

/// It becomes an object while there is still a place for it. The operations on layers do so by
/// themselves; who makes one step of several asks for it before that begins.
void keepWhatIsBegunOn(ZAdadTransDoc& document, const document::Nodes& layers);

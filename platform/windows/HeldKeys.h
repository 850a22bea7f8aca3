// The keys that are held at this moment, for commands that they alter.
#pragma once

#include "windows/Message.h"

/// MK_SHIFT and its like.
UINT heldKeys();

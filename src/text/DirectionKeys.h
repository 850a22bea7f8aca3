// Control with the right Shift key lets the current paragraphs run from right to left, with the
// left one from left to right. It counts when the keys come up and nothing else was done with them,
// and only for those who write such a script.
#pragma once

#include "windows/Message.h"

class WVGDoc;

/// Sees the input of the view that has the focus, shortcuts as well.
void watchDirectionKeys(WVGDoc& document, const MSG& message);

// The distances by which keys move objects and copies are placed. A drawing always has its own
// distance for the keys. The offset of copies and the unit of both are the user's, the same in all
// drawings, unless a drawing is set to keep them itself.
#pragma once

#include "document/operations/Pages.h"

class WVGDoc;

/// Those that hold, whoever keeps them.
NUDGETRANS nudgeSettings(const WVGDoc& document);
/// One step, if they differ from those.
Result SetNudgeSettings(WVGDoc& document, const NUDGETRANS& settings);

/// Gives a drawing's settings, which are to be changed, those that hold.
void takeSharedNudgeSettings(const WVGDoc& document, WPrefsDoc& preferences);
/// After a step with them was done or undone, all drawings take over what they share.
void shareNudgeSettings(const WVGDoc& document);

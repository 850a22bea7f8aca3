// The set-up that all pages of a drawing share, to be read, changed and logged again.
#pragma once

#include "document/operations/Pages.h"

class WVGDoc;

/// As it is now. With the user's wish to change only the page he works on, that one's size.
IDrawPageSetupData pageSetupOf(const WVGDoc& document);

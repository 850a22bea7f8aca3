// Finds the objects that use a style.
#pragma once

#include "module/docview/WVGDoc.h"
#include "styles/WStyle.h"

/// Selects the next one behind the selected object, on whichever page, and goes there. A failure
/// says that there is no other.
Result selectNextWithStyle(WVGDoc& document, const WStyle& style);

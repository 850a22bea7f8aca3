// Copies of whole pages.
#pragma once

#include "base/Result.h"

class WVGDoc;

/// Copies the active page with everything on it, and goes to the copy. It comes behind the page, or
/// to where another one lies, counted from 0.
Result copyPage(WVGDoc& document);
Result copyPageTo(WVGDoc& document, int place);

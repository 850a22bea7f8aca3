// The styles of a drawing on their way into others: with its colour styles they are kept in a file,
// which is a template. With its pages that can begin new drawings too.
#pragma once

#include <string>

#include "base/Result.h"

class WVGDoc;

/// `withContents` keeps the pages as well. The thumbnail's size is in pixels, 0 for none.
Result SaveStyleSheet(const WVGDoc& document, const std::string& path, bool withContents = false,
                      int thumbnail = 0);
/// As one step. Styles of the same names are replaced, and objects follow. Cancelled when the user
/// has stopped it.
Result LoadStyleSheet(WVGDoc& document, const std::string& path);
/// New drawings begin with the styles of this one.
Result SaveStyleSheetAsDefault(const WVGDoc& document);
/// That was saved or loaded last while the drawing has been open; empty for none.
const std::string& GetCurStyleSheetName(const WVGDoc& document);

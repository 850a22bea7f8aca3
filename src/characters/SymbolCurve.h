// Characters that leave their font: typed into a text with it, or drawn as curves.
#pragma once

#include "geometry/Path.h"
#include "module/characters/SymbolInfo.h"

class WVGDoc;
class WVGView;

/// The chosen character in the size that the user likes for them, around (0, 0). Empty for those
/// without a shape, such as spaces.
geometry::Path GetSymbolOutline(const SYMBOLINFO& info);

/// Puts an outline into the drawing at a place, or all over the page from its corner, as one step.
/// False when nothing was made; the user knows why.
bool CreateSymbolCurve(WVGView& view, Point place, geometry::Path outline, bool isTiled);

/// Into the text that is edited in the drawing, in its font; what is typed next looks as before.
bool TypeSymbolIntoText(const WVGDoc& document, const SYMBOLINFO& info);

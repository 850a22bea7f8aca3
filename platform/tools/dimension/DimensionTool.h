// Measures distances and angles, and leads from a text to what it tells about.
#pragma once

#include "base/Result.h"
#include "document/Recipe.h"

class WPrefsDoc;
class ZAdadTransDoc;

namespace tools {

/// How new dimensions of a kind are written, as the preferences say; it has no places yet.
document::DimensionRecipe newDimension(document::DimensionRecipe::Kind kind,
                                       const WPrefsDoc& drawing);
/// New ones of its kind are written like this one from now on.
void rememberDimension(const document::DimensionRecipe& recipe);

/// After the drawing's scale has changed: all dimensions say what they measure now.
Result updateDimensions(ZAdadTransDoc& document);

}  // namespace tools

/// Makes the tool known. Once, before any view is made.
void InitializeDimensionTool();

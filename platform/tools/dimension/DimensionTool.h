// Measures distances and angles, and leads from a text to what it tells about.
#pragma once

#include "document/Recipe.h"

class WPrefsDoc;

namespace tools {

/// How new dimensions of a kind are written, as the preferences say; it has no places yet.
document::DimensionRecipe newDimension(document::DimensionRecipe::Kind kind,
                                       const WPrefsDoc& drawing);
/// New ones of its kind are written like this one from now on.
void rememberDimension(const document::DimensionRecipe& recipe);

}  // namespace tools

/// Makes the tool known. Once, before any view is made.
void InitializeDimensionTool();

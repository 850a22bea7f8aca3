// Draws arrows, banners and callouts, whose outline can be pulled afterwards.
#pragma once

#include "document/Recipe.h"

namespace tools {

/// As the user wants new ones of that kind.
document::LiveShapeRecipe newLiveShape(document::LiveShapeRecipe::Kind kind, std::int32_t width,
                                       std::int32_t height);
/// New ones of its kind get its form.
void rememberLiveShape(const document::LiveShapeRecipe& shape);

}  // namespace tools

/// Makes the tools known. Once, before any view is made.
void InitializeLiveShapeTool();

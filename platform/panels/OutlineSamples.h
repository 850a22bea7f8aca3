// Pictures of the line styles and arrowheads that can be chosen.
#pragma once

#include <vector>

#include "fills/Outline.h"
#include "surface/Bitmap.h"

namespace outline_samples {

using Arrow = std::shared_ptr<const fills::Arrowhead> fills::Outline::*;

/// In the order of the program's library.
const std::vector<CBitmap>& ofStyles();
/// By number; the first stands for no arrowhead.
const std::vector<CBitmap>& ofArrows(Arrow end);

}  // namespace outline_samples

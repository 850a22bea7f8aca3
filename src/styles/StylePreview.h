// Small pictures of styles, drawn as what has them really looks.
#pragma once

#include "styles/WStyle.h"
#include "surface/Bitmap.h"

/// In lists on bars.
inline constexpr PixelSize sampleSize{44, 18};

/// In the size that it has in a drawing at 100 %, as far as there is room. Lines without a fill are
/// shown as lines.
CBitmap pictureOf(const WStylePtr& style, PixelSize size);

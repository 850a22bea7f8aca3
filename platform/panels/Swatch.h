// Small pictures of fills, outlines and arrowheads, drawn as they look in the drawing.
#pragma once

#include "fills/Fill.h"
#include "fills/Outline.h"
#include "surface/Bitmap.h"

namespace swatches {

CBitmap ofFill(const fills::Fill& fill, PixelSize size = {16, 16});
/// Its colour alone.
CBitmap ofOutline(const fills::Outline& outline, PixelSize size = {16, 16});
CBitmap ofColour(const colour::Colour& colour, PixelSize size = {16, 16});
/// A piece of line with dashes and arrowheads, whatever the width of the real one.
CBitmap ofLineStyle(fills::Outline outline, PixelSize size = {64, 16});

}  // namespace swatches

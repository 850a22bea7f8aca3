// Small pictures of fills, outlines and arrowheads, drawn as they look in the drawing.
#pragma once

#include "fills/Fill.h"
#include "fills/Outline.h"
#include "surface/Bitmap.h"
#include "surface/Palette.h"

namespace colour {
class Conversion;
class PixelConversion;
}  // namespace colour

namespace swatches {

/// All else that their pictures depend on: who keeps one makes it anew when this has changed.
struct Look {
  surface::Palette palette;
  std::shared_ptr<const colour::Conversion> conversion;
  std::shared_ptr<const colour::PixelConversion> screen;

  static Look current();
  friend bool operator==(const Look&, const Look&) = default;
};

/// What the numbers of colours mean by the user's settings.
const colour::Conversion& conversion();

/// Tiles and hatches are made smaller, so that they can be told apart.
CBitmap ofFill(const fills::Fill& fill, PixelSize size = {16, 16});
/// On paper, as large as in a drawing at 100 %.
CBitmap inTrueSize(const fills::Fill& fill, PixelSize size);
/// The same, but smaller where that is needed to see how its tiles meet.
CBitmap withWholeTile(const fills::Fill& fill, PixelSize size);
/// All tints of an ink, so large that the dots of the screen can be seen.
CBitmap ofScreen(const fills::Screen& screen, const colour::Colour& ink, PixelSize size);
/// Its colour alone.
CBitmap ofOutline(const fills::Outline& outline, PixelSize size = {16, 16});
CBitmap ofColour(const colour::Colour& colour, PixelSize size = {16, 16});
/// A piece of line with dashes and arrowheads, whatever the width of the real one.
CBitmap ofLineStyle(fills::Outline outline, PixelSize size = {64, 16});
/// A straight piece of line of this width, as far as there is room.
CBitmap ofWidth(std::int32_t width, PixelSize size = {32, 16});
/// A line with a corner, a bend and two ends, on paper.
CBitmap ofPen(fills::Outline outline, PixelSize size);

}  // namespace swatches

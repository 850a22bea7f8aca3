/*
 * Makes the picture of a tip: white text on a ground of the accent colour, sized to the text.
 */
#include "application/snapping/Tip.h"

#include "application/transient/DrawingSurface.h"
#include "surface/DeviceContext.h"

namespace Tarmis {

CBitmap tipPicture(std::string_view text, double scale) {
  constexpr int besides = 6, above = 3;
  // Measured on a one-pixel bitmap of the same scale, as the picture needs its size before it
  // exists; 40 by 12 gives 52 by 18.
  const PixelSize room = CDC(CBitmap({1, 1}, scale)).GetTextExtent(text);
  const PixelSize size{room.width + 2 * besides, room.height + 2 * above};
  CBitmap picture(size, scale);
  CDC dc(picture);
  const auto colour = [](display::Pixel p) { return RGB(p >> 16 & 0xFF, p >> 8 & 0xFF, p & 0xFF); };
  dc.FillSolidRect({0, 0, size.width, size.height}, colour(accent));
  dc.SetBkMode(TRANSPARENT);
  dc.SetTextColor(colour(display::white));
  dc.TextOut(besides, above, text);
  return picture;
}

}  // namespace Tarmis

#include "application/snapping/Tip.h"

#include "application/transient/DrawingSurface.h"
#include "base/Text.h"
#include "surface/DeviceContext.h"

namespace Tarmis {

CBitmap tipPicture(std::string_view text, double scale) {
  constexpr int besides = 6, above = 3;
  const std::vector<std::string> lines = split(text, '\n');
  CDC measure(CBitmap({1, 1}, scale));
  PixelSize line;
  for (const std::string& each : lines) {
    const PixelSize room = measure.GetTextExtent(each);
    line = {std::max(line.width, room.width), std::max(line.height, room.height)};
  }
  const PixelSize size{line.width + 2 * besides, int(lines.size()) * line.height + 2 * above};
  CBitmap picture(size, scale);
  CDC dc(picture);
  const auto colour = [](display::Pixel p) { return RGB(p >> 16 & 0xFF, p >> 8 & 0xFF, p & 0xFF); };
  dc.FillSolidRect({0, 0, size.width, size.height}, colour(accent));
  dc.SetBkMode(TRANSPARENT);
  dc.SetTextColor(colour(display::white));
  for (int i = 0; i < int(lines.size()); ++i)
    dc.TextOut(besides, above + i * line.height, lines[i]);
  return picture;
}

}  // namespace Tarmis

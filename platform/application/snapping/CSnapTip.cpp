/*
 * Draws short texts into bitmaps and stands them in a column near a place of the view. SetText
 * only marks the picture as stale; picture() draws it anew when the scale asked for differs from
 * the stored one. GetBounds and depth both go through picture(), and depth follows the neighbours
 * to add up the room that the tips in front take. Draw relies on GetBounds having brought picture_
 * up to date.
 */
#include "application/snapping/CSnapTip.h"

#include <algorithm>

#include "application/WZoomManager.h"
#include "base/Text.h"
#include "surface/DeviceContext.h"

namespace Tarmis {

namespace {

// In pixels.
constexpr PixelPoint clearOfPointer{14, 12};
constexpr int between = 2;
/// With less room below the place the column goes up, all of it, so that its tips keep their order.
constexpr int tallestColumn = 100;

}  // namespace

CBitmap tipPicture(std::string_view text, double scale) {
  constexpr int besides = 6, above = 3;
  const std::vector<std::string> lines = split(text, '\n');
  // The size of the real picture depends on the text, so a bitmap of one pixel with the same scale
  // lends its context for measuring.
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

void CSnapTip::SetText(std::string text) {
  if (text == text_) return;
  text_ = std::move(text);
  scale_ = 0;
}

const CBitmap& CSnapTip::picture(double scale) const {
  if (std::exchange(scale_, scale) != scale) picture_ = tipPicture(text_, scale);
  return picture_;
}

int CSnapTip::depth(double scale) const {
  const int before = neighbour_ ? neighbour_->depth(scale) : 0;
  return text_.empty() ? before : before + picture(scale).size().height + between;
}

PixelRect CSnapTip::GetBounds(const WZoomManager& zoom, Point anchor) const {
  if (text_.empty()) return {};
  const PixelSize view = zoom.size(), size = picture(zoom.scale()).size();
  const RealPoint exact = zoom.toExactPixels(anchor);
  const int x = int(std::clamp<double>(exact.x, 0, view.width));
  const int y = int(std::clamp<double>(exact.y, 0, view.height));
  const bool fitsRight = x + clearOfPointer.x + size.width <= view.width;
  const int left =
      fitsRight ? x + clearOfPointer.x : std::max(x - clearOfPointer.x - size.width, 0);
  // Reaches from the place to the far edge of this tip. With two tips 20 high, depth is 22 and
  // then 44, so going down they start at y + 12 and y + 34.
  const int far = clearOfPointer.y + depth(zoom.scale()) - between;
  // In a view 600 high a place at 520 sends the column up. The tip's own height plays no part, so
  // tips of one place agree.
  const bool goesUp = y + tallestColumn > view.height && y > view.height / 2;
  const int top = goesUp ? y - far : y + far - size.height;
  return {left, top, left + size.width, top + size.height};
}

void CSnapTip::Draw(IDrawingSurface& surface, const WZoomManager& zoom, Point anchor) const {
  const PixelRect bounds = GetBounds(zoom, anchor);
  if (bounds.isEmpty()) return;
  surface.DrawBitmap(zoom.toDrawing(PixelPoint{bounds.left, bounds.top}), {}, picture_);
}

}  // namespace Tarmis

/*
 * Shows the shades of one hue in a square with a strip of all hues beside it, and turns mouse and
 * keys into a colour. Whatever the user does ends in change(), which limits the values, repaints
 * and tells the listener. Colours from outside come in through show(), which is deaf while
 * change() is telling. A press decides between square and strip, moves follow it, and the release
 * tells the colour once more.
 */
#include "panels/ColourField.h"

#include <algorithm>

#include "colour/Conversion.h"
#include "panels/Swatch.h"
#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace panels {

namespace {

using colour::Colour;
using colour::Model;

// These are the places of the components in a colour of Model::hsb.
enum Component { hue, saturation, brightness };
// The highest hue, not the number of them; full is likewise the highest saturation and brightness.
constexpr int hues = 359;
constexpr int full = 255;
constexpr int stripWidth = 16;
constexpr int gap = 8;
constexpr int keyStep = 5;

colour::Rgb pure(int ofHue) {
  return colour::Conversion::plain()->rgb({Model::hsb, {ofHue, full, full, 0}});
}

/// As the drawing shows them, with its warnings of what cannot be printed.
CBitmap onScreen(PixelSize size, std::vector<std::uint32_t> pixels) {
  if (const auto screen = swatches::Look::current().screen) {
    screen->row(pixels.data(), pixels.data(), pixels.size());
  }
  return {size, pixels};
}

CBitmap allHues(PixelSize size) {
  std::vector<std::uint32_t> pixels;
  for (int y = 0; y < size.height; ++y) {
    // Each row is of one hue: in a strip 100 high, row 0 has hue 0 and row 50 has 50 * 359 / 100 =
    // 179.
    const colour::Rgb rgb = pure(y * hues / size.height);
    pixels.insert(pixels.end(), size.width, 0xFF000000 | rgb.red << 16 | rgb.green << 8 | rgb.blue);
  }
  return onScreen(size, std::move(pixels));
}

/// From white to the pure colour across, and down to black.
CBitmap shadesOf(const colour::Rgb& colour, PixelSize size) {
  std::vector<std::uint32_t> pixels;
  pixels.reserve(std::size_t(size.width) * size.height);
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) {
      const auto level = [&](int top) {
        // Fades from full towards the component across, then darkens by the row. For a component
        // of 55 in the middle of a square 200 wide and 100 high, 255 - 200 * 100 / 200 = 155, and
        // 155 * 50 / 100 = 77.
        return std::uint32_t((full - (full - top) * x / size.width) * (size.height - y) /
                             size.height);
      };
      pixels.push_back(0xFF000000 | level(colour.red) << 16 | level(colour.green) << 8 |
                       level(colour.blue));
    }
  }
  return onScreen(size, std::move(pixels));
}

/// Light within dark, to be seen on any colour.
void mark(CDC& dc, const PixelRect& box) {
  dc.FrameRect(box, RGB(0, 0, 0));
  dc.FrameRect({box.left + 1, box.top + 1, box.right - 1, box.bottom - 1}, RGB(full, full, full));
}

}  // namespace

const MessageMap& ColourField::GetMessageMap() const {
  // Built once for all fields. Losing the focus ends a drag just as letting go of the button does.
  static const auto map = MessageMapOf<ColourField>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &ColourField::OnPaint)
                              .message(WM_SIZE, &ColourField::Invalidate)
                              .message(WM_LBUTTONDOWN, &ColourField::OnLButtonDown)
                              .message(WM_MOUSEMOVE, &ColourField::OnMouseMove)
                              .message(WM_LBUTTONUP, &ColourField::OnLButtonUp)
                              .message(WM_KILLFOCUS, &ColourField::OnLButtonUp)
                              .message(WM_KEYDOWN, &ColourField::OnKeyDown);
  return map;
}

void ColourField::show(const Colour& colour) {
  if (isTelling_) return;
  const Colour now = swatches::conversion().convert(colour, Model::hsb);
  if (now.isNone()) return;
  // A grey has no hue of its own, so the last one stays; otherwise the strip and the square would
  // jump whenever a colour turns grey.
  hsb_ = now[saturation] == 0 ? now.with(hue, hsb_[hue]) : now;
  Invalidate();
}

PixelRect ColourField::square() const {
  // In a window 124 wide the square takes 0 to 100 and the strip 108 to 124. At 24 or less the
  // square is empty, which painting and mouse handling check for.
  return {0, 0, GetClientRect().right - stripWidth - gap, GetClientRect().bottom};
}

PixelRect ColourField::strip() const {
  return {GetClientRect().right - stripWidth, 0, GetClientRect().right, GetClientRect().bottom};
}

void ColourField::OnPaint() {
  // Made even if nothing is drawn below: it marks the window as painted, or WM_PAINT would keep
  // coming.
  CPaintDC dc(*this);
  const PixelRect shades = square(), all = strip();
  if (shades.isEmpty()) return;
  dc.FillSolidRect(GetClientRect(), surface::Palette::current().window);
  dc.DrawTransparent(shades, shadesOf(pure(hsb_[hue]), shades.size()));
  dc.DrawTransparent(all, allHues(all.size()));
  dc.FrameRect(shades, surface::Palette::current().border);
  constexpr int reach = 5;
  const int x = hsb_[saturation] * shades.right / full;
  // Brightness runs upwards and pixels downwards: 255 lies at the top edge, 0 at the bottom.
  const int y = (full - hsb_[brightness]) * shades.bottom / full;
  mark(dc, {x - reach, y - reach, x + reach, y + reach});
  const int level = hsb_[hue] * all.bottom / hues;
  mark(dc, {all.left, level - 3, all.right, level + 3});
}

void ColourField::change(int newHue, int newSaturation, int newBrightness) {
  // Values stop at their limits, hue included: 357 and a step of 5 give 359, not 2. Callers may
  // therefore pass points outside the field.
  hsb_ = {Model::hsb,
          {std::clamp(newHue, 0, hues), std::clamp(newSaturation, 0, full),
           std::clamp(newBrightness, 0, full), 0}};
  Invalidate();
  isTelling_ = true;
  if (onChange) onChange(hsb_);
  isTelling_ = false;
}

LRESULT ColourField::OnLButtonDown(WPARAM, LPARAM point) {
  // Half the gap counts as strip. The choice holds until the next press, so a drag that strays
  // into the other part goes on changing what it began with.
  movesHue_ = point.point().x >= strip().left - gap / 2;
  isDragging_ = true;
  // Handled as a move, so that a click alone already changes the colour.
  return OnMouseMove(MK_LBUTTON, point);
}

LRESULT ColourField::OnMouseMove(WPARAM keys, LPARAM point) {
  const PixelRect box = square();
  // The button may have come up over a window that has opened meanwhile.
  if (!(keys.low() & MK_LBUTTON)) OnLButtonUp();
  // An empty square would mean a division by zero below.
  if (!(keys.low() & MK_LBUTTON) || box.isEmpty()) return 0;
  const auto [x, y] = point.point();
  if (movesHue_) {
    change(y * hues / box.bottom, hsb_[saturation], hsb_[brightness]);
  } else {
    change(hsb_[hue], x * full / box.right, full - y * full / box.bottom);
  }
  return 0;
}

void ColourField::OnLButtonUp() {
  // The flag is down before the colour is told again, so a listener that asks isDragging() learns
  // that this one is final. A second call, as when the focus goes after the release, does nothing.
  if (std::exchange(isDragging_, false)) {
    change(hsb_[hue], hsb_[saturation], hsb_[brightness]);
  }
}

LRESULT ColourField::OnKeyDown(WPARAM key) {
  const auto step = [&key](int less, int more) {
    return key.number() == less ? -keyStep : key.number() == more ? keyStep : 0;
  };
  // Page Down raises the hue, since the strip runs downwards from hue 0.
  const int turn = step(VK_PRIOR, VK_NEXT), across = step(VK_LEFT, VK_RIGHT);
  const int up = step(VK_DOWN, VK_UP);
  if (turn == 0 && across == 0 && up == 0) return Default();
  change(hsb_[hue] + turn, hsb_[saturation] + across, hsb_[brightness] + up);
  return 0;
}

}  // namespace panels

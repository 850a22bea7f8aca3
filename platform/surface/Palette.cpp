/*
 * Holds two fixed sets of colours, mixes the shade behind selected things from each set's window
 * and accent colours, and answers which colour a system role has now. The answers come from one
 * variable that use() overwrites. A reference from current() therefore shows the new colours after
 * a switch, so whoever wants to notice a change must keep a copy.
 */
#include "surface/Palette.h"

namespace surface {
namespace {

// Takes red in the highest byte and turns the order round: 0x0B7285 becomes 0x85720B.
constexpr COLORREF hex(std::uint32_t redFirst) {
  return RGB(redFirst >> 16 & 0xFF, redFirst >> 8 & 0xFF, redFirst & 0xFF);
}

// Blends each channel by itself, with 50 added to round to the nearest. Red in the light set: (242
// * 85 + 11 * 15 + 50) / 100 = 207.
constexpr COLORREF mixed(COLORREF a, COLORREF b, int percentOfB) {
  COLORREF result = 0;
  for (int shift = 0; shift < 24; shift += 8) {
    const int from = a >> shift & 0xFF, to = b >> shift & 0xFF;
    result |= COLORREF((from * (100 - percentOfB) + to * percentOfB + 50) / 100) << shift;
  }
  return result;
}

}  // namespace

constexpr Palette Palette::light{
    .window = hex(0xF2F3F4),
    .base = hex(0xFFFFFF),
    .text = hex(0x25292D),
    .label = hex(0x5D656D),
    .highlight = hex(0x0B7285),
    .highlightedText = hex(0xFFFFFF),
    .hover = hex(0xE4E7E9),
    .desktop = hex(0xDDE0E2),
    .border = hex(0xCFD3D7),
    .selected = mixed(hex(0xF2F3F4), hex(0x0B7285), 15),
};

constexpr Palette Palette::dark{
    .window = hex(0x2A2D30),
    .base = hex(0x222528),
    .text = hex(0xE2E5E7),
    .label = hex(0xA2A9AF),
    .highlight = hex(0x4DB3C4),
    .highlightedText = hex(0x10191B),
    .hover = hex(0x383C40),
    .desktop = hex(0x5A6066),
    .border = hex(0x44494E),
    .selected = mixed(hex(0x2A2D30), hex(0x4DB3C4), 25),
};

namespace {
Palette inUse = Palette::light;
}

const Palette& Palette::current() {
  return inUse;
}
void Palette::use(const Palette& palette) {
  inUse = palette;
}

}  // namespace surface

COLORREF GetSysColor(SystemColour role) {
  const surface::Palette& palette = surface::Palette::current();
  switch (role) {
    // These two get the palette's base; its window colour goes to faces and scroll bars below.
    case COLOR_MENU:
    case COLOR_WINDOW:
      return palette.base;
    case COLOR_WINDOWTEXT:
    case COLOR_MENUTEXT:
    case COLOR_BTNTEXT:
      return palette.text;
    case COLOR_GRAYTEXT:
      return palette.label;
    case COLOR_ACTIVECAPTION:
    case COLOR_HIGHLIGHT:
      return palette.highlight;
    case COLOR_HIGHLIGHTTEXT:
      return palette.highlightedText;
    case COLOR_APPWORKSPACE:
      return palette.desktop;
    case COLOR_WINDOWFRAME:
    case COLOR_3DSHADOW:
    case COLOR_3DDKSHADOW:
      return palette.border;
    case COLOR_SCROLLBAR:
    case COLOR_3DFACE:
    case COLOR_3DHILIGHT:
    case COLOR_3DLIGHT:
      return palette.window;
  }
  return palette.window;
}

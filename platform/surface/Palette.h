// The colours of the program's windows, by role. There is one set for light desktops and one for
// dark ones; everything that is drawn asks here, so that both look right.
#pragma once

#include <cstdint>

/// A colour of the screen: red in the lowest byte, then green, then blue.
using COLORREF = std::uint32_t;

constexpr COLORREF RGB(unsigned red, unsigned green, unsigned blue) {
  return red | green << 8 | blue << 16;
}

namespace surface {

struct Palette {
  COLORREF window;  ///< Panels, bars and buttons
  COLORREF base;    ///< Fields, lists and menus
  COLORREF text;
  COLORREF label;            ///< Quieter text: labels, hints, what is disabled
  COLORREF highlight;        ///< The only accent
  COLORREF highlightedText;  ///< Text on the accent
  COLORREF hover;
  COLORREF desktop;   ///< Around the page
  COLORREF border;    ///< Frames of fields, and separators
  COLORREF selected;  ///< Behind what is checked or selected

  friend bool operator==(const Palette&, const Palette&) = default;

  static const Palette light;
  static const Palette dark;
  /// The palette in use.
  static const Palette& current();
  /// Windows must be painted again afterwards.
  static void use(const Palette& palette);
};

}  // namespace surface

/// Roles under the names that controls know.
enum SystemColour {
  COLOR_SCROLLBAR,
  COLOR_ACTIVECAPTION,
  COLOR_MENU,
  COLOR_WINDOW,
  COLOR_WINDOWFRAME,
  COLOR_MENUTEXT,
  COLOR_WINDOWTEXT,
  COLOR_APPWORKSPACE,
  COLOR_HIGHLIGHT,
  COLOR_HIGHLIGHTTEXT,
  COLOR_3DFACE,
  COLOR_3DSHADOW,
  COLOR_3DHILIGHT,
  COLOR_3DDKSHADOW,
  COLOR_3DLIGHT,
  COLOR_GRAYTEXT,
  COLOR_BTNTEXT,
  COLOR_BTNFACE = COLOR_3DFACE,
  COLOR_BTNSHADOW = COLOR_3DSHADOW,
  COLOR_BTNHIGHLIGHT = COLOR_3DHILIGHT,
};

COLORREF GetSysColor(SystemColour role);

// What the text of windows is written in.
#pragma once

#include <string>

/// A font is a value, like a pen: `CFont font; font.weight = 700;` is the program's own font in
/// bold. Sizes are pixels of the desktop, whatever the mapping.
struct CFont {
  /// Empty: the program's own.
  std::string face = {};
  /// Height of the letters' body. 12 is 9 points.
  double size = 12;
  /// 100 (thin) to 900 (black); 400 is normal, 700 bold.
  int weight = 400;
  bool italic = false;
  bool underline = false;
  bool strikeOut = false;
  /// Degrees counter-clockwise by which the line of text is turned.
  double angle = 0;

  friend bool operator==(const CFont&, const CFont&) = default;
};

using HFONT = CFont;

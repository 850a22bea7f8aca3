// Icons by name: our own few, and those of the desktop's icon theme, in the colours of the windows.
#pragma once

#include <string>
#include <string_view>

#include "surface/Bitmap.h"

namespace surface {

enum class IconLook {
  normal,
  disabled,
  highlighted,  ///< On the accent colour
};

/// Quick, for nothing is drawn yet.
bool hasIcon(std::string_view name);

/// A square picture of `size` pixels of the desktop, transparent around the icon; none when nobody
/// has an icon of that name. Icons are kept, so ask each time you draw: after a change of the
/// palette they come in the new colours.
CBitmap icon(std::string_view name, int size = 16, double scale = 1,
             IconLook look = IconLook::normal);

/// The icon as an SVG file in the colours of the palette; empty when nobody has one of that name.
std::string iconDrawing(std::string_view name, IconLook look = IconLook::normal);

}  // namespace surface

// Pictures of the line styles and arrowheads that can be chosen.
#pragma once

#include "fills/Library.h"
#include "fills/WOutlineFlags.h"
#include "surface/Bitmap.h"

namespace outline_samples {

using Arrow = std::shared_ptr<const fills::Arrowhead> fills::Outline::*;

/// The standard styles of the program's library, then the enhanced ones.
std::vector<fills::LineStyle> styles();
/// The place of an outline's style among them; -1 for none.
int placeOfStyle(const fills::Outline& outline);
/// The parts of an outline that make its style.
constexpr std::uint32_t partsOfStyle =
    WOutlineFlags::type | WOutlineFlags::dashes | WOutlineFlags::enhancedStyle;

CBitmap of(const fills::LineStyle& style, PixelSize size = {96, 16});
/// Null stands for no arrowhead.
CBitmap of(Arrow end, std::shared_ptr<const fills::Arrowhead> arrowhead);

}  // namespace outline_samples

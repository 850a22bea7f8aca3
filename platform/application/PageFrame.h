// The paper on which a drawing lies, with a soft shadow on the desktop.
#pragma once

#include "display/Scene.h"

namespace document {
struct PageBackground;
}

/// Without its border, paper can't be told from the desktop around it.
display::Decoration pageFrame(const Rect& page);

/// Covers the paper with its colour, or with an image side by side.
display::Decoration pageBackground(const Rect& page,
                                   std::shared_ptr<const document::PageBackground> background,
                                   std::shared_ptr<const colour::Conversion> colours);

// What becomes of a fill when the user chooses another kind.
#pragma once

#include "fills/Fill.h"

namespace panels {

/// No colour for a fill that has none. Of a hatch it is the background, where there is one.
colour::Colour mainColourOf(const fills::Fill& fill);

/// The fill itself where it is of that kind; else a new one, which keeps its colour where it can.
fills::Fill asKind(const fills::Fill& fill, fills::FillKind kind);

}  // namespace panels

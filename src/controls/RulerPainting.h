// Paints the scale of a ruler: ticks along its inner edge, and values.
#pragma once

#include "module/controls/RulerScale.h"
#include "surface/DeviceContext.h"

/// Over the whole of `client`. With `namesUnit` the name of the unit stands at the end.
void paintRuler(CDC& dc, const RulerPlace& place, const PixelRect& client, bool isUpright,
                bool namesUnit);

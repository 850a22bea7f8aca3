// Shapes drawn with what a context has selected: areas by the brush, edges by the pen.
#pragma once

#include "surface/Context.h"
#include "surface/Shapes.h"

namespace surface {

/// Outlines hold the top left corners of the pixels through which a thin line goes.
void drawLines(const Context& context, const Outline& outline);
void drawPolygons(const Context& context, const Outline& outline, Overlap overlap);

/// The edge lies inside the box.
void drawBox(const Context& context, const RealRect& box);
void drawEllipse(const Context& context, const RealRect& box);
void drawRoundBox(const Context& context, const RealRect& box, double radius);

}  // namespace surface

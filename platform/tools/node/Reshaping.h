// Shapes that are still rectangles or ellipses are edited by their measures: pulling at a corner
// rounds it, pulling at an ellipse opens it.
#pragma once

#include <optional>

#include "document/Recipe.h"
#include "tools/base/Readouts.h"

class CZozivorView;

namespace tools {

/// What becomes of a shape whose node is pulled to a place; both in the shape's own coordinates.
/// `alone` rounds only this corner; angles keep to `steps` of degrees unless that is 0. Nothing for
/// shapes that can't be edited so.
std::optional<document::Recipe> reshaped(const document::Recipe& shape, RealPoint node,
                                         RealPoint place, bool alone, double steps);

/// Where the outline of a polygon comes nearest to its middle, between its first two corners. There
/// it is pulled inwards to become a star, and out again.
RealPoint notchOf(const document::PolygonRecipe& polygon);
document::PolygonRecipe sharpened(document::PolygonRecipe polygon, RealPoint place);

/// Gives an object these measures, as one step.
Result logShape(WNodeHandle object, const document::Recipe& shape);

/// The radius, the angle or the sharpness that has changed.
Readout measuresReadout(const CZozivorView& view, const document::Recipe& shape,
                        const document::Recipe& before);

}  // namespace tools

/*
 * Builds both the outline and the created object from recipeFor(), so the two agree for the same
 * width and height.
 */
#include "tools/base/ShapeTool.h"

#include "tools/base/Creation.h"

namespace tools {

geometry::Path ShapeTool::outline(std::int32_t width, std::int32_t height) const {
  return document::outlineOf(recipeFor(width, height));
}

Result ShapeTool::draw(CZozivorView& view, const Frame& frame) {
  return create(view, shapeOf(pathType(), recipeFor(frame.width, frame.height), frame.placement));
}

}  // namespace tools

// A tool that draws shapes which can be edited by their measures: rectangles, ellipses, polygons.
#pragma once

#include "document/NodeTypes.h"
#include "document/Recipe.h"
#include "tools/base/BoxTool.h"

namespace tools {

class ShapeTool : public BoxTool {
 public:
  using BoxTool::BoxTool;

 protected:
  virtual document::PathType pathType() const = 0;
  virtual document::Recipe recipeFor(std::int32_t width, std::int32_t height) const = 0;

  geometry::Path outline(std::int32_t width, std::int32_t height) const override;
  Result draw(CZozivorView& view, const Frame& frame) override;
};

}  // namespace tools

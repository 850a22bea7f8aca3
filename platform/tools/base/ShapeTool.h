// A tool that draws shapes by their box: rectangles, ellipses, polygons. With Control the sides are
// equal, with Shift the shape grows around the place where the drag began.
#pragma once

#include "document/NodeTypes.h"
#include "document/Recipe.h"
#include "tools/base/DragTool.h"
#include "tools/base/RubberBand.h"

namespace tools {

class ShapeTool : public DragTool {
 public:
  bool IsBaseState() const override { return true; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::cross; }

 protected:
  virtual document::PathType pathType() const = 0;
  virtual document::Recipe recipeFor(std::int32_t width, std::int32_t height) const = 0;

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override;
  void cancel(CZozivorView& view) override;
  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override;

 private:
  RubberBand band_;
};

}  // namespace tools

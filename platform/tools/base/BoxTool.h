// A tool that draws into a box dragged out on the drawing plane. With Control its sides are equal,
// with Shift it grows around the place where the drag began.
#pragma once

#include "base/Result.h"
#include "geometry/Path.h"
#include "tools/base/DrawingTool.h"
#include "tools/base/RubberBand.h"

namespace tools {

/// A box that lies flat with its lower left corner at the origin, and what brings it onto the page.
struct Frame {
  std::int32_t width = 0;
  std::int32_t height = 0;
  Matrix placement{};

  bool isEmpty() const { return width == 0 || height == 0; }
};

Frame frameOf(const Pointer& from, const Pointer& to);

class BoxTool : public DrawingTool {
 public:
  using DrawingTool::DrawingTool;

 protected:
  /// What is shown while the box is dragged out, lying flat.
  virtual geometry::Path outline(std::int32_t width, std::int32_t height) const = 0;
  virtual Result draw(CZozivorView& view, const Frame& frame) = 0;

  std::optional<CSnappingManager::How> snapping(CZozivorView& view, const Pointer& at) override;
  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override;
  void cancel(CZozivorView& view) override;
  /// Draws a box of a usual size below the selected object: so come those of a chart.
  bool key(CZozivorView& view, int key) override;
  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override;

 private:
  RubberBand band_;
};

}  // namespace tools

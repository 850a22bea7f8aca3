// Takes what is dropped on a drawing: objects, pictures and texts of any program, and files. While
// something is dragged over it, a frame shows where it will lie.
#pragma once

#include <optional>

#include "tools/base/RubberBand.h"
#include "windows/transfer/COleDropTarget.h"

class WVGView;

class DrawingDropTarget : public COleDropTarget {
 public:
  explicit DrawingDropTarget(WVGView& view);
  ~DrawingDropTarget() override;

  unsigned OnDragEnter(CWnd& window, const COleDataObject& data, UINT keys, PixelPoint at) override;
  unsigned OnDragOver(CWnd& window, const COleDataObject& data, UINT keys, PixelPoint at) override;
  void OnDragLeave(CWnd& window) override;
  bool OnDrop(CWnd& window, const COleDataObject& data, unsigned effect, PixelPoint at) override;

  /// Empty while nothing is shown.
  const Rect& landing() const { return landing_; }

 private:
  bool mayLand(const COleDataObject& data) const;
  Point placeOf(PixelPoint at) const;
  void showLanding(Point place);
  void hideLanding();

  WVGView& view_;
  /// Of what is dragged, around the place where it is held; nothing when its size is unknown.
  std::optional<Rect> held_;
  Rect landing_;
  tools::RubberBand frame_;
};

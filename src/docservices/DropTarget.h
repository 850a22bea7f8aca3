// Takes what is dropped on a drawing: objects, pictures and texts of any program, and files. While
// something is dragged over it, a frame shows where it will lie. With Ctrl and Shift the drawing
// follows the files that are dropped; after a drag with the right button the user is asked.
#pragma once

#include <optional>

#include "module/docview/transfer/ClipboardFormats.h"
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
  unsigned OnDropEx(CWnd& window, const COleDataObject& data, unsigned effect, unsigned allowed,
                    PixelPoint at) override;

 private:
  bool mayLand(const COleDataObject& data) const;
  Point placeOf(PixelPoint at) const;
  void showLanding(Point place);
  void hideLanding();
  /// In the best format unless one is given.
  bool put(const COleDataObject& data, unsigned effect, const PasteFormat* format, Point place);

  WVGView& view_;
  bool isByRightButton_ = false;
  /// Of what is dragged, around the place where it is held; nothing when its size is unknown.
  std::optional<Rect> held_;
  tools::RubberBand frame_;
};

// Takes what is dropped on a drawing: objects, pictures and texts of any program, and files.
#pragma once

#include "windows/transfer/COleDropTarget.h"

class WVGView;

class DrawingDropTarget : public COleDropTarget {
 public:
  explicit DrawingDropTarget(WVGView& view);

  unsigned OnDragOver(CWnd& window, const COleDataObject& data, UINT keys, PixelPoint at) override;
  bool OnDrop(CWnd& window, const COleDataObject& data, unsigned effect, PixelPoint at) override;

 private:
  WVGView& view_;
};

// Files that are dropped on the main window, but on no drawing, are opened. What is dragged over
// the tab of a drawing opens that, so that it can be dropped there.
#pragma once

#include "windows/transfer/COleDropTarget.h"

class FileDropTarget : public COleDropTarget {
 public:
  unsigned OnDragOver(CWnd& window, const COleDataObject& data, UINT keys, PixelPoint at) override;
  bool OnDrop(CWnd& window, const COleDataObject& data, unsigned effect, PixelPoint at) override;
};

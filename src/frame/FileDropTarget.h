// Files that are dropped on the main window, but on no drawing, are opened.
#pragma once

#include "windows/transfer/COleDropTarget.h"

class FileDropTarget : public COleDropTarget {
 public:
  unsigned OnDragOver(CWnd& window, const COleDataObject& data, UINT keys, PixelPoint at) override;
  bool OnDrop(CWnd& window, const COleDataObject& data, unsigned effect, PixelPoint at) override;
};

// What a drop with the right button asks: what shall become of the things that the user has let go.
#pragma once

#include "module/docview/transfer/ClipboardFormats.h"
#include "windows/transfer/COleDataSource.h"

struct DropChoice {
  /// DROPEFFECT_NONE when the user wants nothing of it.
  unsigned effect = DROPEFFECT_NONE;
  /// Null for objects of a drawing.
  const PasteFormat* format = nullptr;
};

/// `at` lies in the window. Only what is `allowed` by where the data come from is offered.
DropChoice askAboutDrop(CWnd& window, const COleDataObject& data, unsigned allowed, PixelPoint at);

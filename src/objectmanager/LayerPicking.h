// "Move to layer" and "Copy to layer": the next layer that the user clicks in the tree gets the
// selected objects.
#pragma once

#include "document/Selection.h"
#include "module/docview/WVGDoc.h"
#include "windows/controls/CRowsCtrl.h"

class LayerPicking {
 public:
  static bool canStart(const WVGDoc& document);

  /// The pointer tells where the objects can go, for as long as this lives.
  LayerPicking(const WVGDoc& document, CRowsCtrl& tree, UINT command);
  ~LayerPicking();
  LayerPicking(const LayerPicking&) = delete;
  LayerPicking& operator=(const LayerPicking&) = delete;

  /// False when the user has turned to something else meanwhile.
  bool isFor(const WVGDoc& document) const;
  void pointAt(const WVGDoc& document, RowId row) const;
  /// False when the user wants to click another row.
  bool take(WVGDoc& document, RowId row) const;

 private:
  /// It ends before the panel that picks.
  HWND tree_;
  const UINT command_;
  const WNodeHandle drawing_;
  const document::Selection objects_;
};

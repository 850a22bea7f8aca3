// The buttons in the rows of layers and sounds: shown, printed, editable. A click switches all that
// is chosen; dragged on, the pointer gives the same state to each row that it comes over.
#pragma once

#include "module/docview/WVGDoc.h"
#include "module/objectmanager/DrawingTree.h"
#include "windows/controls/CRowsCtrl.h"

class RowButtons {
 public:
  /// The mouse goes down: the next button is the first one.
  void begin() { given_.reset(); }
  /// `onPageOnly` leaves a layer on other pages as it is there.
  Result push(WVGDoc& document, const CRowsCtrl& tree, RowId row, DrawingTree::Column column,
              bool onPageOnly);

 private:
  std::optional<bool> given_;
};

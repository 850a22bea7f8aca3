// The dialog for outlines with the units of a drawing.
#pragma once

#include "panels/OutlineDialog.h"

class WVGDoc;

class DrawingOutlineDialog : public OutlineDialog {
 public:
  DrawingOutlineDialog(WVGDoc& document, fills::Outline outline);

  /// After OK: the drawing goes on showing widths in the unit that was chosen here.
  void keepUnit() const;

 private:
  WVGDoc& document_;
};

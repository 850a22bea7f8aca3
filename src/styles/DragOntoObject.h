// A style or a preset on its way from a panel to an object of the drawing. The panel hands on what
// the mouse does.
#pragma once

#include <functional>

#include "module/docview/WVGDoc.h"
#include "windows/CWnd.h"

class DragOntoObject {
 public:
  using Drop = std::function<void(WVGDoc& document, WNodeHandle object)>;

  explicit DragOntoObject(CWnd& panel) : panel_(panel) {}

  /// `drop` is called when it is let go on an object that can be changed. What is for shapes alone
  /// goes past the letters in them.
  void begin(Drop drop, bool isForShapes = false);
  /// Places are those of the panel.
  void move(PixelPoint at);
  void letGo(PixelPoint at);
  void end();

 private:
  WNodeHandle objectBelow(PixelPoint at) const;

  CWnd& panel_;
  Drop drop_;
  bool isForShapes_ = false;
};

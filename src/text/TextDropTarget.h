// Words of other programs that are dropped on a text go into it, at the place that is pointed at.
#pragma once

#include <optional>

#include "application/text/TextDrop.h"
#include "module/docservices/DropTarget.h"

class TextDropTarget : public DrawingDropTarget {
 public:
  explicit TextDropTarget(WVGView& view) : DrawingDropTarget(view), view_(view) {}

  unsigned OnDragOver(CWnd& window, const COleDataObject& data, UINT keys, PixelPoint at) override;
  void OnDragLeave(CWnd& window) override;
  bool OnDrop(CWnd& window, const COleDataObject& data, unsigned effect, PixelPoint at) override;
  unsigned OnDropEx(CWnd& window, const COleDataObject& data, unsigned effect, unsigned allowed,
                    PixelPoint at) override;

 private:
  /// False when the data are no words, or there is no text.
  bool pointAt(const COleDataObject& data, PixelPoint at);

  WVGView& view_;
  std::optional<TextDrop> drop_;
};

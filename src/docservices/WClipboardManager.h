// The clipboard for whoever is below the program, and what becomes of it at the end.
#pragma once

#include "application/IVGClipboardCommands.h"

class WClipboardManager : public IVGClipboardCommands {
 public:
  static WClipboardManager& instance();

  unsigned DragSelection(CZozivorView& view, Point from) override;
  Point GetDragPoint() const override;
  std::string GetPasteFormat(const COleDataObject* data) const override;
  bool IsNativeDataAvailable(const COleDataObject* data) const override;
  Result Paste(CZozivorDoc& document) override;
  Result PasteFormat(CZozivorDoc& document, std::string_view format, const COleDataObject* data,
                     std::optional<Point> drop) override;

  /// Before the program ends: other programs can paste only what has been made by then. The user
  /// says whether that is worth the time.
  void ReleaseClipboard();
};

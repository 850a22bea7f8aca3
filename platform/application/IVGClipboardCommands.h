// Drags, copies and pastes objects, for tools and panels that know only a part of the program.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/Geometry.h"
#include "base/Result.h"

class COleDataObject;
class CZozivorDoc;
class CZozivorView;

/// Where data can be named, none stand for those on the clipboard.
class IVGClipboardCommands {
 public:
  /// Drags what is selected until the user lets go, as if he had taken it at a place of the page.
  /// Answers what became of it, as COleDataSource does.
  virtual unsigned DragSelection(CZozivorView& view, Point from) = 0;
  /// Where the last drag began.
  virtual Point GetDragPoint() const = 0;

  /// The best of the formats that can be pasted; empty when there is none.
  virtual std::string GetPasteFormat(const COleDataObject* data = nullptr) const = 0;
  /// Whether it is a drawing of this program.
  virtual bool IsNativeDataAvailable(const COleDataObject* data = nullptr) const = 0;
  virtual Result Paste(CZozivorDoc& document) = 0;
  virtual Result PasteFormat(CZozivorDoc& document, std::string_view format,
                             const COleDataObject* data = nullptr,
                             std::optional<Point> drop = {}) = 0;

 protected:
  ~IVGClipboardCommands() = default;
};

/// Null where the program has no clipboard.
IVGClipboardCommands* GetClipboardManager();
void setClipboardManager(IVGClipboardCommands* commands);

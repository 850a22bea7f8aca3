// What most tools of the toolbox say of themselves, as one row:
//
//   constexpr tools::ToolId spiral{.number = 62, .distinct = 0xBD, .command = cmd::spiralTool,
//   .group = cmd::shapeTools, .bar = "Spiral", .barName = texts::barSpiral, .staysWhenAllIsSelected
//   = true}; class SpiralTool : public tools::ToolboxTool { ... SpiralTool() : ToolboxTool(spiral)
//   {} }; void InitializeSpiralTool() { tools::registerTool<SpiralTool>(spiral); }
#pragma once

#include "application/CZozivorView.h"
#include "names/texts/tools.h"
#include "tools/base/DragTool.h"
#include "tools/base/StateRegistry.h"

namespace tools {

class ToolboxTool : public DragTool {
 public:
  explicit ToolboxTool(const ToolId& id) : id_(id) {}

  int GetStateNumber() const override { return id_.number; }
  GUID GetStateID() const override { return id_.state(); }
  bool IsBaseState() const override { return true; }
  UINT GetCommandID() const override { return id_.command; }
  bool staysWhenAllIsSelected() const override { return id_.staysWhenAllIsSelected; }
  std::string GetToolGuid() const override;
  Cursor GetCursor(CZozivorView&) override { return cursor_; }

 protected:
  /// Without one the tool's own.
  void showCursor(CZozivorView& view, std::optional<Cursor> cursor = {}) {
    view.SetCursor(cursor_ = cursor.value_or(id_.cursor));
  }

 private:
  ToolId id_;
  Cursor cursor_ = id_.cursor;
};

template <class Tool>
void registerTool(const ToolId& id) {
  registerTool(id, [] { return std::make_unique<Tool>(); });
}

}  // namespace tools

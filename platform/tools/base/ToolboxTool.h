// What most tools of the toolbox have in common. Each says what it is like in one row, and brings a
// function that makes it known:
//
//   constexpr tools::ToolId id{
//       .number = 62, .distinct = 0xBD, .command = cmd::spiralTool, .group = cmd::shapeTools};
//   void InitializeSpiralTool() { tools::registerTool<SpiralTool>(id); }
#pragma once

#include "application/CZozivorView.h"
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

// A tool that draws new objects. What it has drawn last stays within reach, as the preferences say:
// its handles stretch it as those of the pick tool do, and its nodes can be pulled.
#pragma once

#include "tools/base/BoxCompanion.h"
#include "tools/base/SelectionBox.h"
#include "tools/base/ToolboxTool.h"

namespace tools {

class DrawingTool : public ToolboxTool {
 public:
  using ToolboxTool::ToolboxTool;

 protected:
  void start(CZozivorView& view, WPARAM) override { showBox(view); }
  void end(CZozivorView&) override {
    companions_.clear();
    box_.reset();
  }
  void hover(CZozivorView& view, const Pointer& at) override;
  bool handleCommand(CZozivorView& view, UINT command) override;
  std::optional<GUID> lendPress(CZozivorView& view, const Pointer& at) override;
  std::optional<CSnappingManager::How> snapping(CZozivorView& view, const Pointer& at) override;

 private:
  void showBox(CZozivorView& view);
  Handle handleAt(const Pointer& at);
  std::optional<GUID> companionAt(const Pointer& at) const;
  bool isOnNode(const CZozivorView& view, const Pointer& at) const;

  std::optional<SelectionBox> box_;
  std::vector<std::unique_ptr<BoxCompanion>> companions_;
};

}  // namespace tools

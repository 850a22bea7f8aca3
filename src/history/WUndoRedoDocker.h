// The panel that lists what has been done: a click leads to any step of it.
#pragma once

#include "framework/WDrawDockPPage.h"
#include "module/history/HistoryRows.h"

class CRowsCtrl;

class WUndoRedoDocker : public WDrawDockPPage {
 public:
  WUndoRedoDocker();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  void OnChoose();
  void OnClear();

  CRowsCtrl* rows_ = nullptr;
};

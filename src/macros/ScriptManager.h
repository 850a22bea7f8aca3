// A panel with the user's scripts, in their folders.
#pragma once

#include "framework/WDrawDockPPage.h"

constexpr GUID scriptManagerPanel = "eaa332f6-0dd7-4fc0-913f-aae385260efe"_guid;

class CRowsCtrl;
class ScriptTree;

class CScriptManager2 : public WDrawDockPPage {
 public:
  CScriptManager2();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  void choose();
  void showDescription();
  void run();

  CRowsCtrl* scripts_ = nullptr;
  std::shared_ptr<ScriptTree> tree_;
};

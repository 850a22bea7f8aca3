// The panel of the object's properties: one page for each thing that can be said about what is
// selected.
#pragma once

#include "framework/WMultiPageDialog.h"
#include "windows/controls/CTabCtrl.h"

class WPropDocker : public WMultiPageDialog {
 public:
  WPropDocker();

 protected:
  const MessageMap& GetMessageMap() const override;
  void Refresh() override;

 private:
  void showTabs();
  LRESULT OnTab(NMTAB& change);
};

// Whether tools that are alike share a button of the toolbox.
#pragma once

#include "module/frame/CMainFrame.h"
#include "windows/dialogs/CPropertySheet.h"

class WSUToolboxOptionsPage : public CPropertyPage {
 public:
  explicit WSUToolboxOptionsPage(CMainFrame& frame);

  bool OnInitDialog() override;

 protected:
  void OnOK() override;

 private:
  CMainFrame& frame_;
};

/// Adds it to the options, and lets the toolbox be as it was set last.
void registerToolboxPage(CMainFrame& frame);

#include "module/frame/WSUToolboxOptionsPage.h"

#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/OptionPages.h"
#include "names/dialogs/ToolboxPage.h"
#include "names/texts/options.h"

using enum dialogs::ToolboxPage::Control;

WSUToolboxOptionsPage::WSUToolboxOptionsPage(CMainFrame& frame)
    : CPropertyPage(dialogs::toolboxPage, texts::toolboxPage), frame_(frame) {}

bool WSUToolboxOptionsPage::OnInitDialog() {
  CheckDlgButton(flyouts, g_pVGApp->GetAppPrefs().GetEnableToolFlyouts());
  return CPropertyPage::OnInitDialog();
}

void WSUToolboxOptionsPage::OnOK() {
  g_pVGApp->GetAppPrefs().SetEnableToolFlyouts(IsDlgButtonChecked(flyouts));
  frame_.setToolFlyouts(IsDlgButtonChecked(flyouts));
  CPropertyPage::OnOK();
}

void registerToolboxPage(CMainFrame& frame) {
  frame.setToolFlyouts(g_pVGApp->GetAppPrefs().GetEnableToolFlyouts());
  registerOptionPage({.number = optionsOf::toolbox,
                      .parent = optionsOf::workspace,
                      .caption = texts::toolboxPage,
                      .make = [&frame] { return std::make_unique<WSUToolboxOptionsPage>(frame); },
                      .isOffered = [] { return GetActiveVGDoc() != nullptr; }});
}

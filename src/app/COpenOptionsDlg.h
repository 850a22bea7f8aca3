// The first thing that the user sees: the ways to begin, and the drawings that he had open last.
#pragma once

#include <string>
#include <vector>

#include "module/app/RecentFiles.h"
#include "module/app/StartupAction.h"
#include "names/dialogs/Start.h"
#include "windows/dialogs/CDialog.h"

class COpenOptionsDlg : public CDialog {
 public:
  explicit COpenOptionsDlg(RecentFiles recent);
  ~COpenOptionsDlg() override;

  /// The user has begun otherwise, such as by a file from the file manager.
  static void dismiss();

  /// A drawing that was chosen is the first of the recent ones then.
  StartupAction action() const { return action_; }
  /// Whether the program is to begin so from now on, without asking.
  bool isRemembered() const { return isRemembered_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool PreTranslateMessage(MSG& message) override;
  void OnCancel() override { choose(StartupAction::nothing); }

 private:
  void OnWay(UINT button);
  void OnRecent(UINT button);
  void choose(StartupAction action);

  RecentFiles recent_;
  std::vector<std::string> shown_;
  StartupAction action_ = StartupAction::nothing;
  bool isRemembered_ = false;
};

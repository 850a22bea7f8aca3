// Asks what the macro that is about to be recorded is called, and where it goes.
#pragma once

#include "module/recording/RecordingTarget.h"
#include "names/dialogs/RecordMacro.h"
#include "windows/dialogs/WTrackingDlg.h"

class WSaveVBAMacroDialog : public WTrackingDlg {
 public:
  explicit WSaveVBAMacroDialog(RecordingTarget& target)
      : WTrackingDlg(dialogs::recordMacro), target_(target) {}

  const std::string& descriptionOfMacro() const { return description_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnSelChangeProject();
  macros::HostedProject* chosen() const;
  /// For another name.
  void askAgain(const std::string& why);

  RecordingTarget& target_;
  std::vector<macros::HostedProject*> projects_;
  /// The name that was proposed: another one is the user's.
  std::string proposed_;
  std::string description_;
};

// Asks whether a template that is opened begins a new drawing or is to be changed itself.
#pragma once

#include <string>

#include "names/dialogs/OpenTemplate.h"
#include "windows/dialogs/WTrackingDlg.h"

class WOpenTemplateDialog : public WTrackingDlg {
 public:
  explicit WOpenTemplateDialog(std::string path)
      : WTrackingDlg(dialogs::openTemplate), path_(std::move(path)) {}

  bool isForEditing() const { return isForEditing_; }
  bool isWithContents() const { return isForEditing_ || wantsContents_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;

 private:
  void OnChoice();
  void show();

  std::string path_;
  bool isForEditing_ = false;
  /// Of a new drawing.
  bool wantsContents_ = true;
};

// Lets the user say in which language a text is written.
#pragma once

#include <string>
#include <vector>

#include "windows/dialogs/WTrackingDlg.h"

class TextLanguageDialog : public WTrackingDlg {
 public:
  /// Empty where the text has several.
  explicit TextLanguageDialog(std::string now);

  std::string language;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  std::vector<std::string> all_;
};

// The format in which the clipboard is to be pasted.
#pragma once

#include "module/docview/transfer/ClipboardFormats.h"
#include "windows/dialogs/CDialog.h"

class PasteSpecialDialog : public CDialog {
 public:
  /// At least one, the best first. Those that are the same to the user are listed once.
  explicit PasteSpecialDialog(const std::vector<const PasteFormat*>& formats);

  const PasteFormat& chosen() const { return *formats_[chosen_]; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;

 private:
  void OnFormat();

  std::vector<const PasteFormat*> formats_;
  std::size_t chosen_ = 0;
};

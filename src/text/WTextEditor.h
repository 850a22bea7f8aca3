// Edits the words of a text in a window of its own. The drawing shows each change at once; Cancel
// takes all of them back.
#pragma once

#include "document/TUSR.h"
#include "windows/controls/CEdit.h"
#include "windows/dialogs/CDialog.h"

class WTextEditor : public CDialog {
 public:
  explicit WTextEditor(WNodeHandle text);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override;

 private:
  void OnWords();
  void OnFormat(UINT button);
  CEdit& box() const;

  WNodeHandle node_;
  TEXT& text_;
  TEXT_GLOBALUNDORECORD before_;
  /// As the box had them when they went into the text.
  std::u32string words_;
};

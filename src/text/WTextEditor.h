// Edits the words of a text in a window of its own. The drawing shows each change at once; who
// opens the window keeps them or takes them back.
#pragma once

#include "document/TUSR.h"
#include "windows/controls/CEdit.h"
#include "windows/dialogs/CDialog.h"

class WTextEditor : public CDialog {
 public:
  explicit WTextEditor(TEXT& text);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;

 private:
  void OnWords();
  void OnFormat(UINT button);
  CEdit& box() const;

  TEXT& text_;
  /// As the box had them when they went into the text.
  std::u32string words_;
};

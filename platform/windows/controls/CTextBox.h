// A field for text of several lines that is made without a dialog's file: each line stands in the
// middle, and there are no scroll bars. Whoever makes it gives it the room that its text needs.
#pragma once

#include "windows/controls/CEdit.h"

class CTextBox : public CEdit {
 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};

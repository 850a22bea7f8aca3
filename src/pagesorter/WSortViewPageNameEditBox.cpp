#include "module/pagesorter/WSortViewPageNameEditBox.h"

#include "base/Text.h"
#include "windows/Keys.h"

std::optional<std::string> WSortViewPageNameEditBox::newName() const {
  if (isCancelled_ || !GetModify()) return std::nullopt;
  return std::string(trimmed(GetWindowText()));
}

bool WSortViewPageNameEditBox::PreTranslateMessage(MSG& message) {
  const int key = message.message == WM_KEYDOWN ? int(message.wParam.number()) : 0;
  // Commands of the program find the name as it is typed; these are those of the field.
  if (isKeyDown(VK_CONTROL) && key >= 'A' && key <= 'Z' &&
      std::string_view("ACVXYZ").find(char(key)) == std::string_view::npos) {
    GetParent()->SetFocus();
    return false;
  }
  if (key != VK_RETURN && key != VK_ESCAPE) return CEdit::PreTranslateMessage(message);
  isCancelled_ = key == VK_ESCAPE;
  // What becomes of the name is settled when the field loses the keyboard.
  GetParent()->SetFocus();
  return true;
}

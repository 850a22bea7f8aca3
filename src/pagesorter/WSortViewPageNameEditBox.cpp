#include "module/pagesorter/WSortViewPageNameEditBox.h"

#include <algorithm>

#include "base/Text.h"
#include "windows/Keys.h"

std::optional<std::string> WSortViewPageNameEditBox::newName() const {
  if (isCancelled_ || !GetModify()) return std::nullopt;
  std::string name(trimmed(GetWindowText()));
  // Pasted lines.
  std::ranges::replace(name, '\n', ' ');
  return name;
}

bool WSortViewPageNameEditBox::PreTranslateMessage(MSG& message) {
  const int key = message.message == WM_KEYDOWN ? int(message.wParam.number()) : 0;
  // Commands of the program find the name as it is typed; these are those of the field.
  if (isKeyDown(VK_CONTROL) && key >= 'A' && key <= 'Z' &&
      std::string_view("ACVXYZ").find(char(key)) == std::string_view::npos) {
    GetParent()->SetFocus();
    return false;
  }
  if (key != VK_RETURN && key != VK_ESCAPE) return CTextBox::PreTranslateMessage(message);
  isCancelled_ = key == VK_ESCAPE;
  // What becomes of the name is settled when the field loses the keyboard.
  GetParent()->SetFocus();
  return true;
}

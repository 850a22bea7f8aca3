#include "windows/dialogs/WDialog.h"

#include "base/Strings.h"

std::string WDialog::GetTemplateCaption() const {
  const std::string own = GetWindowText();
  return own.empty() ? loadString(8930) : own;
}

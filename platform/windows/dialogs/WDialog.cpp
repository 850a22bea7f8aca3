/*
 * Gives the window's own title, or texts::untitled where that is empty.
 */
#include "windows/dialogs/WDialog.h"

#include "base/Strings.h"
#include "names/texts/dialogs.h"

std::string WDialog::GetTemplateCaption() const {
  const std::string own = GetWindowText();
  return own.empty() ? loadString(texts::untitled) : own;
}

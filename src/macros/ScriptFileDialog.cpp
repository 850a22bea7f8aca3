#include "module/macros/ScriptFileDialog.h"

#include "base/Strings.h"
#include "names/texts/macros.h"

ScriptFileDialog::ScriptFileDialog() : CFileDialog(For::opening) {
  title = loadString(texts::scriptChoose);
  types = {{loadString(texts::scriptFiles), "*.scs;*.scb"}};
  options = &page_;
  optionsTemplate = dialogs::scriptDescription;
}

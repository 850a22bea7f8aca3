#include "module/macros/ScriptFileDialog.h"

#include "base/Strings.h"
#include "names/texts/macros.h"

ScriptFileDialog::ScriptFileDialog() : CFileDialog(For::opening) {
  title = loadString(texts::scriptChoose);
  types = {{loadString(texts::scriptFiles), "*.scs;*.scb"}};
  options = &page_;
  optionsTemplate = dialogs::scriptDescription;
}

void ScriptFileDialog::OnFileNameChange(const std::string& path) {
  const std::string description = path.empty() ? std::string() : ReadScriptDescription(path);
  page_.SetDlgItemText(dialogs::ScriptDescription::description,
                       description.empty() ? loadString(texts::scriptChooseHint) : description);
}

// Chooses a script, and tells what each one does.
#pragma once

#include "module/macros/Scripts.h"
#include "names/dialogs/ScriptDescription.h"
#include "windows/dialogs/CFileDialog.h"

class ScriptFileDialog : public CFileDialog {
 public:
  ScriptFileDialog();

 protected:
  void OnFileNameChange(const std::string& path) override {
    page_.SetDlgItemText(dialogs::ScriptDescription::description,
                         path.empty() ? std::string() : ReadScriptDescription(path));
  }

 private:
  CDialog page_;
};

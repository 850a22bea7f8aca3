// Chooses a script, and tells what each one does.
#pragma once

#include "module/macros/Scripts.h"
#include "names/dialogs/ScriptDescription.h"
#include "windows/dialogs/CFileDialog.h"

class ScriptFileDialog : public CFileDialog {
 public:
  ScriptFileDialog();

 protected:
  void OnInitDone() override { OnFileNameChange({}); }
  void OnFileNameChange(const std::string& path) override;

 private:
  CDialog page_;
};

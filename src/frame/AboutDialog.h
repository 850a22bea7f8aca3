// The program's name and version.
#pragma once

#include "names/dialogs/About.h"
#include "windows/dialogs/CDialog.h"

class AboutDialog : public CDialog {
 public:
  AboutDialog() : CDialog(dialogs::about) {}

 protected:
  bool OnInitDialog() override;
};

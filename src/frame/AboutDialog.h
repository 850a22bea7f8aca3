// The program's name and version.
#pragma once

#include "windows/dialogs/CDialog.h"

class AboutDialog : public CDialog {
 public:
  AboutDialog() : CDialog(353) {}

 protected:
  bool OnInitDialog() override;
};

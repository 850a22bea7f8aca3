// What the program does for the text tool.
#pragma once

#include "tools/text/IVGTextCommands.h"

class ZAdadTextCommands : public IVGTextCommands {
 public:
  static ZAdadTextCommands& instance();

  bool EditTextInDialog(WNodeHandle text, bool isNew) override;

 private:
  bool isDialogOpen_ = false;
};

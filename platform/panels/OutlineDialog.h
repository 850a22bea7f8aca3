// All about the pen that objects are drawn with.
#pragma once

#include "base/Units.h"
#include "fills/WOutlineFlags.h"
#include "windows/dialogs/CDialog.h"

class OutlineDialog : public CDialog {
 public:
  OutlineDialog(fills::Outline outline, Unit unit)
      : CDialog(9105), outline(std::move(outline)), unit_(unit) {}
  fills::Outline outline;
  /// What the user has changed.
  WOutlineFlags changes;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnColour();

  Unit unit_;
};

// Guides that the drawing makes by itself: ready-made ones, or margins, columns and a grid.
#pragma once

#include "module/guides/StepBoxes.h"
#include "names/dialogs/PresetGuidesPage.h"
#include "windows/dialogs/CPropertySheet.h"

class WVGDoc;

class WPresetGuidesPage : public CPropertyPage {
 public:
  explicit WPresetGuidesPage(WVGDoc& document);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnSwitch();
  void OnGridMode() { grid_.changeMode(); }
  void OnChange() { SetModified(); }

  WVGDoc& document_;
  StepBoxes grid_;
};

// Guides that the drawing makes by itself: ready-made ones, or margins, columns and a grid.
#pragma once

#include "module/guides/StepBoxes.h"
#include "names/dialogs/PresetGuidesPage.h"
#include "windows/dialogs/CPropertySheet.h"

class WVGView;

class WPresetGuidesPage : public CPropertyPage {
 public:
  explicit WPresetGuidesPage(WVGView& view);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool OnSetActive() override;
  void OnOK() override;

 private:
  void OnSwitch();
  void OnGridMode() {
    grid_.changeMode();
    SetModified();
  }
  void OnLength();
  void OnChange() { SetModified(); }
  void mirrorMargins();
  /// Only that can be set.
  void enableWhatCounts();
  void writeTo(WPrefsDoc& preferences) const;

  WVGView& view_;
  std::shared_ptr<CRulerGridBehavior> rulers_;
  StepBoxes grid_;
};

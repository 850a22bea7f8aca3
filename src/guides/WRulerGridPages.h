// How a drawing is measured: units and scale of its rulers, steps of the arrow keys, and the grid.
#pragma once

#include "module/display/CRulerGridBehavior.h"
#include "module/guides/StepBoxes.h"
#include "names/dialogs/GridPage.h"
#include "names/dialogs/RulerPage.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CPropertySheet.h"

class WVGView;

class WRulerPage : public CPropertyPage {
 public:
  explicit WRulerPage(WVGView& view)
      : CPropertyPage(dialogs::rulerPage), view_(view), settings_(rulersOfSheet(view)) {}

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool OnSetActive() override;
  bool OnKillActive() override;
  void OnOK() override;

 private:
  void OnUnit();
  void OnSameUnits();
  void OnTypicalScale();
  void OnScale();
  void OnSameDots();
  void OnNudgeUnit();
  void OnNudge() {
    showNudges();
    SetModified();
  }
  void OnChange() { SetModified(); }

  void fillUnits(Unit chosen);
  void showScale();
  void showTypicalScale();
  /// With one scale for both directions they have one unit.
  void followScale();
  void followMeasure();
  void showTicks();
  /// What the arrow keys do with Shift and Alt.
  void showNudges();
  NumberFormat lengths(const CRulerGridBehavior::Axis& axis) const;
  void take();

  WVGView& view_;
  std::shared_ptr<CRulerGridBehavior> settings_;
};

class WGridPage : public CPropertyPage {
 public:
  explicit WGridPage(WVGView& view);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool OnSetActive() override;
  void OnOK() override;

 private:
  void OnMode() {
    steps_.changeMode();
    SetModified();
  }
  void OnChange() { SetModified(); }
  void OnSnap();

  WVGView& view_;
  std::shared_ptr<CRulerGridBehavior> settings_;
  StepBoxes steps_;
};

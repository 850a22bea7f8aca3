// How a drawing is measured: units and scale of its rulers, steps of the arrow keys, and the grid.
#pragma once

#include "module/guides/StepBoxes.h"
#include "names/dialogs/GridPage.h"
#include "names/dialogs/RulerPage.h"
#include "windows/dialogs/CPropertySheet.h"

class WVGView;

class WRulerPage : public CPropertyPage {
 public:
  explicit WRulerPage(WVGView& view) : CPropertyPage(dialogs::rulerPage), view_(view) {}

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnUnit();
  void OnTypicalScale();
  void OnScale();
  RealPoint cornerOfPage() const;

  WVGView& view_;
};

class WGridPage : public CPropertyPage {
 public:
  explicit WGridPage(WVGView& view);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnMode() { steps_.changeMode(); }

  WVGView& view_;
  StepBoxes steps_;
};

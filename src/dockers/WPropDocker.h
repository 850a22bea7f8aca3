// The panel of the object's properties: a section for each thing that can be said about what is
// selected. With nothing selected it holds for what is drawn next.
#pragma once

#include "framework/WSectionPanel.h"
#include "module/selection/ChangeTarget.h"

class WPropDocker : public WSectionPanel {
 public:
  WPropDocker();

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;
  /// Enter applies what waits.
  void OnOK() override {
    WSectionPanel::OnOK();
    apply();
  }

 private:
  /// As one step.
  void apply();
  void enableButton();

  void dropForOthers();

  ChangeTarget target_;
};

// The panel of the object's properties: a section for each thing that can be said about what is
// selected. With nothing selected it holds for what is drawn next.
#pragma once

#include "document/Selection.h"
#include "framework/WSectionPanel.h"

class WPropDocker : public WSectionPanel {
 public:
  WPropDocker();

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;
  /// Enter applies what waits.
  void OnOK() override { apply(); }

 private:
  /// As one step.
  void apply();
  void enableButton();

  /// What is set for some objects does not go to others.
  std::pair<const void*, document::Selection> selection_;
};

// The panel of the object's properties: a section for each thing that can be said about what is
// selected. With nothing selected it holds for what is drawn next.
#pragma once

#include "framework/WSectionPanel.h"

class WPropDocker : public WSectionPanel {
 public:
  WPropDocker();

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

 protected:
  void Refresh() override;
};

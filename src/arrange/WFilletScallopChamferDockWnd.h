// The panel that rounds, hollows and bevels corners.
#pragma once

#include "module/controls/PathPreview.h"
#include "module/technical/FieldPanel.h"

// Overrides set-up, refresh, apply and button handling of FieldPanel, ties controls to distances
// it takes by reference, and owns its preview as a plain member.
class WFilletScallopChamferDockWnd : public FieldPanel {
 public:
  WFilletScallopChamferDockWnd();
  ~WFilletScallopChamferDockWnd() override;

 protected:
  bool OnInitDialog() override;
  void Refresh() override;
  void apply() override;
  void onButton(UINT control) override;

 private:
  void bindDistance(int control, double& distance);

  PathPreview preview_;
};

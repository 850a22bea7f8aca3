// The panels that give the selection a typed place and a typed size.
#pragma once

#include "module/arrange/PlacePanel.h"

class WPositionDockWnd : public PlacePanel {
 public:
  WPositionDockWnd();

 protected:
  bool OnInitDialog() override;
  RealPoint present(const WVGDoc& document) const override;
  Result carryOut(WVGDoc& document, RealPoint wanted, bool leavesOriginals) override;
};

class WSizeDockWnd : public PlacePanel {
 public:
  WSizeDockWnd();

 protected:
  bool OnInitDialog() override;
  RealPoint present(const WVGDoc& document) const override;
  Result carryOut(WVGDoc& document, RealPoint wanted, bool leavesOriginals) override;

 private:
  void keepRatio(double RealPoint::*typed, double RealPoint::*other);
};

/// From the middle of a box to one of its nine places.
RealPoint GetAnchorOffset(const Rect& box, int anchor);

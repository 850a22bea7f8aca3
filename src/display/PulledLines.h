// Lines through the whole view that follow the pointer: a guide or the origin on its way out of a
// ruler, or a ruler that is being moved.
#pragma once

#include <vector>

#include "application/transient/CTransientObjectMgr.h"

class WVGView;

class PulledLines : public Tarmis::CBaseTransientObject {
 public:
  explicit PulledLines(WVGView& view);
  ~PulledLines() override;

  void show(RealPoint place, std::vector<RealPoint> directions);
  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  WVGView& view_;
  RealPoint place_;
  std::vector<RealPoint> directions_;
};

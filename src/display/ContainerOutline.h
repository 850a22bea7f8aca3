// The outline of the container that is being edited, seen above what it holds: a photograph covers
// the frame that it is moved in.
#pragma once

#include "application/transient/CTransientObjectMgr.h"

class WVGView;

class ContainerOutline : public Tarmis::CBaseTransientObject {
 public:
  explicit ContainerOutline(WVGView& view);
  ~ContainerOutline() override;

  void followDocument();
  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  WVGView& view_;
  geometry::Path outline_;
};

// A few words beside the pointer.
#pragma once

#include <string>

#include "application/snapping/CSnapTip.h"
#include "application/transient/TransientObject.h"
#include "base/Geometry.h"

class CZozivorView;

namespace tools {

class PointerTip : public Tarmis::CBaseTransientObject {
 public:
  void show(CZozivorView& view, Point at, std::string text);
  void hide(CZozivorView& view);
  /// Empty while it is hidden.
  const std::string& text() const { return tip_.text(); }

  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  Tarmis::CSnapTip tip_;
  Point at_;
  const WZoomManager* zoom_ = nullptr;
};

}  // namespace tools

// A few words beside the pointer.
#pragma once

#include <string>

#include "application/transient/TransientObject.h"
#include "base/Geometry.h"

class CZozivorView;

namespace tools {

class PointerTip : public Tarmis::CBaseTransientObject {
 public:
  void show(CZozivorView& view, Point at, std::string text);
  void hide(CZozivorView& view);
  /// Empty while it is hidden.
  const std::string& text() const { return text_; }

  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  std::string text_;
  Point at_;
  double scale_ = 1;
  /// The name of what the pointer has snapped to stands in its place.
  bool isBelowName_ = false;
};

}  // namespace tools

// Lines across the whole view that stand for the pointer, for who likes to draw by them.
#pragma once

#include "application/transient/TransientObject.h"

class CZozivorView;

namespace Tarmis {

class CViewCrossHair : public CBaseTransientObject {
 public:
  explicit CViewCrossHair(CZozivorView& view) : view_(view) {}

  /// From now on the pointer itself is not seen in the view.
  void StartCrossHair();
  /// In the view, so that the lines stay at the pointer when the drawing moves below it.
  void MoveCrossHair(PixelPoint position);
  void EndCrossHair();
  bool IsCrossHairActive() const { return isActive_; }

  /// Along the axes of the plane that is drawn on: three in a projection.
  void Draw(IDrawingSurface& surface) override;

 private:
  CZozivorView& view_;
  bool isActive_ = false;
  PixelPoint position_;
};

}  // namespace Tarmis

// Text that runs along a path.
#pragma once

#include "module/automation/coVGEffect.h"
#include "text/Frame.h"

/// By which macros know how a text runs along its path, and where on a closed one it stands.
int numberOf(FITTEXTDATA::Orientation orientation);
int numberOf(FITTEXTDATA::Vertical placement);
int quadrantOf(int placement);

class coVGEffectTextOnPath : public com::Object {
 public:
  explicit coVGEffectTextOnPath(ComPtr<coVGEffect> effect)
      : Object(type()), effect_(std::move(effect)) {}
  static const com::Class& type();
  void checkAlive() const override;
  com::Units units() const override { return effect_->units(); }
  std::shared_ptr<com::Steps> steps() const override { return effect_->steps(); }

  ComPtr<coVGPeer> application() const { return effect_->application(); }
  ComPtr<coVGEffect> parent() const { return effect_; }
  ComPtr<coVGShape> text() const;
  ComPtr<coVGShape> path() const;
  com::Width distance() const { return fit().distance; }
  void setDistance(com::Width distance);
  com::Width offset() const { return fit().offset; }
  void setOffset(com::Width offset);
  int orientation() const;
  void setOrientation(int orientation);
  int vertical() const;
  void setVertical(int placement);
  /// On an open path its start, end or middle.
  int placement() const;
  void setPlacement(int placement);
  /// On a closed one.
  int quadrant() const;
  void setQuadrant(int quadrant);
  bool isOnOtherSide() const { return fit().isOnOtherSide; }
  void placeOnOtherSide(bool on);

 private:
  WNodeHandle node() const { return effect_->place().node; }
  FITTEXTDATA fit() const;
  void needClosed(bool isClosed) const;
  void change(const std::function<void(FITTEXTDATA& fit)>& change) const;

  ComPtr<coVGEffect> effect_;
};

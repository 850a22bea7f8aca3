// Blends, contours and shadows: effects that are shown by a group beside the shape.
#pragma once

#include "effects/blend/Blend.h"
#include "effects/contour/Contour.h"
#include "effects/shadow/Shadow.h"
#include "module/automation/EffectDetails.h"

class coVGEffectBlend : public EffectDetails<effects::Blend> {
 public:
  explicit coVGEffectBlend(ComPtr<coVGEffect> effect) : EffectDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  /// 0 is the start, 1 the end, 2 the path.
  template <std::size_t place>
  ComPtr<coVGShape> control() const;
  template <std::size_t place>
  void setControl(ComPtr<coVGShape> shape);
  ComPtr<coVGShape> group() const { return shape(effect().place().node); }
  kvtBlendMode mode() const { return kvtBlendMode(record().isSpaced); }
  void setMode(kvtBlendMode mode);
  bool mapsNodes() const { return record().startNode || record().endNode; }
  /// False matches the outlines by themselves again.
  void mapNodes(bool on);
  /// Makes a step an object of its own, at which the blend is parted.
  ComPtr<coVGShape> split(int step);
  /// With the blend that goes on at the start, or at the end. False when there is none.
  template <std::size_t place>
  bool fuse();
  void copyFrom(ComPtr<coVGEffectBlend> other);
};

class coVGEffectContour : public EffectDetails<effects::Contour> {
 public:
  explicit coVGEffectContour(ComPtr<coVGEffect> effect)
      : EffectDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  ComPtr<coVGShape> group() const { return shape(effect().place().node); }
};

class coVGEffectDropShadow : public EffectDetails<effects::Shadow> {
 public:
  explicit coVGEffectDropShadow(ComPtr<coVGEffect> effect)
      : EffectDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  ComPtr<coVGShape> group() const { return shape(effect().place().node); }
  com::Width offsetX() const { return record().offset.x; }
  com::Height offsetY() const { return record().offset.y; }
  void setOffsetX(com::Width x) { setOffset(x, offsetY()); }
  void setOffsetY(com::Height y) { setOffset(offsetX(), y); }
  void setOffset(com::Width x, com::Height y);
  int opacity() const;
  void setOpacity(int percent);
  double lean() const;
  void setLean(double degrees);
  double stretch() const { return record().stretch; }
  void setStretch(double factor);
  kvtEdgeType edge() const { return kvtEdgeType(record().edge); }
  void setEdge(kvtEdgeType edge);
};

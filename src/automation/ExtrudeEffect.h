// Shapes that have been given depth, and the point to which their edges run.
#pragma once

#include "effects/extrusion/Extrusion.h"
#include "module/automation/EffectDetails.h"

class coVGExtrudeVPoint;

class coVGEffectExtrude : public EffectDetails<effects::Extrusion> {
 public:
  explicit coVGEffectExtrude(ComPtr<coVGEffect> effect)
      : EffectDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  ComPtr<coVGShape> control() const { return shape(effect().place().controls.front()); }
  ComPtr<coVGShape> group() const { return shape(effect().place().node); }
  ComPtr<coVGExtrudeVPoint> vanishingPoint() const;
  void setVanishingPoint(ComPtr<coVGExtrudeVPoint> point);
  void rotate(double x, double y, double z);
  /// Bevels are made along with a body, or alone.
  bool bevelsBody() const;
  void bevelBody(bool on);
  void setBevel(com::Width depth, double angle, bool withBody);
  // Three lights, counted from 1.
  bool hasLight(int index) const { return light(index).strength > 0; }
  void switchLight(int index, bool on);
  int lightPlace(int index) const { return light(index).place; }
  void setLightPlace(int index, int place);
  /// -1 for none.
  int lightStrength(int index) const;
  void setLightStrength(int index, int strength);
  void setLight(int index, int place, int strength);
  void copyFrom(ComPtr<coVGEffectExtrude> other);

 private:
  using Light = effects::Extrusion::Light;
  Light light(int index) const;
};

class coVGExtrudeVPoint : public EffectDetails<effects::Extrusion> {
 public:
  explicit coVGExtrudeVPoint(ComPtr<coVGEffect> effect)
      : EffectDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  ComPtr<coVGEffectExtrude> extrusion() const { return makeCom<coVGEffectExtrude>(parent()); }
  kvtExtrudeVPType kind() const { return kvtExtrudeVPType(record().pointKind); }
  /// The point stays where it is on the page.
  void setKind(kvtExtrudeVPType kind);
  com::X x() const { return onPage().x; }
  com::Y y() const { return onPage().y; }
  void setX(com::X x) { moveTo({x, y()}); }
  void setY(com::Y y) { moveTo({x(), y}); }
  /// With another extrusion, from then on.
  bool shareWith(ComPtr<coVGEffectExtrude> other);

 private:
  Point middle() const;
  Point onPage() const;
  void moveTo(Point place);
};

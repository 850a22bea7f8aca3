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
  /// The turn in space: the vector of its quaternion, each part from -100 to 100.
  template <double effects::Turn::*part>
  double rotation() const;
  template <double effects::Turn::*part>
  void setRotation(double percent);
  void rotate(double x, double y, double z);
  // Whoever chooses a colour wants it shown.
  void setColor(ComPtr<coVGColor> colour);
  void setShadingColor(ComPtr<coVGColor> colour);
  void setBevelColor(ComPtr<coVGColor> colour);
  /// Null without one.
  ComPtr<coVGShape> bevelGroup() const;
  /// Whether the body lies right behind the shape.
  bool isGroupNext() const;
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
  template <class Edit, class... Values>
  void changeLight(int index, Edit edit, Values... values);
  void turn(const effects::Turn& turn);
  template <colour::Colour effects::Extrusion::*which, auto set>
  ComPtr<coVGColor> colourShown();
};

class coVGExtrudeVPoint : public EffectDetails<effects::Extrusion> {
 public:
  explicit coVGExtrudeVPoint(ComPtr<coVGEffect> effect)
      : EffectDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  ComPtr<coVGEffectExtrude> extrusion() const { return makeCom<coVGEffectExtrude>(parent()); }
  kvtExtrudeVPType kind() const;
  /// The point stays where it is on the page, and is shared no more.
  void setKind(kvtExtrudeVPType kind);
  /// As it lies now: from the middle of its shape, unless it stays on the page.
  Point place() const;
  /// On the page; of one that moves with the shape from the middle of that.
  double x() const;
  double y() const;
  void setX(double x);
  void setY(double y);
  /// Those that share it.
  ComPtr<coVGEffects> effects() const;
  /// With another extrusion, from then on.
  bool shareWith(ComPtr<coVGEffectExtrude> other);

 private:
  Point middle() const;
  Point onPage() const;
  bool isOnShape() const { return kind() == kvtExtrudeVPType::onObject; }
  void moveTo(Point place);
};

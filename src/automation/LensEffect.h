// A shape that shows what lies below it in another way.
#pragma once

#include "fills/Lens.h"
#include "module/automation/EffectDetails.h"

class coVGEffectLens : public EffectDetails<fills::Lens> {
 public:
  using Kind = fills::LensKind;

  explicit coVGEffectLens(ComPtr<coVGEffect> effect) : EffectDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  kvtLensType kind() const { return kvtLensType(record().kind); }
  void setKind(kvtLensType kind);
  /// A factor for magnifiers, else percent; fish eyes go from -1000 to 1000.
  double rate() const { return record().rate; }
  void setRate(double rate);

  // What only some kinds use stays as it is in others.

  /// The same for a single kind; -1 for others.
  template <Kind only>
  double rateOf() const;
  template <Kind only>
  void setRateOf(double rate);
  /// Fails for kinds that don't use it.
  template <colour::Colour fills::Lens::*which, Kind... kinds>
  ComPtr<coVGColor> colourOf();
  template <colour::Colour fills::Lens::*which, Kind... kinds>
  void setColourOf(ComPtr<coVGColor> colour);
  /// 0 for kinds that have none.
  kvtFountainFillBlendType way() const;
  void setWay(kvtFountainFillBlendType way);
  template <colour::Colour fills::Lens::*which>
  bool hasColour() const;
  /// A wireframe without one keeps the colours of the objects.
  template <colour::Colour fills::Lens::*which>
  void useColour(bool on);
  bool hasViewPoint() const { return record().viewPoint.has_value(); }
  void useViewPoint(bool on);
  com::X viewPointX() const { return viewPoint().x; }
  com::Y viewPointY() const { return viewPoint().y; }
  void setViewPointX(com::X x);
  void setViewPointY(com::Y y);
  /// Only objects are seen through it, not the empty page.
  bool leavesPage() const { return !record().changesPage; }
  void leavePage(bool on);

  /// Whether it keeps showing what lay below it once.
  bool isFrozen() const;
  template <bool on>
  void freeze();
  /// What it shows then, and itself.
  ComPtr<coVGShapes> frozenShapes() const;
  ComPtr<coVGShapeRange> ungroup();

 private:
  Point viewPoint() const;
  template <Kind... kinds>
  bool isOf() const;
  /// The lens, or the group that it was frozen into.
  WNodeHandle shown() const;
};

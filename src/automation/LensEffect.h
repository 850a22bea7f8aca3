// A shape that shows what lies below it in another way.
#pragma once

#include "fills/Lens.h"
#include "module/automation/EffectDetails.h"

class coVGEffectLens : public EffectDetails<fills::Lens> {
 public:
  explicit coVGEffectLens(ComPtr<coVGEffect> effect) : EffectDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  kvtLensType kind() const { return kvtLensType(record().kind); }
  void setKind(kvtLensType kind);
  /// A factor for magnifiers, else percent; fish eyes go from -1000 to 1000.
  double rate() const { return record().rate; }
  void setRate(double rate);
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
  /// It keeps showing what lies below it now.
  void freeze();

 private:
  Point viewPoint() const;
};

// A fill that runs from colour to colour, and its colours.
#pragma once

#include "module/automation/EffectChoices.h"
#include "module/automation/FillSource.h"
#include "module/automation/LookChoices.h"

class coVGFountainColor;
class coVGFountainColors;

class coVGFountainFill : public FillPart {
 public:
  explicit coVGFountainFill(FillSourcePtr source) : FillPart(type(), std::move(source)) {}
  static const com::Class& type();

  kvtFountainFillType kind() const;
  void setKind(kvtFountainFillType kind);

  // The arrow from the first colour to the last, on the page.

  template <RealPoint fills::FountainSpan::*end>
  com::X x() const;
  template <RealPoint fills::FountainSpan::*end>
  com::Y y() const;
  template <RealPoint fills::FountainSpan::*end>
  void setX(com::X x);
  template <RealPoint fills::FountainSpan::*end>
  void setY(com::Y y);
  void move(com::Width dx, com::Height dy);

  /// Radial ones have none, and conical ones no edge.
  double angle() const;
  void setAngle(double degrees);
  int edgePad() const;
  void setEdgePad(int percent);
  int bands() const;
  void setBands(int bands);
  kvtFountainFillBlendType blend() const;
  void setBlend(kvtFountainFillBlendType blend);
  int midPoint() const;
  void setMidPoint(int percent);
  template <int fills::Fountain::*part>
  double centre() const;
  template <int fills::Fountain::*part>
  void setCentre(double percent);

  ComPtr<coVGFountainColors> colors() const;
  void setColors(ComPtr<coVGFountainColors> colors);
  template <int position>
  ComPtr<coVGColor> endColor() const;
  template <int position>
  void setEndColor(ComPtr<coVGColor> colour);

 private:
  using Fountain = fills::Fountain;
  Fountain fountain() const { return as<Fountain>(); }
  fills::FountainSpan arrow() const { return arrowOf(fountain(), source()->frame()); }
  void setArrow(const fills::FountainSpan& arrow) const;
};

/// Counted from 0 with the first and the last; Count and For Each are for those between them.
class coVGFountainColors : public FillPart {
 public:
  explicit coVGFountainColors(FillSourcePtr source) : FillPart(type(), std::move(source)) {}
  static const com::Class& type();

  ComPtr<coVGFountainColor> item(int index) const;
  void setItem(int index, ComPtr<coVGFountainColor> stop);
  ComPtr<com::Items> each() const;
  int count() const;
  /// At a place in percent, also in place of the colour that is there.
  void add(ComPtr<coVGColor> colour, int position);
  int greyLevel(int index) const;
  void setGreyLevel(int index, int level);
  void addGreyLevel(int level, int position);

  fills::Fountain fountain() const { return as<fills::Fountain>(); }
};

/// The colour at a place.
class coVGFountainColor : public FillPart {
 public:
  coVGFountainColor(FillSourcePtr source, int position)
      : FillPart(type(), std::move(source)), position_(position) {}
  static const com::Class& type();
  void forEachPart(const std::function<void()>& call) override;

  int position() const { return position_; }
  void setPosition(int position);
  ComPtr<coVGColor> color() const;
  void setColor(ComPtr<coVGColor> colour);
  void remove();

 private:
  int position_;
};

/// Of a fountain, at a place in percent.
colour::Colour colourAt(const fills::Fill& fill, int position);

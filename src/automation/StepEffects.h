// Blends, contours and shadows: effects that are shown by a group beside the shape.
#pragma once

#include "effects/blend/Blend.h"
#include "effects/contour/Contour.h"
#include "effects/shadow/Shadow.h"
#include "geometry/Ruler.h"
#include "module/automation/EffectDetails.h"

class coVGSnapPoint;

/// Places and colours of steps can each come sooner than evenly, and both alike.
template <class Record>
class SteppedDetails : public EffectDetails<Record> {
 protected:
  using EffectDetails<Record>::EffectDetails;

  template <std::int32_t Record::*own, std::int32_t Record::*other>
  void accelerate(int acceleration) {
    needWithin("Acceleration", acceleration, -100, 100);
    this->change(
        [](Record& record, int to) {
          record.*own = to;
          if (record.areAccelerationsLinked) record.*other = to;
        },
        acceleration);
  }
  void linkAccelerations(bool on) {
    this->change(
        [](Record& record, bool areLinked) {
          record.areAccelerationsLinked = areLinked;
          if (areLinked) record.spacingAcceleration = record.colourAcceleration;
        },
        on);
  }
  static std::vector<com::Row> accelerationRows() {
    using S = SteppedDetails;
    constexpr auto spacing = &Record::spacingAcceleration, colour = &Record::colourAcceleration;
    return {com::property("SpacingAcceleration", &S::template get<spacing>,
                          &S::template accelerate<spacing, colour>),
            com::property("ColorAcceleration", &S::template get<colour>,
                          &S::template accelerate<colour, spacing>),
            com::property("LinkAcceleration", &S::template get<&Record::areAccelerationsLinked>,
                          &S::linkAccelerations)};
  }
};

class coVGEffectBlend : public SteppedDetails<effects::Blend> {
 public:
  explicit coVGEffectBlend(ComPtr<coVGEffect> effect) : SteppedDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  /// 0 is the start, 1 the end, 2 the path.
  template <std::size_t place>
  ComPtr<coVGShape> control() const;
  template <std::size_t place>
  void setControl(ComPtr<coVGShape> shape);
  ComPtr<coVGShape> group() const { return shape(effect().place().node); }
  kvtBlendMode mode() const { return kvtBlendMode(record().isSpaced); }
  void setMode(kvtBlendMode mode);
  /// How far along the path the middle of the start or the end lies.
  template <std::size_t place>
  com::Width offset() const;
  /// Slides it there. Without a path nothing happens.
  template <std::size_t place>
  void setOffset(com::Width distance);
  void setAngle(double degrees);
  /// The node of the start or the end at which the outlines begin to be matched.
  template <std::size_t place, std::int32_t effects::Blend::*node>
  ComPtr<coVGSnapPoint> mappedPoint() const;
  template <std::size_t place, std::int32_t effects::Blend::*node>
  void mapPoint(ComPtr<coVGSnapPoint> point);
  bool mapsNodes() const { return record().startNode || record().endNode; }
  /// False matches the outlines by themselves again.
  void mapNodes(bool on);
  /// Makes a step an object of its own, at which the blend is parted.
  ComPtr<coVGShape> split(int step);
  /// With the blend that goes on at the start, or at the end. False when there is none.
  template <std::size_t place>
  bool fuse();
  bool copyFrom(ComPtr<coVGEffectBlend> other);

 private:
  /// Fails for a blend that has none.
  geometry::Ruler ruler() const;
};

class coVGEffectContour : public SteppedDetails<effects::Contour> {
 public:
  explicit coVGEffectContour(ComPtr<coVGEffect> effect)
      : SteppedDetails(type(), std::move(effect)) {}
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
  void setOffsetX(com::Width x);
  void setOffsetY(com::Height y);
  void setOffset(com::Width x, com::Height y);
  int opacity() const;
  void setOpacity(int percent);
  /// As it was set, also beyond a whole turn.
  double lean() const;
  void setLean(double degrees);
  double stretch() const { return record().stretch; }
  void setStretch(double factor);
  kvtEdgeType edge() const { return kvtEdgeType(record().edge); }
  void setEdge(kvtEdgeType edge);
};

// Distortions, envelopes and perspectives: effects that bend the outline of the shape itself.
#pragma once

#include "effects/distortion/Distortion.h"
#include "effects/envelope/Envelope.h"
#include "effects/perspective/Perspective.h"
#include "module/automation/EffectDetails.h"

enum class kvtDistortionType : std::int32_t { pushPull, zipper, twister };
constexpr com::Enumeration::Constant distortionNames[] = {
    {"kvtDistortionPushPull", 0}, {"kvtDistortionZipper", 1}, {"kvtDistortionTwister", 2}};
constexpr com::Enumeration distortionEnumeration{"kvtDistortionType", distortionNames};
constexpr const com::Enumeration* enumerationOf(kvtDistortionType) {
  return &distortionEnumeration;
}

/// Objects whose last effect of a kind was given in the same coordinates.
struct BendsAlike {
  Matrix toPage;
  document::Nodes objects;
};
/// Those among the nodes and in their groups. Others that were given later don't matter.
std::vector<BendsAlike> bendsOnPage(const WVGDoc& document, const document::Nodes& nodes,
                                    document::EffectKind kind);

/// The last one of the shape.
class DistortionDetails : public EffectDetails<effects::Distortion> {
 public:
  kvtDistortionType kind() const { return kvtDistortionType(int(record().kind) - 1); }

 protected:
  using EffectDetails::EffectDetails;
};

/// The numbers of one kind. Who holds it when the distortion becomes another goes on with those
/// that both have.
template <effects::Distortion::Kind which>
class coVGDistortionOfKind : public DistortionDetails {
 public:
  explicit coVGDistortionOfKind(ComPtr<coVGEffect> effect)
      : DistortionDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  int amplitude() const { return record().amplitude; }
  void setAmplitude(int amplitude);
  double angle() const { return double(record().angle) / angleUnitsPerDegree; }
  void setAngle(double degrees);
  void setFrequency(int frequency);
};

class coVGEffectDistortion : public DistortionDetails {
 public:
  explicit coVGEffectDistortion(ComPtr<coVGEffect> effect)
      : DistortionDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  /// Begins with the usual numbers of that kind.
  void setKind(kvtDistortionType kind);
  /// Where the centre lies on the page now.
  com::X originX() const { return toUnit(origin().x); }
  com::Y originY() const { return toUnit(origin().y); }
  void setOriginX(com::X x);
  void setOriginY(com::Y y);
  /// Onto the middle of the shape.
  void centre();
  template <effects::Distortion::Kind which>
  ComPtr<coVGDistortionOfKind<which>> ofKind() const {
    if (record().kind != which) com::fail(E_NOINTERFACE, texts::automationWrongKind);
    return makeCom<coVGDistortionOfKind<which>>(parent());
  }
  /// Becomes one of that kind, with the numbers of another one.
  template <effects::Distortion::Kind which>
  void setOfKind(ComPtr<coVGDistortionOfKind<which>> other);
  /// Those of components are effects of another type.
  ComPtr<IDispatch> ofComponent() const {
    (void)record();
    com::fail(E_NOINTERFACE, texts::automationWrongKind);
  }

 private:
  Matrix toPage() const;
  RealPoint origin() const { return toPage().map(record().centre); }
  void setOrigin(RealPoint onPage);
};

class coVGEffectEnvelope : public EffectDetails<effects::Envelope> {
 public:
  explicit coVGEffectEnvelope(ComPtr<coVGEffect> effect)
      : EffectDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  void applyPreset(int number);
  void copyFrom(ComPtr<coVGEffectEnvelope> other);
  /// Around it as the outline of another shape runs around that; false when it has no four sides.
  bool createFromShape(ComPtr<coVGShape> shape);
};

class coVGEffectPerspective : public EffectDetails<effects::Perspective> {
 public:
  explicit coVGEffectPerspective(ComPtr<coVGEffect> effect)
      : EffectDetails(type(), std::move(effect)) {}
  static const com::Class& type();

  // Where the upright sides meet, 0, and where the level ones do, 1; on the page.

  template <int direction>
  bool hasPoint() const;
  template <int direction>
  void usePoint(bool on);
  template <int direction>
  com::X x() const;
  template <int direction>
  com::Y y() const;
  template <int direction>
  void setX(com::X x);
  template <int direction>
  void setY(com::Y y);

 private:
  Matrix toPage() const;
  RealPoint point(int direction) const;
  void setPoint(int direction, std::optional<RealPoint> onPage);
};

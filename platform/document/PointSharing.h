// Effects that can have a vanishing point in common with another one.
#pragma once

#include <optional>

#include "document/Effect.h"

namespace document {

class PointSharing {
 public:
  virtual ~PointSharing() = default;
  /// The same effect with the shared point as its own. It keeps that when the other one goes.
  virtual EffectPtr withSharedPoint(const Making& making) const = 0;
  /// The same effect with a point that goes along with the object; null where it does already.
  virtual EffectPtr withPointOnObject(const Making& making) const = 0;
  /// The same effect, so that it can be turned and scaled with its object; null where it can
  /// already.
  virtual EffectPtr readyToTurn(const Making& making) const = 0;
  /// On the page, from the shape to the end of the body that stands in front of it. None where that
  /// is seen in another perspective.
  virtual std::optional<Matrix> toOtherEnd(const Making& making) const = 0;
  /// From the shape to the other end of a body whose sides run side by side.
  virtual RealPoint way() const = 0;
};

/// From a shape to the other end of its body.
inline RealPoint wayOf(const EffectPtr& effect) {
  const auto* const body = dynamic_cast<const PointSharing*>(effect.get());
  return body ? body->way() : RealPoint();
}

/// Whether a body leads another way now, and not only further or less far.
inline bool leadsElsewhere(RealPoint was, RealPoint is) {
  return dot(was, is) < (1 - 1e-6) * length(was) * length(is);
}

/// Hands that keep to an axis without its key miss it by a little.
inline bool leadsAlong(RealPoint way, RealPoint axis) {
  return std::abs(cross(way, axis)) < 0.1 * length(way) * length(axis);
}

}  // namespace document

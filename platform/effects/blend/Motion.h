// How things get from one key frame to the next while their shape stays as it is: they turn, grow
// and move as wholes, and keep their pictures and transparencies.
#pragma once

#include "document/Effect.h"

namespace effects {

/// The way from where something lies to where it will lie.
class Motion {
 public:
  /// `change` is the whole way; turns and sizes are about `centre`, on a drawing plane.
  Motion(const Matrix& change, RealPoint centre, const Matrix& plane);
  /// From 0 to 1.
  Matrix at(double part) const;

 private:
  RealPoint from_, way_;
  Matrix plane_;
  /// Degrees, and what is left when the turn is taken out.
  double turn_ = 0;
  Matrix stretch_;
};

/// How something turns and goes from one key frame to another: about the centre that the user gave
/// it, or its middle.
Motion motionBetween(const document::Version& version, const document::Node& from,
                     const document::Node& to, const Matrix& change);

/// What leads from an object to another that has the same shape, on the page; nothing for others.
std::optional<Matrix> changeBetween(const document::Node& from, const document::Node& to);

/// The same for outlines, which may miss each other by the rounding of their places.
std::optional<Matrix> changeBetween(const geometry::Path& from, const geometry::Path& to);

/// Objects fade from one to the other; null for one that is not clear at all.
std::shared_ptr<const fills::Transparency> transparencyBetween(
    const std::shared_ptr<const fills::Transparency>& from,
    const std::shared_ptr<const fills::Transparency>& to, double part);

/// A part that looks like the object, in its place.
document::Node partLike(const document::Version& version, const document::Node& object);

}  // namespace effects

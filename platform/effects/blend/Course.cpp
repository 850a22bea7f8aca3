#include "effects/blend/Course.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "document/operations/shapes/PagePaths.h"
#include "effects/base/Looks.h"
#include "geometry/Ruler.h"

namespace effects {

using document::LinkRole;
using document::Making;
using document::Node;

namespace {

RealPoint centreOf(const Making& making, LinkRole role) {
  return making.version.box(*making.control(role)).centre();
}

class Course {
 public:
  Course(const Making& making, const Blend& blend)
      : blend_(blend),
        from_(centreOf(making, LinkRole::start)),
        to_(centreOf(making, LinkRole::end)) {
    if (const Node* path = making.control(LinkRole::path)) {
      ruler_.emplace(pathOnPage(making.version, *path));
      start_ = blend.usesFullPath ? 0 : ruler_->nearestDistance(from_);
      end_ = blend.usesFullPath ? ruler_->length() : ruler_->nearestDistance(to_);
    }
  }

  int steps() const {
    if (!ruler_ || !blend_.isSpaced) return blend_.steps;
    return std::clamp(int(std::abs(end_ - start_) / blend_.spacing), 0, Blend::mostSteps);
  }

  /// Brings a shape whose middle lies on the straight way, as far as `shape` says, to its place.
  Matrix at(double shape, double part) const {
    const RealPoint centre = from_ + (to_ - from_) * shape;
    RealPoint place = from_ + (to_ - from_) * part;
    double turn = toDegrees(blend_.angle) * part;
    if (ruler_) {
      const auto on = ruler_->at(start_ + (end_ - start_) * part);
      // Ends that lie beside the path keep their distance from it.
      const RealPoint first = from_ - ruler_->at(start_).point;
      const RealPoint last = to_ - ruler_->at(end_).point;
      place = on.point + (blend_.usesFullPath ? RealPoint{} : first + (last - first) * part);
      if (blend_.turnsWithPath) {
        turn += std::atan2(on.direction.y, on.direction.x) * 180 / std::numbers::pi;
      }
    } else if (blend_.isLoop && blend_.angle != 0) {
      place = onArc(part);
    }
    return then(Matrix::rotation(turn, centre),
                Matrix::translation(place.x - centre.x, place.y - centre.y));
  }

 private:
  /// On the arc over the line between both shapes that turns by the angle.
  RealPoint onArc(double part) const {
    const double angle = std::remainder(toDegrees(blend_.angle), 360) * std::numbers::pi / 180;
    if (std::abs(std::sin(angle / 2)) < 1e-6) return from_ + (to_ - from_) * part;
    const RealPoint half = (to_ - from_) * 0.5;
    const RealPoint centre = from_ + half + RealPoint{-half.y, half.x} * (1 / std::tan(angle / 2));
    return centre +
           Matrix::rotation(angle * part * 180 / std::numbers::pi).mapVector(from_ - centre);
  }

  Blend blend_;
  RealPoint from_, to_;
  std::optional<geometry::Ruler> ruler_;
  double start_ = 0, end_ = 0;
};

}  // namespace

std::vector<Step> stepsOf(const Making& making, const Blend& blend, std::optional<int> count) {
  const Course course(making, blend);
  const int all = count.value_or(course.steps());
  std::vector<Step> steps;
  steps.reserve(std::size_t(all));
  for (int i = 1; i <= all; ++i) {
    const double even = i / (all + 1.0), part = accelerated(even, blend.spacingAcceleration);
    const double shape = blend.acceleratesShapes ? part : even;
    steps.push_back({shape, accelerated(even, blend.colourAcceleration), course.at(shape, part)});
  }
  return steps;
}

}  // namespace effects

#include "effects/blend/Course.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "document/operations/shapes/PagePaths.h"
#include "effects/base/Looks.h"
#include "geometry/Regions.h"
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
    const Node* const path = making.control(LinkRole::path);
    if (!path) return;
    ruler_.emplace(pathOnPage(making.version, *path));
    const double length = ruler_->length();
    isRound_ = length > 0 && ruler_->at(0).point == ruler_->at(length).point;
    turnsLeft_ = !path->path || path->path->isEmpty() || geometry::areaOf(*path->path) >= 0;
    start_ = ruler_->nearestDistance(from_);
    end_ = ruler_->nearestDistance(to_);
    // A step lies as far beside the path as the ends do.
    if (!blend.usesFullPath && blend.startsWithin && !blend.endsWithin) {
      start_ = ruler_->nearestDistance(from_ - (to_ - ruler_->at(end_).point));
    } else if (!blend.usesFullPath && blend.endsWithin && !blend.startsWithin) {
      end_ = ruler_->nearestDistance(to_ - (from_ - ruler_->at(start_).point));
    }
    if (blend.usesFullPath) {
      // Whichever way it was drawn.
      const bool isBackwards = !isRound_ && end_ < start_;
      if (!blend.startsWithin) start_ = isBackwards ? length : 0;
      if (!blend.endsWithin) end_ = isBackwards ? 0 : length;
    } else if (isRound_ && blend.ringTurn == 0 && std::abs(end_ - start_) < 1) {
      end_ = start_ + length;
    }
    if (isRound_ && blend.ringTurn != 0) {
      const int direction = (blend.ringTurn > 0) == turnsLeft_ ? 1 : -1;
      double way = std::fmod(end_ - start_, length) * direction;
      if (way < 1) way += length;
      end_ = start_ + way * direction;
    }
    // Ends that lie beside the path keep their distance from it.
    if (!blend.usesFullPath || blend.startsWithin) first_ = from_ - on(0).point;
    if (!blend.usesFullPath || blend.endsWithin) last_ = to_ - on(1).point;
  }

  int steps() const {
    if (!ruler_ || !blend_.isSpaced) return blend_.steps;
    return std::clamp(int(std::abs(end_ - start_) / blend_.spacing), 0, Blend::mostSteps);
  }

  int ringTurn() const {
    const bool isRing = isRound_ && std::abs(end_ - start_) > ruler_->length() - 1;
    return blend_.ringTurn != 0 ? blend_.ringTurn : !isRing ? 0 : turnsLeft_ ? 1 : -1;
  }

  /// In degrees.
  double turnAt(double part) const {
    const double turn = toDegrees(blend_.firstTurn) + toDegrees(blend_.angle) * part;
    if (!ruler_ || !blend_.turnsWithPath) return turn;
    const RealPoint way = on(part).direction * (end_ < start_ ? -1 : 1);
    return turn + std::atan2(way.y, way.x) * 180 / std::numbers::pi;
  }

  /// Brings a shape whose middle lies on the straight way, as far as `shape` says, to its place.
  Matrix at(double shape, double part) const {
    const RealPoint centre = from_ + (to_ - from_) * shape;
    RealPoint place = from_ + (to_ - from_) * part;
    if (ruler_) {
      place = on(part).point + first_ + (last_ - first_) * part;
    } else if (blend_.isLoop && blend_.angle != 0) {
      place = onArc(part);
    }
    return then(Matrix::rotation(turnAt(part), centre),
                Matrix::translation(place.x - centre.x, place.y - centre.y));
  }

 private:
  geometry::Ruler::Place on(double part) const {
    const double distance = start_ + (end_ - start_) * part, length = ruler_->length();
    if (!isRound_ || (distance >= 0 && distance <= length)) return ruler_->at(distance);
    return ruler_->at(distance < 0 ? distance + length : distance - length);
  }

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
  /// Ends where it begins.
  bool isRound_ = false;
  /// Counter-clockwise as it was drawn, however it is mirrored.
  bool turnsLeft_ = true;
  double start_ = 0, end_ = 0;
  RealPoint first_, last_;
};

}  // namespace

std::vector<Step> stepsOf(const Making& making, const Blend& blend, std::optional<int> count) {
  const Course course(making, blend);
  const int all = count.value_or(course.steps());
  std::vector<Step> steps;
  steps.reserve(std::size_t(all));
  for (int i = 1; i <= all; ++i) {
    const double even = i / (all + 1.0), part = progress(blend, even, blend.spacingAcceleration);
    const double shape = blend.acceleratesShapes ? part : even;
    steps.push_back(
        {shape, progress(blend, even, blend.colourAcceleration), course.at(shape, part)});
  }
  return steps;
}

double progress(const Blend& blend, double part, int acceleration) {
  if (blend.begun == 0) return accelerated(part, acceleration);
  const double before = accelerated(blend.begun, acceleration);
  const double now = accelerated(blend.begun + (1 - blend.begun) * part, acceleration);
  return before < 1 ? (now - before) / (1 - before) : part;
}

int ringTurnOf(const Making& making, const Blend& blend) {
  return making.control(LinkRole::path) ? Course(making, blend).ringTurn() : 0;
}

std::pair<double, double> turnsOfEnds(const Making& making, const Blend& blend) {
  if (!blend.startsWithin && !blend.endsWithin) return {};
  const Course course(making, blend);
  return {blend.startsWithin ? course.turnAt(0) : 0, blend.endsWithin ? course.turnAt(1) : 0};
}

}  // namespace effects

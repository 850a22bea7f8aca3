#include "effects/blend/Course.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "document/DocumentData.h"
#include "document/MeasuringPlane.h"
#include "document/SharedPlane.h"
#include "document/operations/shapes/PagePaths.h"
#include "effects/base/Looks.h"
#include "effects/blend/Pairs.h"
#include "geometry/Regions.h"

namespace effects {

using document::LinkRole;
using document::Making;
using document::Node;

namespace {

RealPoint middleOf(const Making& making, LinkRole role, const Blend::Half::End& end) {
  const Node& node = *making.control(role);
  return making.version.box(node).centre() + node.transformation.mapVector(end.middle);
}

/// Whether one of both ends covers the middle of the other: still so when one of them has become
/// larger, or all of the drawing.
bool areOverEachOther(const Making& making) {
  const Rect from = making.version.box(*making.control(LinkRole::start)),
             to = making.version.box(*making.control(LinkRole::end));
  return from.contains(rounded(to.centre())) || to.contains(rounded(from.centre()));
}

/// The drawing plane on which steps turn: that of the shapes.
Matrix planeOfTurns(const Making& making, const Blend& blend) {
  if (blend.angle == 0 && blend.half.firstTurn == 0 && !blend.turnsWithPath) return {};
  for (const LinkRole role : {LinkRole::start, LinkRole::end}) {
    const EDrawingPlane plane =
        planeOfAll(making.version, {making.control(role)->id}, EDrawingPlane::flat);
    if (plane != EDrawingPlane::flat) return making.version.data().drawingProfile.matrixOf(plane);
  }
  return {};
}

class Course {
 public:
  Course(const Making& making, const Blend& blend)
      : blend_(blend),
        plane_(planeOfTurns(making, blend)),
        from_(middleOf(making, LinkRole::start, blend.half.start)),
        to_(middleOf(making, LinkRole::end, blend.half.end)) {
    const Node* const path = making.control(LinkRole::path);
    if (!path) return;
    ruler_ = rulerAlong(making.version, *path);
    const double length = ruler_->length();
    isRound_ = isRing(*ruler_);
    turnsLeft_ = !path->path || geometry::areaOf(*path->path) >= 0;
    toPage_ = path->transformation;
    const Blend::Half& half = blend.half;
    const bool isFull = blend.usesFullPath;
    start_ = placeOf(from_, isFull || half.start.isWithin ? half.start.beside : RealPoint());
    end_ = placeOf(to_, isFull || half.end.isWithin ? half.end.beside : RealPoint());
    const bool isHalf = half.start.isWithin || half.end.isWithin;
    // From frame to frame of an animation, objects go short ways on a ring.
    const bool isNear = isRound_ && !isHalf && !framesBetween(making, 1) &&
                        std::abs(std::remainder(end_ - start_, length)) < length / 4 &&
                        areOverEachOther(making);
    const bool isMeeting = isNear || (isRound_ && std::abs(end_ - start_) < 1);
    // A ring whose ends lie in one place begins there.
    if (isFull && !isMeeting && !(isRound_ && isHalf)) {
      // Whichever way it was drawn.
      const bool isBackwards = !isRound_ && end_ < start_;
      if (!half.start.isWithin) start_ = isBackwards ? length : 0;
      if (!half.end.isWithin) end_ = isBackwards ? 0 : length;
    } else if (isMeeting && half.ringTurn == 0) {
      end_ = start_ + length + std::remainder(end_ - start_, length);
      goesRound_ = true;
    }
    if (isRound_ && half.ringTurn != 0) {
      const int direction = (half.ringTurn > 0) == turnsLeft_ ? 1 : -1;
      double way = std::fmod(end_ - start_, length) * direction;
      if (way < 0) way += length;
      if (way < 1 || (isMeeting && way < length / 2)) way += length;
      end_ = start_ + way * direction;
    }
    // Ends that lie beside the path keep their distance from it.
    if (!isFull || half.start.isWithin) first_ = from_ - on(0).point;
    if (!isFull || half.end.isWithin) last_ = to_ - on(1).point;
  }

  int steps() const {
    if (!ruler_ || !blend_.isSpaced) return blend_.steps;
    return std::clamp(int(std::abs(end_ - start_) / blend_.spacing), 0, Blend::mostSteps);
  }

  /// As if it were a half already, for the halves that it is split into.
  Blend::Half half() const {
    Blend::Half half = blend_.half;
    const bool isRing = isRound_ && std::abs(end_ - start_) > ruler_->length() - 1;
    if ((isRing || goesRound_) && half.ringTurn == 0) half.ringTurn = turnsLeft_ ? 1 : -1;
    half.start.beside = beside(0, from_);
    half.end.beside = beside(1, to_);
    return half;
  }

  /// The step that has come so far, as an end of both halves.
  Blend::Half::End endAt(double part, const Making& making, const Node& step) const {
    const RealPoint middle = middleAt(part), way = middle - making.version.box(step).centre();
    return {true, step.transformation.inverted().mapVector(way), beside(part, middle)};
  }

  /// Of the steps that have come so far.
  RealPoint middleAt(double part) const {
    if (ruler_) return on(part).point + first_ + (last_ - first_) * part;
    if (blend_.isLoop && blend_.angle != 0) return onArc(part);
    return from_ + (to_ - from_) * part;
  }

  /// In degrees.
  double turnAt(double part) const {
    const double turn = toDegrees(blend_.half.firstTurn) + toDegrees(blend_.angle) * part;
    if (!ruler_ || !blend_.turnsWithPath) return turn;
    const auto directionOf = [this](RealPoint way) {
      const RealPoint flat = plane_.inverted().mapVector(way);
      return std::atan2(flat.y, flat.x) * 180 / std::numbers::pi;
    };
    const RealPoint way = on(part).direction * (end_ < start_ ? -1 : 1);
    const Matrix standing = Matrix::rotation(toDegrees(blend_.pathTurn));
    return turn + directionOf(way) - directionOf(standing.mapVector({1, 0}));
  }
  Matrix turned(double degrees, RealPoint centre) const {
    const Matrix toFlat = plane_.inverted();
    return then(then(toFlat, Matrix::rotation(degrees, toFlat.map(centre))), plane_);
  }

  /// Brings a shape whose middle lies on the straight way, as far as `shape` says, to its place.
  Matrix at(double shape, double part) const {
    const RealPoint centre = from_ + (to_ - from_) * shape;
    const RealPoint place = middleAt(part);
    return then(turned(turnAt(part), centre),
                Matrix::translation(place.x - centre.x, place.y - centre.y));
  }

 private:
  double placeOf(RealPoint end, RealPoint beside) const {
    return ruler_->nearestDistance(end - toPage_.mapVector(beside));
  }

  /// From where the path has come so far, in its own coordinates.
  RealPoint beside(double part, RealPoint middle) const {
    return ruler_ ? toPage_.inverted().mapVector(middle - on(part).point) : RealPoint();
  }

  geometry::Ruler::Place on(double part) const {
    const double distance = start_ + (end_ - start_) * part, length = ruler_->length();
    if (!isRound_ || (distance >= 0 && distance <= length)) return ruler_->at(distance);
    return ruler_->at(distance < 0 ? distance + length : distance - length);
  }

  /// On the arc over the line between both shapes that turns by the angle.
  RealPoint onArc(double part) const {
    const double angle = std::remainder(toDegrees(blend_.angle), 360) * std::numbers::pi / 180;
    if (std::abs(std::sin(angle / 2)) < 1e-6) return from_ + (to_ - from_) * part;
    const RealPoint half = plane_.inverted().mapVector(to_ - from_) * 0.5;
    const RealPoint toCentre = half + RealPoint{-half.y, half.x} * (1 / std::tan(angle / 2));
    return turned(angle * part * 180 / std::numbers::pi, from_ + plane_.mapVector(toCentre))
        .map(from_);
  }

  Blend blend_;
  Matrix plane_;
  RealPoint from_, to_;
  std::optional<geometry::Ruler> ruler_;
  /// From the path's own coordinates.
  Matrix toPage_;
  /// Ends where it begins.
  bool isRound_ = false;
  /// All the way, as its ends meet.
  bool goesRound_ = false;
  /// Counter-clockwise as it was drawn, however it is mirrored.
  bool turnsLeft_ = true;
  double start_ = 0, end_ = 0;
  RealPoint first_, last_;
};

}  // namespace

geometry::Ruler rulerAlong(const document::Version& version, const Node& path) {
  const std::optional<Matrix> plane = planeUnder(path, version.data().drawingProfile);
  return geometry::Ruler(pathOnPage(version, path), plane ? plane->inverted() : Matrix());
}

bool isRing(const geometry::Ruler& path) {
  const double whole = path.length();
  return whole > 1 && length(path.at(whole).point - path.at(0).point) < 1;
}

RealPoint wayAlong(const geometry::Ruler& before, const geometry::Ruler& now, RealPoint place) {
  const double whole = before.length(), along = before.nearestDistance(place);
  if (whole < 1 || now.length() < 1) return {};
  const RealPoint foot = before.at(along).point;
  const auto isThere = [&](double distance) { return length(now.at(distance).point - foot) < 2; };
  const bool isEnd = !isRing(before) && (along < 1 || along > whole - 1);
  if (isEnd ? isThere(0) || isThere(now.length()) : isThere(now.nearestDistance(foot))) return {};
  return now.at(along / whole * now.length()).point - foot;
}

std::vector<Step> stepsOf(const Making& making, const Blend& blend, std::optional<int> count) {
  const Course course(making, blend);
  const int all = count.value_or(course.steps());
  std::vector<Step> steps;
  steps.reserve(std::size_t(all));
  for (int i = 1; i <= all; ++i) {
    const double even = i / (all + 1.0), part = progress(blend, even, blend.spacingAcceleration);
    const double shape = blend.acceleratesShapes ? part : even;
    steps.push_back(
        {shape, progress(blend, even, blend.colourAcceleration), course.at(shape, part), even});
  }
  return steps;
}

double progress(const Blend& blend, double part, int acceleration) {
  if (blend.half.begun == 0) return accelerated(part, acceleration);
  const double before = accelerated(blend.half.begun, acceleration);
  const double now = accelerated(blend.half.begun + (1 - blend.half.begun) * part, acceleration);
  return before < 1 ? (now - before) / (1 - before) : part;
}

std::pair<Blend, Blend> halvesAt(const Making& making, const Blend& blend, const Node& step,
                                 int before, int after) {
  Blend first = blend, second = blend;
  first.steps = before;
  second.steps = after;
  first.startNode = first.endNode = second.startNode = second.endNode = 0;
  // The length of a part tells the number of its steps only where they are even.
  first.isSpaced = second.isSpaced = blend.isSpaced && blend.spacingAcceleration == 0;
  const double even = (before + 1.0) / (before + after + 2);
  const double part = progress(blend, even, blend.spacingAcceleration);
  first.angle = Angle(std::lround(blend.angle * part));
  second.angle = blend.angle - first.angle;

  const Course course(making, blend);
  first.half = second.half = course.half();
  first.half.end = second.half.start = course.endAt(part, making, step);
  second.half.firstTurn = toUnit(double(blend.half.firstTurn) + first.angle);
  second.half.begun = blend.half.begun + (1 - blend.half.begun) * even;
  first.half.begun = blend.half.begun / second.half.begun;
  return {first, second};
}

std::pair<Matrix, Matrix> turnsBack(const Making& making, const Blend& blend) {
  const Blend::Half& half = blend.half;
  if (!half.start.isWithin && !half.end.isWithin) return {};
  const Course course(making, blend);
  const auto back = [&](double part, LinkRole role, const Blend::Half::End& end) {
    const double turn = end.isWithin ? course.turnAt(part) : 0;
    return turn == 0 ? Matrix() : course.turned(-turn, middleOf(making, role, end));
  };
  return {back(0, LinkRole::start, half.start), back(1, LinkRole::end, half.end)};
}

}  // namespace effects

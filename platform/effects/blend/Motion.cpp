#include "effects/blend/Motion.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "document/SharedPlane.h"
#include "document/TextFrames.h"
#include "document/operations/shapes/PagePaths.h"
#include "effects/base/Looks.h"
#include "fills/Fill.h"
#include "fills/Lens.h"
#include "text/Layout.h"

namespace effects {

using document::Node;

Motion::Motion(const Matrix& change, RealPoint centre, const Matrix& plane)
    : from_(centre), way_(change.map(centre) - centre), plane_(plane) {
  const Matrix there =
      then(plane, then({change.a, change.b, 0, change.d, change.e, 0}, plane.inverted()));
  turn_ = std::atan2(there.d, there.a) * 180 / std::numbers::pi;
  // What is mirrored from left to right turns over like a page, and not about its middle as well.
  const bool isMirrored = there.a * there.e < there.b * there.d;
  if (isMirrored && std::abs(turn_) > 90) turn_ -= std::copysign(180, turn_);
  stretch_ = then(there, Matrix::rotation(-turn_));
}

Matrix Motion::at(double part) const {
  const auto between = [part](double from, double to) { return from + (to - from) * part; };
  const Matrix stretch{between(1, stretch_.a), between(0, stretch_.b), 0,
                       between(0, stretch_.d), between(1, stretch_.e), 0};
  const RealPoint place = from_ + way_ * part;
  const Matrix turned =
      then(plane_.inverted(), then(then(stretch, Matrix::rotation(turn_ * part)), plane_));
  return then(then(Matrix::translation(-from_.x, -from_.y), turned),
              Matrix::translation(place.x, place.y));
}

namespace {

template <class Value>
bool isSame(const std::shared_ptr<const Value>& a, const std::shared_ptr<const Value>& b) {
  return a == b || (a && b && *a == *b);
}

RealPoint centreOfTurn(const document::Version& version, const Node& from, const Node& to,
                       const Matrix& change) {
  const auto centreOf = [](const Node& node) {
    return node.details ? node.details->centre : std::nullopt;
  };
  if (const auto centre = centreOf(to); centre && &to != &from && change.isInvertible())
    return change.inverted().map(RealPoint(*centre));
  if (const auto centre = centreOf(from)) return RealPoint(*centre);
  return version.box(from).centre();
}

}  // namespace

Motion motionBetween(const document::Version& version, const Node& from, const Node& to,
                     const Matrix& change) {
  return {change, centreOfTurn(version, from, to, change),
          document::planeOfTurn(version, from.id, change).matrix()};
}

std::optional<Matrix> changeBetween(const Node& from, const Node& to) {
  if (from.pathType != to.pathType || !from.transformation.isInvertible()) return std::nullopt;
  if (isText(from) != isText(to)) return std::nullopt;
  if (isText(from)) {
    if (from.details->layout->story() != to.details->layout->story() ||
        from.details->frame != to.details->frame || from.details->bends || to.details->bends)
      return std::nullopt;
  } else if (!isSame(from.path, to.path)) {
    return std::nullopt;
  }
  const auto imageOf = [](const Node& node) {
    return node.details ? node.details->image : nullptr;
  };
  if (imageOf(from) != imageOf(to)) return std::nullopt;
  return then(from.transformation.inverted(), to.transformation);
}

std::optional<Matrix> changeBetween(const geometry::Path& from, const geometry::Path& to) {
  if (from.isEmpty() || from.types != to.types) return std::nullopt;
  // Three points that lie far apart tell it.
  const RealPoint first = from.points.front();
  const auto farthest = [&](auto distance) {
    return std::size_t(std::ranges::max_element(from.points, {}, distance) - from.points.begin());
  };
  const std::size_t one = farthest([&](RealPoint p) { return length(p - first); });
  const RealPoint side = from.points[one] - first;
  const std::size_t other = farthest([&](RealPoint p) { return std::abs(cross(side, p - first)); });
  const auto frameOf = [&](const geometry::Path& path) {
    const RealPoint corner = path.points.front();
    const RealPoint x = path.points[one] - corner, y = path.points[other] - corner;
    return Matrix{x.x, y.x, corner.x, x.y, y.y, corner.y};
  };
  if (!frameOf(from).isInvertible()) return std::nullopt;
  const Matrix change = then(frameOf(from).inverted(), frameOf(to));
  const double rounding = 2 * (1 + change.meanScale());
  for (std::size_t i = 0; i < from.points.size(); ++i) {
    const RealPoint place = from.points[i];
    if (length(change.map(place) - to.points[i]) > rounding) return std::nullopt;
  }
  return change;
}

std::shared_ptr<const fills::Transparency> transparencyBetween(
    const std::shared_ptr<const fills::Transparency>& from,
    const std::shared_ptr<const fills::Transparency>& to, double part) {
  if (isSame(from, to)) return from;
  const auto isEven = [](const auto& each) {
    return !each || !each->levels || each->levels->colours().size() == 1;
  };
  const auto rateOf = [](const auto& each) { return each ? each->start : 0; };
  fills::Transparency clear = from ? *from : *to;
  if (isEven(from) && isEven(to)) {
    clear.start = rateOf(from) + (rateOf(to) - rateOf(from)) * part;
  } else {
    const auto levelsOf = [&](const auto& each) {
      const int covering = int(std::lround((100 - rateOf(each)) * 2.55));
      return isEven(each) ? std::make_shared<const fills::Fill>(colour::Colour::grey(covering))
                          : each->levels;
    };
    const Looks first{levelsOf(from), {}}, last{levelsOf(to), {}};
    clear.levels = between(first, last, part, fills::FountainBlend::straight).fill;
    // Patterns and textures have levels of their own.
    if (clear.levels == first.fill || clear.levels == last.fill) return part < 0.5 ? from : to;
  }
  return std::make_shared<const fills::Transparency>(std::move(clear));
}

Node partLike(const document::Version& version, const Node& object) {
  if (isText(object)) return document::effectPart(pathOnPage(version, object));
  Node part;
  part.pathType = object.pathType == document::PathType::bitmap ? document::PathType::bitmap
                                                                : document::PathType::curve;
  part.flags.isLockedByProgram = true;
  part.path = object.path;
  part.transformation = object.transformation;
  return part;
}

}  // namespace effects

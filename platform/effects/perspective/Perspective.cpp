#include "effects/perspective/Perspective.h"

#include <algorithm>

#include "document/Log.h"
#include "document/Reach.h"
#include "document/TransactionRow.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Warps.h"
#include "names/texts/operations.h"

namespace effects {

using document::EffectKind;

namespace {

std::array<RealPoint, 4> real(const std::array<Point, 4>& corners) {
  return {corners[0], corners[1], corners[2], corners[3]};
}

bool isFar(RealPoint point) {
  return std::max(std::abs(point.x), std::abs(point.y)) > Perspective::farthest;
}

/// Where the ray from one point through another meets a second ray.
std::optional<RealPoint> meeting(RealPoint a, RealPoint throughA, RealPoint b, RealPoint throughB) {
  const RealPoint first = throughA - a, second = throughB - b;
  const double turn = cross(first, second);
  if (turn == 0) return std::nullopt;
  const double way = cross(b - a, second) / turn;
  if (way < 0 || cross(b - a, first) / turn < 0) return std::nullopt;
  return a + first * way;
}

/// The sides that run in a direction: their corners begin at the same end.
constexpr int sides[2][4] = {{0, 1, 3, 2}, {0, 3, 1, 2}};

}  // namespace

Perspective Perspective::of(const Rect& box) {
  return {box,
          {{{box.left, box.bottom},
            {box.left, box.top},
            {box.right, box.top},
            {box.right, box.bottom}}}};
}

Perspective Perspective::towards(const Rect& box, std::optional<RealPoint> upright,
                                 std::optional<RealPoint> level) {
  for (auto* point : {&upright, &level})
    if (*point && isFar(**point)) point->reset();
  const Perspective flat = of(box);
  Perspective seen = flat;
  if (upright && level) {
    // Clockwise from the bottom left: a corner, its upright neighbour and its level one.
    const bool isRight = level->x < box.centre().x, isTop = upright->y < box.centre().y;
    const auto place = [](bool right, bool top) { return right ? (top ? 2 : 3) : (top ? 1 : 0); };
    const int stays = place(isRight, isTop), above = place(isRight, !isTop),
              beside = place(!isRight, isTop);
    const RealPoint corner = flat.corners[stays], up = flat.corners[above],
                    across = flat.corners[beside];
    const auto newUp = meeting(*level, up, *upright, corner);
    const auto newAcross = meeting(*level, corner, *upright, across);
    const auto opposite = meeting(*level, up, *upright, across);
    if (!newUp || !newAcross || !opposite) return flat;
    seen.corners[above] = rounded(*newUp);
    seen.corners[beside] = rounded(*newAcross);
    seen.corners[place(!isRight, !isTop)] = rounded(*opposite);
  } else if (upright || level) {
    // The side that lies nearer to the point shrinks.
    const int direction = upright ? 0 : 1;
    const RealPoint point = upright ? *upright : *level;
    const double at = upright ? point.y : point.x;
    const double low = upright ? box.bottom : box.left, high = upright ? box.top : box.right;
    const int* side = sides[direction];
    for (int i = 0; i < 2; ++i) {
      const int lower = side[2 * i], upper = side[2 * i + 1];
      const RealPoint from = flat.corners[at > high ? lower : upper];
      const double part = (high - low) / (at > high ? at - low : high - at);
      if (at < low || at > high)
        seen.corners[at > high ? upper : lower] = rounded(from + (point - from) * part);
    }
  }
  return seen.isPossible() ? seen : flat;
}

bool Perspective::isPossible() const {
  return box.width() > 0 && box.height() > 0 && geometry::isConvex(real(corners));
}

std::optional<RealPoint> Perspective::vanishingPoint(int direction) const {
  const int* side = sides[direction];
  const RealPoint a = corners[side[0]], b = corners[side[2]];
  const RealPoint first = RealPoint(corners[side[1]]) - a;
  const RealPoint second = RealPoint(corners[side[3]]) - b;
  const double turn = cross(first, second);
  if (std::abs(turn) < 1e-9 * length(first) * length(second)) return std::nullopt;
  const RealPoint point = a + first * (cross(b - a, second) / turn);
  if (isFar(point)) return std::nullopt;
  return point;
}

Perspective Perspective::withVanishingPoint(int direction, RealPoint point) const {
  const int* side = sides[direction];
  Perspective moved = *this;
  const RealPoint near[2] = {corners[side[0]], corners[side[2]]};
  const RealPoint far[2] = {corners[side[1]], corners[side[3]]};
  const bool keepsFirst =
      length(near[0] + near[1] - point * 2) > length(far[0] + far[1] - point * 2);
  for (int i = 0; i < 2; ++i) {
    const RealPoint from = keepsFirst ? near[i] : far[i];
    const double size = length(far[i] - near[i]), way = length(point - from);
    if (way < 1) return *this;
    // It keeps its length, but does not reach the point.
    const RealPoint end = from + (point - from) * std::min(size / way, 0.9);
    moved.corners[side[2 * i + (keepsFirst ? 1 : 0)]] = rounded(end);
  }
  return moved;
}

Perspective Perspective::fitted(const Rect& other) const {
  if (other == box) return *this;
  const double x = double(other.width()) / std::max<double>(1, double(box.width()));
  const double y = double(other.height()) / std::max<double>(1, double(box.height()));
  const Matrix fit{x, 0, other.left - box.left * x, 0, y, other.bottom - box.bottom * y};
  Perspective fitted{other, corners};
  for (Point& corner : fitted.corners) corner = fit.map(corner);
  return fitted;
}

void takeOver(Perspective& own, const Perspective& shown, const Perspective& wanted) {
  if (shown != wanted) own = wanted.fitted(own.box);
}

Perspective bounded(Perspective perspective) {
  const auto within = [](std::int32_t& number) {
    number = std::clamp(number, -std::int32_t(Perspective::farthest),
                        std::int32_t(Perspective::farthest));
  };
  for (Point& corner : perspective.corners) {
    within(corner.x);
    within(corner.y);
  }
  return perspective.isPossible() ? perspective
                                  : Perspective::of(Rect::between({0, 0}, {1000, 1000}));
}

geometry::Path PerspectiveEffect::bend(const geometry::Path& path, double tolerance) const {
  return warped(path, geometry::Projection::onto(record().box, real(record().corners)), tolerance);
}

std::optional<Perspective> perspectiveOf(const document::Version& version,
                                         const document::Node& node) {
  for (const document::NodeId id : objectsMeant(version, {node.id}, {})) {
    const document::Bend* bend = lastBend(*version.find(id), EffectKind::perspective);
    const auto* effect =
        bend ? dynamic_cast<const PerspectiveEffect*>(bend->effect.get()) : nullptr;
    if (effect) return effect->record();
  }
  return std::nullopt;
}

namespace {

Result setPerspective(document::Work& work, IDrawPerspectiveData& data) {
  using namespace document::operations;
  IDrawPerspectiveData framed = data;
  if (data.isNew) {
    const std::vector<document::NodeId> objects = bendable(work.version(), work.nodes);
    framed.each = Each<Perspective>::alike(Perspective::of(boxAround(work.version(), objects)));
  }
  return changeBendOf<PerspectiveEffect>(work, framed, texts::operationNoSuchPerspective);
}

Result clearPerspective(document::Work& work) {
  return document::operations::clearBend(work, EffectKind::perspective);
}

}  // namespace
}  // namespace effects

Result LogPerspectiveAdd(const document::Subject& objects) {
  IDrawPerspectiveData data{.isNew = true};
  return document::log(objects, document::Operation::perspective, data);
}

Result LogPerspectiveEdit(const document::Subject& objects, const Each<effects::Perspective>& each,
                          double tolerance) {
  IDrawPerspectiveData data{.each = each, .tolerance = tolerance};
  return document::log(objects, document::Operation::perspective, data);
}

Result LogPerspectiveClear(const document::Subject& objects) {
  return document::log(objects, document::Operation::clearPerspective);
}

void InitializePerspectiveEffect() {
  using namespace document;
  registerEffect<effects::PerspectiveEffect>();
  provide<&effects::setPerspective>(Operation::perspective, onObjects, once, Partners::controls);
  provide<&effects::clearPerspective>(Operation::clearPerspective, onObjects, repeatable,
                                      Partners::controls);
}

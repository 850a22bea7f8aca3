/*
 * Keeps a moved point to an axis, a distance, a direction or whole steps of angle while keys are
 * held. Constrain takes the first entry that matches, starts it when the entry or the starting
 * point has changed, and rounds what its apply gives; way tells the direction without starting
 * anything. Many measurements are made flat, by undoing the plane's matrix, and then mapped back
 * onto the page. The other functions choose the plane on which a way is measured and end a way on
 * the grid.
 */
#include "tools/base/Constraints.h"

#include <algorithm>
#include <numbers>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/DocumentData.h"
#include "document/snapping/SnapPreferences.h"
#include "tools/base/Creation.h"
#include "windows/Keys.h"

namespace tools {

namespace {

/// To the nearest place on a line.
RealPoint onLine(RealPoint from, RealPoint way, RealPoint to) {
  // A way without length gives no line, and dividing by its size would fail, so the place itself
  // comes back. Otherwise this is the foot of the perpendicular: from the origin along (1, 1), the
  // place (4, 0) goes to (2, 2).
  const double size = dot(way, way);
  return size == 0 ? to : from + way * (dot(to - from, way) / size);
}

/// To the place on a way that is level with the pointer on the drawing plane.
RealPoint levelOn(RealPoint from, RealPoint way, const Pointer& to) {
  const Matrix flat = to.plane.inverted();
  return from +
         to.plane.mapVector(onLine({}, flat.mapVector(way), flat.mapVector(to.exact - from)));
}

/// Along an axis of the drawing's projection, on whichever plane one draws.
template <int key, std::size_t axis>
class CConstraintProjectedAxis : public CConstraint {
  bool matches(const Pointer&) const override { return isKeyDown(key); }
  std::optional<RealPoint> way(RealPoint, const Pointer& to) const override {
    return to.axes[axis];
  }
  RealPoint apply(RealPoint from, const Pointer& to) const override {
    return alongAxis(from, to.axes[axis], to);
  }
};

/// As far from where it began as it was, measured on the drawing plane.
class CConstraintCircular : public CConstraint {
  bool matches(const Pointer&) const override { return isKeyDown('C'); }
  void start(RealPoint from, RealPoint to) override { way_ = to - from; }
  RealPoint apply(RealPoint from, const Pointer& to) const override {
    const Matrix flat = to.plane.inverted();
    const RealPoint way = flat.mapVector(to.exact - from);
    const double size = length(way);
    // A pointer on the starting point gives no direction, so the point stays where it was when
    // this began to count. Otherwise a flat way of (30, 40) keeps the distance 50, and a pointer
    // at (0, 10) leads to (0, 50).
    if (size == 0) return from + way_;
    return from + to.plane.mapVector(way * (length(flat.mapVector(way_)) / size));
  }

  RealPoint way_;
};

/// In the direction in which it was.
class CConstraintSegment : public CConstraint {
  bool matches(const Pointer&) const override { return isKeyDown('D'); }
  void start(RealPoint from, RealPoint to) override { from_ = from, way_ = to - from; }
  std::optional<RealPoint> way(RealPoint from, const Pointer&) const override {
    // A way kept from another starting point doesn't hold here, and one of zero has no direction.
    const bool hasBegun = from == from_ && way_ != RealPoint();
    return hasBegun ? std::optional(way_) : std::nullopt;
  }
  RealPoint apply(RealPoint from, const Pointer& to) const override {
    return levelOn(from, way_, to);
  }

  RealPoint from_;
  RealPoint way_;
};

/// The direction at a whole step, on the drawing plane, that leads nearest to the pointer.
RealPoint wayInSteps(RealPoint from, const Pointer& to) {
  const double step = constrainDegrees() * std::numbers::pi / 180;
  const RealPoint way = to.plane.inverted().mapVector(RealPoint(to.place) - from);
  // With steps of 15 degrees, a pointer at 50 degrees is 3.33 steps round, which gives 3, or 45
  // degrees.
  const double angle = std::round(std::atan2(way.y, way.x) / step) * step;
  return to.plane.mapVector({std::cos(angle), std::sin(angle)});
}

/// At angles that are whole steps on the drawing plane.
class CConstraintSnowFlake : public CConstraint {
  bool matches(const Pointer& to) const override { return to.constrains(); }
  std::optional<RealPoint> way(RealPoint from, const Pointer& to) const override {
    return wayInSteps(from, to);
  }
  RealPoint apply(RealPoint from, const Pointer& to) const override {
    return levelOn(from, wayInSteps(from, to), to);
  }
};

// Must match the letters that constraints() registers; the key for steps isn't among them.
constexpr int letters[] = {'X', 'Y', 'Z', 'C', 'D'};

/// That leads out of a drawing plane, and another plane that holds it.
struct Axis {
  int key;
  EDrawingPlane across, along;
};
constexpr Axis axes[] = {{'X', EDrawingPlane::zy, EDrawingPlane::xy},
                         {'Y', EDrawingPlane::xz, EDrawingPlane::xy},
                         {'Z', EDrawingPlane::xy, EDrawingPlane::zy}};

/// None for the page.
const Axis* axisAcross(EDrawingPlane plane) {
  const Axis* const axis = std::ranges::find(axes, plane, &Axis::across);
  return axis == std::end(axes) ? nullptr : axis;
}

}  // namespace

void CConstraintManager::AddEntry(std::unique_ptr<CConstraint> constraint) {
  entries_.push_back(std::move(constraint));
}

void CConstraintManager::Clear() {
  entries_.clear();
  // It points to one of the entries, so it must not outlive them.
  current_ = nullptr;
}

CConstraint* CConstraintManager::held(const Pointer& to) const {
  const auto chosen =
      std::ranges::find_if(entries_, [&](const auto& entry) { return entry->matches(to); });
  return chosen == entries_.end() ? nullptr : chosen->get();
}

Point CConstraintManager::Constrain(Point from, const Pointer& to) {
  CConstraint* const chosen = held(to);
  // Started once, not at each move, or the kept distance and direction would follow the pointer. A
  // call with no keys held sets current_ to null, so that the next hold starts afresh.
  if (chosen && (current_ != chosen || from_ != from)) chosen->start(from, to.exact);
  current_ = chosen;
  from_ = from;
  return chosen ? rounded(chosen->apply(from, to)) : to.place;
}

std::optional<RealPoint> CConstraintManager::way(RealPoint from, const Pointer& to) const {
  const CConstraint* const chosen = held(to);
  // Rounded because Constrain starts its entries from a whole Point, and CConstraintSegment
  // compares that for equality.
  return chosen ? chosen->way(RealPoint(rounded(from)), to) : std::nullopt;
}

CConstraintManager& constraints() {
  static CConstraintManager manager = [] {
    CConstraintManager all;
    // The order decides when several keys are held: C goes before X, and each letter before the
    // steps.
    all.AddEntry(std::make_unique<CConstraintCircular>());
    all.AddEntry(std::make_unique<CConstraintProjectedAxis<'X', 0>>());
    all.AddEntry(std::make_unique<CConstraintProjectedAxis<'Y', 1>>());
    all.AddEntry(std::make_unique<CConstraintProjectedAxis<'Z', 2>>());
    all.AddEntry(std::make_unique<CConstraintSegment>());
    all.AddEntry(std::make_unique<CConstraintSnowFlake>());
    return all;
  }();
  return manager;
}

RealPoint alongAxis(RealPoint from, RealPoint way, const Pointer& to) {
  const RealPoint flat = to.plane.inverted().mapVector(way);
  // Along a side of the plane, one flat coordinate is next to nothing: less than a millionth of
  // the length.
  const bool isOnPlane = std::min(std::abs(flat.x), std::abs(flat.y)) < 1e-6 * length(flat);
  return isOnPlane ? levelOn(from, way, to) : onLine(from, way, to.exact);
}

bool isConstraintKey(int key) {
  return std::ranges::count(letters, key) > 0;
}

bool isConstraintKeyDown() {
  return std::ranges::any_of(letters, &isKeyDown);
}

Matrix planeOutOf(EDrawingPlane plane, const CZozivorView& view) {
  const Axis* const axis = axisAcross(plane);
  return view.GetDocument()->version().data().drawingProfile.matrixOf(axis ? axis->along : plane);
}

Matrix planeOfWay(const CZozivorView& view) {
  const Axis* const axis = axisAcross(view.activePlane());
  // On xy a held Z gives zy, since Z leads out of xy; a held X or Y leaves the drawing plane as it
  // is.
  return axis && isKeyDown(axis->key) ? planeOutOf(axis->across, view) : view.drawingPlane();
}

std::optional<Matrix> planeOfHeldAxis(const CZozivorView& view) {
  const Axis* const held =
      std::ranges::find_if(axes, [](const Axis& axis) { return isKeyDown(axis.key); });
  if (held == std::end(axes)) return std::nullopt;
  return view.GetDocument()->version().data().drawingProfile.matrixOf(held->along);
}

RealPoint onGridAlong(const MeasuredWay& held, const CZozivorView& view, RealPoint from,
                      RealPoint place, RealPoint hand) {
  const auto& [way, plane] = held;
  const RealPoint step = document::gridStepOf(view.GetDocument()->version().preferences());
  // Off the drawing plane a grid is laid from the starting point instead, so that whole steps
  // count from there.
  if (plane != view.drawingPlane()) place = document::DocumentGrid{from, step}.nearest(hand, plane);
  const Matrix flat = plane.inverted();
  const RealPoint along = flat.mapVector(way), crossing = flat.mapVector(place - from);
  const double least = 1e-6 * length(along);
  if (std::abs(along.x) <= least || std::abs(along.y) <= least)
    return from + plane.mapVector(onLine({}, along, crossing));
  const double wanted = dot(flat.mapVector(hand - from), along) / dot(along, along);
  // Gives the end on a grid line as a multiple of the way, as wanted is. With along (3, 4), steps
  // of 10, and hand and place both at (20, 30), wanted is 7.2; the line at x 20 gives 6.67 and
  // that at y 30 gives 7.5. The latter is nearer, so the way ends at (22.5, 30).
  const auto endOn = [&](double RealPoint::*part) {
    const double missed = along.*part * wanted - crossing.*part;
    return (crossing.*part + std::round(missed / step.*part) * step.*part) / along.*part;
  };
  const double ends[] = {endOn(&RealPoint::x), endOn(&RealPoint::y)};
  return from + plane.mapVector(along * *std::ranges::min_element(ends, {}, [&](double end) {
                                  return std::abs(end - wanted);
                                }));
}

}  // namespace tools

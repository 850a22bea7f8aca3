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
  const double size = dot(way, way);
  return size == 0 ? to : from + way * (dot(to - from, way) / size);
}

/// Along an axis of the drawing's projection, on whichever plane one draws.
template <int key, std::size_t axis>
class CConstraintProjectedAxis : public CConstraint {
  bool matches(const Pointer&) const override { return isKeyDown(key); }
  RealPoint apply(RealPoint from, const Pointer& to) const override {
    return onLine(from, to.axes[axis], to.exact);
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
    if (size == 0) return from + way_;
    return from + to.plane.mapVector(way * (length(flat.mapVector(way_)) / size));
  }

  RealPoint way_;
};

/// In the direction in which it was.
class CConstraintSegment : public CConstraint {
  bool matches(const Pointer&) const override { return isKeyDown('D'); }
  void start(RealPoint from, RealPoint to) override { way_ = to - from; }
  RealPoint apply(RealPoint from, const Pointer& to) const override {
    return onLine(from, way_, to.exact);
  }

  RealPoint way_;
};

/// The direction at a whole step, on the drawing plane, that leads nearest to the pointer.
RealPoint wayInSteps(RealPoint from, const Pointer& to) {
  const double step = constrainDegrees() * std::numbers::pi / 180;
  const RealPoint way = to.plane.inverted().mapVector(RealPoint(to.place) - from);
  const double angle = std::round(std::atan2(way.y, way.x) / step) * step;
  return to.plane.mapVector({std::cos(angle), std::sin(angle)});
}

/// At angles that are whole steps on the drawing plane.
class CConstraintSnowFlake : public CConstraint {
  bool matches(const Pointer& to) const override { return to.constrains(); }
  RealPoint apply(RealPoint from, const Pointer& to) const override {
    const Matrix flat = to.plane.inverted();
    const RealPoint direction = flat.mapVector(wayInSteps(from, to));
    return from + to.plane.mapVector(direction * dot(flat.mapVector(to.exact - from), direction));
  }
};

/// Those of the axes come first.
constexpr int letters[] = {'X', 'Y', 'Z', 'C', 'D'};

}  // namespace

void CConstraintManager::AddEntry(std::unique_ptr<CConstraint> constraint) {
  entries_.push_back(std::move(constraint));
}

void CConstraintManager::Clear() {
  entries_.clear();
  current_ = nullptr;
}

Point CConstraintManager::Constrain(Point from, const Pointer& to) {
  const auto chosen =
      std::ranges::find_if(entries_, [&](const auto& entry) { return entry->matches(to); });
  if (chosen == entries_.end()) {
    current_ = nullptr;
    return to.place;
  }
  if (current_ != chosen->get() || from_ != from) {
    current_ = chosen->get();
    from_ = from;
    (*chosen)->start(from, to.exact);
  }
  return rounded((*chosen)->apply(from, to));
}

CConstraintManager& constraints() {
  static CConstraintManager manager = [] {
    CConstraintManager all;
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

std::optional<RealPoint> heldWay(RealPoint from, const Pointer& to) {
  for (std::size_t i = 0; i < to.axes.size(); ++i)
    if (isKeyDown(letters[i])) return to.axes[i];
  return to.constrains() ? std::optional(wayInSteps(from, to)) : std::nullopt;
}

bool isConstraintKey(int key) {
  return std::ranges::count(letters, key) > 0;
}

bool isConstraintKeyDown() {
  return std::ranges::any_of(letters, &isKeyDown);
}

namespace {

/// The axis that leaves each plane, and another plane that holds it.
constexpr struct {
  int key;
  EDrawingPlane across, along;
} leaving[] = {{'X', EDrawingPlane::zy, EDrawingPlane::xy},
               {'Y', EDrawingPlane::xz, EDrawingPlane::xy},
               {'Z', EDrawingPlane::xy, EDrawingPlane::zy}};

}  // namespace

Matrix planeOfWay(const CZozivorView& view) {
  for (const auto& axis : leaving)
    if (view.activePlane() == axis.across && isKeyDown(axis.key))
      return view.GetDocument()->version().data().drawingProfile.matrixOf(axis.along);
  return view.drawingPlane();
}

Matrix planeLeaving(EDrawingPlane plane, const CDrawingProfile& profile) {
  const auto axis = std::ranges::find(leaving, plane, [](const auto& each) { return each.across; });
  return profile.matrixOf(axis == std::end(leaving) ? plane : axis->along);
}

RealPoint onGridAlong(RealPoint way, const Matrix& plane, const CZozivorView& view, RealPoint from,
                      RealPoint place, RealPoint hand) {
  if (plane != view.drawingPlane()) {
    const RealPoint step = document::gridStepOf(view.GetDocument()->version().preferences());
    place = document::DocumentGrid{from, step}.nearest(hand, plane);
  }
  const Matrix flat = plane.inverted();
  return from + plane.mapVector(onLine({}, flat.mapVector(way), flat.mapVector(place - from)));
}

}  // namespace tools

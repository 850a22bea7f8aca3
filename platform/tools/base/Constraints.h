// What a point keeps to on its way from another one. Each constraint says itself whether its keys
// are held; the first one that does so counts.
#pragma once

#include <memory>
#include <vector>

#include "tools/base/DragTool.h"

namespace tools {

class CConstraint {
 public:
  virtual ~CConstraint() = default;

  virtual bool matches(const Pointer& to) const = 0;
  /// It begins to count: so far the point has come.
  virtual void start(RealPoint /*from*/, RealPoint /*to*/) {}
  /// The direction in which it leads; none where it leads round, or has not begun.
  virtual std::optional<RealPoint> way(RealPoint /*from*/, const Pointer& /*to*/) const {
    return std::nullopt;
  }
  virtual RealPoint apply(RealPoint from, const Pointer& to) const = 0;
};

class CConstraintManager {
 public:
  void AddEntry(std::unique_ptr<CConstraint> constraint);
  void Clear();
  /// The same place where nothing counts.
  Point Constrain(Point from, const Pointer& to);
  std::optional<RealPoint> way(RealPoint from, const Pointer& to) const;

 private:
  /// Null where no keys are held.
  CConstraint* held(const Pointer& to) const;

  std::vector<std::unique_ptr<CConstraint>> entries_;
  const CConstraint* current_ = nullptr;
  Point from_;
};

/// That of all tools: X, Y and Z keep to an axis of the projection, C to the distance, D to the
/// direction, and the key for steps to those.
CConstraintManager& constraints();

/// The place on a way that is level with the pointer, where that runs along a side of the
/// drawing plane, or else nearest to it.
RealPoint alongAxis(RealPoint from, RealPoint way, const Pointer& to);

/// Whether it is a letter that keeps a point to something, while one is moved.
bool isConstraintKey(int key);
bool isConstraintKeyDown();

/// On which a way is measured: the drawing plane, or another one when it keeps to an axis that this
/// doesn't hold.
Matrix planeOfWay(const CZozivorView& view);
/// A slanting one that holds the axis to which a key keeps; none while none is held.
std::optional<Matrix> planeOfHeldAxis(const CZozivorView& view);
/// One that holds the axis that leads out of a drawing plane: there the depth of bodies is measured
/// whose shapes lie on that. The page itself has none.
Matrix planeOutOf(EDrawingPlane plane, const CZozivorView& view);

/// As far along a way as a place on the grid, measured on a plane whose axes may slant to each
/// other; aslant to these it ends on the nearest line of the grid. The grid says nothing of a way
/// that leaves the drawing plane: there it is as many whole steps long as the hand has gone.
RealPoint onGridAlong(const MeasuredWay& held, const CZozivorView& view, RealPoint from,
                      RealPoint place, RealPoint hand);

}  // namespace tools

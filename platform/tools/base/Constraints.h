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
  virtual RealPoint apply(RealPoint from, const Pointer& to) const = 0;
};

class CConstraintManager {
 public:
  void AddEntry(std::unique_ptr<CConstraint> constraint);
  void Clear();
  /// The same place where nothing counts.
  Point Constrain(Point from, const Pointer& to);

 private:
  std::vector<std::unique_ptr<CConstraint>> entries_;
  const CConstraint* current_ = nullptr;
  Point from_;
};

/// That of all tools: X, Y and Z keep to an axis of the projection, C to the distance, D to the
/// direction, and the key for steps to those.
CConstraintManager& constraints();

/// The axis or step to which keys keep a point; none while it may go anywhere.
std::optional<RealPoint> heldWay(RealPoint from, const Pointer& to);

/// Whether it is a letter that keeps a point to something, while one is moved.
bool isConstraintKey(int key);
bool isConstraintKeyDown();

/// On which a way is measured: the drawing plane, or another one when it keeps to an axis that this
/// doesn't hold.
Matrix planeOfWay(const CZozivorView& view);
/// One that holds the axis along which things leave a plane.
Matrix planeLeaving(EDrawingPlane plane, const CDrawingProfile& profile);

/// As far along a way as a place on the grid, measured on a plane whose axes may slant to each
/// other. The grid says nothing of a way that leaves the drawing plane: there it is as many whole
/// steps long as the hand has gone.
RealPoint onGridAlong(RealPoint way, const Matrix& plane, const CZozivorView& view, RealPoint from,
                      RealPoint place, RealPoint hand);

}  // namespace tools

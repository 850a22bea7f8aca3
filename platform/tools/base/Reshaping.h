// What pulling at a handle of a box does to what lies in it, on the plane of the box.
#pragma once

#include "base/Result.h"
#include "document/MeasuringGround.h"
#include "tools/base/DragTool.h"
#include "tools/base/HandleBox.h"

namespace tools {

class Reshaping {
 public:
  /// Handles that stretch are held by the place that they stand for, and snap.
  static bool stretches(const HandleBox& box, Handle handle);
  /// A side comes onto the grid wherever its handle lies, and grows by whole steps on another plane
  /// than the one in use.
  static void keepToGrid(CSnappingManager::How& how, const CZozivorView& view, const HandleBox& box,
                         Handle handle);

  Reshaping(const HandleBox& box, Handle handle, const Pointer& from, const Pointer& to);
  /// Turns it around its centre.
  Reshaping(const HandleBox& box, double degrees);

  /// On the page.
  Matrix matrix() const;
  /// `turned` is the angle that the objects have already.
  Readout readout(const CZozivorView& view, double turned = 0) const;
  /// Changes the selected objects, or copies of them, as one undoable step.
  Result log(const CZozivorView& view, bool leavesOriginals) const;

 private:
  enum class Kind { stretch, turn, skew };

  document::MeasuringGround groundIn(const CZozivorView& view) const;
  void stretch(const HandleBox& box, Handle handle, const Pointer& to);
  void turn(const HandleBox& box, double degrees);
  void skew(const HandleBox& box, Handle handle, const Pointer& from, const Pointer& to);

  Kind kind_ = Kind::stretch;
  Matrix plane_;
  /// Lying flat.
  Rect before_;
  Matrix flat_;
  Stretched way_ = Stretched::both;
  RealPoint size_;
  RealPoint factors_{1, 1};
  /// On the page.
  Point centre_;
  Angle across_ = 0;
  Angle up_ = 0;
  int reference_ = 0;
};

}  // namespace tools

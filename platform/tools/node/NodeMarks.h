// Shows the nodes of the curve that is being edited, with the control points of chosen ones.
#pragma once

#include <optional>

#include "application/transient/TransientObject.h"
#include "tools/node/EditedCurve.h"

namespace tools {

class NodeMarks : public Tarmis::CBaseTransientObject {
 public:
  /// `clicked` is a place on the line. The outline is shown while it differs from the drawing.
  void show(const EditedCurve& curve, std::optional<Point> clicked, bool withOutline);
  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  EditedCurve curve_;
  std::optional<Point> clicked_;
  bool withOutline_ = false;
};

}  // namespace tools

// A connector line, and what its ends hold on to.
#pragma once

#include "document/Links.h"
#include "module/automation/ShapePart.h"
#include "module/automation/coVGSnapPoint.h"

class coVGConnector : public ShapePart {
 public:
  coVGConnector(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node);
  static const com::Class& type();

  template <document::LinkRole end>
  ComPtr<coVGSnapPoint> point() const;
  /// A free point lets go of the shape; the end stays where it is.
  template <document::LinkRole end>
  void attach(ComPtr<coVGSnapPoint> point) const;
};

// A layer, on which macros draw.
#pragma once

#include "module/automation/coVGShape.h"

class coVGLayer : public NodeBound {
 public:
  coVGLayer(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : NodeBound(type(), std::move(drawing), node) {}
  static const com::Class& type();

  std::string name() const;
  void activate();
  /// Corners in percent of half the shorter side, from the lower left one clockwise.
  ComPtr<coVGShape> rectangle(com::X left, com::Y top, com::X right, com::Y bottom, int lowerLeft,
                              int upperLeft, int upperRight, int lowerRight);
  /// With radii.
  ComPtr<coVGShape> rectangle2(com::X x, com::Y y, com::Width width, com::Height height,
                               com::Width lowerLeft, com::Width upperLeft, com::Width upperRight,
                               com::Width lowerRight);

 private:
  ComPtr<coVGShape> create(document::Node node);
  ComPtr<coVGShape> makeRectangle(Rect box, std::array<std::int32_t, 4> radii);
};

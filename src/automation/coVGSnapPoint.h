// A place that connectors and dimensions hold on to: a point of a shape, or one that stands free.
#pragma once

#include "module/automation/coVGShape.h"
#include "tools/base/Ties.h"

class coVGNode;

class coVGSnapPoint : public DocumentBound {
 public:
  /// It counts on the page of `neighbour`. Without a shape it is free, and without a drawing
  /// measured as the program does.
  coVGSnapPoint(std::shared_ptr<BoundDrawing> drawing, Point place, document::NodeId neighbour,
                WNodeHandle shape = {}, int index = 0)
      : DocumentBound(type(), std::move(drawing)),
        place_(place),
        neighbour_(neighbour),
        shape_(shape),
        index_(index) {}
  static const com::Class& type();
  com::Units units() const override;

  ComPtr<coVGPeer> application() const;
  /// Null for a free one.
  ComPtr<coVGShape> parent() const;
  /// Of the shape's curve; null for a free one. Fails for what is no node.
  ComPtr<coVGNode> node() const;
  com::X x() const { return place_.x; }
  com::Y y() const { return place_.y; }
  // Whoever moves it takes it off its shape.
  void setX(com::X x);
  void setY(com::Y y);
  int isFree() const { return shape_ ? 0 : 1; }

  Point place() const { return place_; }
  /// A free one can be used on any page.
  Point placeFor(const com::Units& user) const;
  /// Of a line that is tied to the shape, or ends at a free place.
  tools::End endFor(const com::Units& user) const;
  WNodeHandle shape() const { return shape_; }
  /// Which of the shape's points it is: of a curve the node's place, from 0.
  int index() const { return index_; }

 private:
  document::NodeId measuredWith() const override { return neighbour_; }

  Point place_;
  document::NodeId neighbour_;
  WNodeHandle shape_;
  int index_;
};

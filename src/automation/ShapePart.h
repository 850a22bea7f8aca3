// What shapes of one kind have beside what all shapes have.
#pragma once

#include "module/automation/Bound.h"

class coVGPeer;
class coVGShape;

class ShapePart : public DocumentBound {
 public:
  /// Throws when the shape is gone, or no longer of that kind.
  void checkAlive() const override;

  /// Whether the shape, which is there, is of that kind.
  bool isThere() const { return isOfKind_(data()); }

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGShape> shape() const;

  WNodeHandle node() const { return node_; }
  const document::Node& data() const;
  /// For operations, which work on it without selecting it.
  document::Subject subject() const;

 protected:
  using Test = bool (*)(const document::Node& node);
  ShapePart(const com::Class& type, std::shared_ptr<BoundDrawing> drawing, WNodeHandle node,
            Test isOfKind)
      : DocumentBound(type, std::move(drawing)), node_(node), isOfKind_(isOfKind) {}

  document::NodeId measuredWith() const override { return node_.GetStaticID(); }
  /// For parts that have come to another shape.
  void standFor(WNodeHandle node) const { node_ = node; }

  /// Null for none.
  ComPtr<coVGShape> shapeOf(WNodeHandle node) const;
  ComPtr<coVGShape> shapeOf(document::NodeId id) const;

 private:
  mutable WNodeHandle node_;
  Test isOfKind_;
};

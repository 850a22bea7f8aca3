// The points of a shape to which others can be tied: its nodes, the centre, and by numbers below 0
// the corners and sides of its box.
#pragma once

#include "module/automation/coVGSnapPoint.h"

class coVGSnapPoints : public com::Object {
 public:
  explicit coVGSnapPoints(ComPtr<coVGShape> shape) : Object(type()), shape_(std::move(shape)) {}
  static const com::Class& type();
  void checkAlive() const override { shape_->checkAlive(); }

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGShape> parent() const { return shape_; }
  /// Counted from 1. -1 to -8 go around the box from its upper left corner, -9 is its centre and
  /// -11 the last node.
  ComPtr<coVGSnapPoint> item(int index) const;
  ComPtr<com::Items> each() const;
  int count() const { return int(all().size()); }

 private:
  struct Place {
    document::NodeId object;
    int point;
  };
  /// In the order of the objects; a group has those of its members.
  std::vector<Place> all() const;
  ComPtr<coVGSnapPoint> at(const Place& place) const;

  ComPtr<coVGShape> shape_;
};

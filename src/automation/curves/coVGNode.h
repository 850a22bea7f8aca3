// A node of a curve.
#pragma once

#include "module/automation/curves/CurvePart.h"

class coVGSegment;

class coVGNode : public CurvePart {
 public:
  static constexpr Kind kind = &NumberedPath::nodes;
  coVGNode(ComPtr<coVGCurve> curve, PartNumber number)
      : CurvePart(type(), std::move(curve), number, kind) {}
  static const com::Class& type();

  com::X positionX() const { return place().x; }
  com::Y positionY() const { return place().y; }
  void setPositionX(com::X x);
  void setPositionY(com::Y y);
  void getPosition(com::X& x, com::Y& y) const;
  void setPosition(com::X x, com::Y y);
  void move(com::Width dx, com::Height dy);
  double distanceFrom(ComPtr<coVGNode> other) const;

  kvtNodeType joint() const;
  void setJoint(kvtNodeType joint);
  /// The first or the last node of an open subpath.
  bool isEnding() const;
  ComPtr<coVGNode> next() const { return neighbour(1); }
  ComPtr<coVGNode> previous() const { return neighbour(-1); }
  /// Null at the open ends.
  ComPtr<coVGSegment> segmentBefore() const;
  ComPtr<coVGSegment> segmentBehind() const;

  void joinWith(ComPtr<coVGNode> other);
  void connectWith(ComPtr<coVGNode> other);
  /// With `isJoined` both become one node, of one curve; the other curve goes.
  void extendWith(ComPtr<coVGNode> other, bool isJoined, const std::optional<int>& unused);
  void averageWith(ComPtr<coVGNode> other, bool isJoined);
  void breakApart();
  void remove();
  /// Whether there was a corner with room for it.
  bool fillet(com::Width radius, bool option);
  bool scallop(com::Width radius, bool option);
  bool chamfer(com::Width before, com::Width behind, bool option);

  bool isSelected() const;
  void select(bool on);
  void selectOnly();

 private:
  using Change = std::function<bool(geometry::Path& path)>;
  using ChangeOfTwo = bool (*)(geometry::Path&, geometry::Path&, bool);

  Point place() const;
  void moveBy(RealPoint onPage);
  ComPtr<coVGNode> neighbour(int way) const;
  /// With this node alone enabled. What can't be done throws.
  void edit(coVGCurve::Use use, const Change& change);
  bool cutCorner(std::initializer_list<std::int32_t> lengths, const Change& cut);
  /// With both enabled, which must be open ends.
  void link(const coVGNode* other, const Change& change);
  void bringTogether(const coVGNode* other, bool isJoined, bool (*inOne)(geometry::Path&, bool),
                     ChangeOfTwo inTwo);
};

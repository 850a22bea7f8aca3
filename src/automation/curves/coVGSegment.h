// A line or a curve between two nodes.
#pragma once

#include "module/automation/curves/CurvePart.h"

class coVGCrossPoints;
class coVGNode;

class coVGSegment : public CurvePart {
 public:
  static constexpr Kind kind = &NumberedPath::segments;
  coVGSegment(ComPtr<coVGCurve> curve, PartNumber number)
      : CurvePart(type(), std::move(curve), number, kind) {}
  static const com::Class& type();

  kvtSegmentType form() const;
  void setForm(kvtSegmentType form);
  double length() const { return toUnits(onPage().length()); }
  /// Null beyond the ends of an open subpath.
  ComPtr<coVGSegment> next() const { return neighbour(1); }
  ComPtr<coVGSegment> previous() const { return neighbour(-1); }
  ComPtr<coVGNode> startNode() const;
  ComPtr<coVGNode> endNode() const;
  ComPtr<coVGCurve> copy() const;

  // Places on it.

  void pointAt(com::X& x, com::Y& y, double offset, kvtOffsetType type) const;
  double tangentAt(double offset, kvtOffsetType type) const;
  double perpendicularAt(double offset, kvtOffsetType type) const {
    return perpendicularTo(tangentAt(offset, type));
  }
  double curvatureAt(double offset, kvtOffsetType type) const;
  double curvatureChangeAt(double offset, kvtOffsetType type) const;
  /// Both answer how many there are.
  int tangentPoints(double angle, double& offset1, double& offset2, kvtOffsetType type) const;
  int inflectionPoints(double& offset1, double& offset2, kvtOffsetType type) const;
  bool findParameter(double length, double& parameter, double& remainder) const;
  double lengthTo(double parameter) const;
  ComPtr<coVGCrossPoints> intersections(ComPtr<coVGSegment> target, kvtOffsetType type) const;
  ComPtr<coVGNode> addNodeAt(double offset, kvtOffsetType type);
  ComPtr<coVGNode> breakApartAt(double offset, kvtOffsetType type);

  // Its control points, each with the node that it belongs to: see ControlPoints.cpp.

  template <bool isEnd>
  double controlLength() const;
  template <bool isEnd>
  void setControlLength(double length);
  template <bool isEnd>
  double controlAngle() const;
  template <bool isEnd>
  void setControlAngle(double degrees);
  template <bool isEnd>
  com::X controlX() const;
  template <bool isEnd>
  com::Y controlY() const;
  template <bool isEnd>
  void setControlX(com::X x);
  template <bool isEnd>
  void setControlY(com::Y y);
  template <bool isEnd>
  void getControl(com::X& x, com::Y& y) const;
  template <bool isEnd>
  void setControl(com::X x, com::Y y);

 private:
  geometry::Segment onPage() const;
  ComPtr<coVGSegment> neighbour(int way) const;
  double parameterOf(double offset, kvtOffsetType type) const;
  double offsetOf(double parameter, kvtOffsetType type) const;
  int tell(const std::vector<double>& parameters, double& offset1, double& offset2,
           kvtOffsetType type) const;

  Point control(bool isEnd) const;
  Point nodeOf(bool isEnd) const;
  void moveControl(bool isEnd, RealPoint onPage);
  static std::vector<com::Row> controlRows();
};

/// The segment that ends at a node; none for the first one of an open subpath.
std::optional<PartNumber> numberEndingAt(const NumberedPath& path, PartNumber node);
/// The node at a point of a path that was changed.
ComPtr<coVGNode> nodeAt(coVGCurve& curve, std::size_t point);

/// Adds a node at a parameter of the segment that ends at `last`. At an end there is one already.
ComPtr<coVGNode> addNode(coVGCurve& curve, std::size_t last, double t);
/// Opens the path there. Answers the node that the part behind the place begins with.
ComPtr<coVGNode> breakAt(coVGCurve& curve, std::size_t last, double t);

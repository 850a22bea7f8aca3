// A run of segments, open or closed. One that was just created has only its start: it becomes a
// part of its curve with the first segment that is appended.
#pragma once

#include "module/automation/curves/CurveBound.h"

class coVGCrossPoints;
class coVGNode;
class coVGSegment;
class coVGShape;

class coVGSubPath : public CurveBound {
 public:
  /// Counted from 1.
  coVGSubPath(ComPtr<coVGCurve> curve, int index)
      : CurveBound(type(), std::move(curve)), index_(index) {}
  coVGSubPath(ComPtr<coVGCurve> curve, Point start)
      : CurveBound(type(), std::move(curve)), start_(start) {}
  static const com::Class& type();

  ComPtr<coVGNodes> nodes() const;
  ComPtr<coVGSegments> segments() const;
  /// -1 before it has a segment.
  int index() const { return index_; }
  ComPtr<coVGSubPath> next() const { return neighbour(1); }
  ComPtr<coVGSubPath> previous() const { return neighbour(-1); }
  ComPtr<coVGNode> startNode() const;
  ComPtr<coVGNode> endNode() const;
  ComPtr<coVGSegment> firstSegment() const;
  ComPtr<coVGSegment> lastSegment() const;
  ComPtr<coVGNodeRange> selection() const;
  bool isClosed() const { return find().subpath.closed; }
  ComPtr<coVGCurve> copy() const;
  VARIANT elements() const;

  // What room it takes with the outline of its shape.

  com::Width width() const;
  com::Height height() const;
  com::X positionX() const { return reference().x; }
  com::Y positionY() const { return reference().y; }
  void getPosition(com::X& x, com::Y& y) const;
  int hitBy(com::X x, com::Y y, double hotArea) const;

  // Places on it.

  double length() const;
  void pointAt(com::X& x, com::Y& y, double offset, kvtOffsetType type) const;
  double tangentAt(double offset, kvtOffsetType type) const;
  double perpendicularAt(double offset, kvtOffsetType type) const {
    return perpendicularTo(tangentAt(offset, type));
  }
  double curvatureAt(double offset, kvtOffsetType type) const;
  double curvatureChangeAt(double offset, kvtOffsetType type) const;
  ComPtr<coVGSegment> segmentAt(double offset, kvtOffsetType type, double& parameter) const;
  /// Whether it is as long as that; else the remainder tells what is lacking.
  bool findSegment(double length, ComPtr<coVGSegment>& segment, double& parameter,
                   double& remainder) const;
  ComPtr<coVGCrossPoints> intersections(ComPtr<coVGSubPath> target, kvtOffsetType type) const;
  ComPtr<coVGNode> addNodeAt(double offset, kvtOffsetType type);
  ComPtr<coVGNode> breakApartAt(double offset, kvtOffsetType type);

  // Changes: see SubPathEdits.cpp.

  void setClosed(bool on);
  void reverse();
  void remove();
  void move(com::Width dx, com::Height dy);
  void setPosition(com::X x, com::Y y);
  void setPositionX(com::X x);
  void setPositionY(com::Y y);
  ComPtr<coVGSegment> appendLine(com::X x, com::Y y, bool isAtStart);
  /// Negative lengths make it straight.
  ComPtr<coVGSegment> appendCurve(com::X x, com::Y y, double startLength, double startAngle,
                                  double endLength, double endAngle, bool isAtStart);
  ComPtr<coVGSegment> appendCurve2(com::X x, com::Y y, com::X startX, com::Y startY, com::X endX,
                                   com::Y endY, bool isAtStart);
  /// Answers how many subpaths there are in its place.
  int setElements(const VARIANT& elements, int count);
  /// It becomes a shape of its own, which is the answer; what is left stays the old one.
  ComPtr<coVGShape> extract(ComPtr<coVGShape>& oldShape);

 private:
  struct Found {
    std::shared_ptr<const NumberedPath> path;
    geometry::Subpath subpath;
  };
  Found find() const;
  geometry::Path onPage() const;
  Rect box() const;
  Point reference() const;
  ComPtr<coVGSubPath> neighbour(int way) const;

  /// A parameter of the segment that ends at a point.
  struct Place {
    std::shared_ptr<const NumberedPath> path;
    std::size_t last = 0;
    double t = 0;
    geometry::Segment segment() const { return geometry::segmentEndingAt(path->onPage(), last); }
  };
  /// Lengths from its start to its end, as the ruler of the whole path measures them.
  std::pair<double, double> reach(const Found& found) const;
  Place placeAt(double offset, kvtOffsetType type) const;

  void moveBy(RealPoint onPage);
  void change(coVGCurve::Use use, const std::function<void(geometry::Path& part)>& change);
  /// `segment` leads from the place where the subpath ends; all on the page.
  ComPtr<coVGSegment> append(const std::function<geometry::Segment(RealPoint from)>& segment,
                             bool isAtStart);
  static std::vector<com::Row> editRows();

  int index_ = -1;
  Point start_;
};

/// For a path of one subpath. False when it is only a line: that can't surround anything.
bool setClosed(geometry::Path& part, bool on);

class coVGSubPaths : public CurveBound {
 public:
  explicit coVGSubPaths(ComPtr<coVGCurve> curve) : CurveBound(type(), std::move(curve)) {}
  static const com::Class& type();

  ComPtr<coVGSubPath> item(int index) const;
  ComPtr<com::Items> each() const;
  int count() const { return int(path()->subpaths().size()); }
};

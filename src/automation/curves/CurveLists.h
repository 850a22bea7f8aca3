// The lists of nodes and segments that a curve hands out, and the sets that macros make of them.
#pragma once

#include "module/automation/curves/CurveParts.h"
#include "module/automation/curves/coVGNode.h"
#include "module/automation/curves/coVGSegment.h"

class coVGSegmentRange;

class coVGNodeRange : public CurveRange<coVGNode, coVGNodeRange> {
 public:
  explicit coVGNodeRange(ComPtr<coVGCurve> curve = {}) : CurveRange(type(), std::move(curve)) {}
  static const com::Class& type();

  /// That of all which have one: open ends don't.
  kvtNodeType joint() const;
  void setJoint(kvtNodeType joint);
  com::X positionX() const { return reference().x; }
  com::Y positionY() const { return reference().y; }
  com::Width width() const { return std::int32_t(box().width()); }
  com::Height height() const { return std::int32_t(box().height()); }
  /// `isElastic` takes the other nodes along: the less, the farther they are from the anchor.
  void move(com::Width dx, com::Height dy, int anchor, bool isElastic);
  void stretch(double x, double y, bool usesCentre, com::X centreX, com::Y centreY);
  void rotate(double angle, bool usesCentre, com::X centreX, com::Y centreY);
  void skew(double x, double y, bool usesCentre, com::X centreX, com::Y centreY);
  void remove();
  void reduce(com::Width tolerance);
  void breakApart();
  /// From 0 to 100.
  void smooth(int smoothness);
  void fillet(com::Width radius, bool option);
  void scallop(com::Width radius, bool option);
  void chamfer(com::Width before, com::Width behind, bool option);
  ComPtr<coVGSegmentRange> segmentRange() const;
  /// The nodes that the user has chosen for editing: these, these too, these no more.
  template <bool isOnly, bool on>
  void select();

 private:
  Rect box() const;
  Point reference() const;
  void edit(coVGCurve::Use use, const std::function<bool(geometry::Path& path)>& change);
  void transform(const std::function<Matrix(RealPoint centre)>& matrix, bool usesCentre,
                 Point centre);
  void cutCorners(std::initializer_list<std::int32_t> lengths,
                  const std::function<bool(geometry::Path& path)>& cut);
};

class coVGSegmentRange : public CurveRange<coVGSegment, coVGSegmentRange> {
 public:
  explicit coVGSegmentRange(ComPtr<coVGCurve> curve = {}) : CurveRange(type(), std::move(curve)) {}
  static const com::Class& type();

  kvtSegmentType form() const;
  void setForm(kvtSegmentType form);
  double length() const;
  void addNodes();
  ComPtr<coVGNodeRange> nodeRange() const;
};

class coVGNodes : public CurveParts<coVGNode, coVGNodeRange> {
 public:
  explicit coVGNodes(ComPtr<coVGCurve> curve, int subpath = 0)
      : CurveParts(type(), std::move(curve), subpath) {}
  static const com::Class& type();
};

class coVGSegments : public CurveParts<coVGSegment, coVGSegmentRange> {
 public:
  explicit coVGSegments(ComPtr<coVGCurve> curve, int subpath = 0)
      : CurveParts(type(), std::move(curve), subpath) {}
  static const com::Class& type();
};

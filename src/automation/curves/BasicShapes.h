// Shapes by their measures, as long as nobody has changed their outline freely.
#pragma once

#include "document/Recipe.h"
#include "module/automation/ShapePart.h"

/// An object that has such measures; it is gone for macros when it has no more.
template <class Measures>
class MeasuredShape : public ShapePart {
 protected:
  MeasuredShape(const com::Class& type, std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : ShapePart(type, std::move(drawing), node, &isMeasured) {}

  /// As it lies on the page.
  Measures measures() const;
  void change(const std::function<void(Measures& measures)>& change);

 private:
  static bool isMeasured(const document::Node& node);
};

/// Corners are counted clockwise from the upper left one. 100 per cent, or the greatest radius, is
/// half of the shorter side.
class coVGRectangle : public MeasuredShape<document::RectangleRecipe> {
 public:
  coVGRectangle(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : MeasuredShape(type(), std::move(drawing), node) {}
  static const com::Class& type();

  template <int corner>
  int roundness() const;
  template <int corner>
  void setRoundness(int percent);
  template <int corner>
  com::Width radius() const;
  template <int corner>
  void setRadius(com::Width radius);
  bool areCornersEqual() const;
  com::Width greatestRadius() const;
  void setAllRoundness(int percent);
  void setAllRadii(com::Width radius);

 private:
  void setRadii(std::initializer_list<int> corners, double radius);
  double half() const;
};

enum class kvtEllipseType : std::int32_t { ellipse, arc, pie };
constexpr com::Enumeration::Constant ellipseTypeNames[] = {
    {"kvtEllipse", 0}, {"kvtArc", 1}, {"kvtPie", 2}};
constexpr com::Enumeration ellipseTypeEnumeration{"kvtEllipseType", ellipseTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtEllipseType) {
  return &ellipseTypeEnumeration;
}

/// Angles are degrees, counter-clockwise from the right, in the ellipse's own axes: they stay when
/// it is turned or mirrored.
class coVGEllipse : public MeasuredShape<document::EllipseRecipe> {
 public:
  coVGEllipse(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : MeasuredShape(type(), std::move(drawing), node) {}
  static const com::Class& type();

  kvtEllipseType form() const;
  void setForm(kvtEllipseType form);
  template <bool isEnd>
  double angle() const;
  template <bool isEnd>
  void setAngle(double degrees);
  /// Which way an arc runs from its start to its end.
  bool isClockwise() const;
  void setClockwise(bool on);
  com::X centreX() const { return centre().x; }
  com::Y centreY() const { return centre().y; }
  void setCentreX(com::X x) { setCentre(x, centre().y); }
  void setCentreY(com::Y y) { setCentre(centre().x, y); }
  void getCentre(com::X& x, com::Y& y) const;
  void setCentre(com::X x, com::Y y);
  com::Width radius1() const;
  com::Height radius2() const;
  void setRadius1(com::Width radius) { setRadii(radius, radius2()); }
  void setRadius2(com::Height radius) { setRadii(radius1(), radius); }
  void getRadii(com::Width& radius1, com::Height& radius2) const;
  /// Without a second one it becomes a circle.
  void setRadii(com::Width radius1, com::Height radius2);

 private:
  /// Each of these is set without the others.
  struct Arc {
    kvtEllipseType form;
    Angle start;
    Angle end;
  };
  Arc arc() const;
  void changeArc(const std::function<void(Arc& arc)>& change);
  Point centre() const;
};

enum class kvtPolygonType : std::int32_t { polygon, star };
constexpr com::Enumeration::Constant polygonTypeNames[] = {{"kvtPolygon", 0}, {"kvtStar", 1}};
constexpr com::Enumeration polygonTypeEnumeration{"kvtPolygonType", polygonTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtPolygonType) {
  return &polygonTypeEnumeration;
}

class coVGPolygon : public MeasuredShape<document::PolygonRecipe> {
 public:
  coVGPolygon(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : MeasuredShape(type(), std::move(drawing), node) {}
  static const com::Class& type();

  kvtPolygonType form() const;
  void setForm(kvtPolygonType form);
  int sides() const;
  void setSides(int sides);
  int sharpness() const;
  void setSharpness(int sharpness);
};

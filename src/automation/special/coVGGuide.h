// A guideline, by the places where it enters and leaves the page.
#pragma once

#include "document/Recipe.h"
#include "module/automation/ShapePart.h"

enum class kvtGuideType : std::int32_t { horizontal, vertical, slanted };
constexpr com::Enumeration::Constant guideTypeNames[] = {
    {"kvtHorizontalGuideline", 0}, {"kvtVerticalGuideline", 1}, {"kvtSlantedGuideline", 2}};
constexpr com::Enumeration guideTypeEnumeration{"kvtGuideType", guideTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtGuideType) {
  return &guideTypeEnumeration;
}

class coVGGuide : public ShapePart {
 public:
  coVGGuide(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node);
  static const com::Class& type();

  kvtGuideType kind() const;
  bool isPreset() const { return recipe().isPreset; }
  /// The page's own guidelines change only with the page; it is one of the user's from now on.
  void makeEditable() const;
  /// Counter-clockwise from the right, 0 to 360 degrees.
  double angle() const;

  /// The first is the one on the left or, of steep lines, below.
  template <bool isSecond>
  com::X edgeX() const {
    return edge(isSecond).x;
  }
  template <bool isSecond>
  com::Y edgeY() const {
    return edge(isSecond).y;
  }
  /// Nearest to the middle of the page.
  com::X nearestX() const { return nearest().x; }
  com::Y nearestY() const { return nearest().y; }
  /// Where it crosses the lines through the middle of the page; the middle for a parallel.
  com::X interceptX() const;
  com::Y interceptY() const;
  void getPoints(com::X& x1, com::Y& y1, com::X& x2, com::Y& y2) const;
  void getPointAndAngle(com::X& x, com::Y& y, double& angle) const;
  void setPoints(com::X x1, com::Y y1, com::X x2, com::Y y2) const;
  void setPointAndAngle(com::X x, com::Y y, double angle) const;

 private:
  const document::GuidelineRecipe& recipe() const;
  void change(document::GuidelineRecipe recipe) const;
  Rect page() const;
  RealPoint direction() const;
  Point edge(bool isSecond) const;
  Point nearest() const;
};

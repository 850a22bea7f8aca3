/*
 * Shows a guideline to macros: its type, its angle, where it meets the page, and ways to move it.
 * The recipe holds one point and an angle, and the other places are worked out from these and the
 * page's paper at each call. direction turns the angle into a unit vector, on which the type, the
 * edge points, the nearest point and the intercepts are built. Changes go the other way: a copy of
 * the recipe is altered and handed whole to change.
 */
#include "module/automation/special/coVGGuide.h"

#include <cmath>
#include <numbers>

#include "document/DocumentData.h"
#include "document/PageData.h"
#include "document/Paper.h"
#include "document/operations/Guidelines.h"
#include "module/automation/curves/CurvePart.h"
#include "module/docview/WVGDoc.h"

using document::GuidelineRecipe;

namespace {

/// Where it crosses a line through the middle of the page: in the middle when it does so nowhere,
/// or more than 50 metres away.
std::int32_t crossing(double middle, double through, double rise, double run) {
  constexpr double farthest = 1 << 29;
  // A run of exactly 0 means the line is parallel to the one it should cross, and the division is
  // avoided. This relies on direction giving exact zeros.
  const double place = run == 0 ? middle : through + rise / run;
  return toUnit(std::abs(place - middle) > farthest ? middle : place);
}

}  // namespace

coVGGuide::coVGGuide(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
    : ShapePart(type(), std::move(drawing), node, [](const document::Node& each) {
        // Only nodes that carry a guideline recipe are accepted. recipe() depends on this, as it
        // follows the same pointers unchecked.
        return each.details && each.details->recipe && each.details->recipe->as<GuidelineRecipe>();
      }) {}

const GuidelineRecipe& coVGGuide::recipe() const {
  return *data().details->recipe->as<GuidelineRecipe>();
}
void coVGGuide::change(GuidelineRecipe recipe) const {
  // The recipe replaces the old one whole, so callers start from the present one to keep the
  // fields they don't touch.
  need(LogGuidelineModify(document(), node(), recipe));
}
Rect coVGGuide::page() const {
  return paperOf(document().version(), data());
}

RealPoint coVGGuide::direction() const {
  // Cosine and sine of 90 degrees in floating point would leave a tiny remainder instead of 0, and
  // an upright guide would count as slanted. Negative angles work too: -90 leaves no remainder by
  // 90 but one by 180, so it is upright.
  constexpr Angle right = 90 * angleUnitsPerDegree;
  // A right angle is exact.
  if (recipe().angle % right == 0)
    return recipe().angle % (2 * right) == 0 ? RealPoint{1, 0} : RealPoint{0, 1};
  const double angle = toDegrees(recipe().angle) * std::numbers::pi / 180;
  return {std::cos(angle), std::sin(angle)};
}
kvtGuideType coVGGuide::kind() const {
  // Comparing with 0 is sound only because direction returns whole numbers for right angles.
  const RealPoint way = direction();
  return way.y == 0   ? kvtGuideType::horizontal
         : way.x == 0 ? kvtGuideType::vertical
                      : kvtGuideType::slanted;
}
double coVGGuide::angle() const {
  const double degrees = toDegrees(recipe().angle);
  // Negative angles are shown as their positive turn: -30 becomes 330.
  return degrees < 0 ? degrees + 360 : degrees;
}
void coVGGuide::makeEditable() const {
  GuidelineRecipe own = recipe();
  own.isPreset = false;
  // A guide that isn't a preset is left alone, so no needless change is made.
  if (own != recipe()) change(own);
}

Point coVGGuide::edge(bool isSecond) const {
  const Rect area = page();
  const RealPoint through = recipe().through, way = direction();
  // Steep lines are cut at the lower and upper edge, others at the left and right. Dividing by the
  // larger component also keeps the divisor well away from 0.
  const bool isSteep = std::abs(way.y) > std::abs(way.x);
  // The sides are sorted first, so the first point is the left or lower one whichever way the
  // rectangle runs.
  const double left = std::min(area.left, area.right), right = std::max(area.left, area.right);
  const double low = std::min(area.top, area.bottom), high = std::max(area.top, area.bottom);
  // A level guide through (500, 300) on a page whose left edge is 0 gives t = -500 and the point
  // (0, 300). The point may lie beyond the page in the other direction.
  const double t = isSteep ? ((isSecond ? high : low) - through.y) / way.y
                           : ((isSecond ? right : left) - through.x) / way.x;
  return rounded(through + way * t);
}
Point coVGGuide::nearest() const {
  const RealPoint through = recipe().through, way = direction();
  // Projects the page's centre onto the line, which works without a division because way has
  // length 1. For a level guide through (500, 300) and a centre of (1000, 1500), the result is
  // (1000, 300).
  return rounded(through + way * dot(page().centre() - through, way));
}
com::X coVGGuide::interceptX() const {
  const RealPoint through = recipe().through, way = direction(), middle = page().centre();
  // The X at the height of the page's centre. A guide at 45 degrees through (0, 0) with a centre
  // of (1000, 1500) gives 1500 here and 1000 in interceptY. A level guide gives the centre's X.
  return crossing(middle.x, through.x, way.x * (middle.y - through.y), way.y);
}
com::Y coVGGuide::interceptY() const {
  const RealPoint through = recipe().through, way = direction(), middle = page().centre();
  return crossing(middle.y, through.y, way.y * (middle.x - through.x), way.x);
}

void coVGGuide::getPoints(com::X& x1, com::Y& y1, com::X& x2, com::Y& y2) const {
  x1 = edge(false).x;
  y1 = edge(false).y;
  x2 = edge(true).x;
  y2 = edge(true).y;
}
void coVGGuide::getPointAndAngle(com::X& x, com::Y& y, double& angle) const {
  x = nearest().x;
  y = nearest().y;
  angle = this->angle();
}
void coVGGuide::setPoints(com::X x1, com::Y y1, com::X x2, com::Y y2) const {
  const RealPoint way = RealPoint(Point{x2, y2}) - Point{x1, y1};
  // Two equal places mean an upright line.
  const double angle = way == RealPoint() ? std::numbers::pi / 2 : std::atan2(way.y, way.x);
  // The first point becomes the one the guide is kept by. The second serves only for the angle, so
  // its distance is not stored.
  setPointAndAngle(x1, y1, angle * 180 / std::numbers::pi);
}
void coVGGuide::setPointAndAngle(com::X x, com::Y y, double angle) const {
  // Starts from the present recipe, so whether the guide is a preset is kept.
  GuidelineRecipe moved = recipe();
  moved.angle = angleOf(angle);
  moved.through = {x, y};
  change(moved);
}

const com::Class& coVGGuide::type() {
  using G = coVGGuide;
  using com::property;
  static const com::Class type(
      "Guide",
      {property("Type", &G::kind), property("Preset", &G::isPreset),
       com::method("MakeEditable", &G::makeEditable), property("Point1X", &G::edgeX<false>),
       property("Point1Y", &G::edgeY<false>), property("Point2X", &G::edgeX<true>),
       property("Point2Y", &G::edgeY<true>), property("Angle", &G::angle),
       question("GetPoints", &G::getPoints, "X1, Y1, X2, Y2"),
       question("GetPointAndAngle", &G::getPointAndAngle, "X, Y, Angle"),
       com::method("SetPoints", &G::setPoints, "X1, Y1, X2, Y2"),
       com::method("SetPointAndAngle", &G::setPointAndAngle, "X, Y, Angle"),
       property("InterceptX", &G::interceptX), property("InterceptY", &G::interceptY),
       property("PointX", &G::nearestX), property("PointY", &G::nearestY)});
  return type;
}

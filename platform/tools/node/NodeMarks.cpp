/*
 * Draws the edited curve's nodes over the drawing, with arms to the control points that are shown
 * and a dot where the line was clicked. show() stores copies and asks for a redraw; Draw() then
 * works from these copies alone. Control points are drawn before the nodes, so that a node covers
 * an arm that ends in it.
 */
#include "tools/node/NodeMarks.h"

#include <array>

namespace tools {

namespace {

constexpr PixelSize nodeSize{6, 6};
constexpr PixelSize smoothNodeSize{7, 7};
constexpr PixelSize firstNodeSize{8, 8};
constexpr PixelSize controlSize{5, 5};
// Divides the width in sight: with 10000 units visible, an unchosen node nearer than 20 to the
// last one drawn is left out.
constexpr int mostInARow = 500;

}  // namespace

void NodeMarks::show(const EditedCurve& curve, std::optional<Point> clicked, bool withOutline) {
  clicked_ = clicked;
  curve_ = curve;
  withOutline_ = withOutline;
  changed();
}

void NodeMarks::Draw(Tarmis::IDrawingSurface& surface) {
  const geometry::Path& path = curve_.path();
  if (withOutline_) {
    geometry::Path outline = path;
    outline.transform(curve_.toPage());
    surface.DrawCurve(outline);
  }
  // Nodes out of sight cost nothing, however many there are.
  const Rect seen = surface.GetVisibleBounds();
  for (std::size_t i = 0; i < path.points.size(); ++i) {
    if (!path.types[i].isControl() || !curve_.isShown(i)) continue;
    const std::array arm = {curve_.onPage(curve_.nodeOf(i)), curve_.onPage(i)};
    // Tests the box around the whole arm, so an arm is drawn even if both its ends are out of
    // sight but it may cross the view.
    if (!seen.touches(Rect::between(arm[0], arm[1]))) continue;
    surface.PushPenStyle({.dotted = true});
    surface.DrawPolyline(arm);
    surface.PopPenStyle();
    surface.PushBrushStyle({Tarmis::accent});
    surface.DrawEllipseOnPoint(arm[1], controlSize);
    surface.PopBrushStyle();
  }
  // Nor do those that lie on the one before them.
  const double leastApart = double(seen.width()) / mostInARow;
  // Infinitely far away, so that the first visible node is never taken for a close neighbour.
  RealPoint last{HUGE_VAL, HUGE_VAL};
  for (std::size_t i = 0; i < path.points.size(); ++i) {
    if (!path.types[i].isNode() || !seen.contains(curve_.onPage(i))) continue;
    // Chosen nodes are drawn however close they lie, or part of the choice would be invisible.
    if (!path.types[i].isEnabled() && length(RealPoint(curve_.onPage(i)) - last) < leastApart)
      continue;
    last = curve_.onPage(i);
    surface.PushBrushStyle({path.types[i].isEnabled() ? Tarmis::accent : display::white});
    // Point 0 is a larger square whatever its joint, which shows where the path begins. Further
    // subpaths have no such mark.
    if (path.types[i].joint() == geometry::Joint::cusp || i == 0) {
      surface.DrawRectangleOnPoint(curve_.onPage(i), i == 0 ? firstNodeSize : nodeSize);
    } else {
      surface.DrawEllipseOnPoint(curve_.onPage(i), smoothNodeSize);
    }
    surface.PopBrushStyle();
  }
  if (clicked_) {
    surface.PushBrushStyle({Tarmis::accent});
    surface.DrawEllipseOnPoint(*clicked_, nodeSize);
    surface.PopBrushStyle();
  }
}

}  // namespace tools

/*
 * Works out the arrows between the frames of a text and draws them. For each pair of neighbours
 * BuildFrameLinkMarkers finds out which of the two can be seen, on the shown page or the one
 * facing it. Ports then turns a seen frame into points where arrows may meet it, and between()
 * picks the sides when both are seen. Where only one is seen, a stub with a page number stands for
 * the other. DrawFrameLinkMarker tells the two sorts apart by that number alone.
 */
#include "application/text/LinkMarkers.h"

#include <algorithm>
#include <optional>

#include "application/WZoomManager.h"
#include "application/snapping/CSnapTip.h"
#include "application/text/ShownFrames.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/FacingPages.h"
#include "document/TextFrames.h"
#include "document/ZAdadTransDoc.h"
#include "geometry/Bounds.h"
#include "names/texts/text.h"
#include "text/Layout.h"

using document::Node;
using text::Frame;

namespace {

/// Of the line to a frame on another page.
constexpr std::int32_t stubLength = 436'300;
/// Frames that lie nearer together need no arrow.
constexpr double shortest = 30'000;
// In pixels of the screen; it is converted at drawing time, so the head looks equally large at
// every zoom.
constexpr double headLength = 8;

enum class Side { left, right, top, bottom };

/// Where arrows meet a frame.
class Ports {
 public:
  /// Text on a curve begins at its one end and is left at the other.
  Ports(const Node& node, bool isLeft, std::int32_t aside = 0) {
    // The shift comes after the frame's own transformation, so it moves a frame of the facing page
    // sideways in the view, however the frame is turned.
    const Matrix toView = then(node.transformation, Matrix::translation(aside, 0));
    const Frame& frame = frameOf(node);
    const bool isBent = node.details->bends != nullptr;
    // A frame whose path is missing or empty counts as a box too, so the branches below can use
    // the path unchecked.
    isBox_ = isBent || frame.kind == Frame::Kind::box || !frame.path || frame.path->isEmpty();
    if (isBent) {
      box = geometry::bounds(*node.path, toView);
    } else if (isBox_) {
      // Upwards is positive, so the frame hangs below its origin. Width 100, height 50 and slant
      // 10 give (0, 0), (100, 0), (110, -50) and (10, -50).
      points_ = {{0, 0},
                 {frame.width, 0},
                 {frame.width + frame.slant, -frame.height},
                 {frame.slant, -frame.height}};
    } else if (frame.kind == Frame::Kind::curve) {
      const auto& all = frame.path->points;
      // An arrow leaves at the last point and enters at the first, or the other way round for text
      // on the other side of the curve. The box then shrinks to this one point.
      points_ = {isLeft != frame.fit.isOnOtherSide ? all.back() : all.front()};
    } else {
      points_.assign(frame.path->points.begin(), frame.path->points.end());
    }
    // The points are mapped in place, because on() compares them in view coordinates. Bent text
    // has no points here; its box is mapped already.
    for (Point& point : points_) box.include(point = toView.map(point));
  }

  /// The middle of a box's side; of other frames the point that lies farthest out.
  Point on(Side side) const {
    const Point middle = rounded(box.centre());
    switch (side) {
      case Side::left:
        return isBox_ ? Point{box.left, middle.y} : std::ranges::min(points_, {}, &Point::x);
      case Side::right:
        return isBox_ ? Point{box.right, middle.y} : std::ranges::max(points_, {}, &Point::x);
      case Side::top:
        return isBox_ ? Point{middle.x, box.top} : std::ranges::max(points_, {}, &Point::y);
      default:
        return isBox_ ? Point{middle.x, box.bottom} : std::ranges::min(points_, {}, &Point::y);
    }
  }

  /// The same, but not where another arrow has come in.
  Point on(Side side, Point taken) const {
    // A box has room for a second port a third of the way along the side: with top 300 and bottom
    // 0 it moves from 150 to 200. Other frames keep their one outermost point.
    Point port = on(side);
    if (port != taken || !isBox_) return port;
    if (side == Side::left || side == Side::right) {
      port.y = std::int32_t(box.top - box.height() / 3);
    } else {
      port.x = std::int32_t(box.left + box.width() / 3);
    }
    return port;
  }

  Rect box;

 private:
  std::vector<Point> points_;
  bool isBox_;
};

// Frames that lie apart sideways are tried first: the arrow leaves by the facing side and enters
// from above or below if the next frame lies wholly lower or higher. Frames one above the other
// are joined bottom to top or top to bottom, and overlapping ones top to top. lastIn is where the
// previous arrow entered the first frame.
LinkMarker between(const Ports& first, const Ports& next, Point lastIn) {
  const Rect& a = first.box;
  const Rect& b = next.box;
  const auto entry = [&](Side beside) {
    return next.on(b.top < a.bottom ? Side::top : b.bottom > a.top ? Side::bottom : beside);
  };
  if (b.left >= a.right) return {first.on(Side::right, lastIn), entry(Side::left)};
  if (b.right <= a.left) return {first.on(Side::left, lastIn), entry(Side::right)};
  if (b.top <= a.bottom) return {first.on(Side::bottom, lastIn), next.on(Side::top)};
  if (b.bottom >= a.top) return {first.on(Side::top, lastIn), next.on(Side::bottom)};
  return {first.on(Side::top), next.on(Side::top)};
}

int pageNumberOf(const document::Version& version, const Node& node) {
  const auto pages = version.pages();
  return int(std::ranges::find(pages, version.pageOf(node)) - pages.begin()) + 1;
}

// Added as double, since the sum could overflow 32 bits before toUnit brings it back.
Point moved(Point point, std::int32_t by) {
  return {toUnit(double(point.x) + by), point.y};
}

}  // namespace

std::vector<LinkMarker> BuildFrameLinkMarkers(WNodeHandle text) {
  const ZAdadTransDoc* const document = text.GetDocument();
  const Node* const node = document ? document->version().find(text.GetStaticID()) : nullptr;
  if (!node || !isText(*node)) return {};
  const document::Version& version = document->version();
  // Vertical writing goes on to the left.
  const bool isVertical = node->details->layout->story()->isVertical();
  const std::int32_t onwards = isVertical ? -stubLength : stubLength;
  const auto frames = framesOf(version, *node);
  const document::FacingPage other = besideActivePage(version);
  // How far a frame is shifted in the view: 0 on the shown page, the distance of the facing page
  // there, and nothing where it can't be seen.
  const auto asideOf = [&](const Node& frame) -> std::optional<std::int32_t> {
    if (isOnShownPage(document->handle(frame))) return 0;
    if (other.page && version.pageOf(frame) == other.page) return other.distance;
    return std::nullopt;
  };
  std::vector<LinkMarker> markers;
  for (std::size_t i = 1; i < frames.size(); ++i) {
    const Node& first = *version.find(frames[i - 1]);
    const Node& next = *version.find(frames[i]);
    const auto firstAside = asideOf(first), nextAside = asideOf(next);
    if (firstAside && nextAside) {
      // If the first frame is seen, the pair before it has left a marker too, so the last marker
      // is the one that enters this frame.
      const Point lastIn = markers.empty() ? Point() : markers.back().in;
      markers.push_back(between({first, true, *firstAside}, {next, false, *nextAside}, lastIn));
    } else if (firstAside) {
      const Point out = Ports(first, true, *firstAside).on(isVertical ? Side::left : Side::right);
      // The stub runs the way the text is read: from x 500'000 to 936'300, or to 63'700 in
      // vertical writing.
      markers.push_back({out, moved(out, onwards), 0, pageNumberOf(version, next)});
    } else if (nextAside) {
      const Point in = Ports(next, false, *nextAside).on(isVertical ? Side::right : Side::left);
      markers.push_back({moved(in, -onwards), in, pageNumberOf(version, first), 0});
    }
  }
  return markers;
}

LinkMarker linkMarkerTo(WNodeHandle frame, Point place) {
  const Ports ports(*frame.GetDocument()->version().find(frame.GetStaticID()), true);
  // Left and right win over top and bottom, so a place off a corner gets an upright side. A place
  // inside the box gets the top.
  const Side side = place.x >= ports.box.right    ? Side::right
                    : place.x <= ports.box.left   ? Side::left
                    : place.y >= ports.box.bottom ? Side::top
                                                  : Side::bottom;
  return {ports.on(side), place};
}

void DrawFrameLinkMarker(Tarmis::IDrawingSurface& surface, const WZoomManager& zoom,
                         const LinkMarker& marker) {
  const RealPoint tip = marker.in;
  const RealPoint way = RealPoint(marker.out) - tip;
  // This also keeps the division by the length below from meeting zero.
  if (length(way) <= shortest) return;
  const int page = std::max(marker.fromPage, marker.toPage);
  surface.PushPenStyle({.dotted = page != 0});
  const Point line[] = {marker.out, marker.in};
  surface.DrawPolyline(line);
  surface.PopPenStyle();

  // way runs from the tip back to the start, so the head lies along the line: 8 pixels long and,
  // with a third to each side, about 5.3 wide.
  const RealPoint back = way * (zoom.pixelsInDrawing(headLength) / length(way));
  const RealPoint aside{-back.y / 3, back.x / 3};
  geometry::Path head;
  head.moveTo(marker.in);
  head.lineTo(rounded(tip + back + aside));
  head.lineTo(rounded(tip + back - aside));
  head.close();
  surface.PushBrushStyle({Tarmis::accent});
  surface.DrawCurve(head);
  surface.PopBrushStyle();
  if (page == 0) return;

  const CBitmap label = Tarmis::tipPicture(
      filled(loadString(texts::textOnPage), {std::to_string(page)}), zoom.scale());
  const bool isAtTip = marker.toPage != 0;
  // The label goes beyond the free end of the stub, off the line. With the page at the tip and the
  // arrow pointing right, way.x is negative and the label stands to the right.
  const bool isToTheLeft = (way.x > 0) == isAtTip;
  surface.DrawBitmap(isAtTip ? marker.in : marker.out,
                     {isToTheLeft ? -label.size().width : 0, -label.size().height / 2}, label);
}

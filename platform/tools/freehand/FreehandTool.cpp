/*
 * Turns mouse input into a straight line between two places or a smooth curve fitted to a dragged
 * path. The handlers share lineFrom_, the start of a straight line in progress, and hand_, the
 * dragged points in drawing units. While startOfLine() gives a place, hover() previews with band_;
 * otherwise drag() shows trail_. Both kinds end in finish(), which clears this state through
 * cancel() before it passes the path to tools::drawLine.
 */
#include "tools/freehand/FreehandTool.h"

#include <cmath>

#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/preferences/WPrefsApp.h"
#include "geometry/Freehand.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "tools/base/Creation.h"
#include "tools/base/DrawingTool.h"
#include "tools/base/OpenEnds.h"
#include "tools/base/RubberBand.h"
#include "tools/base/Trail.h"
#include "windows/Keys.h"

namespace {

using tools::Pointer;

constexpr tools::ToolId id{.number = 5,
                           .distinct = 0xB8,
                           .command = cmd::freehandTool,
                           .cursor = Cursor::pencil,
                           .group = cmd::curveTools,
                           .bar = "Drawing a curve",
                           .barName = texts::barDrawingCurve};
/// Ends nearer than this close the curve, in pixels.
constexpr double closing = 6;

/// How far the curve may stray from the hand, in pixels.
double tolerance() {
  constexpr double least = 0.5, most = 6;
  // Squaring the setting keeps its lower half fine: 0 gives 0.5 pixels, 50 gives 1.875 and 100
  // gives 6.
  return least + (most - least) * std::pow(tools::preferences().GetCurveTightness() / 100.0, 2);
}

/// A double click ends a straight line and begins the next one. A drag that keeps to its way draws
/// one, too.
class FreehandTool : public tools::DrawingTool {
 public:
  FreehandTool() : DrawingTool(id) {}

 protected:
  int shortestDrag() const override { return 7; }
  std::optional<CSnappingManager::How> snapping(CZozivorView& view, const Pointer& at) override {
    auto how = DrawingTool::snapping(view, at);
    if (how) how->anchor = startOfLine(at);
    return how;
  }

  void end(CZozivorView& view) override {
    cancel(view);
    DrawingTool::end(view);
  }

  void press(CZozivorView& view, const Pointer& at) override {
    // A pending line keeps its start. Otherwise hand_ gets its first point here, and release()
    // relies on that when it calls front() and back().
    if (!lineFrom_) hand_ = {RealPoint(placeOf(view, at))};
  }

  void click(CZozivorView& view, const Pointer& at) override {
    if (!lineFrom_) {
      // The first click only sets the start. A second one at the same place draws nothing and
      // leaves the line pending.
      lineFrom_ = placeOf(view, at);
    } else if (geometry::Path line = lineTo(view, at); line.points[0] != line.points[1]) {
      // Kept apart from lineFrom_, which finish() clears, so that doubleClick() can begin the next
      // line here.
      lastEnd_ = line.points[1];
      finish(view, std::move(line));
    }
  }

  void doubleClick(CZozivorView&, const Pointer&) override {
    // If the click before it ended a line, lineFrom_ is empty and the next line starts at that
    // end. If that click began a line, its start stays.
    if (!lineFrom_) lineFrom_ = lastEnd_;
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    DrawingTool::hover(view, at);
    if (tools::openEndAt(view, at)) showCursor(view, Cursor::joining);
    if (!startOfLine(at)) return;
    geometry::Path line = lineTo(view, at);
    tell(view, at, tools::segmentReadout(view, geometry::segmentEndingAt(line, 1)));
    band_.show(std::move(line));
    view.GetTransientObjectMgr().AddObject(band_);
  }

  void drag(CZozivorView& view, const Pointer&, const Pointer& to) override {
    if (lineFrom_) return hover(view, to);
    // The pressed place joins the trail with the first movement, so a mere click leaves no trail.
    if (hand_.size() == 1) trail_.add(rounded(hand_.front()));
    hand_.push_back(view.zoom().toDrawing(to.pixel));
    trail_.add(rounded(hand_.back()));
    // Points are gathered even while the drag counts as straight, so the whole trail can appear
    // once the hand leaves its way.
    if (startOfLine(to)) {
      view.GetTransientObjectMgr().RemoveObject(trail_);
      return hover(view, to);
    }
    view.GetTransientObjectMgr().RemoveObject(band_);
    tellNothing(view);
    view.GetTransientObjectMgr().AddObject(trail_);
  }

  void release(CZozivorView& view, const Pointer&, const Pointer& to) override {
    // A straight drag is handed to click() as if its start had been clicked before. A line that
    // was already pending ends the same way.
    lineFrom_ = startOfLine(to);
    if (lineFrom_) return click(view, to);
    const double pixel = view.zoom().pixelsInDrawing(1);
    const bool isClosed = length(hand_.back() - hand_.front()) < closing * pixel;
    // The loop below drops points no farther from this end than the last one. With the end at 10
    // and points at 0, 5, 9 and 13, missed is 3: 13 and 9 go, 5 stays. The first point is never
    // dropped.
    const RealPoint end = isClosed ? hand_.front() : RealPoint(placeOf(view, to));
    // No hook from where the hand has stopped to where that has snapped.
    const double missed = length(hand_.back() - end);
    while (hand_.size() > 1 && length(hand_.back() - end) <= missed) hand_.pop_back();
    hand_.push_back(end);
    // Multiplying by the size of a pixel makes the tolerance follow the zoom.
    geometry::Path curve = geometry::freehand(hand_, tolerance() * pixel, isClosed);
    if (curve.points.size() < 2) return cancel(view);
    finish(view, std::move(curve));
  }

  void cancel(CZozivorView& view) override {
    // lastEnd_ is left alone here, because doubleClick() needs it after finish() has come through
    // this method.
    lineFrom_.reset();
    hand_.clear();
    trail_.clear();
    view.GetTransientObjectMgr().RemoveObject(trail_);
    view.GetTransientObjectMgr().RemoveObject(band_);
    tellNothing(view);
  }

  bool isGoingOn() const override { return lineFrom_.has_value(); }
  bool key(CZozivorView& view, int key) override {
    if (key != VK_ESCAPE || !lineFrom_) return false;
    cancel(view);
    return true;
  }

 private:
  static Point placeOf(const CZozivorView& view, const Pointer& at) {
    return tools::openEndAt(view, at).value_or(at.place);
  }

  /// None for what follows the hand.
  std::optional<Point> startOfLine(const Pointer& at) const {
    const bool isStraight = !lineFrom_ && hand_.size() > 1 && at.keepsWay();
    return isStraight ? rounded(hand_.front()) : lineFrom_;
  }

  geometry::Path lineTo(const CZozivorView& view, const Pointer& at) const {
    // Callers must have made sure that there is a start; the optional is not checked here.
    const Point start = *startOfLine(at);
    geometry::Path line;
    line.moveTo(start);
    line.lineTo(tools::endOfLine(view, start, at));
    return line;
  }

  void finish(CZozivorView& view, geometry::Path curve) {
    cancel(view);
    tools::report(tools::drawLine(view, std::move(curve)));
  }

  std::optional<Point> lineFrom_;
  /// Of the straight line that was drawn last.
  std::optional<Point> lastEnd_;
  std::vector<RealPoint> hand_;
  tools::Trail trail_;
  tools::RubberBand band_;
};

}  // namespace

void InitializeFreehandTool() {
  tools::registerTool<FreehandTool>(id);
}

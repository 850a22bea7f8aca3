#include "tools/freehand/FreehandTool.h"

#include <cmath>
#include <numbers>

#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "geometry/Freehand.h"
#include "tools/base/Creation.h"
#include "tools/base/Readouts.h"
#include "tools/base/RubberBand.h"
#include "tools/base/ToolboxTool.h"
#include "windows/Keys.h"

namespace {

constexpr tools::ToolId id{.number = 5, .distinct = 0xB8, .command = 38992};
/// How far the curve may stray from the hand, in pixels.
constexpr double tolerance = 1.5;
/// Ends nearer than this close the curve, in pixels.
constexpr double closing = 6;

class FreehandTool : public tools::ToolboxTool {
 public:
  FreehandTool() : ToolboxTool(id) {}

 protected:
  /// Ends of lines snap; the hand draws where it is.
  std::optional<CSnappingManager::How> snapping(CZozivorView&, const tools::Pointer&) override {
    if (isDragging() && !lineFrom_) return std::nullopt;
    return CSnappingManager::How{.anchor = lineFrom_};
  }

  void end(CZozivorView& view) override { cancel(view); }

  void press(CZozivorView&, const tools::Pointer& at) override {
    if (!lineFrom_) hand_ = {RealPoint(at.place)};
  }

  void click(CZozivorView& view, const tools::Pointer& at) override {
    if (!lineFrom_) {
      lineFrom_ = at.place;
      return;
    }
    geometry::Path line;
    line.moveTo(*lineFrom_);
    line.lineTo(tools::atSteps(*lineFrom_, at));
    finish(view, std::move(line));
  }

  void hover(CZozivorView& view, const tools::Pointer& at) override {
    if (!lineFrom_) return;
    geometry::Path line;
    line.moveTo(*lineFrom_);
    const Point to = tools::atSteps(*lineFrom_, at);
    line.lineTo(to);
    show(view, std::move(line));
    tell(view, at, tools::lineText(view, *lineFrom_, to));
  }

  void drag(CZozivorView& view, const tools::Pointer&, const tools::Pointer& to) override {
    if (lineFrom_) return hover(view, to);
    hand_.push_back(to.place);
    geometry::Path line;
    for (const RealPoint& point : hand_) {
      line.isEmpty() ? line.moveTo(rounded(point)) : line.lineTo(rounded(point));
    }
    show(view, std::move(line));
  }

  void release(CZozivorView& view, const tools::Pointer&, const tools::Pointer& to) override {
    if (lineFrom_) return click(view, to);
    const double pixel = view.zoom().pixelsInDrawing(1);
    const bool isClosed = length(hand_.back() - hand_.front()) < closing * pixel;
    if (isClosed) hand_.back() = hand_.front();
    geometry::Path curve = geometry::freehand(hand_, tolerance * pixel);
    if (isClosed && !curve.isEmpty()) curve.close();
    finish(view, std::move(curve));
  }

  void cancel(CZozivorView& view) override {
    lineFrom_.reset();
    hand_.clear();
    view.GetTransientObjectMgr().RemoveObject(band_);
    tellNothing(view);
  }

  bool key(CZozivorView& view, int key) override {
    if (key != VK_ESCAPE || !lineFrom_) return false;
    cancel(view);
    return true;
  }

 private:
  void show(CZozivorView& view, geometry::Path line) {
    band_.show(std::move(line));
    view.GetTransientObjectMgr().AddObject(band_);
  }
  void finish(CZozivorView& view, geometry::Path curve) {
    cancel(view);
    tools::report(tools::createCurve(view, std::move(curve)));
  }

  std::optional<Point> lineFrom_;
  std::vector<RealPoint> hand_;
  tools::RubberBand band_;
};

}  // namespace

void InitializeFreehandTool() {
  tools::registerTool<FreehandTool>(id);
}

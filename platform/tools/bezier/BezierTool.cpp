#include "tools/bezier/BezierTool.h"

#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "tools/base/Creation.h"
#include "tools/base/Readouts.h"
#include "tools/base/RubberBand.h"
#include "tools/base/ToolboxTool.h"
#include "windows/Keys.h"

namespace {

constexpr tools::ToolId id{.number = 6, .distinct = 0xB6, .command = 39295};
/// A click so near to the first node closes the curve, in pixels.
constexpr double closing = 6;

struct PathNode {
  RealPoint place;
  /// From the node to the control point behind it; the one before it lies across.
  RealPoint handle{};
};

class BezierTool : public tools::ToolboxTool {
 public:
  BezierTool() : ToolboxTool(id) {}

 protected:
  /// Nodes snap, handles don't.
  std::optional<CSnappingManager::How> snapping(CZozivorView&, const tools::Pointer&) override {
    if (isDragging()) return std::nullopt;
    CSnappingManager::How how;
    if (!nodes_.empty()) how.anchor = nodes_.back().place;
    return how;
  }

  /// Choosing another tool keeps what is drawn.
  void end(CZozivorView& view) override { finish(view, false); }

  void press(CZozivorView& view, const tools::Pointer& at) override {
    closes_ = nodes_.size() > 1 && length(RealPoint(at.place) - nodes_.front().place) <
                                       view.zoom().pixelsInDrawing(closing);
    if (closes_) return;
    const Point place =
        nodes_.empty() ? at.place : tools::atSteps(rounded(nodes_.back().place), at);
    nodes_.push_back({place});
  }
  void click(CZozivorView& view, const tools::Pointer& at) override {
    closes_ ? finish(view, true) : show(view, at.place);
  }
  void drag(CZozivorView& view, const tools::Pointer&, const tools::Pointer& to) override {
    PathNode& node = closes_ ? nodes_.front() : nodes_.back();
    node.handle = RealPoint(tools::atSteps(rounded(node.place), to)) - node.place;
    show(view, std::nullopt);
  }
  void release(CZozivorView& view, const tools::Pointer&, const tools::Pointer&) override {
    if (closes_) finish(view, true);
  }
  void hover(CZozivorView& view, const tools::Pointer& at) override {
    if (nodes_.empty()) return;
    const Point to = tools::atSteps(rounded(nodes_.back().place), at);
    show(view, to);
    tell(view, at, tools::lineText(view, nodes_.back().place, to));
  }
  void doubleClick(CZozivorView& view, const tools::Pointer&) override { finish(view, false); }
  void cancel(CZozivorView&) override {}

  bool key(CZozivorView& view, int key) override {
    if (nodes_.empty()) return false;
    switch (key) {
      case VK_ESCAPE:
        nodes_.clear();
        view.GetTransientObjectMgr().RemoveObject(band_);
        tellNothing(view);
        return true;
      case VK_BACK:
      case VK_DELETE:
        nodes_.pop_back();
        show(view, std::nullopt);
        return true;
      case VK_RETURN:
      case VK_SPACE:
        finish(view, false);
        return true;
      default:
        return false;
    }
  }

 private:
  geometry::Path path(std::optional<Point> next, bool closed) const {
    geometry::Path path;
    const auto add = [&path](const PathNode& from, const PathNode& to) {
      if (from.handle == RealPoint{} && to.handle == RealPoint{}) {
        path.lineTo(rounded(to.place));
      } else {
        path.curveTo(rounded(from.place + from.handle), rounded(to.place - to.handle),
                     rounded(to.place));
      }
    };
    if (nodes_.empty()) return path;
    path.moveTo(rounded(nodes_.front().place));
    for (std::size_t i = 1; i < nodes_.size(); ++i) add(nodes_[i - 1], nodes_[i]);
    if (next) add(nodes_.back(), {*next});
    if (closed) {
      add(nodes_.back(), nodes_.front());
      path.close();
    }
    return path;
  }

  void show(CZozivorView& view, std::optional<Point> next) {
    band_.show(path(next, closes_));
    view.GetTransientObjectMgr().AddObject(band_);
  }

  void finish(CZozivorView& view, bool closed) {
    geometry::Path curve = path(std::nullopt, closed);
    const bool isCurve = nodes_.size() > 1;
    nodes_.clear();
    view.GetTransientObjectMgr().RemoveObject(band_);
    tellNothing(view);
    if (isCurve) tools::report(tools::createCurve(view, std::move(curve)));
  }

  std::vector<PathNode> nodes_;
  bool closes_ = false;
  tools::RubberBand band_;
};

}  // namespace

void InitializeBezierTool() {
  tools::registerTool<BezierTool>(id);
}

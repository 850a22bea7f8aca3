#include "tools/pick/PickTool.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "document/Log.h"
#include "document/Pick.h"
#include "document/operations/Transforms.h"
#include "geometry/Shapes.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StateRegistry.h"
#include "tools/pick/SelectionBox.h"

namespace {

constexpr UINT command = 39800;
/// How near to a thin line one has to point, in pixels.
constexpr double nearness = 4;

const document::Node* shownPage(const CZozivorView& view) {
  const document::Version& version = view.GetDocument()->version();
  return version.find(version.data().activePage);
}

WNodeHandle objectAt(const CZozivorView& view, Point place) {
  const CZozivorDoc& document = *view.GetDocument();
  const document::Node* page = shownPage(view);
  const document::Node* hit = page ? document::objectAt(document.version(), *page, place,
                                                        view.zoom().pixelsInDrawing(nearness))
                                   : nullptr;
  return hit ? document.handle(document::outermost(document.version(), *hit)) : WNodeHandle();
}

class PickTool : public tools::DragTool {
 public:
  int GetStateNumber() const override { return 1; }
  GUID GetStateID() const override { return pickState; }
  bool IsBaseState() const override { return true; }
  UINT GetCommandID() const override { return command; }

 protected:
  void start(CZozivorView& view, WPARAM) override { box_.emplace(view); }
  void end(CZozivorView&) override { box_.reset(); }

  void press(CZozivorView& view, const tools::Pointer& at) override {
    CTreeMgr& tree = *view.GetDocument()->TreeMgr();
    const WNodeHandle hit = objectAt(view, at.place);
    isMarquee_ = !hit;
    if (!hit) {
      if (!at.shift) tree.ClearSel();
    } else if (at.shift) {
      tree.selection().contains(hit.GetStaticID()) ? tree.UnSelectNode(hit)
                                                   : void(tree.SelectNode(hit));
    } else if (!tree.selection().contains(hit.GetStaticID())) {
      tree.ClearSel();
      tree.SelectNode(hit);
    }
  }

  void drag(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    if (isMarquee_) {
      marquee_.show(geometry::rectangle(Rect::between(from.place, to.place)));
      view.GetTransientObjectMgr().AddObject(marquee_);
    } else {
      box_->showMoved(moveOf(from, to));
    }
  }

  void cancel(CZozivorView& view) override {
    view.GetTransientObjectMgr().RemoveObject(marquee_);
    if (box_) box_->showMoved({});
  }

  void release(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    cancel(view);
    CZozivorDoc& document = *view.GetDocument();
    if (isMarquee_) {
      const document::Node* page = shownPage(view);
      if (!page) return;
      for (const document::Node* node : document::objectsInside(
               document.version(), *page, Rect::between(from.place, to.place))) {
        document.TreeMgr()->SelectNode(document.handle(*node));
      }
    } else {
      tools::report(LogDistortMove(document, moveOf(from, to)));
    }
  }

 private:
  /// With Control straight across or straight up.
  static Point moveOf(const tools::Pointer& from, const tools::Pointer& to) {
    Point move = rounded(RealPoint(to.place) - RealPoint(from.place));
    if (to.control) (std::abs(move.x) < std::abs(move.y) ? move.x : move.y) = 0;
    return move;
  }

  std::optional<tools::SelectionBox> box_;
  tools::RubberBand marquee_{{.dotted = true}};
  bool isMarquee_ = false;
};

}  // namespace

void InitializePickTool() {
  registerTool(command, pickState, [] { return std::make_unique<PickTool>(); });
}

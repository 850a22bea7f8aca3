#include "tools/pick/PickTool.h"

#include <optional>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "document/Pick.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "geometry/Shapes.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/Readouts.h"
#include "tools/base/Reshaping.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StateMachine.h"
#include "tools/pick/SelectionBox.h"
#include "windows/CWinApp.h"
#include "windows/Keys.h"

namespace {

using tools::Handle;
using tools::Pointer;
using tools::SelectionBox;

constexpr UINT command = 39800;
constexpr UINT editNodes = 39901;
/// How near to a thin line one has to point, in pixels.
constexpr double nearness = 4;

/// With Control straight across or straight up.
Point moveOf(const Pointer& from, const Pointer& to) {
  Point move = rounded(RealPoint(to.place) - RealPoint(from.place));
  if (to.control) (std::abs(move.x) < std::abs(move.y) ? move.x : move.y) = 0;
  return move;
}

class PickTool : public tools::DragTool {
 public:
  int GetStateNumber() const override { return 1; }
  GUID GetStateID() const override { return pickState; }
  bool IsBaseState() const override { return true; }
  UINT GetCommandID() const override { return command; }
  Cursor GetCursor(CZozivorView&) override { return cursor_; }

 protected:
  void start(CZozivorView& view, WPARAM) override { box_.emplace(view); }
  void end(CZozivorView&) override { box_.reset(); }

  /// An object is held by the point of it that was pressed on; then that point snaps to others.
  std::optional<CSnappingManager::How> snapping(CZozivorView& view, const Pointer& at) override {
    CZozivorDoc& document = *view.GetDocument();
    const auto isMoved = [&document](const document::Node& node) {
      return isSelected(document, node);
    };
    if (!isDragging()) {
      if (!box_ || box_->isEmpty() || box_->handleAt(at.pixel) != Handle::none) return std::nullopt;
      return CSnappingManager::How{.counts = isMoved, .onlyPoints = true};
    }
    if (action_ == Action::frame) return std::nullopt;
    CSnappingManager::How how{.anchor = pressedPlace()};
    if (action_ == Action::moveCentre) return how;
    how.counts = [isMoved](const document::Node& node) { return !isMoved(node); };
    if (action_ == Action::move) {
      const Point from = *pressedPlace();
      how.dragged = Matrix::translation(double(at.place.x) - from.x, double(at.place.y) - from.y)
                        .mapBox(box_->box());
    }
    return how;
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    cursor_ = box_->cursorFor(box_->handleAt(at.pixel));
    view.SetCursor(cursor_);
  }

  void press(CZozivorView& view, const Pointer& at) override {
    CTreeMgr& tree = *view.GetDocument()->TreeMgr();
    handle_ = box_->handleAt(at.pixel);
    centreBefore_ = box_->centre();
    wasSelected_ = false;
    if (handle_ != Handle::none) {
      action_ = handle_ == Handle::centre ? Action::moveCentre : Action::reshape;
      return;
    }
    const WNodeHandle hit = objectAt(view, at);
    action_ = hit ? Action::move : Action::frame;
    if (!hit) {
      if (!at.shift) tree.ClearSel();
      return;
    }
    wasSelected_ = tree.selection().contains(hit.GetStaticID());
    if (at.shift) {
      wasSelected_ ? tree.UnSelectNode(hit) : void(tree.SelectNode(hit));
      wasSelected_ = false;
    } else if (!wasSelected_) {
      tree.ClearSel();
      tree.SelectNode(hit);
    }
  }

  /// A second click on what is selected changes what the handles do.
  void click(CZozivorView&, const Pointer&) override {
    if (!wasSelected_) return;
    box_->setMode(box_->mode() == SelectionBox::Mode::stretch ? SelectionBox::Mode::turn
                                                              : SelectionBox::Mode::stretch);
  }

  void doubleClick(CZozivorView& view, const Pointer& at) override {
    if (objectAt(view, at)) AfxGetMainWnd()->PostMessage(WM_COMMAND, editNodes);
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    switch (action_) {
      case Action::frame:
        frame_.show(geometry::rectangle(Rect::between(from.place, to.place)));
        view.GetTransientObjectMgr().AddObject(frame_);
        break;
      case Action::move: {
        const Point move = moveOf(from, to);
        box_->preview(Matrix::translation(move.x, move.y));
        tell(view, to,
             tools::distanceText(view, length(view.drawingPlane().inverted().mapVector(move))));
        break;
      }
      case Action::reshape:
        reshape(view, tools::Reshaping(*box_, handle_, from, to), to);
        break;
      case Action::moveCentre:
        box_->moveCentre(to.control ? box_->nearestHandle(to.place) : RealPoint(to.place));
        break;
    }
  }

  void cancel(CZozivorView& view) override {
    view.GetTransientObjectMgr().RemoveObject(frame_);
    if (!box_) return;
    box_->endPreview();
    if (action_ == Action::moveCentre) box_->moveCentre(centreBefore_);
  }

  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    CZozivorDoc& document = *view.GetDocument();
    const RealPoint centre = box_->centre();
    cancel(view);
    switch (action_) {
      case Action::frame:
        selectInside(document, Rect::between(from.place, to.place), to.alt);
        break;
      case Action::move:
        tools::report(LogDistortMove(document, moveOf(from, to), leavesCopy()));
        break;
      case Action::reshape: {
        const tools::Reshaping reshaping(*box_, handle_, from, to);
        tools::report(reshaping.log(document, leavesCopy()));
        break;
      }
      case Action::moveCentre:
        box_->moveCentre(centre);
        // The centre of a single object is kept with it.
        if (document.TreeMgr()->NumSelected() == 1) {
          tools::report(LogObjectMoveCentre(document, rounded(centre)));
        }
        break;
    }
  }

  bool key(CZozivorView& view, int key) override {
    if (key != VK_TAB) return false;
    selectNext(*view.GetDocument(), isKeyDown(VK_SHIFT));
    return true;
  }

 private:
  enum class Action { frame, move, reshape, moveCentre };

  void reshape(CZozivorView& view, const tools::Reshaping& reshaping, const Pointer& to) {
    box_->preview(reshaping.matrix());
    if (const auto degrees = reshaping.degrees()) return tell(view, to, tools::angleText(*degrees));
    const Rect after = reshaping.matrix().mapBox(box_->box());
    tell(view, to, tools::sizeText(view, double(after.width()), double(after.height())));
  }

  /// By itself or with the group that it lies in.
  static bool isSelected(const CZozivorDoc& document, const document::Node& node) {
    for (const document::Node* at = &node; at; at = document.version().parent(*at)) {
      if (document.selection().contains(at->id)) return true;
    }
    return false;
  }

  static const document::Node* pageOf(const CZozivorDoc& document) {
    return document.version().find(document.version().data().activePage);
  }

  /// With Alt what lies below the selected object; with Control a member of a group.
  static WNodeHandle objectAt(const CZozivorView& view, const Pointer& at) {
    const CZozivorDoc& document = *view.GetDocument();
    const document::Version& version = document.version();
    const document::Node* page = pageOf(document);
    if (!page) return {};
    const double within = view.zoom().pixelsInDrawing(nearness);
    const document::Node* hit = nullptr;
    for (const document::Node* object : document::objectsAt(version, *page, at.place, within)) {
      const document::Node& whole = at.control ? *object : document::outermost(version, *object);
      if (!hit) hit = &whole;
      if (!at.alt) break;
      if (document.selection().contains(whole.id)) {
        hit = nullptr;  // the next one is meant
      } else if (hit == &whole) {
        break;
      }
    }
    return hit ? document.handle(*hit) : WNodeHandle();
  }

  /// With Alt everything that the frame touches.
  static void selectInside(CZozivorDoc& document, const Rect& area, bool touching) {
    const document::Node* page = pageOf(document);
    if (!page) return;
    for (const document::Node* node :
         touching ? document::objectsTouching(document.version(), *page, area)
                  : document::objectsInside(document.version(), *page, area)) {
      document.TreeMgr()->SelectNode(document.handle(*node));
    }
  }

  /// Walks through all objects of the page, from back to front.
  static void selectNext(CZozivorDoc& document, bool backwards) {
    const document::Version& version = document.version();
    const document::Node* page = pageOf(document);
    if (!page) return;
    const auto all = document::objectsTouching(version, *page, version.paintedBox(*page));
    if (all.empty()) return;
    const auto selected = std::ranges::find(all, document.selection().first(), &document::Node::id);
    std::size_t next = backwards ? all.size() - 1 : 0;
    if (selected != all.end()) {
      const std::size_t place = selected - all.begin();
      next = (place + (backwards ? all.size() - 1 : 1)) % all.size();
    }
    document.TreeMgr()->ClearSel();
    document.TreeMgr()->SelectNode(document.handle(*all[next]));
  }

  std::optional<SelectionBox> box_;
  tools::RubberBand frame_{{.dotted = true}};
  Action action_ = Action::frame;
  Handle handle_ = Handle::none;
  RealPoint centreBefore_;
  bool wasSelected_ = false;
  Cursor cursor_ = Cursor::arrow;
};

}  // namespace

void InitializePickTool() {
  registerTool(command, pickState, [] { return std::make_unique<PickTool>(); });
}

#include "tools/node/NodeTool.h"

#include <algorithm>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/operations/Objects.h"
#include "document/operations/shapes/Curves.h"
#include "geometry/Bounds.h"
#include "geometry/Nodes.h"
#include "geometry/Shapes.h"
#include "geometry/Subpaths.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/Pointing.h"
#include "tools/base/Reshaping.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StandardResponse.h"
#include "tools/base/StateMachine.h"
#include "tools/node/NodeCommands.h"
#include "tools/node/NodeMarks.h"
#include "tools/node/Reshaping.h"
#include "windows/Keys.h"

namespace {

using tools::EditedCurve;
using tools::Handle;
using tools::HandleBox;
using tools::Pointer;
using Kind = EditedCurve::Hit::Kind;

constexpr UINT command = 39901;
constexpr GUID nodeState = stateClass(0xDB);
constexpr UINT deleteSelection = 33555;
constexpr UINT deleteNodes = 33922;
constexpr UINT addNodes = 33923;
constexpr UINT scaleNodes = 33936;
constexpr UINT turnNodes = 33937;
/// How near to a node or a line one has to point, in pixels.
constexpr double nearness = 5;

class NodeTool : public tools::DragTool {
 public:
  int GetStateNumber() const override { return 2; }
  GUID GetStateID() const override { return nodeState; }
  bool IsBaseState() const override { return true; }
  UINT GetCommandID() const override { return command; }
  Cursor GetCursor(CZozivorView&) override { return cursor_; }

  bool canDo(UINT id) const {
    if (id == scaleNodes || id == turnNodes) return geometry::enabledCount(curve_.path()) > 1;
    const tools::NodeCommand* change = tools::nodeCommand(id);
    if (!change || !curve_) return false;
    return clicked_ || geometry::enabledCount(curve_.path()) >= change->least;
  }

 protected:
  void start(CZozivorView& view, WPARAM) override {
    CZozivorDoc& document = *view.GetDocument();
    const auto follow = [this, &view] {
      // What is being dragged must not change under the hand.
      if (isDragging()) return;
      clicked_.reset();
      curve_.load(*view.GetDocument());
      show(view, false);
      view.GetTransientObjectMgr().UpdateObjects();
    };
    documentChanged_ =
        document.changed.listen([follow](const ZAdadTransDoc::Changed&) { follow(); });
    selectionChanged_ = document.selectionChanged.listen(follow);
    curve_ = {};
    follow();
  }

  void end(CZozivorView& view) override {
    documentChanged_ = selectionChanged_ = {};
    endTransforming(view);
    clicked_.reset();
    curve_ = {};
    show(view, false);
  }

  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    if (!isDragging() || (hit_.kind != Kind::node && hit_.kind != Kind::control)) {
      return std::nullopt;
    }
    return CSnappingManager::How{
        .anchor = RealPoint(before_.onPage(hit_.point)),
        .counts = [edited = curve_.object().GetStaticID()](const document::Node& node) {
          return node.id != edited;
        }};
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    if (const Handle handle = handleAt(at); handle != Handle::none) {
      cursor_ = box_->cursorFor(handle);
      return view.SetCursor(cursor_);
    }
    const Kind over = hitAt(view, at).kind;
    cursor_ = over == Kind::nothing   ? Cursor::arrow
              : over == Kind::segment ? Cursor::hand
                                      : Cursor::move;
    view.SetCursor(cursor_);
  }

  void press(CZozivorView& view, const Pointer& at) override {
    handle_ = handleAt(at);
    before_ = curve_;
    hit_ = {};
    if (handle_ != Handle::none) return;
    endTransforming(view);
    hit_ = hitAt(view, at);
    clicked_.reset();
    if (hit_.kind == Kind::node) {
      const bool wasChosen = curve_.path().types[hit_.point].isEnabled();
      if (!at.shift && !wasChosen) geometry::enableAll(curve_.path(), false);
      geometry::setEnabled(curve_.path(), hit_.point, !at.shift || !wasChosen);
    } else if (hit_.kind == Kind::nothing && !at.shift) {
      geometry::enableAll(curve_.path(), false);
    }
    before_ = curve_;
    show(view, false);
  }

  void click(CZozivorView& view, const Pointer& at) override {
    if (handle_ != Handle::none) return;
    if (hit_.kind == Kind::segment) {
      geometry::enableAll(curve_.path(), false);
      clicked_ = hit_;
      show(view, false);
    } else if (hit_.kind == Kind::nothing) {
      editOther(view, at);
    }
  }

  /// Adds a node to the line, or takes one away.
  void doubleClick(CZozivorView& view, const Pointer& at) override {
    const EditedCurve::Hit hit = hitAt(view, at);
    if (hit.kind == Kind::segment) {
      clicked_ = hit;
      handleCommand(view, addNodes);
    } else if (hit.kind == Kind::node) {
      geometry::enableAll(curve_.path(), false);
      geometry::setEnabled(curve_.path(), hit.point);
      handleCommand(view, deleteNodes);
    }
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    if (handle_ != Handle::none) return transform(view, from, to);
    if (hit_.kind == Kind::nothing) {
      frame_.show(geometry::rectangle(Rect::between(from.place, to.place)));
      view.GetTransientObjectMgr().AddObject(frame_);
      return;
    }
    curve_ = before_;
    geometry::Path& path = curve_.path();
    switch (hit_.kind) {
      case Kind::node: {
        if (const auto shape = pulled(to)) {
          curve_ =
              before_.with(outlineOf(*shape), std::make_shared<const document::Recipe>(*shape));
          break;
        }
        const Point start = before_.onPage(hit_.point);
        const RealPoint by = RealPoint(tools::atSteps(start, to)) - RealPoint(start);
        geometry::moveNodes(path, curve_.vectorFromPage(by));
        break;
      }
      case Kind::control: {
        const Point node = before_.onPage(before_.nodeOf(hit_.point));
        geometry::moveControl(path, hit_.point, curve_.fromPage(tools::atSteps(node, to)));
        break;
      }
      default:
        geometry::bendSegment(path, hit_.point, std::clamp(hit_.t, 0.1, 0.9),
                              curve_.vectorFromPage(RealPoint(to.place) - RealPoint(from.place)));
    }
    show(view, true);
  }

  void cancel(CZozivorView& view) override {
    view.GetTransientObjectMgr().RemoveObject(frame_);
    if (hit_.kind != Kind::nothing || handle_ != Handle::none) curve_ = before_;
    show(view, false);
  }

  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    const EditedCurve after = curve_;
    cancel(view);
    if (handle_ != Handle::none) {
      if (handle_ == Handle::centre) return;
      edit(view, after.path());
      return showBox(view, box_->mode());
    }
    if (hit_.kind == Kind::node && pulled(to)) return reshape(view, after);
    geometry::Path changed = after.path();
    if (hit_.kind == Kind::nothing) {
      curve_.chooseIn(Rect::between(from.place, to.place));
      return show(view, false);
    }
    if (hit_.kind == Kind::node) joinEnds(view, changed);
    edit(view, std::move(changed));
  }

  bool key(CZozivorView& view, int key) override {
    switch (key) {
      case VK_ESCAPE:
        if (box_) {
          endTransforming(view);
          return true;
        }
        if (!clicked_ && geometry::enabledCount(curve_.path()) == 0) return false;
        clicked_.reset();
        geometry::enableAll(curve_.path(), false);
        show(view, false);
        return true;
      case VK_DELETE:
      case VK_BACK:
        return handleCommand(view, deleteNodes);
      case VK_INSERT:
      case VK_ADD:
        return handleCommand(view, addNodes);
      case VK_TAB:
        chooseNext(isKeyDown(VK_SHIFT));
        show(view, false);
        return true;
      default:
        return false;
    }
  }

  bool handleCommand(CZozivorView& view, UINT id) override {
    if (id == deleteSelection) id = deleteNodes;
    if (id == scaleNodes || id == turnNodes) {
      if (canDo(id))
        showBox(view, id == turnNodes ? HandleBox::Mode::turn : HandleBox::Mode::stretch);
      return true;
    }
    if (const auto way = nudgeOf(id, view.GetDocument()->version().preferences()))
      return nudge(view, *way);
    const tools::NodeCommand* change = tools::nodeCommand(id);
    if (!change) return false;
    // Without a chosen node "Delete" means the whole object.
    if (!canDo(id)) return id != deleteNodes;

    geometry::Path path = curve_.path();
    if (clicked_ && id == addNodes) {
      geometry::addNode(path, clicked_->point, clicked_->t);
    } else {
      if (clicked_) geometry::setEnabled(path, clicked_->point);
      // Aligned and alike is what looks so on the page.
      const bool isTurned = !curve_.toPage().isTranslation() && curve_.toPage().isInvertible();
      if (isTurned) path.transform(curve_.toPage());
      if (!change->change(path)) return true;
      if (isTurned) path.transform(curve_.toPage().inverted());
    }
    edit(view, std::move(path));
    return true;
  }

 private:
  EditedCurve::Hit hitAt(const CZozivorView& view, const Pointer& at) const {
    return curve_.hitAt(at.place, view.zoom().pixelsInDrawing(nearness));
  }

  void show(CZozivorView& view, bool withOutline) {
    Tarmis::CTransientObjectMgr& shown = view.GetTransientObjectMgr();
    if (!curve_) return shown.RemoveObject(marks_);
    marks_.show(curve_, clicked_ ? std::optional(placeOf(*clicked_)) : std::nullopt, withOutline);
    shown.AddObject(marks_);
  }

  Point placeOf(const EditedCurve::Hit& hit) const {
    return rounded(
        curve_.toPage().map(geometry::segmentEndingAt(curve_.path(), hit.point).at(hit.t)));
  }

  void edit(CZozivorView& view, geometry::Path path) {
    const WNodeHandle object = curve_.object();
    clicked_.reset();
    // First, so that the chosen nodes are known when the drawing tells of the change.
    const EditedCurve before = std::exchange(curve_, curve_.with(path));
    if (const Result edited = LogCurveEdit(object, std::move(path)); !edited) {
      curve_ = before;
      tools::report(edited);
    }
    show(view, false);
  }

  bool nudge(CZozivorView& view, Point way) {
    if (geometry::enabledCount(curve_.path()) == 0) return false;
    geometry::Path path = curve_.path();
    geometry::moveNodes(path, curve_.vectorFromPage(way));
    edit(view, std::move(path));
    return true;
  }

  Handle handleAt(const Pointer& at) const {
    return box_ ? box_->handleAt(at.pixel) : Handle::none;
  }

  /// Handles around the chosen nodes.
  void showBox(CZozivorView& view, HandleBox::Mode mode) {
    geometry::Path path = curve_.path();
    path.transform(curve_.toPage());
    if (!box_) box_.emplace(view);
    box_->setBox(geometry::enabledBounds(path));
    box_->setMode(mode);
    view.GetTransientObjectMgr().AddObject(*box_);
  }

  void endTransforming(CZozivorView& view) {
    if (!box_) return;
    view.GetTransientObjectMgr().RemoveObject(*box_);
    box_.reset();
  }

  void transform(CZozivorView& view, const Pointer& from, const Pointer& to) {
    if (handle_ == Handle::centre) return box_->moveCentre(to.place);
    const Matrix onPage = tools::Reshaping(*box_, handle_, from, to).matrix();
    curve_ = before_;
    geometry::transformNodes(curve_.path(),
                             then(then(curve_.toPage(), onPage), curve_.toPage().inverted()));
    show(view, true);
  }

  /// A rectangle or an ellipse whose node is pulled to a place; nothing for free curves.
  std::optional<document::Recipe> pulled(const Pointer& to) const {
    if (!before_.recipe()) return std::nullopt;
    return tools::reshaped(*before_.recipe(), before_.path().points[hit_.point],
                           before_.fromPage(to.place), to.shift);
  }

  void reshape(CZozivorView& view, const EditedCurve& after) {
    CZozivorDoc& document = *view.GetDocument();
    const WNodeHandle object = after.object();
    curve_ = after;
    Result done = document.edit([&](document::Draft& draft) {
      draft.changeDetails(object.GetStaticID(),
                          [&](document::Details& details) { details.recipe = after.recipe(); });
      draft.change(object.GetStaticID(), [&](document::Node& node) {
        node.path = std::make_shared<const geometry::Path>(after.path());
      });
      return Result();
    });
    if (done) done = LogObjectReplace({document, {object}});
    tools::report(done);
    show(view, false);
  }

  /// An open end that is dropped on another becomes one with it.
  void joinEnds(const CZozivorView& view, geometry::Path& path) const {
    if (geometry::enabledCount(path) != 1 || !geometry::isOpenEnd(path, hit_.point)) return;
    const double within = view.zoom().pixelsInDrawing(nearness);
    const RealPoint end = curve_.toPage().map(RealPoint(path.points[hit_.point]));
    for (std::size_t i = 0; i < path.points.size(); ++i) {
      if (i == hit_.point || !path.types[i].isNode() || !geometry::isOpenEnd(path, i)) continue;
      if (length(curve_.toPage().map(RealPoint(path.points[i])) - end) > within) continue;
      geometry::moveNodes(path, RealPoint(path.points[i]) - RealPoint(path.points[hit_.point]));
      geometry::setEnabled(path, i);
      geometry::joinNodes(path);
      return;
    }
  }

  static void editOther(CZozivorView& view, const Pointer& at) {
    CZozivorDoc& document = *view.GetDocument();
    const document::Node* object = tools::objectAt(view, at.place);
    if (!object) return;
    document.TreeMgr()->ClearSel();
    document.TreeMgr()->SelectNode(document.handle(*object));
  }

  void chooseNext(bool backwards) {
    geometry::Path& path = curve_.path();
    std::vector<std::size_t> nodes;
    std::size_t chosen = 0;
    for (std::size_t i = 0; i < path.points.size(); ++i) {
      if (!path.types[i].isNode()) continue;
      if (path.types[i].isEnabled()) chosen = nodes.size() + 1;
      nodes.push_back(i);
    }
    if (nodes.empty()) return;
    const std::size_t next = backwards ? (chosen ? chosen : 1) + nodes.size() - 2 : chosen;
    geometry::enableAll(path, false);
    geometry::setEnabled(path, nodes[next % nodes.size()]);
  }

  EditedCurve curve_;
  /// As it was when the button was pressed.
  EditedCurve before_;
  EditedCurve::Hit hit_;
  /// While the chosen nodes are scaled or turned as a whole.
  std::optional<HandleBox> box_;
  Handle handle_ = Handle::none;
  /// A place on the line that was clicked: where a node would be added.
  std::optional<EditedCurve::Hit> clicked_;
  tools::NodeMarks marks_;
  tools::RubberBand frame_{{.dotted = true}};
  Cursor cursor_ = Cursor::arrow;
  Subscription documentChanged_;
  Subscription selectionChanged_;
};

}  // namespace

void InitializeNodeTool() {
  registerTool(command, nodeState, [] { return std::make_unique<NodeTool>(); });
}

CRVCommandState CRVGetCommandState(UINT command) {
  const IDrawStateMachine* machine = SMGetActiveStateMachine();
  const auto* tool = dynamic_cast<const NodeTool*>(machine ? machine->GetStateAt(0) : nullptr);
  return {tool && tool->canDo(command), false};
}

/*
 * Lets the user edit the outline of the selected object by its nodes, control points and segments,
 * or by handles around the chosen nodes. Listeners reload the working curve whenever the drawing
 * or the selection changes. A press finds out what was hit and takes a snapshot, a drag derives a
 * preview from that snapshot, and a release drops the preview and writes the result into the
 * document in one step. Commands from menus, keys and the property bar run through handleCommand()
 * and end in the same edit(). Presses on the grips of dimensions and connectors are lent to
 * another state.
 */
#include "tools/node/NodeTool.h"

#include <algorithm>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Status.h"
#include "application/StatusTexts.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Reach.h"
#include "document/SharedPlane.h"
#include "document/TextFrames.h"
#include "document/operations/Objects.h"
#include "document/operations/shapes/Curves.h"
#include "document/preferences/WPrefsApp.h"
#include "framework/Sounds.h"
#include "geometry/Bounds.h"
#include "geometry/Nodes.h"
#include "geometry/Shapes.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "names/texts/tools.h"
#include "tools/base/Constraints.h"
#include "tools/base/Creation.h"
#include "tools/base/LetterState.h"
#include "tools/base/MovePlanes.h"
#include "tools/base/Pointing.h"
#include "tools/base/Reshaping.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StandardResponse.h"
#include "tools/base/StateMachine.h"
#include "tools/base/Ties.h"
#include "tools/base/ToolboxTool.h"
#include "tools/node/ChosenNodes.h"
#include "tools/node/ChosenPart.h"
#include "tools/node/CornerRounding.h"
#include "tools/node/Grips.h"
#include "tools/node/NodeMarks.h"
#include "tools/node/Reshaping.h"
#include "windows/Keys.h"

namespace {

using tools::EditedCurve;
using tools::Handle;
using tools::HandleBox;
using tools::Pointer;
using Kind = EditedCurve::Hit::Kind;

constexpr tools::ToolId id{.number = 2,
                           .distinct = 0xDB,
                           .command = cmd::nodeTool,
                           .cursor = Cursor::nodes,
                           .group = cmd::nodeTools,
                           .bar = "Nodes",
                           .barName = texts::barNodes,
                           .hasBarForSelectionOnly = true};
/// How near to a node or a line one has to point, in pixels.
constexpr double nearness = 6;

/// Posted: a text may have been selected, whose letters have nodes of their own.
constexpr int lettersTimer = 123;

bool isTextSelected(const CZozivorDoc& document) {
  const document::Node* const object = tools::onlySelected(document);
  // Bent letters don't stand where the lines of their text are.
  return object && isText(*object) && !object->details->bends &&
         isFree(document.version(), *object, document::toChange);
}

/// Of the slider that smoothes, in wParam.
enum class Phase { begin = 1, change = 2, end = 3, settle = 4 };

// `curve_` is what is shown and `before_` its state at the press, while `hit_` and `handle_` say
// what the present drag is about. At most one of the two is set, as a handle is looked for first.
// The document itself isn't touched until edit(), reshape() or extract().
class NodeTool : public tools::ToolboxTool {
 public:
  NodeTool() : ToolboxTool(id) {}

  /// Outside this tool the command closes whole objects.
  bool OnCommand(CZozivorView& view, UINT command, CCmdUI* ui) override {
    if (command != cmd::closeCurve) return false;
    // With a `ui` the question is merely whether the command is possible; without one it is
    // carried out.
    ui ? ui->Enable(canDo(command)) : HandleMessage(view, command, {}, {});
    return true;
  }

  const document::Recipe* GetShapePreview() const override {
    // The pointer belongs to the curve, so it holds only until the next drag step replaces that.
    return isDragging() ? curve_.recipe().get() : nullptr;
  }

  CRVCommandState stateOf(UINT command) const {
    // The box marks the button of its own mode: turning that of rotateNodes, stretching that of
    // scaleNodes. handleCommand() relies on this to close the box on a second press.
    const bool isBoxed =
        box_ &&
        command == (box_->mode() == HandleBox::Mode::turn ? cmd::rotateNodes : cmd::scaleNodes);
    return {canDo(command),
            isBoxed || (command == cmd::elasticNodes && tools::preferences().GetElasticNodes())};
  }
  const EditedCurve& edited() const { return curve_; }

 protected:
  void start(CZozivorView& view, WPARAM) override {
    CZozivorDoc& document = *view.GetDocument();
    // The curve is loaded before the rest, as the marks and canDo() go by it. Asking for
    // scaleNodes serves both modes of the box, since rotateNodes has the same condition; with
    // fewer than two chosen nodes the box goes away.
    const auto follow = [this, &view] {
      clicked_.reset();
      unsmoothed_.reset();
      curve_.load(*view.GetDocument());
      show(view, false);
      if (box_) canDo(cmd::scaleNodes) ? showBox(view, box_->mode()) : endTransforming(view);
      if (isTextSelected(*view.GetDocument())) view.PostMessage(WM_TIMER, lettersTimer);
      view.PostMessage(Tarmis::WM_UPDATE_FEEDBACK);
    };
    documentChanged_ =
        document.changed.listen([follow](const ZAdadTransDoc::Changed&) { follow(); });
    selectionChanged_ = document.selectionChanged.listen(follow);
    nodesChosen_ = tools::nodesChosenByOthers().listen(follow);
    // Emptied first, so that load() has no earlier choice to carry over.
    curve_ = {};
    follow();
  }

  void end(CZozivorView& view) override {
    // The subscriptions are given up before the curve is emptied, since a call of the listener in
    // between would load it again.
    documentChanged_ = selectionChanged_ = nodesChosen_ = {};
    endTransforming(view);
    clicked_.reset();
    unsmoothed_.reset();
    curve_ = {};
    show(view, false);
    // This has to follow show(), which puts the grips up even if there is no curve.
    view.GetTransientObjectMgr().RemoveObject(grips_);
  }

  std::optional<CSnappingManager::How> snapping(CZozivorView& view, const Pointer&) override {
    if (!isDragging()) return std::nullopt;
    if (handle_ == Handle::centre) return CSnappingManager::How{.findsGuides = false};
    // A handle is found only while there is a box, so the box can be used behind this test.
    const bool stretches = handle_ != Handle::none && tools::Reshaping::stretches(*box_, handle_);
    // Bending a segment and drawing a frame follow the pointer freely.
    if (!stretches && hit_.kind != Kind::node && hit_.kind != Kind::control) return std::nullopt;
    CSnappingManager::How how{
        .anchor = pressedPlace(),
        .moves = true,
        .counts =
            [&version = view.GetDocument()->version(),
             edited = curve_.object().GetStaticID()](const document::Node& node) {
              // The edited object and those that follow it move along with the pointer, so
              // snapping to them would chase its own result.
              const auto isEdited = [edited](const document::Node& other) {
                return other.id == edited;
              };
              return !isEdited(node) && !tools::follows(version, node, isEdited);
            },
        .isHeldByPoint = hit_.kind == Kind::node};
    if (stretches) tools::Reshaping::keepToGrid(how, view, *box_, handle_);
    return how;
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    describeChosen(view);
    // What a press would take is asked in the same order as there: handles of the box, then grips,
    // then the curve.
    if (const Handle handle = handleAt(at); handle != Handle::none) {
      return showCursor(view, box_->cursorFor(handle));
    }
    const Kind over = tools::gripAt(view, at.place) ? Kind::node : hitAt(view, at).kind;
    // The exchange makes the sound play once on entering a node and not again until the pointer
    // has left.
    if (over == Kind::node && !std::exchange(isOverNode_, true)) playSoundOf("MouseOverNode");
    isOverNode_ = over == Kind::node;
    showCursor(view, over == Kind::nothing   ? Cursor::nodes
                     : over == Kind::segment ? Cursor::grab
                                             : Cursor::move);
  }

  std::optional<GUID> lendPress(CZozivorView& view, const Pointer& at) override {
    return tools::gripAt(view, at.place) ? std::optional(tools::gripState) : std::nullopt;
  }

  void press(CZozivorView& view, const Pointer& at) override {
    handle_ = handleAt(at);
    // Taken here for a drag on a handle, which leaves the function early, and once more at the
    // end, after the press may have changed the choice.
    before_ = curve_;
    hit_ = {};
    if (handle_ != Handle::none) {
      centreBefore_ = box_->centre();
      // Turning and moving the centre go by the pointer itself, so only a stretching handle is
      // held by its exact place.
      if (tools::Reshaping::stretches(*box_, handle_)) holdBy(view, box_->placeOf(handle_));
      return;
    }
    // A press beside the handles ends scaling or turning, and goes on as a press on the curve.
    endTransforming(view);
    hit_ = hitAt(view, at);
    clicked_.reset();
    if (hit_.kind == Kind::node) {
      const bool wasChosen = curve_.path().types[hit_.point].isEnabled();
      // A plain press on a node that is already chosen leaves the others chosen, so that they can
      // be dragged together; click() narrows the choice if no drag follows. With Shift the node
      // switches: a chosen one is let go, another is added.
      if (!at.shift && !wasChosen) geometry::enableAll(curve_.path(), false);
      geometry::setEnabled(curve_.path(), hit_.point, !at.shift || !wasChosen);
    } else if (hit_.kind == Kind::nothing && !at.shift) {
      geometry::enableAll(curve_.path(), false);
    }
    if (hit_.kind == Kind::node || hit_.kind == Kind::control)
      holdBy(view, curve_.onPage(hit_.point));
    // From now on cancel() goes back to the curve with its new choice, so an abandoned drag
    // doesn't undo the choosing.
    before_ = curve_;
    show(view, false);
  }

  void click(CZozivorView& view, const Pointer& at) override {
    if (handle_ != Handle::none) return;
    // A place on the line and chosen nodes exclude each other here, so the next command is clearly
    // about the one or the other.
    if (hit_.kind == Kind::segment) {
      geometry::enableAll(curve_.path(), false);
      clicked_ = hit_;
      show(view, false);
    } else if (hit_.kind == Kind::node && !at.shift) {
      // The press kept a group together in case of a drag. As none came, this node alone is meant.
      geometry::enableAll(curve_.path(), false);
      geometry::setEnabled(curve_.path(), hit_.point);
      show(view, false);
    } else if (hit_.kind == Kind::nothing) {
      editOther(view, at);
    }
  }

  /// The menu is about what is pointed at.
  void rightClick(CZozivorView& view, const Pointer& at) override {
    const EditedCurve::Hit hit = hitAt(view, at);
    const bool isOtherNode = hit.kind == Kind::node && !curve_.path().types[hit.point].isEnabled();
    // A node that is already chosen keeps the whole choice, so the menu can act on several. A
    // control point or an empty place changes nothing either.
    if (!isOtherNode && hit.kind != Kind::segment) return;
    endTransforming(view);
    geometry::enableAll(curve_.path(), false);
    if (isOtherNode) geometry::setEnabled(curve_.path(), hit.point);
    clicked_ = isOtherNode ? std::nullopt : std::optional(hit);
    show(view, false);
  }

  /// Adds a node to the line, or takes one away.
  void doubleClick(CZozivorView& view, const Pointer& at) override {
    const EditedCurve::Hit hit = hitAt(view, at);
    if (hit.kind == Kind::segment) {
      // The clicked place goes to the command through chosen(), which hands it over together with
      // the curve.
      clicked_ = hit;
      handleCommand(view, cmd::addNodes);
    } else if (hit.kind == Kind::node) {
      geometry::enableAll(curve_.path(), false);
      geometry::setEnabled(curve_.path(), hit.point);
      handleCommand(view, cmd::deleteNodes);
    }
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    if (handle_ != Handle::none) return transform(view, from, to);
    if (hit_.kind == Kind::nothing) {
      frame_.show(geometry::rectangle(Rect::between(from.place, to.place)));
      view.GetTransientObjectMgr().AddObject(frame_);
      return;
    }
    // Each step starts from the snapshot and applies the whole way since the press, so rounding
    // doesn't pile up and going back to the start gives the old form.
    curve_ = before_;
    geometry::Path& path = curve_.path();
    switch (hit_.kind) {
      case Kind::node:
        dragNode(view, from, to);
        break;
      case Kind::control: {
        // Steps of direction are counted from the node and not from where the press was, since the
        // arm is what should lie at a round angle.
        const Point node = before_.onPage(before_.nodeOf(hit_.point));
        const Point place = tools::atSteps(node, to);
        geometry::moveControl(path, hit_.point, curve_.fromPage(place));
        tell(view, to, tools::lineText(view, node, place));
        break;
      }
      default:
        // Near its ends a curve hardly answers to its control points, so bending there would throw
        // them far off. A segment gripped at 0.02 is therefore bent as if at 0.1.
        geometry::bendSegment(path, hit_.point, std::clamp(hit_.t, 0.1, 0.9),
                              curve_.vectorFromPage(RealPoint(to.place) - RealPoint(from.place)));
    }
    show(view, true);
  }

  void cancel(CZozivorView& view) override {
    view.GetTransientObjectMgr().RemoveObject(frame_);
    // The centre belongs to the box and not to the curve, so it has to be put back separately.
    if (handle_ == Handle::centre) box_->moveCentre(centreBefore_);
    // A frame drawn from an empty place hasn't changed the curve, so there is nothing to restore.
    if (hit_.kind != Kind::nothing || handle_ != Handle::none) curve_ = before_;
    show(view, false);
  }

  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    // The centre stays where it was moved to. It matters for the next turn only and isn't written
    // to the document.
    if (handle_ == Handle::centre) return;
    // Copied before cancel() takes the preview back, so that the edit below starts from the old
    // curve and can return to it if it fails.
    const EditedCurve after = curve_;
    cancel(view);
    if (handle_ != Handle::none) return edit(view, after.path());
    // A shape that still has its recipe is changed by that, and remains such a shape instead of
    // becoming a free curve.
    if (hit_.kind == Kind::node && pulled(to)) return reshape(view, after);
    geometry::Path changed = after.path();
    if (hit_.kind == Kind::nothing) {
      // Adds to the choice. Without Shift the press has emptied it, so the frame then gives a new
      // one.
      curve_.chooseIn(Rect::between(from.place, to.place));
      return show(view, false);
    }
    // Only a dragged node can join another. The curve is the old one again here, but joinEnd()
    // works on the path it is given and needs just the matrix, which hasn't changed.
    if (hit_.kind == Kind::node)
      curve_.joinEnd(changed, hit_.point, view.zoom().pixelsInDrawing(nearness));
    edit(view, std::move(changed),
         tools::planeKept(view, planeOfDrag(view), {curve_.object().GetStaticID()}));
  }

  bool key(CZozivorView& view, int key) override {
    switch (key) {
      case VK_ESCAPE:
        // Escape goes back one stage at a time: first the box, then the choice. With neither left
        // the answer is false, and the key is free for other uses.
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
      case VK_SUBTRACT:
        return handleCommand(view, cmd::deleteNodes);
      case VK_INSERT:
      case VK_ADD:
        return handleCommand(view, cmd::addNodes);
      case VK_TAB:
        endTransforming(view);
        curve_.chooseNext(isKeyDown(VK_SHIFT));
        show(view, false);
        return true;
      default:
        return false;
    }
  }

  bool handleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    // Coming back from another state is treated like the timer: if a text is still selected, the
    // state for its letters is called again.
    if (message == SM_RETURN || (message == WM_TIMER && wParam.number() == lettersTimer)) {
      if (isTextSelected(*view.GetDocument()))
        tools::report(
            machine().CallState(tools::letterState, document::Ground::selection, SM_START, {}, {}));
      return true;
    }
    if (message != cmd::curveSmoothness) return handleCommand(view, message);
    // The slider counts in hundredths: 35 becomes 0.35.
    smooth(view, Phase(wParam.number()), double(lParam.number()) / 100);
    return true;
  }

  bool handleCommand(CZozivorView& view, UINT command) override {
    // Nudging comes first, since canDo() doesn't know these commands and would turn them away.
    if (const auto way = nudgeOf(command, view.GetDocument()->version().preferences())) {
      return nudge(view, *way);
    }
    // Without a chosen node "Delete" means the whole object.
    if (command == cmd::deleteSelection && canDo(cmd::deleteNodes)) command = cmd::deleteNodes;
    // This also guards the last case below: a command that comes that far and passes has an entry
    // in the table. The exception is curveSmoothness, which handleMessage() therefore has to
    // divert before.
    if (!canDo(command)) return false;
    switch (command) {
      case cmd::chooseAllNodes:
        clicked_.reset();
        geometry::enableAll(curve_.path());
        show(view, false);
        break;
      case cmd::elasticNodes:
        tools::preferences().SetElasticNodes(!tools::preferences().GetElasticNodes());
        break;
      case cmd::scaleNodes:
      case cmd::rotateNodes:
        // The command of the present mode closes the box. The other one switches its mode, or
        // opens it.
        stateOf(command).isChecked
            ? endTransforming(view)
            : showBox(view, command == cmd::rotateNodes ? HandleBox::Mode::turn
                                                        : HandleBox::Mode::stretch);
        break;
      case cmd::extractPartOfCurve:
        extract(view);
        break;
      default:
        change(view, *tools::nodeCommand(command));
    }
    return true;
  }

 private:
  tools::ChosenPart chosen() const { return {curve_, clicked_}; }

  bool canDo(UINT command) const {
    // Without a curve nothing is possible, so what follows can count on one.
    if (!curve_) return false;
    if (command == cmd::chooseAllNodes || command == cmd::elasticNodes ||
        command == cmd::curveSmoothness)
      return true;
    // Two nodes at least, as a single one has no extent to scale or turn.
    if (command == cmd::scaleNodes || command == cmd::rotateNodes)
      return geometry::enabledCount(curve_.path()) > 1;
    if (command == cmd::extractPartOfCurve) return chosen().canBeExtracted();
    const tools::NodeCommand* const change = tools::nodeCommand(command);
    return change && chosen().can(*change);
  }

  /// The plane on which the curve was drawn; the page for one that runs along all axes, as a pipe
  /// does.
  EDrawingPlane liesOn(const CZozivorView& view) const {
    return planeOfAll(view.GetDocument()->version(), {curve_.object().GetStaticID()},
                      view.activePlane());
  }
  /// The same if the user draws on any plane, as the pick tool has it.
  Matrix planeOfCurve(const CZozivorView& view) const {
    return view.activePlane() == EDrawingPlane::flat
               ? Matrix()
               : view.GetDocument()->version().data().drawingProfile.matrixOf(liesOn(view));
  }
  /// Nodes go along that of their curve, and those of a pipe along the one in use: on the page a
  /// way along an axis would be like any other.
  Matrix planeOfDrag(const CZozivorView& view) const {
    const Matrix way = tools::planeOfWay(view);
    const bool leavesPlane = way != view.drawingPlane();
    // The way of the pointer wins if it has left the plane in use, or if the curve lies flat on
    // the page. Otherwise the nodes keep to the plane of their curve, even while the user draws on
    // another.
    return leavesPlane || liesOn(view) == EDrawingPlane::flat ? way : planeOfCurve(view);
  }

  void change(CZozivorView& view, const tools::NodeCommand& command) {
    // A change that gives no path is dropped, so the document gets no empty step.
    if (auto path = chosen().after(command, planeOfCurve(view))) edit(view, *std::move(path));
  }

  void extract(CZozivorView& view) {
    auto [part, others] = chosen().extracted();
    tools::report(tools::part(*view.GetDocument(), curve_.object().GetStaticID(), {others, part}));
  }

  /// Without a stretch of chosen nodes it is the whole curve. The drawing changes at the end.
  void smooth(CZozivorView& view, Phase phase, double amount) {
    if (!curve_) return;
    // The first message keeps the curve as it was, and later ones start from that. Sliding from
    // 0.8 back to 0.3 therefore gives a smoothing of 0.3 and not one on top of the other.
    if (!unsmoothed_) unsmoothed_ = curve_.path();
    geometry::Path path = *unsmoothed_;
    // Fewer than two chosen nodes mark no stretch, so everything is enabled for the work and
    // cleared after it. A single chosen node loses its mark this way when the result is shown.
    const bool isWhole = geometry::enabledCount(path) < 2;
    if (isWhole) geometry::enableAll(path);
    const bool isChanged = amount > 0 && geometry::smoothNodes(path, std::min(amount, 1.0));
    if (isWhole) geometry::enableAll(path, false);
    clicked_.reset();
    // At the end the curve is the untouched one again, because edit() keeps the present curve as
    // the one to return to on failure. In the other phases the smoothed path is a mere preview.
    curve_.path() = isChanged && phase != Phase::end ? path : *unsmoothed_;
    if (phase != Phase::end) return show(view, true);
    unsmoothed_.reset();
    // A slider let go at 0 leaves the document alone and just removes the preview.
    isChanged ? edit(view, std::move(path)) : show(view, false);
  }

  void dragNode(CZozivorView& view, const Pointer& from, const Pointer& to) {
    // A shape with a recipe goes by that and skips the rest. The readout compares the new measures
    // with those at the press.
    if (const auto shape = pulled(to)) {
      curve_ = before_.with(outlineOf(*shape), std::make_shared<const document::Recipe>(*shape));
      return tell(view, to, tools::measuresReadout(view, *shape, *before_.recipe()));
    }
    // The curve's own lines move, so the pointer does not snap to them; its other nodes stay. The
    // grid beside them may have drawn it away.
    const Point hand = view.zoom().toDrawing(to.pixel);
    const auto own = before_.fixedNodeNear(hand, view.zoom().pixelsInDrawing(nearness));
    const bool isOwnMeant = own && !to.keepsWay() && to.means(view.zoom(), *own, nearness);
    const Point place = isOwnMeant ? *own : tools::atSteps(from.place, to);
    // The way is measured on the page, but the path is in the object's own coordinates, so it is
    // turned back as a vector, without the shift of the matrix.
    const RealPoint by = curve_.vectorFromPage(RealPoint(place) - RealPoint(from.place));
    if (tools::preferences().GetElasticNodes()) {
      tools::moveElastically(curve_.path(), hit_.point, by);
    } else {
      geometry::moveNodes(curve_.path(), by);
    }
    tell(view, to, tools::moveReadout(view, from.place, place, tools::planeOfWay(view)));
  }

  EditedCurve::Hit hitAt(const CZozivorView& view, const Pointer& at) const {
    return curve_.hitAt(at.place, view.zoom().pixelsInDrawing(nearness));
  }

  void describeChosen(const CZozivorView& view) const {
    const Measures measures(view.GetDocument()->version());
    StatusSetCategoryText(status::chosenNodes(measures, curve_.path(), curve_.toPage()),
                          StatusPane::details);
  }

  /// "Select all" stops here when a curve is selected, and who wanted the objects wonders.
  void promptForAll() const {
    // Control points don't count, so they can't keep the prompt away. An empty text clears a
    // prompt that no longer holds.
    const auto isChosen = [](const auto& type) { return !type.isNode() || type.isEnabled(); };
    const bool areAll =
        curve_ && !curve_.path().isEmpty() && std::ranges::all_of(curve_.path().types, isChosen);
    StatusSetCategoryText(areAll ? loadString(texts::promptAllNodes) : "", StatusPane::prompt);
  }

  void show(CZozivorView& view, bool withOutline) {
    Tarmis::CTransientObjectMgr& shown = view.GetTransientObjectMgr();
    // Grips are shown whether or not there is a curve, as a dimension or a connector has none to
    // edit here.
    grips_.show(tools::gripsOfSelection(*view.GetDocument()));
    shown.AddObject(grips_);
    // A preview leaves the choice as it is, so the status line and the listeners hear of it only
    // when no drag or slider is under way.
    if (!withOutline) {
      describeChosen(view);
      promptForAll();
      tellOfChoice();
    }
    // The status has been brought up to date before this, so it is cleared as well when the last
    // curve goes.
    if (!curve_) return shown.RemoveObject(marks_);
    marks_.show(curve_, clicked_ ? std::optional(placeOf(*clicked_)) : std::nullopt,
                withOutline || curve_.isBent());
    shown.AddObject(marks_);
  }

  void tellOfChoice() {
    std::vector<std::size_t> chosen;
    const auto& types = curve_.path().types;
    for (std::size_t i = 0; i < types.size(); ++i) {
      if (!types[i].isControl() && types[i].isEnabled()) chosen.push_back(i);
    }
    // Many calls of show() leave the choice as it was, and these tell nobody. The new one is
    // stored before the event is sent, so a listener that leads back here finds nothing to tell.
    if (chosen == toldChoice_) return;
    toldChoice_ = std::move(chosen);
    nodeSelectionChanged().tell();
  }

  // Worked out anew from segment and position, so the dot lies on the curve as it is now.
  Point placeOf(const EditedCurve::Hit& hit) const {
    return rounded(
        curve_.toPage().map(geometry::segmentEndingAt(curve_.path(), hit.point).at(hit.t)));
  }

  /// A curve that tells its plane stays there.
  void edit(CZozivorView& view, geometry::Path path) {
    const document::Version& version = view.GetDocument()->version();
    // The plane is read from the document before the change, and the curve is put back on it.
    edit(view, std::move(path), tools::planeUnderAll(version, {curve_.object().GetStaticID()}));
  }
  void edit(CZozivorView& view, geometry::Path path, const std::optional<Matrix>& plane) {
    // with() drops the recipe, so after this the outline is a free curve in the working copy. If
    // the document refuses the change, the curve returns to what it was, choice and recipe
    // included.
    const WNodeHandle object = curve_.object();
    clicked_.reset();
    // First, so that the chosen nodes are known when the drawing tells of the change.
    const EditedCurve before = std::exchange(curve_, curve_.with(path));
    // The path for the document carries no choice; that lives in the working curve alone.
    geometry::enableAll(path, false);
    if (const Result edited = LogCurveEdit(object, std::move(path), before.isBent(), plane);
        !edited) {
      curve_ = before;
      tools::report(edited);
    }
    show(view, false);
  }

  bool nudge(CZozivorView& view, Point way) {
    // Without chosen nodes the command is declined, so that it can move the object as a whole.
    if (geometry::enabledCount(curve_.path()) == 0) return false;
    geometry::Path path = curve_.path();
    // The step is given on the page. On an object turned by 90 degrees a nudge to the right has to
    // become one along its other axis to look right.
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
    const Matrix plane = planeOfCurve(view);
    // First to the page, then into the plane, so that the box is measured along the axes of the
    // plane and not those of the page.
    path.transform(then(curve_.toPage(), plane.inverted()));
    // An existing box is kept and merely set anew, as when the mode changes or the drawing does.
    if (!box_) box_.emplace(view);
    box_->setBox(geometry::enabledBounds(path), plane);
    box_->setContents(HandleBox::Holds::members, {.moves = false});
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
    const tools::Reshaping reshaping(*box_, handle_, from, to);
    const Matrix onPage = reshaping.matrix();
    tell(view, to, reshaping.readout(view));
    // Like any other drag, scaling starts from the snapshot, since the matrix tells the whole
    // change since the press.
    curve_ = before_;
    // Nodes go from their own coordinates to the page, are changed there as the handles show it,
    // and go back. Without the way there and back, a turned object would be stretched along its
    // own axes.
    geometry::transformNodes(curve_.path(),
                             then(then(curve_.toPage(), onPage), curve_.toPage().inverted()));
    show(view, true);
  }

  /// A rectangle or an ellipse whose node is pulled to a place; nothing for free curves.
  std::optional<document::Recipe> pulled(const Pointer& to) const {
    // Expects that a node was hit, which the callers check. Form and place are taken from the
    // snapshot, so the preview of an earlier step has no influence.
    if (!before_.recipe()) return std::nullopt;
    return tools::reshaped(*before_.recipe(), before_.path().points[hit_.point],
                           before_.fromPage(to.place), to.centres(),
                           to.constrains() ? tools::constrainDegrees() : 0);
  }

  void reshape(CZozivorView& view, const EditedCurve& after) {
    curve_ = after;
    // The recipe is written instead of the path, so the object can be reshaped in the same manner
    // again.
    tools::report(tools::logShape(after.object(), *after.recipe()));
    show(view, false);
  }

  static void editOther(CZozivorView& view, const Pointer& at) {
    CZozivorDoc& document = *view.GetDocument();
    const document::Node* object = tools::objectAt(view, at.place);
    // Only locked objects are passed over. Selecting one tells the listeners, which load its
    // curve, so nothing more is needed here.
    if (object && isFree(document.version(), *object, {document::Bar::locked})) {
      const document::Version& version = document.version();
      tools::selectOnly(document, {shapeMeantBy(version, tools::wholeOf(version, *object)).id});
    }
  }

  /// The pointer, when it was last moved.
  bool isOverNode_ = false;
  EditedCurve curve_;
  /// As it was when the button was pressed.
  EditedCurve before_;
  // Set by a press, and read by the drag and the release after it.
  EditedCurve::Hit hit_;
  /// While the chosen nodes are scaled or turned as a whole.
  std::optional<HandleBox> box_;
  Handle handle_ = Handle::none;
  /// A place on the line that was clicked: where a node would be added.
  std::optional<EditedCurve::Hit> clicked_;
  tools::NodeMarks marks_;
  tools::RubberBand frame_{{.dotted = true}};
  tools::GripMarks grips_;
  // The centre of the box at the press, for cancel().
  RealPoint centreBefore_;
  /// While the slider that smoothes is held.
  std::optional<geometry::Path> unsmoothed_;
  Subscription documentChanged_;
  Subscription selectionChanged_;
  Subscription nodesChosen_;
  // The choice that listeners were last told of, as indices of points.
  std::vector<std::size_t> toldChoice_;
};

const NodeTool* toolInUse() {
  const IDrawStateMachine* machine = SMGetActiveStateMachine();
  // The cast of a null pointer is null again, so no machine, no state and another tool all give
  // the same answer.
  return dynamic_cast<const NodeTool*>(machine ? machine->GetStateAt(0) : nullptr);
}

}  // namespace

void InitializeNodeTool() {
  // The states for grips and corners are registered along with the tool, as it hands presses over
  // to them by identifier.
  tools::registerTool<NodeTool>(id);
  tools::registerGripDragging();
  tools::registerCornerRounding();
}

Event<>& nodeSelectionChanged() {
  // Made at the first call, so others can listen before the tool has ever been used.
  static Event<> event;
  return event;
}

CRVCommandState stateOfNodeCommand(UINT command) {
  const NodeTool* const tool = toolInUse();
  // While another tool is in use, its commands show the default state.
  return tool ? tool->stateOf(command) : CRVCommandState();
}

const EditedCurve* editedCurve() {
  const NodeTool* const tool = toolInUse();
  // Points at the tool's own working copy, which changes with each drag step and may be emptied,
  // so it is for use at once and not for keeping.
  return tool && tool->edited() ? &tool->edited() : nullptr;
}

#include "tools/pick/PickTool.h"

#include <array>
#include <optional>

#include "application/CZozivorDoc.h"
#include "application/IDrawSelectionInfo.h"
#include "application/Status.h"
#include "application/snapping/SnapKeys.h"
#include "application/text/TextMarks.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Directions.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/Pick.h"
#include "document/Recipe.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "document/preferences/WPrefsApp.h"
#include "document/snapping/GridSnapping.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/SnapPreferences.h"
#include "geometry/Shapes.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/BoxCompanion.h"
#include "tools/base/Constraints.h"
#include "tools/base/Creation.h"
#include "tools/base/MovePlanes.h"
#include "tools/base/Pointing.h"
#include "tools/base/Reshaping.h"
#include "tools/base/RubberBand.h"
#include "tools/base/SelectionBox.h"
#include "tools/base/StateMachine.h"
#include "tools/base/TextOutlet.h"
#include "tools/base/TextPoint.h"
#include "tools/base/Ties.h"
#include "tools/base/ToolboxTool.h"
#include "tools/pick/MoveCentre.h"
#include "tools/pick/Picking.h"
#include "tools/pick/RightDrag.h"
#include "windows/CWinApp.h"
#include "windows/Keys.h"

namespace {

using document::Node;
using document::PathType;
using tools::Handle;
using tools::MeasuredWay;
using tools::Pointer;
using tools::Reshaping;
using tools::SelectionBox;

constexpr tools::ToolId id{.number = 1,
                           .distinct = 0xE2,
                           .command = cmd::pickTool,
                           .cursor = Cursor::arrow,
                           .staysWhenAllIsSelected = true};

/// As far as the pointer along the nearest axis: in a projection also the one that leaves the
/// plane.
MeasuredWay moveAlongAxis(const CZozivorView& view, RealPoint from, const Pointer& to) {
  std::vector<Matrix> planes{to.plane};
  if (view.activePlane() != EDrawingPlane::flat) {
    for (const EDrawingPlane other : slantingPlanes) {
      planes.push_back(view.GetDocument()->version().data().drawingProfile.matrixOf(other));
    }
  }
  MeasuredWay best{{}, to.plane};
  for (const Matrix& plane : planes) {
    for (const RealPoint axis : {plane.mapVector({1, 0}), plane.mapVector({0, 1})}) {
      const RealPoint along = axis * (dot(RealPoint(to.place) - from, axis) / dot(axis, axis));
      if (length(along) > length(best.way) + 0.5) best = {along, plane};
    }
  }
  return best;
}

MeasuredWay moveOf(CZozivorView& view, const Pointer& from, const Pointer& to) {
  if (!to.constrains()) {
    const Point end = tools::atSteps(from.place, to);
    return {end == to.place ? to.exact - from.exact : RealPoint(end) - from.place,
            tools::planeOfWay(view)};
  }
  MeasuredWay move = moveAlongAxis(view, from.exact, to);
  // It may end on the grid, on an edge or level with a corner.
  if (to.hasSnapped && move.way != RealPoint())
    move.way = tools::alongAxis(from.exact, move.way, to) - from.exact;
  return move;
}

/// The command that edits an object further.
UINT editorOf(const Node& object) {
  if (object.pathType == PathType::dimension) return cmd::dimensionSettings;
  if (object.pathType == PathType::embedded) return cmd::editEmbeddedFile;
  const bool isText =
      object.pathType == PathType::artisticText || object.pathType == PathType::paragraphText;
  return isText                                   ? cmd::textTool
         : object.pathType == PathType::guideline ? cmd::guideOptions
                                                  : cmd::nodeTool;
}

/// On a closed outline two straight sides meet in a corner: where one becomes round there is none.
bool isBetweenCorners(const document::Version& version, const document::Snapped& point) {
  if (point.kind != document::SnapKind::node) return point.kind != document::SnapKind::lineEnd;
  const Node* const object = version.find(point.object);
  return point.directions.size() < 2 && object && object->path &&
         object->path->types.front().isClosed();
}

/// From where things were taken to where they are held.
class Way : public Tarmis::CBaseTransientObject {
 public:
  void show(RealPoint from, RealPoint to) {
    ends_ = {rounded(from), rounded(to)};
    changed();
  }
  void Draw(Tarmis::IDrawingSurface& surface) override {
    surface.DrawPolyline(ends_);
    surface.PushBrushStyle({display::white});
    for (const Point end : ends_) surface.DrawEllipseOnPoint(end, {6, 6});
    surface.PopBrushStyle();
  }

 private:
  std::array<Point, 2> ends_;
};

class PickTool : public tools::ToolboxTool, public IDrawStateObjectFilter {
 public:
  PickTool() : ToolboxTool(id) {}

  bool AcceptObject(WNodeHandle object) const override { return object.NodeInUse(); }
  const SelectionPreview* GetPreview() const override { return preview_ ? &*preview_ : nullptr; }

 protected:
  void start(CZozivorView& view, WPARAM) override {
    box_.emplace(view);
    box_->setMode(SelectionBox::Mode::stretch);
    companions_ = tools::makeBoxCompanions(view, tools::FrameOf::pickTool);
    // Panels select too, while the pointer is elsewhere. What others wrote there stays.
    const std::string turning = loadString(texts::turningHint);
    handlesChanged_ = view.GetDocument()->handlesChanged.listen([this, &view, turning] {
      if (StatusGetCategoryText(StatusPane::prompt) == turning) prompt(view);
    });
  }
  void end(CZozivorView&) override {
    handlesChanged_ = {};
    companions_.clear();
    box_.reset();
  }

  /// An object is held by the point of it that was pressed on; then that point snaps to others.
  std::optional<CSnappingManager::How> snapping(CZozivorView& view, const Pointer& at) override {
    const CZozivorDoc& document = *view.GetDocument();
    if (!isDragging()) {
      if (document.selection().isEmpty() || box().handleAt(at.pixel) != Handle::none) return {};
      return tools::pointsOfSelection(document);
    }
    const bool stretches = action_ == Action::reshape && Reshaping::stretches(box(), handle_);
    const bool laysGuideline = turnsGuideline() && !at.constrains();
    if (action_ != Action::move && !stretches && !laysGuideline) return std::nullopt;
    // The original that a copy has left is there like all else.
    const double reach = view.zoom().pixelsInDrawing(tools::preferences().GetGravityRadius());
    const bool hasLeft = leavesCopy() && length(RealPoint(at.place) - *pressedPlace()) > reach;
    CSnappingManager::How how{
        .anchor = laysGuideline ? box().centre() : RealPoint(*pressedPlace()),
        .moves = !laysGuideline,
        .counts = [&document, hasLeft](const Node& node) {
          const auto isMoved = [&](const Node& other) {
            return tools::isSelected(document, other);
          };
          return hasLeft || (!isMoved(node) && !tools::follows(document.version(), node, isMoved));
        }};
    if (stretches) Reshaping::keepToGrid(how, view, box(), handle_);
    if (action_ == Action::move) keepToGrid(how, view, at);
    return how;
  }

  std::optional<MeasuredWay> heldWay(const CZozivorView& view, RealPoint from,
                                     const Pointer& to) const override {
    if (action_ != Action::move || !to.constrains()) return ToolboxTool::heldWay(view, from, to);
    const MeasuredWay move = moveAlongAxis(view, from, to);
    return move.way == RealPoint() ? std::nullopt : std::optional(move);
  }

  std::optional<GUID> lendPress(CZozivorView&, const Pointer& at) override {
    return handleAt(at) == Handle::centre ? std::optional(moveCentreState) : companionAt(at);
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    prompt(view);
    showCursor(view, outletAt(view, at) || companionAt(at)
                         ? Cursor::hand
                         : box().cursorFor(box().handleAt(at.pixel)));
  }

  void press(CZozivorView& view, const Pointer& at) override {
    hasJustSelected_ = false;
    handle_ = handleAt(at);
    heldSide_.reset();
    outlet_ = outletAt(view, at);
    if (outlet_) {
      action_ = Action::linkText;
    } else if (handle_ == Handle::none) {
      pressOnObjects(view, at);
    } else {
      action_ = handle_ == Handle::middle ? Action::move : Action::reshape;
      isHeldByPoint_ = true;
      if (action_ != Action::reshape || Reshaping::stretches(box(), handle_)) {
        holdBy(view, handle_ == Handle::middle ? middleMeant(view, at) : box().placeOf(handle_));
        keptOnGrid_ = handle_ == Handle::middle ? boxOnGrid(view) : std::nullopt;
      } else if (turnsGuideline()) {
        holdBy(view, placeOnGuideline(*view.GetDocument(), view.zoom().toDrawing(at.pixel)));
      }
    }
  }

  /// A second click on what is selected changes what the handles do.
  void click(CZozivorView& view, const Pointer& at) override {
    CZozivorDoc& document = *view.GetDocument();
    if (action_ == Action::linkText) return linkText();
    if (hasJustSelected_ || (handle_ != Handle::none && handle_ != Handle::middle)) return;
    const Node* object = tools::pickedAt(view, at);
    if (at.shift) {
      if (object) tools::toggleSelected(document, *object);
    } else if (object && (!document.selection().contains(object->id)) &&
               (handle_ == Handle::none || at.alt || at.control)) {
      tools::selectOnly(document, {object->id});
    } else if (object || handle_ == Handle::middle) {
      box().setMode(box().mode() == SelectionBox::Mode::stretch ? SelectionBox::Mode::turn
                                                                : SelectionBox::Mode::stretch);
      prompt(view);
    } else {
      document.TreeMgr()->ClearSel();
    }
  }

  void doubleClick(CZozivorView& view, const Pointer& at) override {
    if (at.shift || at.control || at.alt) return click(view, at);
    CZozivorDoc& document = *view.GetDocument();
    const Node* hit = tools::clickedAt(view, view.zoom().toDrawing(at.pixel));
    if (!hit || box().holds() == SelectionBox::Holds::locked) return;
    const Node& object = shapeMeantBy(document.version(), tools::wholeOf(document.version(), *hit));
    const UINT editor = editorOf(object);
    tools::selectOnly(document, {object.id});
    AfxGetMainWnd()->PostMessage(WM_COMMAND, editor);
    if (editor == cmd::textTool) view.PostMessage(SM_TEXT_POINT, {}, at.pixel);
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    switch (action_) {
      case Action::frame:
        frame_.show(geometry::rectangle(Rect::between(from.place, to.place)));
        view.GetTransientObjectMgr().AddObject(frame_);
        break;
      case Action::move: {
        const auto [way, plane] = moveOf(view, from, to);
        way_.show(from.exact, from.exact + way);
        view.GetTransientObjectMgr().AddObject(way_);
        showCursor(view, Cursor::move);
        show(view, to, Matrix::translation(way.x, way.y),
             tools::moveReadout(view, from.exact, from.exact + way, plane));
        break;
      }
      case Action::reshape: {
        const Reshaping reshaping = reshapingTo(from, to);
        show(view, to, reshaping.matrix(), reshaping.readout(view, turnedAlready(view)));
        break;
      }
      default:
        break;
    }
  }

  void cancel(CZozivorView& view) override {
    view.GetTransientObjectMgr().RemoveObject(frame_);
    view.GetTransientObjectMgr().RemoveObject(way_);
    showCursor(view);
    preview_.reset();
    box_->endPreview();
  }

  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    CZozivorDoc& document = *view.GetDocument();
    cancel(view);
    switch (action_) {
      case Action::frame:
        if (!to.shift) document.TreeMgr()->ClearSel();
        tools::selectInFrame(document, Rect::between(from.place, to.place), to.alt);
        break;
      case Action::move:
        if (const MeasuredWay move = moveOf(view, from, to);
            rounded(move.way) != Point() || leavesCopy()) {
          tools::report(LogDistortMove(document, rounded(move.way), leavesCopy(),
                                       tools::planeOfMove(view, move)));
        }
        break;
      case Action::reshape:
        tools::report(reshapingTo(from, to).log(view, leavesCopy()));
        break;
      default:
        break;
    }
  }

  bool key(CZozivorView& view, int key) override {
    if (key != VK_TAB) return false;
    tools::selectNext(*view.GetDocument(), isKeyDown(VK_SHIFT));
    return true;
  }

 private:
  enum class Action { frame, move, reshape, linkText };

  SelectionBox& box() { return box_->current(); }

  /// What is moved lies there as a whole, and not with the spot at which it is held.
  void keepToGrid(CSnappingManager::How& how, const CZozivorView& view, const Pointer& at) {
    const CZozivorDoc& document = *view.GetDocument();
    // A guideline is held where it runs.
    if (box().holdsGuideline()) {
      how.along = wayOfGuideline(document);
      return;
    }
    how.isHeldByPoint = isHeldByPoint_;
    // What stands above a plane lies beside its grid: a drawer is pulled out by whole steps.
    if (at.keepsWay() && view.activePlane() != EDrawingPlane::flat)
      how.steps = {*pressedPlace(), tools::planeOfWay(view)};
    if (box().isEmpty() || (isHeldByPoint_ && !keptOnGrid_)) return;
    const RealPoint way = RealPoint(at.place) - *pressedPlace();
    how.dragged = keptOnGrid_.value_or(corners());
    for (RealPoint& corner : *how.dragged) corner = corner + way;
    how.along = heldSide_;
    // A spot amid a part is to lie on nothing: the part would only leave the grid.
    if (!isHeldByPoint_ && !heldSide_ && !heldSnapKey() &&
        document.version().preferences().GetSnapToGrid()) {
      how.counts = [&document](const Node& node) {
        return node.pathType == PathType::guideline && !tools::isSelected(document, node);
      };
    }
  }

  Reshaping reshapingTo(const Pointer& from, const Pointer& to) {
    if (!turnsGuideline()) return Reshaping(box(), handle_, from, to);
    box().holdGuideline(from.pixel);
    return Reshaping(box(), box().guidelineTurn(from.exact, to.exact, to.constrains()));
  }
  bool turnsGuideline() {
    return action_ == Action::reshape && handle_ == Handle::turn && box().holdsGuideline();
  }

  /// The first click of two has laid the centre of rotation under the pointer. The second one means
  /// the object.
  Handle handleAt(const Pointer& at) {
    const Handle handle = box().handleAt(at.pixel);
    return isDoubleClick() && handle == Handle::centre ? Handle::middle : handle;
  }

  std::optional<GUID> companionAt(const Pointer& at) const {
    for (const auto& companion : companions_) {
      if (const auto state = companion->stateAt(at.pixel)) return state;
    }
    return std::nullopt;
  }

  void prompt(const CZozivorView& view) {
    // Otherwise the status bar finds its words by what is selected.
    const bool isTurning =
        !view.GetDocument()->selection().isEmpty() && box_->mode() != SelectionBox::Mode::stretch;
    StatusSetCategoryText(isTurning ? loadString(texts::turningHint) : "", StatusPane::prompt);
  }

  /// What is not selected yet is so at once, to be dragged; the rest waits for a click.
  void pressOnObjects(CZozivorView& view, const Pointer& at) {
    CZozivorDoc& document = *view.GetDocument();
    const Point pointed = view.zoom().toDrawing(at.pixel);
    // Who drags within an empty shape may want a frame. A click still selects that.
    const Node* const front =
        tools::objectAt(view, pointed) ? tools::clickedAt(view, pointed) : nullptr;
    const document::NodeId pressed = front ? front->id : document::noNode;
    // What was laid onto a guideline or beside another part is held by its points and sides there.
    const bool isOnOwnPoint =
        at.hasSnapped &&
        (!front || front->pathType == PathType::guideline ||
         tools::isMeantBeside(view, *view.GetSnappingMgr().last(), *front, pointed));
    const auto side =
        front ? tools::placeOnSelection(view, pointed, {document::SnapKind::edge}) : std::nullopt;
    const bool isOnOwnSide = side && tools::isMeantBeside(view, *side, *front, pointed);
    // Alt reaches through what lies above the selection, and makes a frame anywhere else.
    bool holds = isOnOwnPoint || isOnOwnSide ||
                 (front && !at.alt ? tools::isSelected(document, *front)
                                   : tools::isOnSelection(view, pointed));
    if (!holds && front && !at.alt) {
      const Node& object = *tools::pickedAt(view, at);
      at.shift ? tools::toggleSelected(document, object) : tools::selectOnly(document, {object.id});
      hasJustSelected_ = true;
      // What was taken out doesn't move the others.
      holds = !at.shift || tools::isSelected(document, object);
    }
    action_ = holds && box().holds() != SelectionBox::Holds::locked ? Action::move : Action::frame;
    action_ == Action::frame ? holdBy(view, pointed) : holdObjects(view, pointed, pressed);
  }

  /// The mark in the middle of several parts can lie right beside the centre of a disc or of a nut,
  /// by which that is laid onto others.
  RealPoint middleMeant(const CZozivorView& view, const Pointer& at) {
    const CZozivorDoc& document = *view.GetDocument();
    const RealPoint mark = box().placeOf(Handle::middle);
    const Node* const only = tools::onlySelected(document);
    if (only && only->path) return mark;
    const Point pointed = view.zoom().toDrawing(at.pixel);
    const auto centre = tools::placeOnSelection(view, pointed, {document::SnapKind::centre});
    if (!centre || length(centre->place - pointed) >= length(mark - pointed)) return mark;
    const PathType part = document.version().find(centre->object)->pathType;
    return part == PathType::ellipse || part == PathType::polygon ? centre->place : mark;
  }

  /// By the point of them that was pressed on, or else where their outline runs.
  void holdObjects(CZozivorView& view, Point pointed, document::NodeId pressed) {
    const CZozivorDoc& document = *view.GetDocument();
    CSnappingManager& snapping = view.GetSnappingMgr();
    holdBy(view, snapping.Snap(pointed, tools::pointsOfSelection(document)));
    const document::Snapped* const point = snapping.last();
    isHeldByPoint_ = point != nullptr;
    keptOnGrid_.reset();
    const Node* const held = document.version().find(point ? point->object : pressed);
    if (!point || isBetweenCorners(document.version(), *point) ||
        (held && bodyOf(document.version(), *held)))
      keptOnGrid_ = boxOnGrid(view, held);
    // The pointer seldom hits a line exactly.
    if (const auto outline = tools::placeOnSelection(view, pointed, {document::SnapKind::edge})) {
      const Node& object = *document.version().find(outline->object);
      const auto side = document::sideThrough(object, outline->place);
      if (side && side->isLine) heldSide_ = side->end - side->start;
      if (!isHeldByPoint_) holdBy(view, outline->place);
    }
    if (box().holdsGuideline()) holdBy(view, placeOnGuideline(document, pointed));
  }

  /// What has a corner or its centre on the grid while the point that is held lies beside that: all
  /// that is selected, or else a part of it, first the one that is held. By its centre a hole is
  /// laid on the grid all the same.
  std::optional<document::BoxCorners> boxOnGrid(const CZozivorView& view,
                                                const Node* held = nullptr) {
    const CZozivorDoc& document = *view.GetDocument();
    const document::Version& version = document.version();
    if (!version.preferences().GetSnapToGrid()) return std::nullopt;
    const document::DocumentGrid grid = document::gridOf(version);
    const auto isOnGrid = [&](RealPoint place) {
      return document::isOnGrid(place, grid, view.drawingPlane());
    };
    if (isOnGrid(*pressedPlace())) return std::nullopt;
    const Node* const only = tools::onlySelected(document);
    const bool isHeldByCentre = length(*pressedPlace() - box().placeOf(Handle::middle)) < 2;
    if (isHeldByCentre && only && only->pathType == PathType::ellipse) return std::nullopt;

    const auto liesOnGrid = [&](const document::BoxCorners& box) {
      return isOnGrid((box.front() + box.back()) * 0.5) || std::ranges::any_of(box, isOnGrid);
    };
    std::optional<document::BoxCorners> found;
    const std::function<void(const Node&)> look = [&](const Node& part) {
      if (found) return;
      const Matrix& plane = view.drawingPlane();
      const document::BoxCorners box =
          document::cornersOf(document::wholeBoxIn(plane.inverted(), version, {part.id}), plane);
      if (liesOnGrid(box)) found = box;
      // One that is turned has corners of its own.
      if (!found && part.path) {
        const document::BoxCorners own =
            document::cornersOf(part.path->pointBox(), part.transformation);
        if (liesOnGrid(own)) found = own;
      }
      if (!found) version.forEachChild(part, look);
    };
    if (const document::BoxCorners whole = corners(); liesOnGrid(whole)) return whole;
    if (held && tools::isSelected(document, *held)) look(*held);
    for (const document::NodeId id : document.selection().ids()) {
      const Node& part = *version.find(id);
      look(part);
      // A block stands on the grid, and not the face by which it is held.
      if (const Node* const body = bodyOf(version, part)) look(*body);
    }
    return found;
  }

  document::BoxCorners corners() { return document::cornersOf(box().box(), box().plane()); }

  static RealPoint wayOfGuideline(const CZozivorDoc& document) {
    const geometry::Path& line = *tools::onlySelected(document)->path;
    return RealPoint(line.points.back()) - line.points.front();
  }

  static RealPoint placeOnGuideline(const CZozivorDoc& document, Point near) {
    const geometry::Path& line = *tools::onlySelected(document)->path;
    return geometry::Segment::line(line.points.front(), line.points.back()).nearest(near).point;
  }

  void show(CZozivorView& view, const Pointer& at, const Matrix& change, tools::Readout readout) {
    box().preview(change);
    preview_ = SelectionPreview{change, change.map(box().centre())};
    if (leavesCopy()) readout.tip = filled(loadString(texts::readoutCopy), {readout.tip});
    tell(view, at, std::move(readout));
  }

  /// Of the object that leads the selection, on the drawing plane.
  double turnedAlready(const CZozivorView& view) {
    const CZozivorDoc& document = *view.GetDocument();
    const Node* first = document.version().find(document.selection().first());
    if (first && box().holdsGuideline())
      return toDegrees(first->details->recipe->as<document::GuidelineRecipe>()->angle);
    if (!first) return 0;
    const CDrawingProfile& profile = document.version().data().drawingProfile;
    return document::turnOf(changeSinceDrawn(*first, box().plane(), profile));
  }

  /// The text that flows on from there: the selected one, or one that shows that it is too long.
  WNodeHandle outletAt(const CZozivorView& view, const Pointer& at) {
    if (box().isOutletAt(at.pixel)) return view.GetDocument()->TreeMgr()->FirstSelected();
    return box().handleAt(at.pixel) == Handle::none ? overflowAt(view, at.pixel) : WNodeHandle();
  }

  void linkText() const {
    TextOutlet outlet{outlet_};
    tools::report(
        SMCallState(linkFramesState, document::Ground::drawing, SM_START, Parameter::lent(outlet)));
  }

  std::optional<SelectionBox> box_;
  Subscription handlesChanged_;
  std::vector<std::unique_ptr<tools::BoxCompanion>> companions_;
  tools::RubberBand frame_{{.dotted = true}};
  Way way_;
  std::optional<SelectionPreview> preview_;
  Action action_ = Action::frame;
  WNodeHandle outlet_;
  Handle handle_ = Handle::none;
  /// By the press that is going on.
  bool hasJustSelected_ = false;
  /// Else the sides of the box snap too.
  bool isHeldByPoint_ = false;
  /// Keeps to the grid with a corner or its centre, in place of the point that is held.
  std::optional<document::BoxCorners> keptOnGrid_;
  /// Which way the straight side runs that is held.
  std::optional<RealPoint> heldSide_;
};

}  // namespace

void InitializePickTool() {
  tools::registerTool<PickTool>(id);
  InitializeMoveCentre();
  InitializeRightDrag();
}

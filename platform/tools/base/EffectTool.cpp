/*
 * Shows the handles of a live effect and turns a drag into a change of it, once for the tool in
 * use and once for the pick tool. A press fixes what the drag works on, either one handle or the
 * pressed object, which gets selected. Each drag step and the release then go through the same
 * `apply`, roughly while dragging and exactly at the end. Changes of the document or the selection
 * rebuild the handles. Beside the pick tool, one companion per view keeps a tool of each
 * registered effect just to ask for its handles, and names the state whose tool gets the press.
 */
#include "tools/base/EffectTool.h"

#include <algorithm>
#include <cmath>
#include <list>

#include "application/CZozivorDoc.h"
#include "application/Status.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/TextShapes.h"
#include "document/operations/Effects.h"
#include "document/snapping/ObjectPoints.h"
#include "tools/base/BoxCompanion.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

/// How near to a handle one has to press, in pixels.
constexpr double nearness = 7;
/// While an effect is dragged it may be wrong by this part of a pixel.
constexpr double roughness = 0.2;

}  // namespace

// Runs from the last handle to the first, and `within` shrinks to the best distance so far. At
// equal distance the one found first stays, unless it is a slider: with a square at index 0 and a
// slider at index 1 on one spot, the square is returned; with two squares it is index 1.
std::optional<std::size_t> EffectHandles::at(Point place, double within) const {
  std::optional<std::size_t> found;
  // Later ones lie on top, but a slider at the end of its line leaves that end free.
  for (std::size_t i = all.size(); i-- > 0;) {
    const double distance = length(RealPoint(all[i].place) - RealPoint(place));
    const bool isFreed = found && all[*found].look == EffectHandle::Look::slider;
    if (distance < within || (distance == within && (!found || isFreed))) {
      found = i;
      within = distance;
    }
  }
  return found;
}

// Sliders don't count, since they lie on the line and not at its ends. A single end out of reach
// is enough for a no, and so is having fewer than two ends.
bool EffectHandles::meetAt(Point place, double within) const {
  std::size_t ends = 0;
  for (const EffectHandle& handle : all) {
    if (handle.look == EffectHandle::Look::slider) continue;
    if (length(RealPoint(handle.place) - RealPoint(place)) > within) return false;
    ++ends;
  }
  return ends > 1;
}

// The line comes first, so that the handles cover its ends. The brush pushed here has to be popped
// again, or what is drawn next would get it too.
void EffectHandles::Draw(Tarmis::IDrawingSurface& surface) {
  if (!guide.isEmpty()) surface.DrawCurve(guide);
  surface.PushBrushStyle({display::white});
  for (const EffectHandle& handle : all) {
    switch (handle.look) {
      case EffectHandle::Look::square:
        surface.DrawRectangleOnPoint(handle.place, {9, 9});
        break;
      case EffectHandle::Look::round:
        surface.DrawEllipseOnPoint(handle.place, {10, 10});
        break;
      case EffectHandle::Look::diamond:
        surface.DrawRectangleOnPoint(handle.place, {7, 7});
        surface.DrawEllipseOnPoint(handle.place, {13, 13});
        break;
      case EffectHandle::Look::slider:
        surface.DrawRectangleOnPoint(handle.place, {5, 13});
        break;
    }
  }
  surface.PopBrushStyle();
}

bool EffectTool::takes(const document::Version& version, const document::Node& object) const {
  return document::operations::hasShape(version, object);
}

// The first selected object that fits wins, in the order of the selection. Words that
// `wordsInOthers` names are passed over.
const document::Node* EffectTool::object(const CZozivorDoc& document) const {
  const document::Version& version = document.version();
  const std::vector<document::NodeId> selected = document::selectedNow(document);
  const std::unordered_set<document::NodeId> words = wordsInOthers(version, selected);
  for (const document::NodeId id : selected) {
    const document::Node* const node = version.find(id);
    if (words.contains(id)) continue;
    const auto meant = nodesMeant(version, {id}, document::toChange, document::Partners::controls);
    const document::Node* const object = meant.empty() ? nullptr : version.find(meant.front());
    // A selected effect group counts by itself, even where `takes` refuses the object that
    // controls it.
    if (object && (isEffectGroup(*node) || takes(version, *object))) return object;
  }
  return nullptr;
}

// `details` may be null, so it is asked before the transparency.
bool EffectTool::isShownWithFrame(const document::Version&, const document::Node& object) const {
  return isEffectGroup(object) || (object.details && object.details->transparency);
}

// The listeners only tell of later changes, so what is selected already needs a refresh of its
// own.
void EffectTool::start(CZozivorView& view, WPARAM) {
  CZozivorDoc& document = *view.GetDocument();
  changed_ = document.changed.listen([this, &view](const auto&) { refresh(view); });
  selectionChanged_ = document.selectionChanged.listen([this, &view] { refresh(view); });
  refresh(view);
}

// The subscriptions go first: a refresh after the removal would put the handles back.
void EffectTool::end(CZozivorView& view) {
  changed_ = selectionChanged_ = {};
  view.GetTransientObjectMgr().RemoveObject(handles_);
}

std::optional<CSnappingManager::How> EffectTool::snapping(CZozivorView&, const Pointer&) {
  return isDragging() ? std::optional(CSnappingManager::How()) : std::nullopt;
}

void EffectTool::hover(CZozivorView& view, const Pointer& at) {
  StatusSetCategoryText(loadString(prompt_), StatusPane::prompt);
  showCursor(view, handleAt(view, at) ? std::optional(Cursor::move) : std::nullopt);
}

// The reach is converted from pixels, so it stays as wide on the screen at every zoom.
std::optional<std::size_t> EffectTool::handleAt(CZozivorView& view, const Pointer& at) const {
  return handles_.at(at.place, view.zoom().pixelsInDrawing(nearness));
}

// Sets `pulled_` for the whole drag: `apply` reads it at each step. Without a handle the press
// only settles the selection, from which `object` later takes what the effect is put on.
void EffectTool::press(CZozivorView& view, const Pointer& at) {
  pulled_ = handleAt(view, at);
  if (pulled_) return holdBy(view, handles_.all[*pulled_].place);
  CZozivorDoc& document = *view.GetDocument();
  const document::Version& version = document.version();
  // Lines of dimensions only run across what is pressed.
  const auto isAcross = [&](const document::Node* node) {
    return document::isPartOfDimension(version, *node) && !takes(version, wholeOf(version, *node));
  };
  const document::Node* found = objectAt(view, at.place);
  if (found && isAcross(found)) {
    std::vector<const document::Node*> all = objectsAt(view, at.place);
    std::erase_if(all, isAcross);
    found = all.empty() ? nullptr : all.front();
  }
  if (!found) found = outlineAround(view, at.place);
  const auto own = placeOnSelection(view, at.place, {document::SnapKind::node});
  if (found && own && isMeantBeside(view, *own, *found, at.place))
    found = version.find(own->object);
  if (!found) return;
  // Words lie over all of the shape that they fill.
  const document::Node* const shape = version.find(document::shapeFilledBy(*found));
  const bool isHeld = isSelected(document, *found),
             isShapeHeld = shape && isSelected(document, *shape);
  // With both or neither selected, what is seen at the place decides. If only the shape is
  // selected, the drag means that, and if only the words are, they stay found.
  if (isHeld == isShapeHeld)
    found = &seenAt(version, *found, at.place);
  else if (isShapeHeld)
    found = shape;
  const document::Node* const meant = &wholeOf(version, *found);
  // Of several selected objects the drag means the one that it begins on.
  for (const document::Node* held = meant; held; held = version.parent(*held)) {
    if (!document.selection().contains(held->id)) continue;
    if (document.selection().size() > 1) selectOnly(document, {held->id});
    return;
  }
  // A part of an effect means its object.
  const auto controls = nodesMeant(version, {meant->id}, {}, document::Partners::controls);
  // If the tool doesn't take what was pressed, the selection stays as it was.
  if (!controls.empty() && takes(version, *version.find(controls.front())))
    selectOnly(document, {controls.front()});
}

// Looks the object up anew at each call, and gives an empty result when nothing fitting is
// selected.
Result EffectTool::apply(CZozivorView& view, const Pointer& from, const Pointer& to,
                         double tolerance) {
  CZozivorDoc& document = *view.GetDocument();
  const document::Node* node = object(document);
  if (!node) return {};
  const document::Subject subject(document, {document.handle(*node)});
  // `pull` gets a mere index, while `refresh` may rebuild the handles during the drag. So
  // `collect` has to put them in the same order each time.
  return pulled_ ? pull(subject, *pulled_, to, tolerance) : dragOut(subject, from, to, tolerance);
}

void EffectTool::drag(CZozivorView& view, const Pointer& from, const Pointer& to) {
  CZozivorDoc& document = *view.GetDocument();
  shown_.begin(document);
  // A place that makes no sense shows nothing: the release tells why.
  (void)apply(view, from, to, view.zoom().pixelsInDrawing(roughness));
}

// As in `cancel`, the rough state is ended first. Then the effect is applied once more with no
// tolerance, and this time the result is reported.
void EffectTool::release(CZozivorView& view, const Pointer& from, const Pointer& to) {
  shown_.end(false);
  report(apply(view, from, to, 0));
  tellNothing(view);
}

void EffectTool::cancel(CZozivorView&) {
  shown_.end(false);
}

EffectHandles EffectTool::handlesFor(const CZozivorDoc& document) const {
  EffectHandles handles;
  if (const document::Node* node = object(document)) collect(document.version(), *node, handles);
  return handles;
}

// The view is handed the member itself, so its content is replaced in place. An empty set is taken
// out of the view.
void EffectTool::refresh(CZozivorView& view) {
  handles_ = handlesFor(*view.GetDocument());
  Tarmis::CTransientObjectMgr& shown = view.GetTransientObjectMgr();
  if (handles_.all.empty()) return shown.RemoveObject(handles_);
  shown.AddObject(handles_);
  shown.UpdateObjects();
}

namespace {

struct EffectMaker {
  GUID state;
  std::unique_ptr<EffectTool> (*make)();
};

// Being local to the function, the list exists as soon as the first effect is registered, whatever
// the order in which static objects are set up.
std::vector<EffectMaker>& effectMakers() {
  static std::vector<EffectMaker> all;
  return all;
}

/// One for all effects, since it looks after every change.
class EffectCompanion : public BoxCompanion {
 public:
  // Takes the effects registered by now; later ones would be missing in this view. These tools are
  // never started, only asked for handles.
  explicit EffectCompanion(CZozivorView& view) : view_(view) {
    for (const auto& [state, make] : effectMakers()) effects_.emplace_back(state, make());
    CZozivorDoc& document = *view.GetDocument();
    changed_ = document.changed.listen([this](const auto&) { refresh(); });
    selectionChanged_ = document.selectionChanged.listen([this] { refresh(); });
    refresh();
  }
  // The handles die with this object, so the view has to let go of them before.
  ~EffectCompanion() override {
    for (Effect& each : effects_) view_.GetTransientObjectMgr().RemoveObject(each.handles);
  }

  // Where handles of several effects are in reach, the effect registered first gets the press. An
  // effect whose ends meet there is passed over.
  std::optional<GUID> stateAt(PixelPoint place) const override {
    const Point at = view_.zoom().toDrawing(place);
    const double near = view_.zoom().pixelsInDrawing(nearness);
    for (const Effect& each : effects_)
      if (each.handles.at(at, near) && !each.handles.meetAt(at, near)) return each.state;
    return std::nullopt;
  }

 private:
  struct Effect {
    Effect(const GUID& state, std::unique_ptr<EffectTool> tool)
        : state(state), tool(std::move(tool)) {}

    GUID state;
    std::unique_ptr<EffectTool> tool;
    EffectHandles handles;
  };

  void refresh() {
    const CZozivorDoc& document = *view_.GetDocument();
    const document::Version& version = document.version();
    const document::Selection& selection = document.selection();
    const document::Node* const node =
        selection.size() == 1 ? version.find(selection.first()) : nullptr;
    for (Effect& each : effects_) {
      // Most objects have no effect: that is seen first.
      const bool isSelected =
          node && each.tool->isShownWithFrame(version, *node) && onlySelected(document);
      // An effect that still has handles from before goes on, so that they are removed: when the
      // selection moves to an object without the effect, they are emptied here and taken out of
      // the view below.
      if (!isSelected && each.handles.all.empty()) continue;
      each.handles = isSelected ? each.tool->handlesFor(document) : EffectHandles();
      Tarmis::CTransientObjectMgr& shown = view_.GetTransientObjectMgr();
      each.handles.all.empty() ? shown.RemoveObject(each.handles) : shown.AddObject(each.handles);
    }
  }

  CZozivorView& view_;
  /// The view knows where their handles are.
  std::list<Effect> effects_;
  // Declared after `effects_`, so both subscriptions are destroyed before the list that their
  // listeners use.
  Subscription changed_;
  Subscription selectionChanged_;
};

}  // namespace

// Only the first call adds a companion. Later ones just lengthen the list that it reads when it is
// made for a view.
void addEffectCompanion(const ToolId& id, std::unique_ptr<EffectTool> (*make)()) {
  effectMakers().push_back({id.state(), make});
  if (effectMakers().size() > 1) return;
  addBoxCompanion([](CZozivorView& view) { return std::make_unique<EffectCompanion>(view); });
}

// Solves middle = 0.5 ^ (1.3 ^ (acceleration / 4)) for the acceleration. A middle of 0.5 gives 0;
// 0.25 gives a power of 2, then 10.57, rounded to 11. The first clamp keeps both logarithms
// finite, as 0 and 1 would not. It also bounds the result: 0.999 leads to -100, but 0.001 only to
// 35.
int accelerationFor(double middle) {
  const double power = std::log(std::clamp(middle, 0.001, 0.999)) / std::log(0.5);
  return std::clamp(int(std::lround(4 * std::log(power) / std::log(1.3))), -100, 100);
}

// Falls as the acceleration grows: 0 gives 0.5, and 8 gives 0.5 ^ 1.69, about 0.31. The way there
// and back is not exact because of the rounding: 0.25 becomes 11, which gives 0.24.
double middleFor(int acceleration) {
  return std::pow(0.5, std::pow(1.3, acceleration / 4.0));
}

}  // namespace tools

/*
 * Puts handles on the only selected object, if it is a rectangle, polygon or live shape that still
 * has its recipe, and reshapes it when they are pulled. cornersOfSelection() works the handles out
 * afresh for drawing, pointing and pressing, so all three agree. CornerHandles draws them and
 * answers stateAt() with the id of a state; the CornerRounding registered under that id finds the
 * corner again on press, shows the new shape during the drag and keeps it on release.
 */
#include "tools/node/CornerRounding.h"

#include <vector>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/EffectGroups.h"
#include "document/Reach.h"
#include "tools/base/BoxCompanion.h"
#include "tools/base/Creation.h"
#include "tools/base/FilledShape.h"
#include "tools/base/Pointing.h"
#include "tools/base/ShownDrag.h"
#include "tools/base/StateRegistry.h"
#include "tools/node/Reshaping.h"

namespace tools {

namespace {

using document::LiveShapeRecipe;
using document::PolygonRecipe;
using document::RectangleRecipe;

// Both states run the same class, CornerRounding, and differ only in what they report as number
// and id.
struct State {
  int number;
  GUID id;
};
constexpr State rounding{116, "2f016810-4bf5-4f3d-a3ed-be894b5e2cff"_guid};
constexpr State pullingShape{123, "c2cbdd22-1528-11d4-b70f-009027575a11"_guid};

// All in pixels. The handles keep clear of those that stretch, and a small rectangle has none.
constexpr double fromCorner = 16;
// With a handle 16 pixels in from either end, a side of 72 leaves 40 between the two.
constexpr double smallestSide = 72;
constexpr int size = 7;
// Counted each way from the centre, so a handle 7 wide can be taken within a square of 11 by 11.
constexpr int reach = 5;

/// In the coordinates of the shape.
struct Corner {
  // For a polygon both places are its notch. A live shape gives no corner place, and pulled() uses
  // none for it.
  RealPoint place;
  RealPoint handle;
  std::int32_t radius = 0;
  /// Of a live shape.
  std::optional<std::size_t> control{};
};

/// So that its points can be told from each other.
constexpr display::Pixel glyphColours[] = {display::pixel(0, 0, 255), display::pixel(0, 255, 255)};
// Draw() picks the colour by the number of the control, so there must be one for each.
static_assert(std::size(glyphColours) == LiveShapeRecipe::mostControls);

/// Null for an object whose outline is no longer that of its measures.
const document::Recipe* shapeOf(const document::Node& node) {
  const document::Details* const details = node.details.get();
  return details && !details->bends ? details->recipe.get() : nullptr;
}

/// Of the only object that is selected: the corners of a rectangle, the notch of a polygon that can
/// be a star, the points of a live shape.
std::vector<Corner> cornersOfSelection(const CZozivorView& view, FrameOf tool) {
  const CZozivorDoc& document = *view.GetDocument();
  const document::Node* const node = onlySelected(document);
  const bool isMeant = node && isFree(document.version(), *node, document::toChange);
  const document::Recipe* const recipe = isMeant ? shapeOf(*node) : nullptr;
  if (!recipe || document.GetDistortMode() != EDistortMode::stretch) return {};
  std::vector<Corner> corners;
  if (const auto* live = recipe->as<LiveShapeRecipe>()) {
    // These are shown at any size and with either kind of tool, unlike the handles below.
    for (std::size_t i = 0; i < live->controlCount(); ++i)
      corners.push_back({.handle = live->controlPoint(i), .control = i});
    return corners;
  }
  // A new object may begin in the corner of another.
  if (tool == FrameOf::drawingTools) return {};
  const Matrix seen = fillToPage(document.version(), *node);
  // The length on the page of one unit of the shape, so that sizes are judged as they are seen: a
  // width of 100 that is stretched twofold counts as 200.
  const double across = length(seen.mapVector({1, 0}));
  const double up = length(seen.mapVector({0, 1}));
  const double least = view.zoom().pixelsInDrawing(smallestSide);
  const auto isLarge = [=](const auto& shape) {
    return shape.width * across >= least && shape.height * up >= least;
  };
  if (const auto* polygon = recipe->as<PolygonRecipe>()) {
    constexpr int fewestOfStar = 5;
    if (polygon->corners < fewestOfStar || !isLarge(*polygon)) return {};
    return {{.place = notchOf(*polygon), .handle = notchOf(*polygon)}};
  }
  const auto* shape = recipe->as<RectangleRecipe>();
  if (!shape || !isLarge(*shape)) return {};
  const double inset = view.zoom().pixelsInDrawing(fromCorner);
  // From the lower left one, clockwise.
  for (int i = 0; i < 4; ++i) {
    // Gives lower left, upper left, upper right, lower right, the order in which the radii are
    // read from the recipe.
    const bool isRight = i >= 2, isUpper = i == 1 || i == 2;
    const RealPoint place{isRight ? double(shape->width) : 0, isUpper ? double(shape->height) : 0};
    const double radius = shape->corners[i];
    // The handle sits where the arc ends, but never nearer to the corner than the inset. With an
    // inset of 16 and a twofold stretch, that is 8 units: a radius of 3 still gives 8, one of 20
    // gives 20. isLarge() has kept out a scale of 0, by which this would divide.
    const RealPoint way{std::max(radius, inset / across), std::max(radius, inset / up)};
    corners.push_back({place, place + RealPoint{isRight ? -way.x : way.x, isUpper ? -way.y : way.y},
                       shape->corners[i]});
  }
  return corners;
}

Point onPage(const CZozivorView& view, const Corner& corner) {
  const CZozivorDoc& document = *view.GetDocument();
  // Needs a selected object; callers have one, since without it there are no corners to ask about.
  return rounded(fillToPage(document.version(), *onlySelected(document)).map(corner.handle));
}

std::optional<Corner> cornerAt(const CZozivorView& view, FrameOf tool, PixelPoint place) {
  for (const Corner& corner : cornersOfSelection(view, tool)) {
    const PixelPoint at = view.zoom().toPixels(onPage(view, corner));
    // Compared in pixels, so the reach is the same at every zoom. Where handles overlap, the first
    // in the list wins.
    if (std::max(std::abs(at.x - place.x), std::abs(at.y - place.y)) <= reach) return corner;
  }
  return std::nullopt;
}

// Adds itself to the view's transient objects when made and takes itself out when destroyed, so it
// must not outlive the view.
class CornerHandles : public BoxCompanion, public Tarmis::CBaseTransientObject {
 public:
  CornerHandles(CZozivorView& view, FrameOf tool) : view_(view), tool_(tool) {
    CZozivorDoc& document = *view.GetDocument();
    const auto update = [this] {
      changed();
      // Posts one message however many changes come before the next drawing; Draw() allows
      // another.
      if (!std::exchange(isAsked_, true)) view_.PostMessage(Tarmis::WM_UPDATE_FEEDBACK);
    };
    documentChanged_ =
        document.changed.listen([update](const ZAdadTransDoc::Changed&) { update(); });
    selectionChanged_ = document.selectionChanged.listen(update);
    modeChanged_ = document.handlesChanged.listen([this] { changed(); });
    view.GetTransientObjectMgr().AddObject(*this);
  }
  ~CornerHandles() override { view_.GetTransientObjectMgr().RemoveObject(*this); }

  std::optional<GUID> stateAt(PixelPoint place) const override {
    const auto corner = cornerAt(view_, tool_, place);
    if (!corner) return std::nullopt;
    return corner->control ? pullingShape.id : rounding.id;
  }
  void Draw(Tarmis::IDrawingSurface& surface) override {
    isAsked_ = false;
    surface.PushBrushStyle({display::white});
    for (const Corner& corner : cornersOfSelection(view_, tool_)) {
      const Point place = onPage(view_, corner);
      if (corner.control) {
        surface.PushBrushStyle({glyphColours[*corner.control]});
        surface.DrawCurve(diamondAt(place));
        surface.PopBrushStyle();
      } else {
        surface.DrawEllipseOnPoint(place, {size, size});
      }
    }
    surface.PopBrushStyle();
  }

 private:
  geometry::Path diamondAt(Point place) const {
    // The diamond is a path in drawing units, so its 4 pixels each way are converted at the
    // current zoom to keep its size on the screen.
    const auto half = toUnit(view_.zoom().pixelsInDrawing(4));
    geometry::Path diamond;
    diamond.moveTo({place.x - half, place.y});
    diamond.lineTo({place.x, place.y + half});
    diamond.lineTo({place.x + half, place.y});
    diamond.lineTo({place.x, place.y - half});
    diamond.close();
    return diamond;
  }

  CZozivorView& view_;
  const FrameOf tool_;
  /// The view has been asked to bring them up to date.
  bool isAsked_ = false;
  Subscription documentChanged_;
  Subscription selectionChanged_;
  Subscription modeChanged_;
};

/// The drawing shows at once what a release would give.
class CornerRounding : public DragTool {
 public:
  explicit CornerRounding(const State& state) : state_(state) {}

  int GetStateNumber() const override { return state_.number; }
  GUID GetStateID() const override { return state_.id; }
  bool showsCrossHair() const override { return true; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::move; }

 protected:
  void press(CZozivorView& view, const Pointer& at) override {
    // Asks for the pick tool, whose list leaves nothing out; stateAt() has already settled which
    // handles count for the tool in use.
    corner_ = cornerAt(view, FrameOf::pickTool, at.pixel);
    // Shares the recipe from before the drag, which thus stays at hand while the shown changes
    // replace that of the object.
    before_ = corner_ ? onlySelected(*view.GetDocument())->details->recipe : nullptr;
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    CZozivorDoc& document = *view.GetDocument();
    // The last shown change goes first. Each move then starts from before_ and the whole way since
    // the press, so moves do not add up.
    shown_.end(false);
    const document::Node* const node = onlySelected(document);
    if (!corner_ || !node || !node->transformation.isInvertible()) return;
    const Matrix toShape = fillToPage(document.version(), *node).inverted();
    if (const auto after = pulled(toShape.mapVector(to.exact - from.exact), to.centres())) {
      tell(view, to, measuresReadout(view, *after, *before_));
      shown_.begin(document);
      // A shape that could not be logged leaves nothing to show, so what was begun is ended at
      // once.
      if (!logShape(document.handle(node->id), *after)) shown_.end(false);
    }
  }
  void release(CZozivorView&, const Pointer&, const Pointer&) override { shown_.end(true); }
  void cancel(CZozivorView&) override { shown_.end(false); }

 private:
  /// What a pull by that way makes of the shape.
  std::optional<document::Recipe> pulled(RealPoint way, bool alone) const {
    if (const auto* polygon = before_->as<PolygonRecipe>())
      return document::Recipe(sharpened(*polygon, corner_->handle + way));
    if (const auto* live = before_->as<LiveShapeRecipe>())
      return document::Recipe(live->pulled(*corner_->control, corner_->handle + way));
    // The corner goes on from where its arc ends now, however far from there the handle lies.
    const RealPoint inward = corner_->handle - corner_->place;
    // For a lower left corner at (0, 0) with radius 5 and its handle at (16, 16), a pull by (3, 3)
    // gives (8, 8), not (19, 19): a small pull makes a small change. The signs turn the radius
    // towards the inside of the shape, which is negative at the right and at the top.
    const double radius = corner_->radius;
    const RealPoint place =
        corner_->place + way +
        RealPoint{inward.x < 0 ? -radius : radius, inward.y < 0 ? -radius : radius};
    return reshaped(*before_, corner_->place, place, alone, 0);
  }

  const State state_;
  std::optional<Corner> corner_;
  std::shared_ptr<const document::Recipe> before_;
  ShownDrag shown_;
};

}  // namespace

void registerCornerRounding() {
  // stateAt() hands out just these two ids, so both need a factory. The lambdas copy state and
  // tool, because they run long after the loops have ended.
  for (const State& state : {rounding, pullingShape})
    RegisterStateFactory(state.id, [state] { return std::make_unique<CornerRounding>(state); });
  for (const FrameOf tool : {FrameOf::pickTool, FrameOf::drawingTools}) {
    addBoxCompanion(
        [tool](CZozivorView& view) { return std::make_unique<CornerHandles>(view, tool); }, tool);
  }
}

}  // namespace tools

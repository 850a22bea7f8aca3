#include "tools/node/CornerRounding.h"

#include <vector>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "tools/base/BoxCompanion.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/ShownDrag.h"
#include "tools/base/StateRegistry.h"
#include "tools/node/Reshaping.h"

namespace tools {

namespace {

using document::PolygonRecipe;
using document::RectangleRecipe;

constexpr GUID state = "2f016810-4bf5-4f3d-a3ed-be894b5e2cff"_guid;

// All in pixels. The handles keep clear of those that stretch, and a small rectangle has none.
constexpr double fromCorner = 16;
constexpr double smallestSide = 72;
constexpr int size = 7;
constexpr int reach = 5;

/// In the coordinates of the shape.
struct Corner {
  RealPoint place;
  RealPoint handle;
  std::int32_t radius = 0;
};

/// Null for an object whose outline is no longer that of its measures.
const document::Recipe* shapeOf(const document::Node& node) {
  const document::Details* const details = node.details.get();
  return details && !details->bends ? details->recipe.get() : nullptr;
}

/// Of the only object that is selected: the corners of a rectangle, the notch of a polygon that can
/// be a star.
std::vector<Corner> cornersOfSelection(const CZozivorView& view) {
  const CZozivorDoc& document = *view.GetDocument();
  const document::Node* const node = onlySelected(document);
  const document::Recipe* const recipe = node && !node->flags.locked ? shapeOf(*node) : nullptr;
  if (!recipe || document.GetDistortMode() != EDistortMode::stretch) return {};
  const double across = length(node->transformation.mapVector({1, 0}));
  const double up = length(node->transformation.mapVector({0, 1}));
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
  std::vector<Corner> corners;
  // From the lower left one, clockwise.
  for (int i = 0; i < 4; ++i) {
    const bool isRight = i >= 2, isUpper = i == 1 || i == 2;
    const RealPoint place{isRight ? double(shape->width) : 0, isUpper ? double(shape->height) : 0};
    const double radius = shape->corners[i];
    const RealPoint way{std::max(radius, inset / across), std::max(radius, inset / up)};
    corners.push_back({place, place + RealPoint{isRight ? -way.x : way.x, isUpper ? -way.y : way.y},
                       shape->corners[i]});
  }
  return corners;
}

Point onPage(const CZozivorView& view, const Corner& corner) {
  return rounded(onlySelected(*view.GetDocument())->transformation.map(corner.handle));
}

std::optional<Corner> cornerAt(const CZozivorView& view, PixelPoint place) {
  for (const Corner& corner : cornersOfSelection(view)) {
    const PixelPoint at = view.zoom().ZMCgiLPtoDP(onPage(view, corner));
    if (std::max(std::abs(at.x - place.x), std::abs(at.y - place.y)) <= reach) return corner;
  }
  return std::nullopt;
}

class CornerHandles : public BoxCompanion, public Tarmis::CBaseTransientObject {
 public:
  explicit CornerHandles(CZozivorView& view) : view_(view) {
    CZozivorDoc& document = *view.GetDocument();
    const auto update = [this] {
      changed();
      view_.PostMessage(Tarmis::WM_UPDATE_FEEDBACK);
    };
    documentChanged_ =
        document.changed.listen([update](const ZAdadTransDoc::Changed&) { update(); });
    selectionChanged_ = document.selectionChanged.listen(update);
    modeChanged_ = document.handlesChanged.listen([this] { changed(); });
    view.GetTransientObjectMgr().AddObject(*this);
  }
  ~CornerHandles() override { view_.GetTransientObjectMgr().RemoveObject(*this); }

  std::optional<GUID> stateAt(PixelPoint place) const override {
    return cornerAt(view_, place) ? std::optional(state) : std::nullopt;
  }
  void Draw(Tarmis::IDrawingSurface& surface) override {
    surface.PushBrushStyle({display::white});
    for (const Corner& corner : cornersOfSelection(view_)) {
      surface.DrawEllipseOnPoint(onPage(view_, corner), {size, size});
    }
    surface.PopBrushStyle();
  }

 private:
  CZozivorView& view_;
  Subscription documentChanged_;
  Subscription selectionChanged_;
  Subscription modeChanged_;
};

/// The drawing shows at once what a release would give.
class CornerRounding : public DragTool {
 public:
  int GetStateNumber() const override { return 116; }
  GUID GetStateID() const override { return state; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::move; }

 protected:
  void press(CZozivorView& view, const Pointer& at) override {
    corner_ = cornerAt(view, at.pixel);
    before_ = corner_ ? onlySelected(*view.GetDocument())->details->recipe : nullptr;
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    CZozivorDoc& document = *view.GetDocument();
    shown_.end(document, false);
    const document::Node* const node = onlySelected(document);
    if (!corner_ || !node || !node->transformation.isInvertible()) return;
    if (const auto after = pulled(node->transformation.inverted().mapVector(to.exact - from.exact),
                                  to.centres())) {
      tell(view, to, measuresReadout(view, *after, *before_));
      shown_.begin(document);
      if (!logShape(document.handle(node->id), *after)) shown_.end(document, false);
    }
  }
  void release(CZozivorView& view, const Pointer&, const Pointer&) override {
    shown_.end(*view.GetDocument(), true);
  }
  void cancel(CZozivorView& view) override { shown_.end(*view.GetDocument(), false); }

 private:
  /// What a pull by that way makes of the shape.
  std::optional<document::Recipe> pulled(RealPoint way, bool alone) const {
    if (const auto* polygon = before_->as<PolygonRecipe>())
      return document::Recipe(sharpened(*polygon, corner_->handle + way));
    // The corner goes on from where its arc ends now, however far from there the handle lies.
    const RealPoint inward = corner_->handle - corner_->place;
    const double radius = corner_->radius;
    const RealPoint place =
        corner_->place + way +
        RealPoint{inward.x < 0 ? -radius : radius, inward.y < 0 ? -radius : radius};
    return reshaped(*before_, corner_->place, place, alone, 0);
  }

  std::optional<Corner> corner_;
  std::shared_ptr<const document::Recipe> before_;
  ShownDrag shown_;
};

}  // namespace

void registerCornerRounding() {
  RegisterStateFactory(state, [] { return std::make_unique<CornerRounding>(); });
  addBoxCompanion([](CZozivorView& view) { return std::make_unique<CornerHandles>(view); });
}

}  // namespace tools

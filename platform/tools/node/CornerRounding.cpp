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

using document::RectangleRecipe;

constexpr GUID state = "2f016810-4bf5-4f3d-a3ed-be894b5e2cff"_guid;

// All in pixels. The handles keep clear of those that stretch, and a small rectangle has none.
constexpr double fromCorner = 16;
constexpr double smallestSide = 72;
constexpr int size = 7;
constexpr int reach = 5;

/// In the coordinates of the rectangle.
struct Corner {
  RealPoint place;
  RealPoint handle;
  std::int32_t radius = 0;
};

const RectangleRecipe* rectangleOf(const document::Node& node) {
  const document::Details* const details = node.details.get();
  return details && details->recipe && !details->bends ? details->recipe->as<RectangleRecipe>()
                                                       : nullptr;
}

/// Of the only object that is selected; none for anything but a rectangle.
std::vector<Corner> cornersOfSelection(const CZozivorView& view) {
  const CZozivorDoc& document = *view.GetDocument();
  const document::Node* const node = onlySelected(document);
  const RectangleRecipe* const shape = node && !node->flags.locked ? rectangleOf(*node) : nullptr;
  if (!shape || document.GetDistortMode() != EDistortMode::stretch) return {};
  const double across = length(node->transformation.mapVector({1, 0}));
  const double up = length(node->transformation.mapVector({0, 1}));
  const double least = view.zoom().pixelsInDrawing(smallestSide);
  if (shape->width * across < least || shape->height * up < least) return {};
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
      view_.GetTransientObjectMgr().UpdateObjects();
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
    // The corner goes on from where its arc ends now, however far from there the handle lies.
    const RealPoint inward = corner_->handle - corner_->place;
    const RealPoint pulled = node->transformation.inverted().mapVector(to.exact - from.exact);
    const double radius = corner_->radius;
    const RealPoint place =
        corner_->place + pulled +
        RealPoint{inward.x < 0 ? -radius : radius, inward.y < 0 ? -radius : radius};
    const auto after = reshaped(*before_, corner_->place, place, to.centres(), 0);
    if (!after) return;
    tell(view, to, measuresReadout(view, *after, *before_));
    shown_.begin(document);
    if (!logShape(document.handle(node->id), *after)) shown_.end(document, false);
  }
  void release(CZozivorView& view, const Pointer&, const Pointer&) override {
    shown_.end(*view.GetDocument(), true);
  }
  void cancel(CZozivorView& view) override { shown_.end(*view.GetDocument(), false); }

 private:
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

#include "tools/text/FitDragging.h"

#include <cmath>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/KeyFrames.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/operations/text/TextLog.h"
#include "text/Curve.h"
#include "tools/base/BoxCompanion.h"
#include "tools/base/Creation.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StateRegistry.h"
#include "tools/text/TextDrag.h"

namespace tools {

namespace {

using document::Node;

constexpr int fitNumber = 48;
constexpr GUID fitState = stateClass(0xEA);
constexpr display::Pixel handleColour = display::pixel(0xD0, 0x30, 0x30);
// In pixels.
constexpr int handleSize = 9;
constexpr int reach = 6;

/// As the page shows it.
std::optional<FITTEXTDATA>& dragged() {
  static std::optional<FITTEXTDATA> fit;
  return fit;
}

/// The text on a curve that is selected, alone or with its curve.
const Node* selectedText(const CZozivorDoc& document) {
  const auto ids = document::selectedNow(document);
  if (ids.empty() || ids.size() > 2) return nullptr;
  for (const document::NodeId id : ids) {
    const Node* const node = document.version().find(id);
    const bool isOnCurve = node && isText(*node) &&
                           frameOf(*node).kind == text::Frame::Kind::curve && frameOf(*node).path;
    if (isOnCurve && isFree(document.version(), *node, document::toChange) &&
        node->transformation.isInvertible())
      return node;
  }
  return nullptr;
}

/// Where its first line begins, in its own coordinates.
std::optional<RealPoint> startOf(const Node& text) {
  const auto line =
      text.details->layout->caretLine({text.details->layout->shown(text.details->frame).begin});
  return line ? std::optional(line->base) : std::nullopt;
}

/// A connector keeps its words away from its corners and ends, wherever their offset would lead.
double offsetSeen(const Node& text) {
  const text::Frame& frame = frameOf(text);
  FITTEXTDATA free = frame.fit;
  free.avoidsCorners = false;
  return frame.fit.offset + text::Curve(*frame.path, frame.fit).startOf(widthOfWords(text)) -
         text::Curve(*frame.path, free).startOf(widthOfWords(text));
}

class FitHandle : public BoxCompanion, private Tarmis::CBaseTransientObject {
 public:
  explicit FitHandle(CZozivorView& view) : view_(view) {
    CZozivorDoc& document = *view.GetDocument();
    changed_ = document.changed.listen([this](const auto&) { changed(); });
    selectionChanged_ = document.selectionChanged.listen([this] { changed(); });
    view.GetTransientObjectMgr().AddObject(*this);
  }
  ~FitHandle() override { view_.GetTransientObjectMgr().RemoveObject(*this); }

  std::optional<GUID> stateAt(PixelPoint place) const override {
    const auto handle = this->place();
    if (!handle) return std::nullopt;
    const PixelPoint pixel = view_.zoom().toPixels(*handle);
    const bool isNear =
        std::abs(pixel.x - place.x) <= reach && std::abs(pixel.y - place.y) <= reach;
    return isNear ? std::optional(fitState) : std::nullopt;
  }

 private:
  std::optional<Point> place() const {
    const Node* const text = selectedText(*view_.GetDocument());
    const auto start = text ? startOf(*text) : std::nullopt;
    return start ? std::optional(rounded(text->transformation.map(*start))) : std::nullopt;
  }

  void Draw(Tarmis::IDrawingSurface& surface) override {
    const auto handle = place();
    if (!handle) return;
    surface.PushPenStyle({.colour = handleColour});
    surface.PushBrushStyle({display::white});
    surface.DrawEllipseOnPoint(*handle, {handleSize, handleSize});
    surface.PopBrushStyle();
    surface.PopPenStyle();
  }

  CZozivorView& view_;
  Subscription changed_;
  Subscription selectionChanged_;
};

class FitDragging : public DragTool {
 public:
  int GetStateNumber() const override { return fitNumber; }
  GUID GetStateID() const override { return fitState; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::move; }

 protected:
  void press(CZozivorView& view, const Pointer&) override {
    const Node* const text = selectedText(*view.GetDocument());
    const auto start = text ? startOf(*text) : std::nullopt;
    text_ = start ? std::optional(*text) : std::nullopt;
    if (!start) return;
    start_ = *start;
    holdBy(view, text_->transformation.map(start_));
  }

  /// Control keeps the place along the curve, Shift the distance from it.
  void drag(CZozivorView& view, const Pointer&, const Pointer& to) override {
    if (!text_) return;
    text::Frame frame = frameOf(*text_);
    const text::Curve curve(*frame.path, frame.fit);
    const RealPoint place = text_->transformation.inverted().map(to.exact);
    const double before = curve.nearest(start_);
    const double now = to.control && !to.shift ? before : curve.nearest(place);
    const auto distanceOf = [&](RealPoint point, double along) {
      constexpr double away = 1'000;
      const RealPoint foot = curve.letter(along, 0, 0).map(RealPoint());
      const RealPoint up = curve.letter(along, 0, away).map(RealPoint()) - foot;
      return dot(point - foot, up * (1 / away));
    };
    const double distance =
        to.shift && !to.control ? distanceOf(start_, before) : distanceOf(place, now);
    frame.fit.offset = toUnit(offsetSeen(*text_) + now - before);
    frame.fit.vertical = FITTEXTDATA::Vertical::byDistance;
    frame.fit.distance = toUnit(distance);
    frame.fit = text::fitFromNearestSide(frame.fit, *frame.path);
    if (isOnConnector(view.GetDocument()->version(), *text_)) {
      const auto runsForwardAt = [&](double along) {
        return document::runsForward(then(curve.letter(along, 0, 0), text_->transformation));
      };
      if (runsForwardAt(now) != runsForwardAt(before)) {
        frame.fit = text::fitTurnedRound(frame.fit);
        frame.fit.distance = -frame.fit.distance;
      }
      frame.fit = text::fitFromNearestEnd(frame.fit, *frame.path, widthOfWords(*text_));
    }
    fit_ = frame.fit;
    dragged() = text::fitOnPage(fit_, text_->transformation);

    std::vector<text::Frame> frames = text_->details->layout->frames();
    frames[std::size_t(text_->details->frame)] = frame;
    geometry::Path path = lettersOf(
        *text_->details->layout->updated(text_->details->layout->story(), std::move(frames)),
        text_->details->frame);
    const RealPoint foot = curve.letter(now, 0, 0).map(RealPoint());
    path.moveTo(rounded(foot));
    path.lineTo(rounded(curve.letter(now, 0, distance).map(RealPoint())));
    path.transform(text_->transformation);
    band_.show(std::move(path));
    view.GetTransientObjectMgr().AddObject(band_);
    tell(view, to, distanceText(view, std::abs(distance) * text_->transformation.meanScale()));
  }

  void release(CZozivorView& view, const Pointer&, const Pointer&) override {
    const bool isDragged = dragged().has_value();
    cancel(view);
    if (!isDragged || !text_) return;
    const WNodeHandle text = view.GetDocument()->handle(text_->id);
    report(LogTextEdit(text, [&](TEXT&, document::Draft& draft) {
      text::Frame frame = frameOf(*draft.find(text_->id));
      frame.fit = fit_;
      setFrame(draft, text_->id, std::move(frame));
      return true;
    }));
  }

  void cancel(CZozivorView& view) override {
    dragged().reset();
    view.GetTransientObjectMgr().RemoveObject(band_);
  }

  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    if (!isDragging() || !text_) return std::nullopt;
    return CSnappingManager::How{
        .counts = [id = text_->id](const Node& node) { return node.id != id; }};
  }

 private:
  /// As it was when the button was pressed.
  std::optional<Node> text_;
  RealPoint start_;
  /// As it comes to be, in the text's own coordinates.
  FITTEXTDATA fit_;
  RubberBand band_;
};

}  // namespace

const FITTEXTDATA* draggedFit() {
  return dragged() ? &*dragged() : nullptr;
}

void registerFitDragging() {
  RegisterStateFactory(fitState, [] { return std::make_unique<FitDragging>(); });
  addBoxCompanion([](CZozivorView& view) { return std::make_unique<FitHandle>(view); });
}

}  // namespace tools

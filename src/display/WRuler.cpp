#include "module/display/WRuler.h"

#include <numbers>

#include "application/snapping/CSnappingManager.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/FacingPages.h"
#include "document/MeasuringGround.h"
#include "document/Paper.h"
#include "document/UnderWay.h"
#include "module/app/WVGApp.h"
#include "module/display/PulledLines.h"
#include "module/display/WDesktopPageView.h"
#include "module/docview/GuidelineCommands.h"
#include "module/docview/PresetGuidelines.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

namespace {

using Part = RulerWnd::Part;
using Pulled = RulerWnd::Pulled;

constexpr int thickness = RulerWnd::thickness;
constexpr GUID rulerMenu = "3f0a6a52-5d0e-4c1b-9a55-8c7b1c2de904"_guid;

constexpr RealPoint level{1, 0};
constexpr RealPoint upright{0, 1};

std::vector<RealPoint> linesOf(Part part, Pulled what, const Matrix& plane) {
  if (part == Part::corner) return {level, upright};
  const RealPoint line = (part == Part::vertical) != (what == Pulled::crossGuide) ? upright : level;
  return {what == Pulled::ruler ? line : plane.mapVector(line)};
}

}  // namespace

/// Near an edge it lies beside the drawing, and stays there whatever becomes of the window.
void WRuler::Place::moveTo(int place, int room) {
  at = place;
  dock = place < thickness ? Dock::first : place >= room - thickness ? Dock::last : Dock::free;
}

int WRuler::Place::within(int room) const {
  const int last = std::max(room - thickness, 0);
  return dock == Dock::first ? 0 : dock == Dock::last ? last : std::min(at, last);
}

WRuler::WRuler(WVGView& view, CWnd& parent)
    : view_(view), parent_(parent), text_(view, across_, down_) {
  for (RulerWnd* each : {&across_, &down_, &corner_}) each->Create(&parent, {});
  text_.create(parent);
}

WRuler::~WRuler() = default;

bool WRuler::IsShown() const {
  return view_.GetViewPrefs().GetShowRuler();
}

PixelRect WRuler::UpdateLayout(const PixelRect& area) {
  area_ = area;
  for (RulerWnd* each : {&across_, &down_, &corner_}) {
    each->ShowWindow(IsShown() ? SW_SHOW : SW_HIDE);
  }
  PixelRect rest = area;
  if (!IsShown()) return rest;
  if (downPlace_.dock == Place::Dock::first) rest.left += thickness;
  if (downPlace_.dock == Place::Dock::last) rest.right -= thickness;
  if (acrossPlace_.dock == Place::Dock::first) rest.top += thickness;
  if (acrossPlace_.dock == Place::Dock::last) rest.bottom -= thickness;
  const int x = area.left + downPlace_.within(area.width());
  const int y = area.top + acrossPlace_.within(area.height());
  // They begin where the view does, so that they count its pixels.
  across_.MoveWindow({rest.left, y, rest.right, y + thickness});
  down_.MoveWindow({x, rest.top, x + thickness, rest.bottom});
  corner_.MoveWindow({x, y, x + thickness, y + thickness});
  return rest;
}

void WRuler::followView() {
  const WZoomManager& zoom = view_.zoom();
  const document::Version& version = view_.GetDocument()->version();
  const WPrefsDoc& preferences = version.preferences();
  const RealPoint origin = zoom.toExactPixels(zeroOf(version));
  const auto place = [&](Unit unit, double at, double direction, double resolution) {
    return RulerPlace{
        .unit = unit,
        .origin = at,
        .pixelsPerUnit = direction / zoom.pixelsInDrawing(1),
        .worldScale = preferences.GetWorldScale(),
        .resolution = Resolution::perKilometre(resolution),
        .divisions = preferences.GetUseImperialTicksPerInch() ? 0 : preferences.GetMinorTick(),
        .showsFractions = preferences.GetShowFraction()};
  };
  const Unit across = preferences.GetXRulerUnits(), down = preferences.GetYRulerUnits();
  across_.setPlace(place(across, origin.x, 1, preferences.GetHPixelResolution()), across != down);
  down_.setPlace(place(down, origin.y, -1, preferences.GetVPixelResolution()), across != down);
  corner_.setPlace({.unit = across}, across == down);
  markSelection();
  followText();
}

void WRuler::followText() {
  const auto inParent = [this](const RulerWnd& ruler) {
    const PixelRect place = ruler.GetWindowRect();
    const PixelPoint corner = parent_.ScreenToClient({place.left, place.top});
    return PixelRect{corner.x, corner.y, corner.x + place.width(), corner.y + place.height()};
  };
  text_.follow(IsShown() ? inParent(across_) : PixelRect(), inParent(down_), inParent(corner_));
}

void WRuler::followSelection() {
  selection_ = {};
  if (IsShown()) {
    const WVGDoc& drawing = *view_.GetDocument();
    const document::Version& version = drawing.version();
    for (const document::NodeId id : drawing.selection().ids()) {
      const document::Node* const node = version.find(id);
      const document::Node* const layer = node ? version.layerOf(*node) : nullptr;
      if (!layer || layer->pathType == document::PathType::guidesLayer) continue;
      selection_.include(boxWithBody(version, *node));
      if (drawing.selection().size() == 1) selection_.include(boxAlone(version, *node));
    }
  }
  markSelection();
}

void WRuler::markSelection() {
  if (selection_.isEmpty()) {
    across_.setSelection({});
    down_.setSelection({});
    return;
  }
  const RealPoint first = view_.zoom().toExactPixels(Point{selection_.left, selection_.top});
  const RealPoint last = view_.zoom().toExactPixels(Point{selection_.right, selection_.bottom});
  across_.setSelection(std::pair{first.x, last.x});
  down_.setSelection(std::pair{first.y, last.y});
}

void WRuler::TrackCursorPoint(std::optional<PixelPoint> place) {
  across_.track(place ? std::optional(place->x) : std::nullopt);
  down_.track(place ? std::optional(place->y) : std::nullopt);
}

RealPoint WRuler::snapped(Part part, Pulled what, RealPoint at) {
  CSnappingManager::How how{.findsGuides = false};
  if (part != Part::corner) how.along = linesOf(part, what, view_.drawingPlane()).front();
  return view_.GetSnappingMgr().Snap(at, how);
}

void WRuler::pull(Part part, Pulled what, PixelPoint place) {
  if (!pulled_) pulled_ = std::make_unique<PulledLines>(view_);
  RealPoint at = view_.zoom().toDrawing(view_.ScreenToClient(place));
  if (what != Pulled::ruler) at = snapped(part, what, at);
  TrackCursorPoint(view_.zoom().toPixels(rounded(at)));
  pulled_->show(at, linesOf(part, what, view_.drawingPlane()));
}

void WRuler::stopPulling() {
  pulled_.reset();
  view_.GetSnappingMgr().hideMark();
  view_.SetFocus();
}

void WRuler::drop(Part part, Pulled what, PixelPoint place) {
  if (what == Pulled::ruler) return moveRulers(part, parent_.ScreenToClient(place));
  const PixelPoint inView = view_.ScreenToClient(place);
  if (!view_.GetClientRect().contains(inView)) return;
  Point at = rounded(snapped(part, what, view_.zoom().toDrawing(inView)));
  view_.GetSnappingMgr().hideMark();
  WVGDoc& drawing = *view_.GetDocument();
  // What is let go on the paper that faces the active page belongs there. But who has half drawn a
  // line goes on with it.
  if (!isUnderWay(drawing, document::Ground::place)) {
    const document::NodeId page = turnedTo(drawing.version(), at).data().activePage;
    if (const Result gone = drawing.SetCurrentPage(drawing.handle(page)); !gone)
      return tools::report(gone);
  }
  if (part == Part::corner) {
    return moveZero([&](WPrefsDoc& preferences) { setZero(preferences, drawing.version(), at); });
  }
  const RealPoint along = linesOf(part, what, view_.drawingPlane()).front();
  const Angle angle = toAngle(std::atan2(along.y, along.x) * 180 / std::numbers::pi);
  const Result made = RecordGuideline(drawing, {.angle = angle, .through = at});
  // Who pulls one out wants to see it, not only as long as it is selected.
  if (made) drawing.GetDocPrefs()->SetGuideVisible(true);
  tools::report(made);
}

void WRuler::moveZero(const std::function<void(WPrefsDoc&)>& move) {
  WVGDoc& drawing = *view_.GetDocument();
  WPrefsDoc preferences = drawing.version().preferences();
  move(preferences);
  // Preset guides may begin there.
  tools::report(SetMeasures(drawing, preferences));
}

void WRuler::moveRulers(Part part, PixelPoint place) {
  if (part != Part::horizontal) downPlace_.moveTo(place.x - area_.left, area_.width());
  if (part != Part::vertical) acrossPlace_.moveTo(place.y - area_.top, area_.height());
  view_.pageView()->RecalcLayout();
}

void WRuler::doubleClick(Part part, UINT keys) {
  if (keys & MK_SHIFT) {
    acrossPlace_ = downPlace_ = {};
    view_.pageView()->RecalcLayout();
  } else if (part == Part::corner) {
    moveZero([](WPrefsDoc& preferences) { preferences.SetDrawingOrigin({}); });
  } else if (!(keys & MK_CONTROL)) {
    g_pVGApp->mainFrame()->PostMessage(WM_COMMAND, cmd::rulerOptions);
  }
}

void WRuler::contextMenu(Part, PixelPoint place) {
  view_.SetFocus();
  g_pVGApp->mainFrame()->showContextMenu(rulerMenu, place);
}

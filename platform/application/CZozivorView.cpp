#include "application/CZozivorView.h"

#include <mutex>

#include "application/CZozivorDoc.h"
#include "application/GridLines.h"
#include "application/PageFrame.h"
#include "application/snapping/CSnappingManager.h"
#include "application/transient/CTransientObjectMgr.h"
#include "display/Canvas.h"
#include "display/Renderer.h"
#include "document/DocumentData.h"
#include "document/snapping/SnapPreferences.h"
#include "windows/PaintDC.h"

namespace {

constexpr UINT pictureReady = WM_USER + 0x70;

display::Pixel desktopColour() {
  const COLORREF colour = surface::Palette::current().desktop;
  return display::pixel(colour & 0xFF, colour >> 8 & 0xFF, colour >> 16 & 0xFF);
}

/// The layers of guidelines that a page shows, its own and that of all pages.
std::vector<document::NodeId> guidesOf(const document::Version& version,
                                       const document::Node& page) {
  std::vector<document::NodeId> layers;
  for (const document::Node* owner : {&page, &version.masterPage()}) {
    version.forEachChild(*owner, [&](const document::Node& layer) {
      if (layer.pathType == document::PathType::guidesLayer) layers.push_back(layer.id);
    });
  }
  std::ranges::sort(layers);
  return layers;
}

}  // namespace

/// What the drawing threads have finished and the view has not shown yet.
struct CZozivorView::Ready {
  std::mutex mutex;
  HWND view;
  PixelRect part;

  void add(const PixelRect& finished) {
    const std::lock_guard lock(mutex);
    // One message is enough for all that is finished before the view looks.
    if (part.isEmpty()) ::PostMessage(view, pictureReady);
    part = part.united(finished);
  }
  PixelRect take() {
    const std::lock_guard lock(mutex);
    return std::exchange(part, {});
  }
};

CZozivorView::CZozivorView()
    : look_(std::make_unique<display::Look>()),
      ready_(std::make_shared<Ready>()),
      canvas_(std::make_unique<display::Canvas>()) {
  renderer_ = std::make_unique<display::Renderer>(
      [ready = ready_](const PixelRect& part) { ready->add(part); });
  transient_ = std::make_unique<Tarmis::CTransientObjectMgr>(
      zoom_, [this](const std::vector<PixelRect>& parts) {
        if (surface::Surface* window = GetPicture()) show(*window, parts);
      });
  snapping_ = std::make_unique<CSnappingManager>(*this);
  zoomChanged_ = zoom_.changed.listen([this] {
    renderer_->move(zoom_.toScreen(), zoom_.screenSize());
    transient_->zoomChanged();
    Invalidate();
  });
}

CZozivorView::~CZozivorView() = default;

CZozivorDoc* CZozivorView::GetDocument() const {
  return static_cast<CZozivorDoc*>(CView::GetDocument());
}

const MessageMap& CZozivorView::GetMessageMap() const {
  static const auto map = MessageMapOf<CZozivorView>(CView::GetMessageMap())
                              .message(WM_SIZE, &CZozivorView::OnSize)
                              .message(WM_PAINT, &CZozivorView::OnPaint)
                              .message(WM_SYSCOLORCHANGE, &CZozivorView::OnColoursChanged)
                              .message(pictureReady, &CZozivorView::OnPictureReady);
  return map;
}

void CZozivorView::OnInitialUpdate() {
  ready_->view = GetSafeHwnd();
  documentChanged_ =
      GetDocument()->changed.listen([this](const ZAdadTransDoc::Changed&) { showDocument(); });
  showDocument();
  fitToWindow();
  zoom_.ResetZoom();
}

void CZozivorView::OnUpdate(CView*, LPARAM) {
  showDocument();
}

void CZozivorView::setLook(const display::Look& look) {
  *look_ = look;
  showDocument();
}

void CZozivorView::showDocument() {
  const CZozivorDoc& document = *GetDocument();
  const document::Version version = document.latest();
  const document::Node* page = version.find(version.data().activePage);
  if (!page) return;
  zoom_.setPage(page->details->page->area());
  const Rect area = page->details->page->area();
  const WPrefsDoc& preferences = version.preferences();
  std::vector<display::Decoration> decorations{pageFrame(area)};
  if (preferences.GetGridVisible()) {
    decorations.push_back(gridLines(document::gridOf(preferences), drawingPlane_, area));
  }
  renderer_->show({.version = version,
                   .pages = {{page->id, {}}},
                   .look = *look_,
                   .hidden = preferences.GetGuideVisible() ? std::vector<document::NodeId>()
                                                           : guidesOf(version, *page),
                   .decorations = std::move(decorations),
                   .background = desktopColour()});
}

void CZozivorView::setDrawingPlane(const Matrix& plane) {
  drawingPlane_ = plane;
  snapping_->ResetSnappingData();
  showDocument();
}

void CZozivorView::fitToWindow() {
  const PixelRect window = GetClientRect();
  zoom_.resize(window.size(), GetScale());
}

void CZozivorView::OnSize() {
  Default();
  fitToWindow();
  zoom_.RecalcZoomOnResize();
}

void CZozivorView::OnColoursChanged() {
  Default();
  showDocument();
}

void CZozivorView::OnPictureReady() {
  const PixelRect part = ready_->take();
  const double scale = GetScale();
  InvalidateRect({int(std::floor(part.left / scale)), int(std::floor(part.top / scale)),
                  int(std::ceil(part.right / scale)), int(std::ceil(part.bottom / scale))});
}

void CZozivorView::OnPaint() {
  CPaintDC dc(*this);
  const double scale = GetScale();
  const PixelRect& invalid = dc.invalid();
  const PixelRect part{int(std::floor(invalid.left * scale)), int(std::floor(invalid.top * scale)),
                       int(std::ceil(invalid.right * scale)),
                       int(std::ceil(invalid.bottom * scale))};
  if (surface::Surface* window = GetPicture()) show(*window, {part});
  OnDraw(dc);
}

void CZozivorView::show(surface::Surface& window, const std::vector<PixelRect>& parts) {
  renderer_->read([&](const display::Pixels& picture) {
    const auto put = [&](const PixelRect& part, const display::Pixel* first, std::size_t stride) {
      window.put(part, first, stride);
    };
    for (const PixelRect& each : parts) {
      const PixelRect part = each.intersected({0, 0, picture.size.width, picture.size.height});
      if (part.isEmpty()) continue;
      if (!transient_->touches(part)) {
        put(part, picture.row(part.top) + part.left, picture.size.width);
        continue;
      }
      for (int left = part.left; left < part.right; left += display::Rasteriser::widest) {
        const PixelRect tile{left, part.top,
                             std::min(left + display::Rasteriser::widest, part.right), part.bottom};
        canvas_->begin(tile, picture.row(tile.top) + tile.left, picture.size.width);
        transient_->paint(*canvas_);
        put(tile, canvas_->row(tile.top), tile.width());
      }
    }
  });
}

void CZozivorView::OnDraw(CDC&) {}

void CZozivorView::finishPicture() {
  renderer_->finish();
  OnPictureReady();
  UpdateWindow();
}

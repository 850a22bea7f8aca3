/*
 * Carries out the calls of a CDC on the surface::Context behind it. Selecting calls swap a value
 * in its State and hand back the former one, conversions use its mapping, and clip calls end in
 * Context::setClip. Clips are held in pixels of the window, so a later change of the mapping
 * doesn't move them. A Selection copies the State and puts it back when it ends, which undoes
 * pens, mapping and clip alike.
 */
#include "surface/DeviceContext.h"

#include <utility>

#include "surface/Context.h"

namespace surface {

// Selections on one context have to end in reverse order, as each puts back the whole state that
// it found.
Selection::Selection(std::shared_ptr<Context> context)
    : context_(std::move(context)), before_(std::make_unique<State>(context_->state)) {}

Selection::Selection(Selection&&) noexcept = default;

Selection::~Selection() {
  // A Selection that was moved from has no before_ left, so the state is restored once, by the new
  // owner.
  if (before_) context_->state = std::move(*before_);
}

}  // namespace surface

namespace {

constexpr PixelSize thousandthsOfInch{1000, 1000};
constexpr PixelSize pixelsUpwards{96, -96};

}  // namespace

CDC::CDC() : context_(std::make_shared<surface::Context>()) {}

CDC::CDC(surface::Surface& surface, const PixelRect& area)
    : context_(std::make_shared<surface::Context>(surface.target(), area)) {}

// The area is in the picture's own pixels. CBitmap::size() is divided by the scale and would cover
// only a part at scales above 1.
CDC::CDC(const CBitmap& bitmap)
    : context_(std::make_shared<surface::Context>(
          bitmap.picture().target(),
          PixelRect{0, 0, bitmap.picture().size().width, bitmap.picture().size().height})) {}

CDC::operator bool() const {
  return context_->hasTarget();
}

CBitmap CDC::CreateCompatibleBitmap(PixelSize size) const {
  return CBitmap(size, context_->scale());
}

CPen CDC::SelectObject(const CPen& pen) {
  return std::exchange(context_->state.pen, pen);
}

CBrush CDC::SelectObject(const CBrush& brush) {
  return std::exchange(context_->state.brush, brush);
}

CFont CDC::SelectObject(const CFont& font) {
  return std::exchange(context_->state.font, font);
}

RasterOp CDC::SetROP2(RasterOp operation) {
  return std::exchange(context_->state.operation, operation);
}

COLORREF CDC::SetTextColor(COLORREF colour) {
  return std::exchange(context_->state.textColour, colour);
}

BackgroundMode CDC::SetBkMode(BackgroundMode mode) {
  return std::exchange(context_->state.backgroundMode, mode);
}

TextAlign CDC::SetTextAlign(TextAlign align) {
  return std::exchange(context_->state.textAlign, align);
}

// These two modes get their extents here, as setExtent leaves them alone. Other modes start with
// the extents that are in force, and the origins stay in every case. In MM_HIENGLISH, y 500
// becomes 500 * -96 / 1000 = -48, which is 48 pixels above the viewport origin.
MapMode CDC::SetMapMode(MapMode mode) {
  surface::State& state = context_->state;
  if (mode == MM_TEXT) state.windowExtent = state.viewportExtent = {1, 1};
  if (mode == MM_HIENGLISH) {
    state.windowExtent = thousandthsOfInch;
    state.viewportExtent = pixelsUpwards;
  }
  return std::exchange(state.mapMode, mode);
}

PixelPoint CDC::GetWindowOrg() const {
  const Point origin = rounded(context_->state.windowOrigin);
  return {origin.x, origin.y};
}

void CDC::SetWindowOrg(int x, int y) {
  context_->state.windowOrigin = Point{x, y};
}
void CDC::SetViewportOrg(int x, int y) {
  context_->state.viewportOrigin = {x, y};
}

void CDC::SetWindowExt(int width, int height) {
  context_->setExtent(context_->state.windowExtent, width, height);
}

void CDC::SetViewportExt(int width, int height) {
  context_->setExtent(context_->state.viewportExtent, width, height);
}

void CDC::OffsetWindowOrg(int dx, int dy) {
  RealPoint& origin = context_->state.windowOrigin;
  origin = origin + Point{dx, dy};
}

PixelPoint CDC::LPtoDP(Point point) const {
  const Point device = rounded(context_->toWindow(point));
  return {device.x, device.y};
}

PixelRect CDC::LPtoDP(const Rect& rect) const {
  const PixelPoint a = LPtoDP(Point{rect.left, rect.top});
  const PixelPoint b = LPtoDP(Point{rect.right, rect.bottom});
  // Where y runs upwards, the logical top is the larger pixel place, so the edges are sorted
  // again.
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

// Solves Context::toWindow for the logical point. In MM_HIENGLISH with both origins at 0, (96,
// -48) gives 96 / 0.096 = 1000 and -48 / -0.096 = 500.
Point CDC::DPtoLP(PixelPoint point) const {
  const surface::State& state = context_->state;
  const RealPoint scale = context_->mappingScale();
  return rounded(
      RealPoint{(double(point.x) - state.viewportOrigin.x) / scale.x + state.windowOrigin.x,
                (double(point.y) - state.viewportOrigin.y) / scale.y + state.windowOrigin.y});
}

Rect CDC::DPtoLP(const PixelRect& rect) const {
  return Rect::between(DPtoLP(PixelPoint{rect.left, rect.top}),
                       DPtoLP(PixelPoint{rect.right, rect.bottom}));
}

int CDC::GetWidthLP(int pixels) const {
  return toUnit(pixels / context_->mappingScale().x);
}
// A length, so the origins play no part, but the direction of the axis does: in MM_HIENGLISH, 96
// pixels divide to -1000.
int CDC::GetHeightLP(int pixels) const {
  return toUnit(pixels / context_->mappingScale().y);
}

void CDC::SelectClipRgn(const CRgn& region) {
  context_->setClip(region);
}

void CDC::SelectClipRgn() {
  context_->setClip(std::nullopt);
}

// Can only narrow the clip; without one so far, the region itself becomes the clip. Both are in
// pixels of the window.
void CDC::IntersectClipRgn(const CRgn& region) {
  CRgn both = region;
  if (context_->state.clip) both.CombineRgn(*context_->state.clip, RGN_AND);
  context_->setClip(both);
}

// Takes logical units, although the type is that of pixels. Unlike the overload for Rect, it adds
// nothing at the right and bottom.
void CDC::IntersectClipRect(const PixelRect& rect) {
  const PixelRect box = LPtoDP(Rect::between({rect.left, rect.top}, {rect.right, rect.bottom}));
  IntersectClipRgn(CRgn(box));
}

void CDC::IntersectClipRect(const Rect& rect) {
  const PixelRect box = LPtoDP(rect);
  // The lines on its right and bottom edge belong to it.
  IntersectClipRgn(CRgn(PixelRect{box.left, box.top, box.right + 1, box.bottom + 1}));
}

// In pixels of the window, not in logical units; DPtoLP leads to those.
PixelRect CDC::GetClipBox() const {
  return context_->visibleInWindow();
}

bool CDC::RectVisible(const PixelRect& rect) const {
  return context_->isVisible(context_->toScreen(rect));
}

// Counts the lines on the right and bottom edge too, because this toScreen widens the area by a
// hairline.
bool CDC::RectVisible(const Rect& rect) const {
  return context_->isVisible(context_->toScreen(rect));
}

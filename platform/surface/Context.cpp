/*
 * Turns logical coordinates into pixels and fills what the clip lets through. Extents and origins
 * lead from logical units to pixels of the window; the target's scale and the corner of area_ lead
 * on to pixels of the screen. setClip prepares the clip in screen pixels ahead of drawing, and
 * both fill methods pass through visible() or forEachVisible, which keep them inside the clip, the
 * area and the target. Solid brushes fill whole parts at once, while hatches and patterns are
 * looked up pixel by pixel.
 */
#include "surface/Context.h"

#include <bit>

#include "surface/Stencil.h"

namespace surface {
namespace {

/// Eight rows of eight pixels, the leftmost in the highest bit.
constexpr std::uint8_t hatches[][8] = {
    {0, 0, 0, 0xFF, 0, 0, 0, 0},                       // horizontal
    {0x08, 0x08, 0x08, 0x08, 0x08, 0x08, 0x08, 0x08},  // vertical
    {0x80, 0x40, 0x20, 0x10, 0x08, 0x04, 0x02, 0x01},  // falling
    {0x01, 0x02, 0x04, 0x08, 0x10, 0x20, 0x40, 0x80},  // rising
    {0x08, 0x08, 0x08, 0xFF, 0x08, 0x08, 0x08, 0x08},  // upright cross
    {0x81, 0x42, 0x24, 0x18, 0x18, 0x24, 0x42, 0x81},  // diagonal cross
};

/// The colour that a hatched or patterned brush has at each pixel of the screen.
class BrushPixels {
 public:
  // The pattern hangs on the place where logical (0, 0) lies at this moment, so moving an origin
  // moves the pattern too. The brush is kept by reference and must outlive this object.
  BrushPixels(const Context& context, const CBrush& brush)
      : brush_(brush),
        origin_(context.toScreen(RealPoint{})),
        scale_(context.scale()),
        colour_(toPixel(brush.colour())),
        gap_(context.state.backgroundMode == OPAQUE ? toPixel(context.state.backgroundColour) : 0) {
  }

  /// 0 where it leaves the picture alone.
  std::uint32_t at(int x, int y) const {
    // Back to pixels of the window, so that hatches grow with the scale. The small addition keeps
    // a quotient such as 2.9999999 from falling to 2.
    const double u = std::floor((x - origin_.x) / scale_ + 1e-6);
    const double v = std::floor((y - origin_.y) / scale_ + 1e-6);
    const auto wrapped = [](double value, int size) {
      // With floor, places left of or above the origin stay in range, where % would give a
      // negative index: -1 with size 8 becomes 7.
      return int(value - size * std::floor(value / size));
    };
    if (brush_.kind() == CBrush::Kind::hatched) {
      return hatches[brush_.hatch()][wrapped(v, 8)] >> (7 - wrapped(u, 8)) & 1 ? colour_ : gap_;
    }
    const Surface& pattern = brush_.pattern().picture();
    const PixelSize size = pattern.size();
    if (size.isEmpty()) return 0;
    const double zoom = pattern.scale();
    return pattern.pixels()[std::size_t(wrapped(v * zoom, size.height)) * size.width +
                            wrapped(u * zoom, size.width)];
  }

 private:
  const CBrush& brush_;
  RealPoint origin_;
  double scale_;
  std::uint32_t colour_;
  std::uint32_t gap_;
};

}  // namespace

Context::Context(std::shared_ptr<Target> target, const PixelRect& area)
    : target_(std::move(target)), area_(area) {
  // Sets clipBox to the whole area, since visible() reads it even when there is no clip.
  setClip(std::nullopt);
}

PixelRect Context::visible() const {
  if (!target_) return {};
  return state.clipBox.intersected(target_->bounds());
}

PixelRect Context::visibleInWindow() const {
  const PixelRect box = visible();
  if (box.isEmpty()) return {};
  // Rounded outwards, so that a window pixel counts when only a part of it is visible: at scale
  // 1.5, 4 to 10 becomes 2 to 7.
  return {int(std::floor((box.left - area_.left) / scale())),
          int(std::floor((box.top - area_.top) / scale())),
          int(std::ceil((box.right - area_.left) / scale())),
          int(std::ceil((box.bottom - area_.top) / scale()))};
}

bool Context::isVisible(const RealRect& area) const {
  bool result = false;
  forEachVisible(area.within(visible()), [&](const PixelRect&) { result = true; });
  return result;
}

// Refusing 0 protects two divisions: mappingScale divides by the window extent, and CDC::DPtoLP by
// the resulting scale.
void Context::setExtent(PixelSize& extent, int width, int height) const {
  const bool free = state.mapMode == MM_ISOTROPIC || state.mapMode == MM_ANISOTROPIC;
  if (free && width && height) extent = {width, height};
}

void Context::setClip(std::optional<CRgn> region) {
  state.clip = std::move(region);
  state.clipPieces = nullptr;
  state.clipBox = area_;
  if (!state.clip) return;
  state.clipBox = windowToScreen(state.clip->box()).intersected(area_);
  const std::vector<PixelRect> rects = state.clip->rects();
  // A single rectangle is fully described by clipBox. Several are kept in the order of rects(),
  // which the binary search in forEachVisible relies on.
  if (rects.size() < 2) return;
  std::vector<PixelRect> pieces;
  pieces.reserve(rects.size());
  for (const PixelRect& rect : rects) {
    const PixelRect piece = windowToScreen(rect);
    if (!piece.isEmpty()) pieces.push_back(piece);
  }
  state.clipPieces = std::make_shared<const std::vector<PixelRect>>(std::move(pieces));
}

RealPoint Context::mappingScale() const {
  const PixelSize window = state.windowExtent, viewport = state.viewportExtent;
  RealPoint scale{double(viewport.width) / window.width, double(viewport.height) / window.height};
  if (state.mapMode == MM_ISOTROPIC) {
    // The smaller size wins and each axis keeps its direction: scales of 2 and -0.5 become 0.5 and
    // -0.5.
    const double common = std::min(std::abs(scale.x), std::abs(scale.y));
    scale = {std::copysign(common, scale.x), std::copysign(common, scale.y)};
  }
  return scale;
}

RealPoint Context::toWindow(RealPoint logical) const {
  const RealPoint scale = mappingScale();
  return {(logical.x - state.windowOrigin.x) * scale.x + state.viewportOrigin.x,
          (logical.y - state.windowOrigin.y) * scale.y + state.viewportOrigin.y};
}

RealPoint Context::toScreen(RealPoint logical) const {
  const RealPoint point = toWindow(logical);
  return {area_.left + std::floor(point.x * scale() + 0.5),
          area_.top + std::floor(point.y * scale() + 0.5)};
}

RealRect Context::toScreen(const PixelRect& rect) const {
  const RealPoint a = toScreen(RealPoint{double(rect.left), double(rect.top)});
  const RealPoint b = toScreen(RealPoint{double(rect.right), double(rect.bottom)});
  // A negative scale swaps the corners, so the edges are sorted again.
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

RealRect Context::toScreen(const Rect& rect) const {
  if (rect.isEmpty()) return {};
  // At scale 2, with a mapping of 1:1 and area_ at 0, 10 to 20 becomes 20 to 40, and the hairline
  // on the far edge extends it to 42.
  RealRect result = toScreen(PixelRect{rect.left, rect.top, rect.right, rect.bottom});
  result.right += hairline();
  result.bottom += hairline();
  return result;
}

PixelRect Context::windowToScreen(const PixelRect& rect) const {
  // Rounds edges and not widths, so that rectangles that touch still do: at scale 1.5, 0 to 3 and
  // 3 to 5 become 0 to 5 and 5 to 8. The limits leave room to subtract one edge from another
  // without overflow.
  const auto at = [this](int origin, int place) {
    return clampedToInt(origin + std::floor(place * scale() + 0.5), -(1 << 29), 1 << 29);
  };
  return {at(area_.left, rect.left), at(area_.top, rect.top), at(area_.left, rect.right),
          at(area_.top, rect.bottom)};
}

void Context::fill(const PixelRect& area, const CBrush& brush, RasterOp operation) const {
  if (brush.kind() == CBrush::Kind::solid) {
    const Mix mix(operation, toPixel(brush.colour()));
    forEachVisible(area, [&](const PixelRect& part) { target_->fill(part, mix); });
  } else if (brush.kind() != CBrush::Kind::hollow) {
    // Cut to the visible part first, so that the stencil covers no more than can be seen.
    const PixelRect part = area.intersected(visible());
    if (part.isEmpty()) return;
    Stencil stencil;
    stencil.begin(part);
    stencil.add(part);
    fill(stencil, brush, operation);
  }
}

void Context::fill(const Stencil& stencil, const CBrush& brush, RasterOp operation) const {
  if (brush.kind() == CBrush::Kind::hollow) return;
  const BrushPixels pixels(*this, brush);
  const Mix mix(operation, toPixel(brush.colour()));
  forEachVisible(stencil.box(), [&](const PixelRect& part) {
    if (brush.kind() == CBrush::Kind::solid) return target_->fill(stencil, part, mix);
    stencil.forEach(part, [&](int y, int column, std::uint64_t bits) {
      // Each round takes the lowest set bit and then clears it: bits 0110 in column 2 give x 129
      // and 130.
      for (; bits; bits &= bits - 1) {
        const int x = column * Changes::tileWidth + std::countr_zero(bits);
        const std::uint32_t pixel = pixels.at(x, y);
        // Gaps of a hatch on a transparent background are 0 and must be skipped here, whatever the
        // operation. The mix is made anew because the colour can differ from pixel to pixel.
        if (pixel) target_->fill({x, y, x + 1, y + 1}, Mix(operation, pixel));
      }
    });
  });
}

}  // namespace surface

// What a CDC stands for: a place on a picture, what is selected, and the way from drawing
// coordinates to pixels.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "surface/DeviceContext.h"
#include "surface/Mix.h"
#include "surface/Outline.h"
#include "surface/Target.h"

namespace surface {

class Stencil;

/// All that a Selection gives back.
struct State {
  CPen pen = BLACK_PEN;
  CBrush brush = WHITE_BRUSH;
  CFont font;
  RasterOp operation = R2_COPYPEN;
  COLORREF textColour = GetSysColor(COLOR_WINDOWTEXT);
  COLORREF backgroundColour = RGB(255, 255, 255);
  BackgroundMode backgroundMode = TRANSPARENT;
  TextAlign textAlign = TA_LEFT;

  MapMode mapMode = MM_TEXT;
  RealPoint windowOrigin;
  PixelPoint viewportOrigin;
  PixelSize windowExtent{1, 1}, viewportExtent{1, 1};
  RealPoint position;

  std::optional<CRgn> clip;
  /// The clip in pixels of the screen, from top to bottom; null for one that is a rectangle.
  std::shared_ptr<const std::vector<PixelRect>> clipPieces;
  PixelRect clipBox;
};

class Context {
 public:
  Context() = default;
  Context(std::shared_ptr<Target> target, const PixelRect& area);

  State state;

  bool hasTarget() const { return target_ != nullptr; }
  Target& target() const { return *target_; }
  double scale() const { return target_ ? target_->scale() : 1; }

  /// Extents of 0, and all where the map mode has its own, are left alone.
  void setExtent(PixelSize& extent, int width, int height) const;
  void setClip(std::optional<CRgn> region);
  /// Where drawing can leave a trace, in pixels of the screen.
  PixelRect visible() const;
  PixelRect visibleInWindow() const;
  bool isVisible(const RealRect& area) const;

  // From logical coordinates to pixels of the window, and on to those of the screen.
  RealPoint mappingScale() const;
  RealPoint toWindow(RealPoint logical) const;
  RealPoint toScreen(RealPoint logical) const;
  /// A rectangle of document units has its edges on pixels; one of pixels ends before its right and
  /// bottom.
  RealRect toScreen(const Rect& rect) const;
  RealRect toScreen(const PixelRect& rect) const;
  PixelRect windowToScreen(const PixelRect& rect) const;

  /// How many pixels of the screen a thin line is wide.
  int hairline() const { return std::max(1, int(scale() + 0.5)); }

  /// Calls `each` with the parts of an area that may be drawn on.
  template <class Each>
  void forEachVisible(const PixelRect& area, Each each) const;

  void fill(const PixelRect& area, const CBrush& brush, RasterOp operation) const;
  void fill(const Stencil& stencil, const CBrush& brush, RasterOp operation) const;

 private:
  std::shared_ptr<Target> target_;
  PixelRect area_;
};

template <class Each>
void Context::forEachVisible(const PixelRect& area, Each each) const {
  const PixelRect part = area.intersected(visible());
  if (part.isEmpty()) return;
  if (!state.clipPieces) return each(part);
  // Pieces stand in rows from top to bottom, so both ends can be found at once.
  const auto& pieces = *state.clipPieces;
  auto piece = std::partition_point(pieces.begin(), pieces.end(),
                                    [&](const PixelRect& p) { return p.bottom <= part.top; });
  for (; piece != pieces.end() && piece->top < part.bottom; ++piece) {
    const PixelRect inside = piece->intersected(part);
    if (!inside.isEmpty()) each(inside);
  }
}

}  // namespace surface

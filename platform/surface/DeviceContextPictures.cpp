// Copying pictures from one CDC to another.
#include "surface/DeviceContext.h"
#include "surface/ScreenPainter.h"

namespace {

using surface::BlitMix;
using surface::Context;
using surface::RealRect;
using surface::Surface;
using surface::Target;

QRectF toQt(const RealRect& r) {
  return {r.left, r.top, r.right - r.left, r.bottom - r.top};
}

/// Copies pixel by pixel from a picture that lies `dx`, `dy` away from the target.
void copy(const Context& to, const PixelRect& area, const Target& from, int dx, int dy,
          const BlitMix& mix) {
  Target& target = to.target();
  // Pixel x, y of the target reads pixel x + dx, y + dy of the source, so the source's bounds are
  // moved back by that much. Where the source has no pixel the target keeps its own.
  to.forEachVisible(area.intersected(from.bounds().moved(-dx, -dy)), [&](const PixelRect& part) {
    for (int y = part.top; y < part.bottom; ++y) {
      const std::uint32_t* const source = from.row(y + dy) + dx;
      std::uint32_t* const seen = target.row(y);
      // What is seen is the picture XOR the feedback, and whoever writes one row has to keep that
      // true. A null row means there is no feedback, and the mix goes straight to the pixels.
      std::uint32_t* const feedback = target.feedbackRow(y);
      if (!feedback) {
        for (int x = part.left; x < part.right; ++x) seen[x] = mix(seen[x], source[x]);
      } else if (mix.onlyFlips()) {
        // The same flip goes into both rows, so the picture beneath, their XOR, stays as it was.
        for (int x = part.left; x < part.right; ++x) seen[x] ^= mix.flip(source[x]);
        for (int x = part.left; x < part.right; ++x) feedback[x] ^= mix.flip(source[x]);
      } else {
        for (int x = part.left; x < part.right; ++x) {
          // Takes the feedback off, mixes, and lays it on again. With 0xFF seen and a feedback of
          // 0xF0 the picture is 0x0F; copying 0x33 shows 0xC3, and lifting the feedback later
          // leaves 0x33.
          seen[x] = mix(seen[x] ^ feedback[x], source[x]) ^ feedback[x];
        }
      }
    }
    target.changed(part);
  });
}

/// What a part of a picture looks like in a box of another size, as far as that is visible.
Surface scaled(Target& picture, const RealRect& part, const RealRect& box, const PixelRect& visible,
               bool smooth) {
  Surface result(visible.size());
  QImage paper = surface::toImage(*result.target());
  QPainter painter(&paper);
  painter.setCompositionMode(QPainter::CompositionMode_Source);
  painter.setRenderHint(QPainter::SmoothPixmapTransform, smooth);
  // The result holds just the visible part, so the box is moved by its corner: a box from 20 on,
  // visible from 50 on, is drawn from -30.
  painter.drawImage(toQt(box).translated(-visible.left, -visible.top), surface::toImage(picture),
                    toQt(part));
  return result;
}

/// Brings a part of one picture to a box on another.
void blit(const Context& to, const RealRect& box, Target& from, const RealRect& part,
          BlitOp operation) {
  const PixelRect visible = box.within(to.visible());
  if (visible.isEmpty()) return;
  const BlitMix mix(operation, surface::toPixel(to.state.brush.colour()));
  // A difference of up to one pixel is not treated as stretching; the picture is then copied pixel
  // for pixel and stays sharp.
  const double wider = box.right - box.left - (part.right - part.left);
  const double taller = box.bottom - box.top - (part.bottom - part.top);
  if (std::abs(wider) > 1 || std::abs(taller) > 1) {
    // Only SRCCOPY is smoothed. Other operations combine bits, and a blend of black and white in a
    // mask would be neither.
    const Surface image = scaled(from, part, box, visible, operation == SRCCOPY);
    return copy(to, visible, *image.target(), -visible.left, -visible.top, mix);
  }

  // A picture that is copied within itself would overwrite what it still needs.
  std::optional<Target> kept;
  if (&from == &to.target()) kept = from;
  const Target& source = kept ? *kept : from;
  // Where a scale is no whole number the same width has a pixel more in one place than in another.
  // The last pixel is then there twice.
  const int dx = int(part.left - box.left), dy = int(part.top - box.top);
  // A last column is split off only if the box is wider than the part and its right end is
  // visible. For 10 pixels in a box from 0 to 11, right is 10: columns 0 to 9 read their own pixel
  // and column 10 reads 9 through dx - 1. Otherwise the strip is empty.
  const int right = visible.right - (wider > 0 && box.right <= visible.right);
  const int bottom = visible.bottom - (taller > 0 && box.bottom <= visible.bottom);
  copy(to, {visible.left, visible.top, right, bottom}, source, dx, dy, mix);
  copy(to, {right, visible.top, visible.right, bottom}, source, dx - 1, dy, mix);
  copy(to, {visible.left, bottom, right, visible.bottom}, source, dx, dy - 1, mix);
  copy(to, {right, bottom, visible.right, visible.bottom}, source, dx - 1, dy - 1, mix);
}

void drawBitmap(const Context& to, RealPoint at, const CBitmap& bitmap, BlitOp operation) {
  if (!bitmap) return;
  const PixelSize pixels = bitmap.picture().size();
  // The size depends on the two scales alone, and only the corner is mapped. 15 pixels at a zoom
  // of 1.5 are 22.5, rounded to 23.
  const double zoom = to.scale() / bitmap.picture().scale();
  const RealPoint corner = to.toScreen(at);
  const RealRect box{corner.x, corner.y, corner.x + std::floor(pixels.width * zoom + 0.5),
                     corner.y + std::floor(pixels.height * zoom + 0.5)};
  blit(to, box, *bitmap.picture().target(), {0, 0, double(pixels.width), double(pixels.height)},
       operation);
}

}  // namespace

void CDC::BitBlt(const PixelRect& to, const CDC& source, PixelPoint from, BlitOp operation) {
  StretchBlt(to, source, {from.x, from.y, from.x + to.width(), from.y + to.height()}, operation);
}

void CDC::BitBlt(const Rect& to, const CDC& source, Point from, BlitOp operation) {
  if (!source) return;
  // Units count y upwards, so the lower edge is from.y less the height. The sums are doubles
  // because 2,000,000,000 + 1,000,000,000 would overflow an int.
  const Rect part{from.x, from.y, toUnit(double(from.x) + to.width()),
                  toUnit(double(from.y) - to.height())};
  blit(*context_, context_->toScreen(to), source.context_->target(),
       source.context_->toScreen(part), operation);
}

void CDC::StretchBlt(const PixelRect& to, const CDC& source, const PixelRect& from,
                     BlitOp operation) {
  if (!source) return;
  blit(*context_, context_->toScreen(to), source.context_->target(),
       source.context_->toScreen(from), operation);
}

void CDC::DrawBitmap(Point at, const CBitmap& bitmap, BlitOp operation) {
  drawBitmap(*context_, at, bitmap, operation);
}

void CDC::DrawBitmap(PixelPoint at, const CBitmap& bitmap, BlitOp operation) {
  drawBitmap(*context_, Point{at.x, at.y}, bitmap, operation);
}

// Goes through QPainter, whose default mode blends by alpha, and not through blit with its brush
// and operation.
void CDC::DrawTransparent(const PixelRect& to, const CBitmap& bitmap) {
  const RealRect box = context_->toScreen(to);
  const PixelRect visible = box.within(context_->visible());
  if (visible.isEmpty() || !bitmap) return;
  surface::ScreenPainter painter(*context_, visible);
  painter->setRenderHint(QPainter::SmoothPixmapTransform);
  painter->drawImage(toQt(box), surface::toImage(*bitmap.picture().target()));
}

void CDC::DrawIcon(const PixelRect& area, std::string_view name, surface::IconLook look) {
  constexpr int size = 16;
  // An area 21 wide leaves 2 pixels on the left and 3 on the right. One 13 wide is overhung by 1
  // on the left and 2 on the right.
  const int left = area.left + (area.width() - size) / 2;
  const int top = area.top + (area.height() - size) / 2;
  DrawTransparent({left, top, left + size, top + size},
                  surface::icon(name, size, context_->scale(), look));
}

#include "panels/Swatch.h"

#include "display/Painting.h"
#include "geometry/Shapes.h"
#include "surface/Palette.h"

namespace swatches {

namespace {

constexpr double unitsPerPixel = unitsPerInch / 96.0;

/// Lets `draw` use a port whose zero point is the lower left corner.
template <class Draw>
CBitmap painted(PixelSize size, Draw&& draw) {
  const Matrix toPixels{1 / unitsPerPixel, 0, 0, 0, -1 / unitsPerPixel, double(size.height)};
  display::Painting painting(size, toPixels);
  draw(painting.port());
  const raster::Picture picture = painting.finish();
  return {size, picture.pixels};
}

fills::OutlinePtr line(double pixels, COLORREF colour) {
  const auto shown =
      colour::Colour::rgb(int(colour & 0xFF), int(colour >> 8 & 0xFF), int(colour >> 16 & 0xFF));
  return std::make_shared<const fills::Outline>(toUnit(pixels * unitsPerPixel), shown);
}

Rect boxIn(PixelSize size) {
  const double margin = 0.5 * unitsPerPixel;
  return {toUnit(margin), toUnit(size.height * unitsPerPixel - margin),
          toUnit(size.width * unitsPerPixel - margin), toUnit(margin)};
}

/// A red stroke, as on a form that has nothing to tell.
void drawNone(display::Port& port, const Rect& box) {
  const auto stroke = std::make_shared<geometry::Path>();
  stroke->moveTo({box.left, box.bottom});
  stroke->lineTo({box.right, box.top});
  port.path({.path = stroke, .outline = line(1.5, RGB(200, 60, 40))});
}

}  // namespace

CBitmap ofFill(const fills::Fill& fill, PixelSize size) {
  return painted(size, [&](display::Port& port) {
    const Rect box = boxIn(size);
    const auto frame = std::make_shared<const geometry::Path>(geometry::rectangle(box));
    const auto edge = line(1, surface::Palette::current().border);
    const bool isNone = fill.isNone();
    port.path({.path = frame,
               .fill = std::make_shared<const fills::Fill>(
                   isNone ? fills::Fill(colour::Colour::white()) : fill)});
    if (isNone) drawNone(port, box);
    port.path({.path = frame, .outline = edge});
  });
}

CBitmap ofColour(const colour::Colour& colour, PixelSize size) {
  return ofFill(colour.isNone() ? fills::Fill() : fills::Fill(colour), size);
}

CBitmap ofOutline(const fills::Outline& outline, PixelSize size) {
  return ofColour(outline.isNone() ? colour::Colour() : outline.colour, size);
}

CBitmap ofLineStyle(fills::Outline outline, PixelSize size) {
  return painted(size, [&](display::Port& port) {
    const double width = 1.5 * unitsPerPixel;
    if (outline.dotLength > 0)
      outline.dotLength = toUnit(outline.dotLength * width / outline.width);
    outline.width = toUnit(width);
    outline.colour = line(1, surface::Palette::current().text)->colour;
    const std::int32_t middle = toUnit(size.height / 2 * unitsPerPixel);
    const auto path = std::make_shared<geometry::Path>();
    path->moveTo({toUnit(2 * unitsPerPixel), middle});
    path->lineTo({toUnit((size.width - 2) * unitsPerPixel), middle});
    port.path(
        {.path = path, .outline = std::make_shared<const fills::Outline>(std::move(outline))});
  });
}

}  // namespace swatches

#include "filters/exchange/PictureDrawing.h"

#include "filters/exchange/DrawingBuilder.h"

namespace filters {

namespace {

double lengthOf(int pixels, Resolution resolution) {
  constexpr double usual = 96;
  const double dots = resolution.perInch() > 0 ? resolution.perInch() : usual;
  return pixels / dots * unitsPerInch;
}

}  // namespace

Outcome<document::Drawing> drawingOf(const raster::ImagePtr& image) {
  const double width = lengthOf(image->width(), image->properties().horizontal);
  const double height = lengthOf(image->height(), image->properties().vertical);
  const Matrix place{width, 0, -width / 2, 0, height, -height / 2};
  DrawingBuilder builder;
  builder.beginPage({.area = place.mapBox({0, 1, 1, 0})});
  builder.picture({.image = image, .matrix = place});
  builder.endPage();
  return builder.finish();
}

}  // namespace filters

/*
 * Works out which part of a bitmap's picture its outline shows. seenPicture turns the outline into
 * alpha row by row, and seenPixels gives the rectangle of pixels around it. cutOut uses both: it
 * puts in the whole picture, changes its colours, hides what lies outside and crops the rest.
 */
#include "document/CutOff.h"

#include <algorithm>
#include <cmath>

#include "document/PixelAt.h"
#include "geometry/Areas.h"
#include "geometry/Bounds.h"
#include "geometry/Flatten.h"
#include "geometry/Shapes.h"
#include "geometry/WholeBox.h"
#include "raster/Builder.h"
#include "raster/Transform.h"

namespace document {

namespace {

/// For each row the places where an outline crosses its middle.
std::vector<std::vector<double>> crossingsOf(const geometry::Polylines& lines, int height) {
  std::vector<std::vector<double>> rows(std::size_t(std::max(height, 0)));
  for (std::size_t line = 0; line < lines.size(); ++line) {
    const auto points = lines[line];
    for (std::size_t i = 0; i < points.size(); ++i) {
      // The last point is joined to the first, so every line counts as closed.
      const RealPoint a = points[i], b = points[(i + 1) % points.size()];
      const auto [top, bottom] = std::minmax(a.y, b.y);
      // Takes the rows whose middle lies from top up to but not including bottom: from 1.2 to 3.5
      // these are rows 1 and 2, with middles 1.5 and 2.5. So a corner on a middle is not counted
      // for both of its sides if the outline goes on downwards, and a level side gets no row,
      // which keeps the division below from dividing by zero. Clamping comes before the conversion
      // to int, as far coordinates would not fit.
      const int first = int(std::ceil(std::clamp(top - 0.5, 0.0, double(height))));
      const int end = int(std::ceil(std::clamp(bottom - 0.5, 0.0, double(height))));
      for (int y = first; y < end; ++y)
        rows[std::size_t(y)].push_back(a.x + (y + 0.5 - a.y) * (b.x - a.x) / (b.y - a.y));
    }
  }
  for (auto& row : rows) std::ranges::sort(row);
  return rows;
}

}  // namespace

std::shared_ptr<const geometry::Path> seenOutline(const Node& bitmap) {
  const Rect& box = bitmap.details->imageBox;
  if (!bitmap.path || box.contains(geometry::bounds(*bitmap.path))) return bitmap.path;
  return std::make_shared<const geometry::Path>(
      geometry::intersect(*bitmap.path, geometry::rectangle(box)));
}

raster::ImagePtr seenPicture(const Node& bitmap) {
  const raster::ImagePtr& image = bitmap.details->image;
  const Rect& box = bitmap.details->imageBox;
  // An empty box has to leave here, because the scales below divide by its size.
  if (!bitmap.path || box.isEmpty() || geometry::isBox(*bitmap.path, box)) return image;
  const double across = image->width() / double(box.width());
  const double down = image->height() / double(box.height());
  constexpr double tolerance = 0.25;
  geometry::Polylines lines;
  // From units of the page to pixels, with y turned round as it grows upwards on the page. With a
  // box that starts at 100, is 200 wide and has 50 pixels, x = 180 becomes 180 * 0.25 - 25 = 20.
  // So the tolerance is a quarter of a pixel.
  geometry::flatten(*bitmap.path, Matrix{across, 0, -box.left * across, 0, -down, box.top * down},
                    tolerance, lines);
  auto mask = raster::Builder::make(raster::Kind::mask, image->size());
  if (!mask) return image;
  const std::vector<std::vector<double>> rows = crossingsOf(lines, image->height());
  const auto pixel = [&](double place) {
    // The first pixel whose middle is not left of the place. A stretch from 2.3 to 5.7 runs from 2
    // up to but not including 6, so it shows pixels 2 to 5.
    return int(std::ceil(std::clamp(place - 0.5, 0.0, double(image->width()))));
  };
  for (int y = 0; y < image->height(); ++y) {
    const std::vector<double>& row = rows[std::size_t(y)];
    // The crossings are sorted, so the outline is entered at one and left at the next. What lies
    // between two pairs is a hole or a gap.
    for (std::size_t i = 0; i + 1 < row.size(); i += 2) {
      const int first = pixel(row[i]), end = pixel(row[i + 1]);
      if (first >= end) continue;
      // Pixels that were partly transparent stay so inside the outline.
      if (image->alpha()) {
        std::copy(image->alpha()->row(y) + first, image->alpha()->row(y) + end,
                  mask->row(y) + first);
      } else {
        std::fill(mask->row(y) + first, mask->row(y) + end, std::uint8_t(255));
      }
    }
  }
  raster::Properties properties = image->properties();
  properties.alpha = mask->finish();
  return image->with(std::move(properties));
}

PixelRect seenPixels(const Node& node) {
  const Details& bitmap = *node.details;
  const RealPoint pixel{double(bitmap.imageBox.width()) / bitmap.image->width(),
                        double(bitmap.imageBox.height()) / bitmap.image->height()};
  if (!node.path || node.path->isEmpty() || pixel.x <= 0 || pixel.y <= 0) {
    return bitmap.image->area();
  }
  const Rect shown = node.path->pointBox();
  const auto column = [&](double x) {
    return std::clamp((x - bitmap.imageBox.left) / pixel.x, 0.0, double(bitmap.image->width()));
  };
  const auto row = [&](double y) {
    return std::clamp((bitmap.imageBox.top - y) / pixel.y, 0.0, double(bitmap.image->height()));
  };
  // Edges that were rounded to whole units must not take another row of pixels along.
  constexpr double slack = 0.01;
  // A left edge at 3.995 gives 4 instead of 3, and a right edge at 8.004 gives 8 instead of 9.
  return {int(column(shown.left) + slack), int(row(shown.top) + slack),
          int(std::ceil(column(shown.right) - slack)), int(std::ceil(row(shown.bottom) - slack))};
}

Outcome<raster::ImagePtr> cutOut(const Node& bitmap, const raster::ImagePtr& whole,
                                 const colour::Conversion& conversion) {
  Node seen = bitmap;
  const auto show = [&seen](const raster::ImagePtr& image) {
    // The copied node still shares its details with the bitmap, so they are copied before another
    // picture goes in.
    auto details = std::make_shared<Details>(*seen.details);
    details->image = image;
    seen.details = std::move(details);
  };
  show(whole);
  // Has to follow the line above, as it works on the picture that seen holds then. The whole
  // picture may have another number of pixels: the scales are taken anew from its size and the
  // same box.
  show(inDotColours(seen, conversion));
  const raster::ImagePtr& image = seen.details->image;
  const std::shared_ptr<const geometry::Path> outline = seenOutline(seen);
  if (!outline || outline->isEmpty() || geometry::isBox(*outline, seen.details->imageBox))
    return image;
  // Cropping alone is enough for an upright rectangle. Other outlines leave corners or holes in
  // the cropped part, which need alpha.
  const bool isRectangle = geometry::isBox(*outline, outline->pointBox());
  return raster::cropped(isRectangle ? *image : *seenPicture(seen), seenPixels(seen));
}

}  // namespace document

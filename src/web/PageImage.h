// The picture of a page without what stands apart on its web page, and which parts of it are empty.
#pragma once

#include <vector>

#include "base/Result.h"
#include "display/Pixel.h"
#include "raster/Image.h"

namespace web {

class PageImage {
 public:
  PageImage(raster::Picture picture, display::Pixel background)
      : picture_(std::move(picture)), background_(background) {}

  PixelSize size() const { return {picture_.width, picture_.height}; }
  PixelRect area() const { return {0, 0, picture_.width, picture_.height}; }

  bool isBlank(const PixelRect& area) const { return contentOf(area).isEmpty(); }
  /// The smallest area around all that an area shows.
  PixelRect contentOf(const PixelRect& area) const;
  /// Areas that together show all that is in one, parted where at least so many rows or columns are
  /// empty. Edges that have less empty space than `edge` keep it.
  std::vector<PixelRect> partsOf(const PixelRect& area, int space, int edge) const;

  /// What lies behind it may shine through where there is nothing.
  Outcome<raster::ImagePtr> cut(const PixelRect& area, bool isClear = false) const;

 private:
  void part(const PixelRect& area, int space, int edge, bool isByRows, bool isFirst,
            std::vector<PixelRect>& parts) const;

  raster::Picture picture_;
  display::Pixel background_;
};

}  // namespace web

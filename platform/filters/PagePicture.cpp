#include "filters/PagePicture.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "display/Painting.h"
#include "display/Play.h"
#include "document/PageData.h"
#include "raster/Builder.h"
#include "raster/Convert.h"
#include "raster/Files.h"

namespace filters {
namespace {

PixelSize sizeOf(const PagePicture& wanted, const Rect& area) {
  const double width = double(area.width());
  const double height = double(area.height());
  const auto pixels = [](double count) {
    return int(std::clamp(std::round(count), 1.0, double(raster::longestSide)));
  };
  if (!wanted.size.isEmpty()) return wanted.size;
  if (wanted.size.width > 0) return {wanted.size.width, pixels(wanted.size.width * height / width)};
  if (wanted.size.height > 0) {
    return {pixels(wanted.size.height * width / height), wanted.size.height};
  }
  const double perUnit = wanted.resolution.perInch() / unitsPerInch;
  return {pixels(width * perUnit), pixels(height * perUnit)};
}

}  // namespace

Outcome<raster::ImagePtr> paint(const document::Version& version, const PagePicture& wanted) {
  const document::Node* page = version.find(wanted.page);
  if (!page) page = version.pages().front();
  Rect area = page->details->page->area();
  display::Extract extract;
  extract.pages = {page->id};
  extract.onlyPrintable = true;
  if (!wanted.objects.empty()) {
    area = {};
    for (const document::NodeId id : wanted.objects) {
      if (const document::Node* node = version.find(id)) area.include(version.paintedBox(*node));
    }
    extract.only = wanted.objects;
    std::ranges::sort(extract.only);
  }
  if (area.width() <= 0 || area.height() <= 0) {
    return Result::failure(loadString("format.no-picture"));
  }

  const PixelSize size = sizeOf(wanted, area);
  if (std::uint64_t(size.width) * size.height > raster::largestImage / 4) {
    return Result::failure(loadString("format.picture-too-large"));
  }
  const double x = size.width / double(area.width());
  const double y = size.height / double(area.height());
  display::Painting painting(size, {x, 0, -x * area.left, 0, -y, y * area.top},
                             {.antialiased = wanted.antialiased, .colours = wanted.colours});
  display::play(version, extract, painting.port());
  return raster::imageOf(
      painting.finish(wanted.transparent ? display::clearPixel : display::white));
}

std::string thumbnailOf(const document::Version& version, int pixels) {
  if (pixels <= 0) return {};
  const Rect area = version.pages().front()->details->page->area();
  const PixelSize size = area.width() > area.height() ? PixelSize{pixels, 0} : PixelSize{0, pixels};
  const auto image = paint(version, {.size = size});
  if (!image) return {};
  const auto bytes =
      raster::toBytes(**image, raster::FileFormat::png, *colour::Conversion::plain());
  return bytes ? *bytes : std::string();
}

}  // namespace filters

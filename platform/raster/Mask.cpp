#include "raster/Mask.h"

#include <algorithm>
#include <cstdlib>

#include "raster/Builder.h"
#include "raster/Rows.h"
#include "raster/Stripes.h"

namespace raster {

Outcome<ImagePtr> maskOfColours(const Image& image, const std::vector<ColourRange>& colours,
                                bool hides, const colour::Conversion& conversion) {
  auto mask = Builder::make(Kind::mask, image.size());
  if (!mask) return mask.result();
  const auto isMeant = [&colours](const std::uint8_t* pixel) {
    return std::ranges::any_of(colours, [pixel](const ColourRange& range) {
      return std::abs(pixel[2] - range.colour.red) <= range.tolerance &&
             std::abs(pixel[1] - range.colour.green) <= range.tolerance &&
             std::abs(pixel[0] - range.colour.blue) <= range.tolerance;
    });
  };
  const Rows rows(image, colour::PixelFormat::rgb8, conversion);
  inStripes(image.height(), image.width(), [&](int first, int last) {
    std::vector<std::uint8_t> pixels(std::size_t(image.width()) * 3);
    for (int y = first; y < last; ++y) {
      rows.read(y, 0, image.width(), pixels.data());
      for (int x = 0; x < image.width(); ++x) {
        if (isMeant(&pixels[std::size_t(x) * 3]) == hides) continue;
        mask->row(y)[x] = image.alpha() ? image.alpha()->row(y)[x] : 255;
      }
    }
  });
  return mask->finish();
}

const Image* seenAlpha(const Image& image) {
  const Image* const alpha = image.alpha();
  if (!alpha) return nullptr;
  for (int y = 0; y < alpha->height(); ++y) {
    const std::uint8_t* row = alpha->row(y);
    if (!std::all_of(row, row + alpha->width(), [](std::uint8_t a) { return a == 255; })) {
      return alpha;
    }
  }
  return nullptr;
}

}  // namespace raster

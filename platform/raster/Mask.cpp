/*
 * Makes and examines what decides which pixels are seen. A mask can be built from colour ranges,
 * row by row in stripes, and combined with the alpha already there. An alpha can be tested for
 * whether it hides anything, and the colours of visible pixels can be spread into the clear ones
 * around them.
 */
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
  // Pixels lie as blue, green, red. A difference equal to the tolerance still matches, and all
  // three parts must match the same range. With no ranges nothing matches.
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
        // Skips the pixels to be hidden: matching ones if `hides` is set, all others if not. They
        // keep the value the Builder began with.
        if (isMeant(&pixels[std::size_t(x) * 3]) == hides) continue;
        mask->row(y)[x] = image.alpha() ? image.alpha()->row(y)[x] : 255;
      }
    }
  });
  return mask->finish();
}

// Stops at the first row with a value below 255. The pointer returned belongs to the image and
// must not outlive it.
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

// Keeps for each pixel its distance to the nearest visible one, in steps across and down, and
// copies the colour along with each shorter distance. The image must have an alpha.
Outcome<ImagePtr> withColoursBehindEdges(const Image& image) {
  auto target = Builder::make(image.kind(), image.size(), image.planes());
  auto distances = Builder::make(Kind::mask, image.size());
  if (!target || !distances) return target ? distances.result() : target.result();
  target->properties = image.properties();
  target->copy({0, 0}, image, image.area());

  // As many pixels may become one.
  constexpr std::uint8_t reach = 16;
  const int width = image.width(), height = image.height();
  const std::size_t bytes = std::size_t(image.bitsPerPixel()) / 8;
  for (int y = 0; y < height; ++y)
    std::transform(image.alpha()->row(y), image.alpha()->row(y) + width, distances->row(y),
                   [](std::uint8_t seen) { return seen > 0 ? std::uint8_t(0) : reach; });
  const auto follow = [&](int x, int y, int fromX, int fromY) {
    if (fromX < 0 || fromX >= width || fromY < 0 || fromY >= height) return;
    const int distance = distances->row(fromY)[fromX] + 1;
    if (distance >= distances->row(y)[x]) return;
    distances->row(y)[x] = std::uint8_t(distance);
    std::copy_n(target->row(fromY) + std::size_t(fromX) * bytes, bytes,
                target->row(y) + std::size_t(x) * bytes);
  };
  // This pass carries colours right and down, the next one left and up. In a row whose last of
  // four pixels alone is visible, the first pass changes nothing and the second gives distances 1,
  // 2 and 3. Each step builds on the one before, so the order must stay.
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) follow(x, y, x - 1, y), follow(x, y, x, y - 1);
  }
  for (int y = height - 1; y >= 0; --y) {
    for (int x = width - 1; x >= 0; --x) follow(x, y, x + 1, y), follow(x, y, x, y + 1);
  }
  return target->finish();
}

}  // namespace raster

/*
 * Runs a function over the pixels of a picture whatever its kind, as rows in its own format or as
 * RGB. Where a palette gives the colours, the function changes the palette and the pixels stay as
 * they are. A duotone is first tried as greys and takes the way of the palette only if these
 * become coloured.
 */
#include "raster/effects/Pixels.h"

#include <algorithm>
#include <array>
#include <vector>

#include "raster/Rows.h"

namespace raster::effects {

namespace {

/// The pixels of a duotone are greys. What leaves greys grey changes these, and the inks stay; null
/// for work that makes colours of them.
Outcome<ImagePtr> withChangedGreys(const Image& image, const RowWork& work) {
  std::array<std::uint8_t, 256 * 3> greys;
  for (std::size_t i = 0; i < greys.size(); ++i) greys[i] = std::uint8_t(i / 3);
  // A trial on all 256 greys, whose result then serves as a table for the pixels. Source and
  // target are the same here, so `work` must be able to change a row in place.
  work(Kind::rgb, greys.data(), greys.data(), 256);
  for (std::size_t i = 0; i < greys.size(); i += 3) {
    if (greys[i] != greys[i + 1] || greys[i] != greys[i + 2]) return ImagePtr();
  }
  auto target = emptyLike(image);
  if (!target) return target.result();
  for (int y = 0; y < image.height(); ++y) {
    std::transform(image.row(y), image.row(y) + image.width(), target->row(y),
                   [&](std::uint8_t grey) { return greys[std::size_t(grey) * 3]; });
  }
  return target->finish();
}

ImagePtr withChangedPalette(const Image& image, const RowWork& work) {
  const auto& colours = image.palette()->colours();
  std::vector<std::uint8_t> row;
  // The palette is laid out as one row of pixels in the order blue, green, red, and read back in
  // that order below.
  for (const Rgb colour : colours) row.insert(row.end(), {colour.blue, colour.green, colour.red});
  work(Kind::rgb, row.data(), row.data(), image.palette()->size());

  std::vector<Rgb> changed;
  for (std::size_t i = 0; i < row.size(); i += 3) {
    changed.push_back({row[i + 2], row[i + 1], row[i]});
  }
  Properties properties = image.properties();
  properties.palette = std::make_shared<const Palette>(std::move(changed));
  // The inks of a duotone don't say any more how it looks.
  properties.duotone = nullptr;
  return image.with(std::move(properties));
}

}  // namespace

int planesOf(Kind kind) {
  // Black and white comes as grey.
  return int(colour::bytesPerPixel(pixelFormatOf(kind))) * 8 / std::max(bitsPerPlane(kind), 8);
}

Outcome<ImagePtr> eachPixel(const Image& image, const Run& run, const RowWork& work) {
  if (image.isDuotone()) {
    const auto changed = withChangedGreys(image, work);
    // An error or a finished picture is returned; success with a null picture means that greys
    // became coloured, and goes on.
    if (!changed || *changed) return changed;
  }
  if (image.palette()) return withChangedPalette(image, work);
  if (image.kind() == Kind::blackWhite || image.kind() == Kind::deviceN) return unsuitable();
  auto target = emptyLike(image);
  if (!target) return target.result();
  const Result done = onStripes(run, image.size(), [&](int first, int last) {
    for (int y = first; y < last; ++y) {
      work(image.kind(), image.row(y), target->row(y), image.width());
    }
  });
  if (!done) return done;
  return target->finish();
}

Outcome<ImagePtr> eachRgbPixel(
    const Image& image, const Run& run,
    const std::function<void(const std::uint8_t* from, std::uint8_t* to, int pixels)>& work) {
  // Here the rows already arrive as RGB, since eachPixel gives palettes to its work in that form.
  if (image.kind() == Kind::rgb || image.palette()) {
    return eachPixel(image, run, [&](Kind, const std::uint8_t* from, std::uint8_t* to, int pixels) {
      work(from, to, pixels);
    });
  }
  const auto format = pixelFormatOf(image.kind());
  const auto toRgb = run.conversion.pixels(format, colour::PixelFormat::rgb8);
  const auto back = run.conversion.pixels(colour::PixelFormat::rgb8, format);
  return eachPixel(image, run, [&](Kind, const std::uint8_t* from, std::uint8_t* to, int pixels) {
    // Belongs to one call, so rows don't share a buffer; the two converters are made once for all
    // of them.
    std::vector<std::uint8_t> rgb(std::size_t(pixels) * 3);
    toRgb->row(from, rgb.data(), static_cast<std::size_t>(pixels));
    work(rgb.data(), rgb.data(), pixels);
    back->row(rgb.data(), to, static_cast<std::size_t>(pixels));
  });
}

}  // namespace raster::effects

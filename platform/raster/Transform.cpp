#include "raster/Transform.h"

#include <algorithm>
#include <utility>

#include "raster/Bits.h"
#include "raster/Builder.h"
#include "raster/Convert.h"
#include "raster/Resample.h"
#include "raster/Stripes.h"

namespace raster {

namespace {

/// Gives an image's alpha the same treatment as the image. An alpha has one of its own where a mask
/// hides more than before; it is treated by itself, since alphas are no colours to be weighted.
template <class Work>
Result alongWith(Properties& properties, Work work) {
  if (!properties.alpha) return {};
  Properties own = properties.alpha->properties();
  const Result done = alongWith(own, work);
  if (!done) return done;
  const ImagePtr before = std::exchange(own.alpha, nullptr);
  const Outcome<ImagePtr> alpha = work(*properties.alpha->with(own));
  if (!alpha) return alpha.result();
  own = (*alpha)->properties();
  own.alpha = before;
  properties.alpha = (*alpha)->with(std::move(own));
  return {};
}

/// Makes an image whose pixel at each place is the one of the source that `sourceOf` names.
template <class SourceOf>
Outcome<ImagePtr> rearranged(const Image& image, PixelSize size, Properties properties,
                             SourceOf sourceOf) {
  const Result along = alongWith(
      properties, [&](const Image& alpha) { return rearranged(alpha, size, {}, sourceOf); });
  if (!along) return along;
  auto target = Builder::make(image.kind(), size, image.planes());
  if (!target) return target.result();
  target->properties = std::move(properties);
  const auto bytes = static_cast<std::size_t>(image.bitsPerPixel() / 8);
  inStripes(size.height, size.width, [&](int first, int last) {
    // Column by column within a stripe, since a turned row is a column of the source.
    for (int x = 0; x < size.width; ++x) {
      for (int y = first; y < last; ++y) {
        const PixelPoint from = sourceOf(PixelPoint{x, y});
        if (image.kind() == Kind::blackWhite) {
          setBit(target->row(y), x, bit(image.row(from.y), from.x));
        } else {
          std::copy_n(image.row(from.y) + std::size_t(from.x) * bytes, bytes,
                      target->row(y) + std::size_t(x) * bytes);
        }
      }
    }
  });
  return target->finish();
}

/// Whether a level stands out from those on its sides, as that of a thin dark line does.
bool isOnLine(int level, int before, int after) {
  constexpr int contrast = 40;
  return before > level && after >= level && std::max(before, after) - level >= contrast;
}

/// Of greys that were black or white. Lines stay that are finer than a pixel, dark ones and light.
Outcome<ImagePtr> inBlackAndWhite(const Image& grey) {
  auto target = Builder::make(Kind::blackWhite, grey.size());
  if (!target) return target.result();
  target->properties = grey.properties();
  const int right = grey.width() - 1, bottom = grey.height() - 1;
  inStripes(grey.height(), grey.width(), [&](int first, int last) {
    for (int y = first; y < last; ++y) {
      const std::uint8_t* row = grey.row(y);
      const std::uint8_t* above = grey.row(std::max(y - 1, 0));
      const std::uint8_t* below = grey.row(std::min(y + 1, bottom));
      for (int x = 0; x <= right; ++x) {
        // Lines that cover half of two pixels are black.
        const bool isLight = row[x] > 129;
        const auto seen = [&](int level) { return isLight ? level : 255 - level; };
        const int level = seen(row[x]);
        const bool isFine =
            isOnLine(level, seen(row[std::max(x - 1, 0)]), seen(row[std::min(x + 1, right)])) ||
            isOnLine(level, seen(above[x]), seen(below[x]));
        setBit(target->row(y), x, isLight != isFine);
      }
    }
  });
  return target->finish();
}

/// Places in a palette have nothing between them, so the picture gets the palette that suits it
/// best in its new size.
Outcome<ImagePtr> resizedPalette(const Image& image, PixelSize size) {
  Properties properties = image.properties();
  // It is for the numbers, which stay what they are.
  const colour::ProfilePtr profile = std::exchange(properties.profile, nullptr);
  const colour::Conversion& plain = *colour::Conversion::plain();
  const auto colours = converted(*image.with(properties), Kind::rgb, plain);
  if (!colours) return colours;
  const auto small = resized(**colours, size);
  if (!small) return small;
  const auto made = converted(**small, Kind::palette, plain);
  if (!made) return made;
  properties = (*made)->properties();
  properties.profile = profile;
  return (*made)->with(std::move(properties));
}

}  // namespace

Outcome<ImagePtr> cropped(const Image& image, const PixelRect& area) {
  const PixelRect inside = area.intersected(image.area());
  if (inside.isEmpty()) return Result::failure("Nothing of the picture is left.");
  auto target = Builder::make(image.kind(), inside.size(), image.planes());
  if (!target) return target.result();
  target->properties = image.properties();
  const Result along =
      alongWith(target->properties, [&](const Image& alpha) { return cropped(alpha, inside); });
  if (!along) return along;
  target->copy({0, 0}, image, inside);
  return target->finish();
}

ImagePtr reducedTo(const ImagePtr& image, int longestSide) {
  const int longer = std::max(image->width(), image->height());
  if (longer <= longestSide) return image;
  const auto reduced = [=](int length) {
    return std::max(1, int(std::int64_t(length) * longestSide / longer));
  };
  const auto small = resized(*image, {reduced(image->width()), reduced(image->height())});
  return small ? *small : image;
}

Outcome<ImagePtr> extended(const Image& image, const PixelRect& area,
                           const colour::Conversion& conversion, bool isClear) {
  const auto onGround = [&](const Image& part, const colour::Colour& ground) -> Outcome<Builder> {
    auto target = Builder::make(part.kind(), area.size(), part.planes());
    if (!target) return target;
    target->properties = part.properties();
    target->fill({0, 0, area.width(), area.height()}, ground, conversion);
    target->copy({-area.left, -area.top}, part, part.area());
    return target;
  };
  auto target = onGround(image, colour::Colour::white());
  if (!target) return target.result();
  if (image.alpha()) {
    target->properties.alpha = image.properties().alpha;
    const Result along =
        alongWith(target->properties, [&](const Image& alpha) -> Outcome<ImagePtr> {
          auto wide = onGround(alpha, colour::Colour::grey(0));
          if (!wide) return wide.result();
          return wide->finish();
        });
    if (!along) return along;
  } else if (isClear) {
    auto alpha = Builder::make(Kind::mask, area.size());
    if (!alpha) return alpha.result();
    alpha->fill(image.area().moved(-area.left, -area.top), colour::Colour::grey(255), conversion);
    target->properties.alpha = alpha->finish();
  }
  return target->finish();
}

Outcome<ImagePtr> turned(const Image& image, int quarters) {
  const int turn = (quarters % 4 + 4) % 4;
  const int right = image.width() - 1;
  const int bottom = image.height() - 1;
  Properties properties = image.properties();
  if (turn % 2 == 0) {
    return rearranged(image, image.size(), std::move(properties), [=](PixelPoint p) {
      return turn == 0 ? p : PixelPoint{right - p.x, bottom - p.y};
    });
  }
  std::swap(properties.horizontal, properties.vertical);
  return rearranged(
      image, {image.height(), image.width()}, std::move(properties), [=](PixelPoint p) {
        return turn == 1 ? PixelPoint{p.y, bottom - p.x} : PixelPoint{right - p.y, p.x};
      });
}

Outcome<ImagePtr> mirrored(const Image& image, bool leftToRight) {
  return rearranged(image, image.size(), image.properties(), [&](PixelPoint p) {
    return leftToRight ? PixelPoint{image.width() - 1 - p.x, p.y}
                       : PixelPoint{p.x, image.height() - 1 - p.y};
  });
}

Outcome<ImagePtr> resized(const Image& image, PixelSize size, Scaling scaling) {
  if (size.isEmpty()) return Result::failure("The picture has no size.");
  const double across = double(size.width) / image.width();
  const double down = double(size.height) / image.height();
  Properties properties = image.properties();
  properties.horizontal = Resolution::perMetre(properties.horizontal.perMetre() * across);
  properties.vertical = Resolution::perMetre(properties.vertical.perMetre() * down);

  if (scaling == Scaling::nearest) {
    return rearranged(image, size, std::move(properties), [&](PixelPoint p) {
      return PixelPoint{std::min(int((p.x + 0.5) / across), image.width() - 1),
                        std::min(int((p.y + 0.5) / down), image.height() - 1)};
    });
  }
  if (image.kind() == Kind::palette && !image.isDuotone()) return resizedPalette(image, size);
  const bool isBlackWhite = image.kind() == Kind::blackWhite;
  auto target = Builder::make(isBlackWhite ? Kind::grey : image.kind(), size, image.planes());
  if (!target) return target.result();
  const Result along =
      alongWith(properties, [&](const Image& alpha) { return resized(alpha, size, scaling); });
  if (!along) return along;
  target->properties = std::move(properties);
  resample(image, *target);
  const ImagePtr made = target->finish();
  return isBlackWhite ? inBlackAndWhite(*made) : made;
}

}  // namespace raster

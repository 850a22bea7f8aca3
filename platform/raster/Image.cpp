/*
 * Holds pixels that never change together with properties that are made to fit them whenever an
 * image is constructed. Other code can therefore rely on a palette being there for palette
 * pictures, and on an alpha of the same size. Changing properties makes a new image that shares
 * the pixels, while the pictures for painting are kept separately by each image.
 */
#include "raster/Image.h"

#include <algorithm>

#include "colour/PixelConversions.h"
#include "raster/Bits.h"
#include "raster/Pictures.h"
#include "raster/Rows.h"

namespace raster {

int bitsPerPlane(Kind kind) {
  if (kind == Kind::blackWhite) return 1;
  return kind == Kind::rgb16 || kind == Kind::grey16 ? 16 : 8;
}

namespace {

// Repairs instead of failing: what doesn't suit the kind or size is dropped, and what must be
// there is filled in.
Properties fitting(Properties properties, Kind kind, PixelSize size, int planes) {
  constexpr Resolution usual = Resolution::perInch(72);
  if (properties.horizontal.perMetre() <= 0) properties.horizontal = usual;
  if (properties.vertical.perMetre() <= 0) properties.vertical = usual;

  if (kind != Kind::palette) {
    properties.palette = nullptr;
    properties.duotone = nullptr;
  } else if (!properties.palette) {
    // The Palette constructor turns an empty list into one colour, so even this stand-by has a
    // place 0.
    properties.palette = std::make_shared<Palette>(std::vector<Rgb>{});
  }
  if (kind == Kind::deviceN) {
    // Missing inks are added as default colours and surplus ones cut off, so that there is one for
    // each sample.
    properties.inks.resize(static_cast<std::size_t>(planes));
  } else {
    properties.inks.clear();
  }
  // Grey photographs often come with the profile of colours.
  const colour::Profile* profile = properties.profile.get();
  if (profile && profile->model() != colour::modelOf(pixelFormatOf(kind)))
    properties.profile = nullptr;
  const Image* alpha = properties.alpha.get();
  // The same size is what lets alpha rows be read at the picture's own x and y without further
  // checks.
  if (alpha && (!alpha->isMask() || alpha->size() != size)) properties.alpha = nullptr;
  return properties;
}

}  // namespace

Image::Image(Kind kind, PixelSize size, int planes, std::shared_ptr<const std::uint8_t[]> pixels,
             Properties properties)
    : kind_(kind),
      size_(size),
      planes_(planes),
      rowBytes_(raster::rowBytes(kind, size.width, planes)),
      pixels_(std::move(pixels)),
      properties_(fitting(std::move(properties), kind, size, planes)),
      pictures_(std::make_unique<Pictures>()) {}

Image::~Image() = default;

std::size_t rowBytes(Kind kind, int width, int planes) {
  const std::size_t bits = std::size_t(width) * std::size_t(planes * bitsPerPlane(kind));
  // Rounds up to whole groups of 32 bits. A black and white row of 10 pixels has 10 bits: 41 / 32
  // is 1, so 4 bytes. Three RGB pixels have 72 bits: 103 / 32 is 3, so 12 bytes.
  return (bits + 31) / 32 * 4;
}

// The new image starts with its own empty store of painted pictures, since another profile or
// alpha may make them look different.
ImagePtr Image::with(Properties properties) const {
  return ImagePtr(new Image(kind_, size_, planes_, pixels_, std::move(properties)));
}

colour::Colour Image::colourAt(PixelPoint place) const {
  using colour::Colour;
  using colour::Model;
  if (!area().contains(place)) return {};
  // With one bit for each pixel this is only the byte that holds it; that case below asks for the
  // bit by x instead.
  const std::uint8_t* pixel = row(place.y) + std::size_t(place.x) * std::size_t(bitsPerPixel()) / 8;
  const auto word = [pixel](int i) { return reinterpret_cast<const std::uint16_t*>(pixel)[i]; };
  switch (kind_) {
    case Kind::rgb:
      return Colour::rgb(pixel[2], pixel[1], pixel[0]);
    case Kind::cmyk:
      return {Model::cmyk255, {pixel[0], pixel[1], pixel[2], pixel[3]}};
    case Kind::blackWhite:
      return {Model::blackWhite, {bit(row(place.y), place.x) ? 1 : 0}};
    case Kind::palette: {
      const Rgb colour = (*palette())[*pixel];
      return Colour::rgb(colour.red, colour.green, colour.blue);
    }
    case Kind::lab:
      return {Model::lab255, {pixel[0], pixel[1], pixel[2]}};
    case Kind::rgb16:
      return {Model::rgb16, {word(2), word(1), word(0)}};
    case Kind::grey16:
      // 65535 / 257 is 255, so the full range of 16 bits lands exactly on that of 8.
      return Colour::grey(word(0) / 257);
    case Kind::deviceN: {
      std::uint8_t ink[4];
      // Any number of inks is mixed down to four by reading a row of just one pixel.
      Rows(*this, colour::PixelFormat::cmyk8, *colour::Conversion::plain())
          .read(place.y, place.x, 1, ink);
      return {Model::cmyk255, {ink[0], ink[1], ink[2], ink[3]}};
    }
    default:
      return Colour::grey(*pixel);
  }
}

std::shared_ptr<const Picture> Image::picture(int halvings,
                                              const colour::Conversion& conversion) const {
  return pictures_->get(*this, halvings, conversion);
}

}  // namespace raster

// A picture made of pixels, in any colour model. It never changes, so documents, undo steps and
// threads share it; a changed picture is a new one, made with a Builder.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

#include "base/Geometry.h"
#include "base/Resolution.h"
#include "colour/Colour.h"
#include "colour/Conversion.h"
#include "raster/Palette.h"

namespace raster {

class Builder;
struct Duotone;

/// The numbers stand in files and macros. Samples lie side by side in this order:
enum class Kind : int {
  rgb = 1,         ///< blue, green, red
  cmyk = 3,        ///< cyan, magenta, yellow, black; 255 is full ink
  grey = 5,        ///< 0 is black
  blackWhite = 6,  ///< one bit, the highest is the leftmost pixel; a set bit is white
  palette = 10,    ///< places in the palette; duotones too
  lab = 11,        ///< L, a, b from 0 to 255; a and b are neutral at 128
  rgb16 = 12,      ///< blue, green, red of 16 bits each, in the machine's byte order
  grey16 = 14,
  deviceN = 18,  ///< one sample for each ink, 255 is full ink
  mask = 99,     ///< as grey: 255 shows, 0 hides
};

/// Of one sample.
int bitsPerPlane(Kind kind);
/// Rows begin at multiples of 4 bytes. `planes` are the samples of a pixel.
std::size_t rowBytes(Kind kind, int width, int planes);

class Image;
using ImagePtr = std::shared_ptr<const Image>;

/// What belongs to a picture beside its pixels.
struct Properties {
  /// Never 0: files that don't say get 72 dots per inch.
  Resolution horizontal = Resolution::perInch(72);
  Resolution vertical = Resolution::perInch(72);
  /// Of the kind `palette`, and of no other.
  PalettePtr palette;
  /// The inks and curves that the palette was made from.
  std::shared_ptr<const Duotone> duotone;
  /// Of the kind `deviceN`.
  std::vector<colour::Colour> inks;
  /// What the numbers look like; null where they are those of the drawing.
  colour::ProfilePtr profile;
  /// How opaque each pixel is: a mask of the same size, or null.
  ImagePtr alpha;
};

/// A picture as it is painted: 0xAARRGGBB, with the colours already multiplied by alpha.
struct Picture {
  int width = 0;
  int height = 0;
  std::vector<std::uint32_t> pixels;

  const std::uint32_t* row(int y) const { return pixels.data() + std::size_t(y) * width; }
};

class Image {
 public:
  ~Image();

  Kind kind() const { return kind_; }
  int width() const { return size_.width; }
  int height() const { return size_.height; }
  PixelSize size() const { return size_; }
  PixelRect area() const { return {0, 0, size_.width, size_.height}; }

  int planes() const { return planes_; }
  int bitsPerPlane() const { return raster::bitsPerPlane(kind_); }
  int bitsPerPixel() const { return planes_ * bitsPerPlane(); }

  /// Rows run from top to bottom, one after the other, each beginning at a multiple of 4 bytes.
  const std::uint8_t* row(int y) const { return pixels_.get() + rowBytes_ * std::size_t(y); }
  std::size_t rowBytes() const { return rowBytes_; }

  const Properties& properties() const { return properties_; }
  const Palette* palette() const { return properties_.palette.get(); }
  const Image* alpha() const { return properties_.alpha.get(); }
  /// Whether it can say for another image how opaque each pixel is.
  bool isMask() const { return kind_ == Kind::mask || kind_ == Kind::grey; }
  bool isDuotone() const { return properties_.duotone != nullptr; }

  /// No colour outside the picture.
  colour::Colour colourAt(PixelPoint place) const;

  /// The same pixels with other properties. Those that don't fit the pixels are left out.
  ImagePtr with(Properties properties) const;

  /// The picture for painting, at half the size as often as `halvings` says. It is made when first
  /// asked for, and kept: reduced ones as long as the image, the full size while anybody holds it.
  /// For any thread.
  std::shared_ptr<const Picture> picture(int halvings, const colour::Conversion& conversion) const;

 private:
  friend class Builder;
  struct Pictures;

  /// The properties are made to fit.
  Image(Kind kind, PixelSize size, int planes, std::shared_ptr<const std::uint8_t[]> pixels,
        Properties properties);

  Kind kind_;
  PixelSize size_;
  int planes_;
  std::size_t rowBytes_;
  std::shared_ptr<const std::uint8_t[]> pixels_;
  Properties properties_;
  std::unique_ptr<Pictures> pictures_;
};

}  // namespace raster

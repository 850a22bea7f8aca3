/*
 * Turns the bytes of a device-independent bitmap into an image and back. To read, fromDib has
 * readHeader bring both header forms into one description, refuses unknown pairs of depth and
 * compression, picks the kind of image from the palette, and lets a Reader fill one builder for
 * the picture and one for its alpha. That refusal must come before the Reader, which divides by
 * the row length and by the depth. toDib writes a 40-byte header, a palette where the kind needs
 * one, and uncompressed rows.
 */
#include "raster/Dib.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <functional>

#include "raster/Bits.h"
#include "raster/Builder.h"
#include "raster/Palettes.h"

namespace raster {

namespace {

enum Compression : std::uint32_t { none = 0, runs8 = 1, runs4 = 2, masks = 3, alphaMasks = 6 };

Result damaged() {
  return Result::failure("The bitmap is damaged or incomplete.");
}

/// Little-endian numbers; 0 beyond the end.
std::uint32_t number(std::string_view bytes, std::size_t at, std::size_t size) {
  // The highest byte comes first and is pushed up by the lower ones: the bytes 34 12 (hexadecimal)
  // give 0x1234. More than 4 bytes would not fit.
  std::uint32_t value = 0;
  for (std::size_t i = size; i-- > 0;) {
    const std::size_t place = at + i;
    value = value << 8 | (place < bytes.size() ? std::uint8_t(bytes[place]) : 0);
  }
  return value;
}

// Offsets count from the first byte of the header. `colours` can be above 0 beyond 8 bits too;
// such a palette is only skipped.
struct Header {
  std::size_t size = 0;
  int width = 0;
  int height = 0;
  bool isUpright = false;  ///< the first row is the topmost
  int bits = 0;
  std::uint32_t compression = none;
  std::uint32_t perMetre[2] = {};
  std::size_t colours = 0;
  std::size_t colourSize = 4;
  std::size_t paletteAt = 0;
  std::array<std::uint32_t, 4> channelMasks{};  ///< red, green, blue, alpha

  std::size_t end() const { return paletteAt + colours * colourSize; }
  // Rows are padded to multiples of 4 bytes: 5 pixels of 24 bits are 120 bits, (120 + 31) / 32 is
  // 4, which makes 16 bytes.
  std::size_t rowBytes() const { return (std::size_t(width) * std::size_t(bits) + 31) / 32 * 4; }
};

// Whether depth and compression fit together is not judged here, so callers that decode pixels
// must check it.
Outcome<Header> readHeader(std::string_view bytes) {
  Header header;
  header.size = number(bytes, 0, 4);
  const bool isOld = header.size == 12;
  if ((!isOld && header.size < 40) || header.size > bytes.size()) return damaged();

  // The 12-byte header has sizes of 16 bits. They are read without a sign, so its height is never
  // negative and its rows run from bottom to top.
  const std::size_t wide = isOld ? 2 : 4;
  const auto signedNumber = [&](std::size_t at) {
    return isOld ? std::int32_t(number(bytes, at, 2)) : std::int32_t(number(bytes, at, 4));
  };
  header.width = signedNumber(4);
  const std::int32_t height = signedNumber(4 + wide);
  // The lowest 32-bit number has no positive counterpart, so std::abs could not take it.
  if (header.width <= 0 || height == 0 || height == std::numeric_limits<std::int32_t>::min()) {
    return damaged();
  }
  header.height = std::abs(height);
  header.isUpright = height < 0;
  header.bits = static_cast<int>(number(bytes, 6 + wide * 2, 2));
  header.colourSize = isOld ? 3 : 4;
  std::uint32_t used = 0;
  if (!isOld) {
    header.compression = number(bytes, 16, 4);
    header.perMetre[0] = number(bytes, 24, 4);
    header.perMetre[1] = number(bytes, 28, 4);
    used = number(bytes, 32, 4);
  }
  header.paletteAt = header.size;
  // The masks stand at offset 40 either way. Behind a 40-byte header they are extra data that
  // moves the palette, with three masks to 52; in a longer header they are part of it.
  if (header.compression == masks || header.compression == alphaMasks) {
    const std::size_t count = header.compression == alphaMasks || header.size >= 56 ? 4 : 3;
    for (std::size_t i = 0; i < count; ++i) header.channelMasks[i] = number(bytes, 40 + i * 4, 4);
    if (header.size == 40) header.paletteAt += count * 4;
  } else if (header.bits == 16) {
    header.channelMasks = {0x7C00, 0x03E0, 0x001F, 0};
  } else if (header.bits == 32) {
    header.channelMasks = {0xFF0000, 0x00FF00, 0x0000FF, 0};
  }
  if (header.bits <= 8) {
    // A smaller number of used colours shortens the palette: 4 bits allow 16 colours, but with 10
    // in use the pixels follow after 10.
    header.colours = std::size_t(1) << header.bits;
    if (used > 0) header.colours = std::min<std::size_t>(header.colours, used);
  } else {
    header.colours = used <= 256 ? used : 0;
  }
  return header;
}

// Entries are stored blue, green, red, so red ends up in the highest of the three bytes. Entries
// beyond the end of the bytes become black.
PalettePtr readPalette(std::string_view bytes, const Header& header) {
  std::vector<Rgb> colours;
  for (std::size_t i = 0; i < header.colours; ++i) {
    const std::uint32_t colour = number(bytes, header.paletteAt + i * header.colourSize, 3);
    colours.push_back(
        {std::uint8_t(colour >> 16), std::uint8_t(colour >> 8), std::uint8_t(colour)});
  }
  return std::make_shared<const Palette>(std::move(colours));
}

/// One channel of a packed pixel, from 0 to 255.
std::uint8_t channel(std::uint32_t pixel, std::uint32_t mask) {
  // An empty mask would lead to a shift by 32 and a division by zero.
  if (mask == 0) return 0;
  const int shift = std::countr_zero(mask);
  // Scales by the largest value the mask can hold: for mask 0x7C00 and pixel 0x4000 that is 16 *
  // 255 / 31 = 131. With 64 bits the product can't overflow even for a mask of 32 bits.
  const std::uint64_t most = mask >> shift;
  return static_cast<std::uint8_t>(std::uint64_t((pixel & mask) >> shift) * 255 / most);
}

class Reader {
 public:
  Reader(const Header& header, std::string_view pixels, Builder& image, Builder& alpha)
      : header_(header), pixels_(pixels), image_(image), alpha_(alpha) {}

  bool read() {
    if (header_.compression == runs8 || header_.compression == runs4) return readRuns();
    const std::size_t length = header_.rowBytes();
    // Dividing instead of multiplying keeps a huge height from overflowing the comparison.
    if (pixels_.size() / length < std::size_t(header_.height)) return false;
    for (int y = 0; y < header_.height; ++y) {
      readRow(reinterpret_cast<const std::uint8_t*>(pixels_.data()) + std::size_t(y) * length,
              placeOf(y));
    }
    return true;
  }

 private:
  int placeOf(int stored) const { return header_.isUpright ? stored : header_.height - 1 - stored; }

  void readRow(const std::uint8_t* from, int y) {
    std::uint8_t* to = image_.row(y);
    // Where the depths agree, the stored pixels are taken as they are, without the padding at the
    // end of the row.
    if (header_.bits == image_.planes() * bitsPerPlane(image_.kind())) {
      std::memcpy(to, from, (std::size_t(header_.width) * std::size_t(header_.bits) + 7) / 8);
    } else if (header_.bits <= 8) {
      const int perByte = 8 / header_.bits;
      for (int x = 0; x < header_.width; ++x) {
        // The leftmost pixel is in the highest bits: with 4 bits the shift is 4 for even x and 0
        // for odd x.
        const int shift = 8 - header_.bits * (x % perByte + 1);
        to[x] = static_cast<std::uint8_t>(from[x / perByte] >> shift & ((1 << header_.bits) - 1));
      }
    } else {
      const auto& masks = header_.channelMasks;
      const int size = header_.bits / 8;
      for (int x = 0; x < header_.width; ++x, from += size, to += 3) {
        std::uint32_t pixel = 0;
        // Puts 2 or 4 bytes together, lowest first, so that the masks can be applied. The image
        // takes blue first, hence the masks in reverse.
        for (int i = 0; i < size; ++i) pixel |= std::uint32_t(from[i]) << i * 8;
        to[0] = channel(pixel, masks[2]);
        to[1] = channel(pixel, masks[1]);
        to[2] = channel(pixel, masks[0]);
        if (masks[3]) alpha_.row(y)[x] = channel(pixel, masks[3]);
      }
    }
  }

  /// Runs of equal places, or of places one by one, with jumps between them.
  bool readRuns() {
    const bool isNarrow = header_.compression == runs4;
    const auto* at = reinterpret_cast<const std::uint8_t*>(pixels_.data());
    const auto* end = at + pixels_.size();
    int x = 0;
    int y = 0;
    // Places outside the image are dropped but still counted, so an overlong run doesn't spill
    // into the next row.
    const auto put = [&](int place) {
      if (x < header_.width && y < header_.height) {
        image_.row(placeOf(y))[x] = static_cast<std::uint8_t>(place);
      }
      ++x;
    };
    while (end - at >= 2) {
      const int count = *at++;
      const int value = *at++;
      // A count above 0 repeats the value; with 4 bits its two halves alternate, so count 3 and
      // value 0x5A give 5, 10, 5. After a count of 0 the value is a command: end of row, end of
      // picture, jump, or that many single places.
      if (count > 0) {
        for (int i = 0; i < count; ++i) {
          put(!isNarrow ? value : i % 2 == 0 ? value >> 4 : value & 15);
        }
      } else if (value == 0) {
        x = 0;
        if (++y >= header_.height) return true;
      } else if (value == 1) {
        return true;
      } else if (value == 2) {
        if (end - at < 2) return false;
        x += *at++;
        y += *at++;
      } else {
        // Single places are padded to an even number of bytes: 5 places of 4 bits need 3 bytes and
        // take up 4.
        const int bytes = isNarrow ? (value + 1) / 2 : value;
        if (end - at < bytes + bytes % 2) return false;
        for (int i = 0; i < value; ++i) {
          put(!isNarrow ? at[i] : i % 2 == 0 ? at[i / 2] >> 4 : at[i / 2] & 15);
        }
        at += bytes + bytes % 2;
      }
    }
    // The data ran out before an end mark or the end of the last row.
    return false;
  }

  // The header and both builders are only referred to and must outlive the reader.
  const Header& header_;
  std::string_view pixels_;
  Builder& image_;
  Builder& alpha_;
};

void append(std::string& bytes, std::uint32_t value, int size) {
  for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> i * 8 & 255);
}

}  // namespace

// Answers 0 for a header that can't be read. The palette itself need not be there: 40 bytes that
// announce 4 bits and no number of colours give 40 + 16 * 4 = 104.
std::size_t dibHeaderSize(std::string_view bytes) {
  const auto header = readHeader(bytes);
  return header ? header->end() : 0;
}

Outcome<ImagePtr> fromDib(std::string_view bytes, std::size_t pixelsAt) {
  const auto header = readHeader(bytes);
  if (!header) return header.result();
  const int bits = header->bits;
  const std::uint32_t compression = header->compression;
  const bool isKnown =
      (compression == none &&
       (bits == 1 || bits == 4 || bits == 8 || bits == 16 || bits == 24 || bits == 32)) ||
      (compression == runs8 && bits == 8) || (compression == runs4 && bits == 4) ||
      ((compression == masks || compression == alphaMasks) && (bits == 16 || bits == 32));
  if (!isKnown) return Result::failure("Bitmaps of this kind cannot be read.");
  if (pixelsAt == 0) pixelsAt = header->end();
  if (pixelsAt > bytes.size()) return damaged();

  const PalettePtr palette = bits <= 8 ? readPalette(bytes, *header) : nullptr;
  Kind kind = palette ? Kind::palette : Kind::rgb;
  // Only black followed by white counts as black and white, and only with 1 bit. The same two
  // colours at 4 or 8 bits, or in reverse order, stay a palette.
  if (palette && *palette == Palette({{0, 0, 0}, {255, 255, 255}})) kind = Kind::blackWhite;
  if (kind == Kind::blackWhite && bits != 1) kind = Kind::palette;
  if (palette && bits == 8 && *palette == *greyPalette()) kind = Kind::grey;

  const PixelSize size{header->width, header->height};
  auto image = Builder::make(kind, size);
  if (!image) return image.result();
  auto alpha = Builder::make(Kind::mask, size);
  if (!alpha) return alpha.result();
  if (!Reader(*header, bytes.substr(pixelsAt), *image, *alpha).read()) return damaged();

  image->properties.palette = palette;
  if (header->perMetre[0] > 0 && header->perMetre[1] > 0) {
    image->properties.horizontal = Resolution::perMetre(header->perMetre[0]);
    image->properties.vertical = Resolution::perMetre(header->perMetre[1]);
  }
  // Many programs leave the place for alpha empty, and mean a picture that is seen.
  const auto isClear = [&](int y) {
    return std::all_of(alpha->row(y), alpha->row(y) + size.width, std::logical_not());
  };
  // One row with any alpha above 0 keeps the whole alpha. Without an alpha mask the loop doesn't
  // start, since the reader wrote none.
  for (int y = 0; header->channelMasks[3] && y < size.height; ++y) {
    if (isClear(y)) continue;
    image->properties.alpha = alpha->finish();
    break;
  }
  return image->finish();
}

Outcome<std::string> toDib(const Image& image) {
  const Kind kind = image.kind();
  const bool isRgb = kind == Kind::rgb;
  if (!isRgb && kind != Kind::palette && kind != Kind::blackWhite && !image.isMask()) {
    return Result::failure("A bitmap cannot hold a picture of this kind.");
  }
  std::vector<Rgb> colours;
  if (kind == Kind::blackWhite) colours = {{0, 0, 0}, {255, 255, 255}};
  if (kind == Kind::palette) colours = image.palette()->colours();
  if (image.isMask()) colours = greyPalette()->colours();
  const std::uint64_t size = std::uint64_t(image.rowBytes()) * std::uint64_t(image.height());
  // The size field has 32 bits. The 2000 bytes leave room for the header and 256 colours, together
  // 1064.
  if (size > std::numeric_limits<std::uint32_t>::max() - 2000) {
    return Result::failure("The picture is too large for a bitmap.");
  }

  std::string bytes;
  bytes.reserve(size + 2000);
  append(bytes, 40, 4);
  append(bytes, std::uint32_t(image.width()), 4);
  // A positive height announces rows from bottom to top, which the last loop must keep to.
  append(bytes, std::uint32_t(image.height()), 4);
  append(bytes, 1, 2);
  append(bytes, std::uint32_t(image.bitsPerPixel()), 2);
  append(bytes, none, 4);
  append(bytes, std::uint32_t(size), 4);
  append(bytes, std::uint32_t(image.properties().horizontal.perMetre() + 0.5), 4);
  append(bytes, std::uint32_t(image.properties().vertical.perMetre() + 0.5), 4);
  append(bytes, std::uint32_t(colours.size()), 4);
  append(bytes, std::uint32_t(colours.size()), 4);
  // Blue goes into the lowest byte, as readPalette expects it; the fourth byte stays 0.
  for (const Rgb c : colours) append(bytes, c.blue | c.green << 8 | c.red << 16, 4);
  for (int y = image.height() - 1; y >= 0; --y) {
    bytes.append(reinterpret_cast<const char*>(image.row(y)), image.rowBytes());
  }
  return bytes;
}

}  // namespace raster

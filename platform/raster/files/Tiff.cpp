/*
 * Reads TIFF pictures from bytes in memory into images, and writes images back as TIFF. Tiff joins
 * a library handle to the Memory behind it, and tags and pixels come from the handle's current
 * page, so that page must be chosen first. In reading, layoutOf describes the page and
 * propertiesOf gathers what goes with the pixels; then Reader places the samples itself, or
 * readForeign lets the library convert them to RGB. Colours darkened by alpha are restored before
 * the alpha is handed over. In writing, the tags come first and the arranged rows after them,
 * because row and strip sizes follow from the tags.
 */
#include <tiffio.h>

#include <algorithm>
#include <bit>
#include <cstring>

#include "base/Text.h"
#include "raster/Bits.h"
#include "raster/PixelMemory.h"
#include "raster/files/Formats.h"

namespace raster::files {

namespace {

/// The bytes of a file in memory, as the library wants to see them.
struct Memory {
  // Only a view: the caller's bytes must outlive the Tiff that reads them.
  std::string_view source;
  std::string written;
  // A seek may set this behind the end; a write there fills the gap with zeros.
  std::uint64_t place = 0;
  bool writes = false;

  std::uint64_t size() const { return writes ? written.size() : source.size(); }

  static Memory& of(thandle_t handle) { return *static_cast<Memory*>(handle); }

  static tmsize_t read(thandle_t handle, void* to, tmsize_t count) {
    Memory& memory = of(handle);
    // Taking the smaller of place and size keeps the subtraction from wrapping: with 100 bytes and
    // place 120, nothing is left instead of a huge number.
    const std::uint64_t left = memory.size() - std::min(memory.place, memory.size());
    const std::uint64_t taken = std::min<std::uint64_t>(std::uint64_t(count), left);
    const char* from = memory.writes ? memory.written.data() : memory.source.data();
    std::memcpy(to, from + memory.place, taken);
    memory.place += taken;
    return tmsize_t(taken);
  }

  static tmsize_t write(thandle_t handle, void* from, tmsize_t count) {
    Memory& memory = of(handle);
    if (!memory.writes) return -1;
    const std::uint64_t end = memory.place + std::uint64_t(count);
    try {
      // Grows only when the write passes the end. Inside the present length it overwrites, as when
      // the library goes back to fill in an offset.
      if (end > memory.written.size()) memory.written.resize(end);
    } catch (const std::exception&) {
      // An exception must not run through the library's C code, so lack of memory is reported as a
      // failed write.
      return -1;
    }
    std::memcpy(memory.written.data() + memory.place, from, std::size_t(count));
    memory.place = end;
    return count;
  }

  static toff_t seek(thandle_t handle, toff_t offset, int from) {
    Memory& memory = of(handle);
    if (from == SEEK_SET) memory.place = offset;
    // The offset is unsigned, so a step back arrives as a wrapped number, and the addition wraps
    // again to the right place: 10 and 2^64 - 4 give 6.
    if (from == SEEK_CUR) memory.place += offset;
    if (from == SEEK_END) memory.place = memory.size() + offset;
    return memory.place;
  }

  static int map(thandle_t handle, void** base, toff_t* size) {
    Memory& memory = of(handle);
    // While writing, the string may move as it grows, so the library gets no lasting pointer and
    // has to use read and seek. A source that is read is handed over in place, without a copy.
    if (memory.writes) return 0;
    *base = const_cast<char*>(memory.source.data());
    *size = memory.source.size();
    return 1;
  }
};

// Owns the library's handle together with the bytes behind it. The library keeps the address of
// memory_, so an object can be neither copied nor moved, and the destructor closes the handle
// while memory_ still exists.
class Tiff {
 public:
  explicit Tiff(std::string_view bytes) : Tiff(Memory{bytes, {}, 0, false}, "r") {}
  Tiff() : Tiff(Memory{{}, {}, 0, true}, "w") {}
  Tiff(const Tiff&) = delete;
  Tiff& operator=(const Tiff&) = delete;
  ~Tiff() { close(); }

  operator TIFF*() const { return file_; }

  // The library writes the value through a bare pointer without converting it, so Value must be
  // exactly the type it uses for this tag: 16 bits for most short tags, 32 for sizes, float for
  // resolutions.
  template <class Value>
  Value get(std::uint32_t tag, Value fallback) const {
    Value value = fallback;
    return TIFFGetFieldDefaulted(file_, tag, &value) ? value : fallback;
  }

  std::string finish() {
    // Closing makes the library write out what it still holds; taken earlier, the bytes could be
    // incomplete. The handle is null afterwards, so the destructor has nothing left to close.
    close();
    return std::move(memory_.written);
  }

 private:
  Tiff(Memory memory, const char* mode) : memory_(std::move(memory)) {
    TIFFOpenOptions* options = TIFFOpenOptionsAlloc();
    // Sizes claimed by a file can't make the library ask for more than this in one piece.
    TIFFOpenOptionsSetMaxSingleMemAlloc(options, tmsize_t(largestImage));
    // What is wrong shows in the results; nothing goes to the terminal.
    const auto silent = [](TIFF*, void*, const char*, const char*, va_list) { return 1; };
    // The 1 that the handler returns also keeps the library from calling its process-wide
    // handlers.
    TIFFOpenOptionsSetErrorHandlerExtR(options, silent, nullptr);
    TIFFOpenOptionsSetWarningHandlerExtR(options, silent, nullptr);
    file_ = TIFFClientOpenExt(
        "picture", mode, &memory_, Memory::read, Memory::write, Memory::seek,
        [](thandle_t) { return 0; }, [](thandle_t handle) { return Memory::of(handle).size(); },
        Memory::map, [](thandle_t, void*, toff_t) {}, options);
    TIFFOpenOptionsFree(options);
  }

  void close() {
    // The handle is set to null in the same step, which makes a second call harmless.
    if (file_) TIFFClose(std::exchange(file_, nullptr));
  }

  Memory memory_;
  TIFF* file_ = nullptr;
};

/// How the samples of a page become those of an image.
struct Layout {
  Kind kind = Kind::rgb;
  PixelSize size;
  // Width of a sample as Reader handles it. For long samples this is 16, and storedBits() gives
  // the 32 of the file.
  int bits = 1;
  int samples = 1;
  /// Samples that are neither alpha nor something unknown.
  int colours = 1;
  /// Which sample is alpha; -1 for none.
  int alpha = -1;
  // Colours were multiplied by alpha before they were stored; readTiff divides them again for grey
  // and RGB.
  bool isPremultiplied = false;
  // The file keeps each sample in a plane of its own instead of pixel by pixel.
  bool isSeparate = false;
  /// Samples of 32 bits, whole ones or parts of 1, are read as such of 16.
  bool isLong = false;
  // Tells shorten how to take a long sample: as a fraction or as a whole number.
  bool isReal = false;
  /// Turns the bits of samples over: for white at 0, and for signed a and b.
  std::uint8_t flips[mostPlanes] = {};
  /// Only the library's own way to RGB leads out of this page.
  bool isForeign = false;
};

constexpr int orientationOf(std::uint16_t stored) {
  // Numbers that the format doesn't define count as upright.
  return stored >= 1 && stored <= 8 ? stored : 1;
}

/// Looks the kind up for what can be read directly.
void findKind(const Tiff& file, std::uint16_t photometric, Layout& layout) {
  const int colours = layout.colours;
  const bool isWide = layout.bits == 16;
  // The cases pick the kind that fits the samples, and mark the page as foreign where Reader could
  // not place them.
  switch (photometric) {
    case PHOTOMETRIC_MINISWHITE:
    case PHOTOMETRIC_MINISBLACK:
      layout.kind = layout.bits == 1 ? Kind::blackWhite : isWide ? Kind::grey16 : Kind::grey;
      if (photometric == PHOTOMETRIC_MINISWHITE) layout.flips[0] = 0xFF;
      // Samples below 8 bits are unpacked by placeBits, which counts on one sample per pixel.
      layout.isForeign = colours != 1 || (layout.bits == 1 && layout.samples > 1);
      break;
    case PHOTOMETRIC_PALETTE:
      layout.kind = Kind::palette;
      layout.isForeign = colours != 1 || isWide;
      break;
    case PHOTOMETRIC_RGB:
      layout.kind = isWide ? Kind::rgb16 : Kind::rgb;
      layout.isForeign = colours != 3 || layout.bits < 8;
      break;
    case PHOTOMETRIC_SEPARATED:
      // Four colours are CMYK only if the ink set says so as well; other numbers or sets of inks
      // keep their names as deviceN.
      layout.kind =
          colours == 4 && file.get<std::uint16_t>(TIFFTAG_INKSET, INKSET_CMYK) == INKSET_CMYK
              ? Kind::cmyk
              : Kind::deviceN;
      layout.isForeign = colours > mostPlanes || layout.bits < 8;
      break;
    case PHOTOMETRIC_CIELAB:
    case PHOTOMETRIC_ICCLAB:
      layout.kind = Kind::lab;
      // This encoding stores a and b signed. Turning over the top bit moves -128..127 to 0..255:
      // -1 is 0xFF and becomes 0x7F, which is 127.
      if (photometric == PHOTOMETRIC_CIELAB) layout.flips[1] = layout.flips[2] = 0x80;
      layout.isForeign = colours != 3 || layout.bits < 8;
      break;
    case PHOTOMETRIC_YCBCR:
      layout.kind = Kind::rgb;
      // Brightness and colour difference are left to the library's conversion, except with JPEG,
      // whose decoder can deliver RGB directly.
      layout.isForeign = true;
      if (file.get<std::uint16_t>(TIFFTAG_COMPRESSION, COMPRESSION_NONE) == COMPRESSION_JPEG) {
        // Must be set before row or tile sizes are asked for and pixels are read, since it changes
        // what the decoder delivers.
        TIFFSetField(file, TIFFTAG_JPEGCOLORMODE, JPEGCOLORMODE_RGB);
        layout.isForeign = colours != 3 || layout.bits != 8;
      }
      break;
    default:
      layout.isForeign = true;
  }
}

// Describes the current page. It fails for an impossible size or a missing photometric tag; a
// layout that is merely unusual comes back as foreign. Through findKind it may also switch the
// JPEG decoder to RGB, so it has to run before the pixels are read.
Outcome<Layout> layoutOf(const Tiff& file) {
  const auto width = file.get<std::uint32_t>(TIFFTAG_IMAGEWIDTH, 0);
  const auto height = file.get<std::uint32_t>(TIFFTAG_IMAGELENGTH, 0);
  // Checked while still unsigned, before the sizes are turned into int.
  if (width == 0 || height == 0 || width > longestSide || height > longestSide) return damaged();

  Layout layout;
  layout.size = {int(width), int(height)};
  layout.bits = file.get<std::uint16_t>(TIFFTAG_BITSPERSAMPLE, 1);
  layout.samples = file.get<std::uint16_t>(TIFFTAG_SAMPLESPERPIXEL, 1);
  const auto format = file.get<std::uint16_t>(TIFFTAG_SAMPLEFORMAT, SAMPLEFORMAT_UINT);
  layout.isReal = format == SAMPLEFORMAT_IEEEFP;
  layout.isLong = layout.bits == 32 && (layout.isReal || format == SAMPLEFORMAT_UINT);
  // From here on such samples count as 16 bits, because shorten makes them so before they are
  // placed.
  if (layout.isLong) layout.bits = 16;
  layout.isSeparate =
      layout.samples > 1 &&
      file.get<std::uint16_t>(TIFFTAG_PLANARCONFIG, PLANARCONFIG_CONTIG) == PLANARCONFIG_SEPARATE;
  std::uint16_t extraCount = 0;
  std::uint16_t* extras = nullptr;
  TIFFGetFieldDefaulted(file, TIFFTAG_EXTRASAMPLES, &extraCount, &extras);
  // The library takes the fifth ink and those behind it for something else.
  const int inks = file.get<std::uint16_t>(TIFFTAG_NUMBEROFINKS, 0);
  // With 6 samples and 5 inks the library may report 2 extra samples. The limit 6 - 5 = 1 leaves 5
  // colours and one extra.
  if (inks > 4 && inks <= layout.samples)
    extraCount = std::min(extraCount, std::uint16_t(layout.samples - inks));
  layout.colours = layout.samples - std::min<int>(extraCount, layout.samples);
  // The first extra sample that is alpha wins; later ones are ignored.
  for (int i = 0; i < extraCount && layout.alpha < 0; ++i) {
    if (extras[i] != EXTRASAMPLE_ASSOCALPHA && extras[i] != EXTRASAMPLE_UNASSALPHA) continue;
    // Extra samples follow the colours: in RGB with one extra sample, alpha is number 3.
    layout.alpha = layout.colours + i;
    layout.isPremultiplied = extras[i] == EXTRASAMPLE_ASSOCALPHA;
  }
  std::uint16_t photometric = 0;
  // Asked for without a default, since without this tag the samples have no meaning.
  if (!TIFFGetField(file, TIFFTAG_PHOTOMETRIC, &photometric)) return damaged();
  findKind(file, photometric, layout);

  // Samples of 1, 2 or 4 bits are unpacked only when they stand alone in a pixel.
  const bool isPlainBits = layout.bits == 8 || layout.bits == 16 ||
                           (layout.samples == 1 && layout.bits < 8 && 8 % layout.bits == 0);
  // Signed samples are accepted only for Lab; for other kinds they would be mistaken for unsigned
  // ones.
  const bool isWhole = layout.isLong || format == SAMPLEFORMAT_UINT ||
                       format == SAMPLEFORMAT_VOID ||
                       (format == SAMPLEFORMAT_INT && layout.kind == Kind::lab);
  if (layout.isForeign || !isPlainBits || !isWhole) {
    layout.isForeign = true;
    // readForeign fills three bytes per pixel, so the image has to be made as plain RGB whatever
    // findKind chose.
    layout.kind = Kind::rgb;
  }
  return layout;
}

/// How inks look that a file only names.
colour::Colour inkNamed(std::string_view name) {
  constexpr std::pair<std::string_view, colour::Colour> process[] = {
      {"Cyan", colour::Colour::cmyk(100, 0, 0, 0)},
      {"Magenta", colour::Colour::cmyk(0, 100, 0, 0)},
      {"Yellow", colour::Colour::cmyk(0, 0, 100, 0)},
      {"Black", colour::Colour::cmyk(0, 0, 0, 100)}};
  // A process ink keeps its own look, but only under exactly this spelling.
  for (const auto& [known, look] : process) {
    if (known == name) return colour::Colour::ofInk(name, look);
  }
  // Names that are not valid UTF-8 are converted, so that the text of an ink is always UTF-8.
  const std::string text = isUtf8(name) ? std::string(name) : toUtf8(toUtf32(name));
  // Nothing is known of the look of other inks, so they are shown as black of 50 percent.
  return colour::Colour::ofInk(text.empty() ? "Ink" : text, colour::Colour::cmyk(0, 0, 0, 50));
}

Properties propertiesOf(const Tiff& file, const Layout& layout) {
  Properties properties;
  const auto unit = file.get<std::uint16_t>(TIFFTAG_RESOLUTIONUNIT, RESUNIT_INCH);
  // Without a real unit the factor is 0; the test below then fails and the resolution keeps its
  // default. At 300 per inch the result is about 11811 per metre.
  const double perMetre = unit == RESUNIT_INCH ? 1 / 0.0254 : unit == RESUNIT_CENTIMETER ? 100 : 0;
  const double x = file.get<float>(TIFFTAG_XRESOLUTION, 0) * perMetre;
  const double y = file.get<float>(TIFFTAG_YRESOLUTION, 0) * perMetre;
  if (x > 0 && y > 0 && x < 1e7 && y < 1e7) {
    properties.horizontal = Resolution::perMetre(x);
    properties.vertical = Resolution::perMetre(y);
  }
  std::uint32_t size = 0;
  const std::uint8_t* data = nullptr;
  if (TIFFGetField(file, TIFFTAG_ICCPROFILE, &size, &data) && data) {
    // A profile that can't be read is left out, and the picture still opens.
    if (auto profile = colour::Profile::read({data, data + size})) properties.profile = *profile;
  }
  if (layout.kind == Kind::palette) {
    std::uint16_t* channels[3] = {};
    std::vector<Rgb> colours;
    if (TIFFGetField(file, TIFFTAG_COLORMAP, &channels[0], &channels[1], &channels[2])) {
      // The map holds one entry for each value that a sample can have: 16 for 4 bits.
      const std::size_t count = std::size_t(1) << layout.bits;
      // The whole map decides, not the single entry, because a dark colour in a wide map may also
      // be below 256.
      const bool isNarrow = std::ranges::all_of(channels, [count](const std::uint16_t* channel) {
        return std::all_of(channel, channel + count, [](std::uint16_t v) { return v < 256; });
      });
      // Some programs fill the lower byte with zeros, others with the upper one.
      const auto byte = [isNarrow](std::uint16_t value) {
        // A wide 0x1234 gives 0x12, while a narrow 0x0012 is taken as it is.
        return static_cast<std::uint8_t>(isNarrow ? value : value >> 8);
      };
      for (std::size_t i = 0; i < count; ++i) {
        colours.push_back({byte(channels[0][i]), byte(channels[1][i]), byte(channels[2][i])});
      }
    }
    // Without a colour map the palette stays empty, but it is there.
    properties.palette = std::make_shared<const Palette>(std::move(colours));
  }
  if (layout.kind == Kind::deviceN) {
    // As many texts as there are inks, one behind the other.
    const int named = file.get<std::uint16_t>(TIFFTAG_NUMBEROFINKS, 0);
    const char* names = nullptr;
    if (!TIFFGetField(file, TIFFTAG_INKNAMES, &names)) names = nullptr;
    for (int i = 0; i < layout.colours; ++i) {
      // The view ends at the zero byte behind the text. Inks beyond the number named in the file
      // get no text.
      const std::string_view name = names && i < named ? names : "";
      properties.inks.push_back(inkNamed(name));
      // Steps over the text and its zero byte to the next name, and not past the last one that was
      // announced.
      if (names && i < named) names += name.size() + 1;
    }
  }
  return properties;
}

// Carries the samples of a page that is not foreign into the image and its alpha. Rows or tiles
// are read one at a time, shorten narrows long samples, and place sorts them by way of spread or
// placeBits. It holds references only, so file, layout and builders must outlive it.
class Reader {
 public:
  Reader(const Tiff& file, const Layout& layout, Builder& image, Builder* alpha)
      : file_(file), layout_(layout), image_(image), alpha_(alpha) {}

  bool read() {
    // Separate planes are read one after the other, and each fills its own sample in every pixel.
    const int planes = layout_.isSeparate ? layout_.samples : 1;
    for (int plane = 0; plane < planes; ++plane) {
      const bool isWhole = TIFFIsTiled(file_) ? readTiles(plane) : readRows(plane);
      if (!isWhole) return false;
    }
    return true;
  }

 private:
  int samplesTogether() const { return layout_.isSeparate ? 1 : layout_.samples; }
  // The width in the file, needed for sizes of buffers; layout_.bits may already be the shortened
  // one.
  int storedBits() const { return layout_.isLong ? 32 : layout_.bits; }

  /// In the same place.
  void shorten(std::uint8_t* row, int pixels) const {
    if (!layout_.isLong) return;
    // Going forwards is essential: sample i is read at byte 4 * i and written at 2 * i, so nothing
    // is overwritten before it has been read.
    for (int i = 0; i < pixels * samplesTogether(); ++i) {
      std::uint32_t sample = 0;
      std::memcpy(&sample, row + 4 * std::ptrdiff_t(i), 4);
      const float part = std::bit_cast<float>(sample);
      // Fractions are limited to 0..1 and rounded: 0.5 becomes 32768, while negative numbers and
      // NaN become 0. Whole numbers keep their upper 16 bits.
      const auto word = layout_.isReal
                            ? std::uint16_t(part > 0 ? std::min(part, 1.0F) * 65535 + 0.5F : 0)
                            : std::uint16_t(sample >> 16);
      std::memcpy(row + 2 * std::ptrdiff_t(i), &word, 2);
    }
  }

  bool readRows(int plane) {
    const tmsize_t size = TIFFScanlineSize(file_);
    // Bytes that place will read from a row, rounded up: 10 pixels of 1 bit need 2. A shorter
    // scanline is refused, since place would run past the buffer.
    const std::size_t needed =
        (std::size_t(layout_.size.width) * std::size_t(samplesTogether() * storedBits()) + 7) / 8;
    if (size <= 0 || std::size_t(size) < needed) return false;
    std::vector<std::uint8_t> row(static_cast<std::size_t>(size));
    for (int y = 0; y < layout_.size.height; ++y) {
      if (TIFFReadScanline(file_, row.data(), std::uint32_t(y), std::uint16_t(plane)) < 0) {
        return false;
      }
      shorten(row.data(), layout_.size.width);
      place(row.data(), plane, 0, y, layout_.size.width);
    }
    return true;
  }

  bool readTiles(int plane) {
    const auto width = file_.get<std::uint32_t>(TIFFTAG_TILEWIDTH, 0);
    const auto height = file_.get<std::uint32_t>(TIFFTAG_TILELENGTH, 0);
    const tmsize_t size = TIFFTileSize(file_);
    const tmsize_t rowSize = TIFFTileRowSize(file_);
    // The rows of a tile must fit in the buffer that the library fills, since the loop below finds
    // each one by rowSize.
    if (width == 0 || height == 0 || width > longestSide || height > longestSide || size <= 0 ||
        rowSize <= 0 || std::uint64_t(rowSize) * height > std::uint64_t(size) ||
        std::uint64_t(size) > largestImage) {
      return false;
    }
    const auto tile = zeros(static_cast<std::size_t>(size));
    if (!tile) return false;
    for (int top = 0; top < layout_.size.height; top += int(height)) {
      for (int left = 0; left < layout_.size.width; left += int(width)) {
        if (TIFFReadTile(file_, tile.get(), std::uint32_t(left), std::uint32_t(top), 0,
                         std::uint16_t(plane)) < 0) {
          return false;
        }
        // Tiles at the right and lower edge are stored in full but count only as far as the
        // picture goes: at width 100 and tiles of 64, the second gives 36 columns.
        const int bottom = std::min(top + int(height), layout_.size.height);
        const int columns = std::min(int(width), layout_.size.width - left);
        for (int y = top; y < bottom; ++y) {
          std::uint8_t* const row = tile.get() + std::size_t(y - top) * std::size_t(rowSize);
          shorten(row, columns);
          place(row, plane, left, y, columns);
        }
      }
    }
    return true;
  }

  /// Puts a piece of a row where it belongs.
  void place(const std::uint8_t* from, int plane, int left, int y, int count) {
    // Small samples stand alone in a pixel, so neither plane nor alpha matters for them.
    if (layout_.bits < 8) {
      placeBits(from, left, y, count);
      return;
    }
    const int together = samplesTogether();
    for (int i = 0; i < together; ++i) {
      // In separate planes the row holds one sample, whose number is that of the plane.
      const int sample = layout_.isSeparate ? plane : i;
      if (sample == layout_.alpha) {
        if (alpha_) spread(from, i, alpha_->row(y) + left, 1, 0, count, 0);
        continue;
      }
      // Extra samples of unknown meaning find no plane in the image and are dropped.
      if (sample >= image_.planes()) continue;
      const bool isRgb = layout_.kind == Kind::rgb || layout_.kind == Kind::rgb16;
      // Images keep blue first and files red, so sample 0 goes to place 2 and sample 2 to place 0.
      const int target = isRgb ? 2 - sample : sample;
      // The kind of the image decides, not the width in the file: samples of 16 bits may have to
      // go into a kind with 8.
      const std::size_t wide = bitsPerPlane(layout_.kind) == 16 ? 2 : 1;
      spread(from, i, image_.row(y) + std::size_t(left * image_.planes()) * wide, image_.planes(),
             target, count, layout_.flips[sample], wide == 2);
    }
  }

  /// Copies one sample of every pixel; the upper half of wide ones into narrow places.
  void spread(const std::uint8_t* from, int sample, std::uint8_t* to, int planes, int target,
              int count, std::uint8_t flip, bool toWide = false) const {
    // The distance between pixels in the source; planes is that in the target.
    const int together = samplesTogether();
    if (layout_.bits == 8) {
      for (int x = 0; x < count; ++x) to[x * planes + target] = from[x * together + sample] ^ flip;
      return;
    }
    const auto* words = reinterpret_cast<const std::uint16_t*>(from);
    // Widens the pattern to 16 bits: 0xFF turns all bits over, while 0x80 becomes 0x8000 and again
    // touches only the top one.
    const auto flipped = static_cast<std::uint16_t>(flip == 0xFF ? 0xFFFF : flip << 8);
    for (int x = 0; x < count; ++x) {
      const auto word = static_cast<std::uint16_t>(words[x * together + sample] ^ flipped);
      if (toWide) {
        reinterpret_cast<std::uint16_t*>(to)[x * planes + target] = word;
      } else {
        to[x * planes + target] = static_cast<std::uint8_t>(word >> 8);
      }
    }
  }

  void placeBits(const std::uint8_t* from, int left, int y, int count) {
    const int mask = (1 << layout_.bits) - 1;
    const int perByte = 8 / layout_.bits;
    for (int x = 0; x < count; ++x) {
      // The first pixel lies in the highest bits: with 4 bits, x = 0 is shifted by 4 and x = 1 by
      // 0.
      const int shift = 8 - layout_.bits * (x % perByte + 1);
      const int value = (from[x / perByte] ^ layout_.flips[0]) >> shift & mask;
      if (layout_.kind == Kind::blackWhite) {
        setBit(image_.row(y), left + x, value != 0);
      } else {
        const bool isPlace = layout_.kind == Kind::palette;
        // Palette values are places and stay as they are. Grey is stretched to the full range: 2
        // of 3 becomes 170.
        image_.row(y)[left + x] = static_cast<std::uint8_t>(isPlace ? value : value * 255 / mask);
      }
    }
  }

  const Tiff& file_;
  const Layout& layout_;
  Builder& image_;
  Builder* alpha_;
};

/// Colours that were stored darkened by their alpha.
template <class Sample>
void unmultiply(Builder& image, Builder& alpha) {
  constexpr int full = std::numeric_limits<Sample>::max();
  for (int y = 0; y < image.size().height; ++y) {
    auto* sample = reinterpret_cast<Sample*>(image.row(y));
    for (int x = 0; x < image.size().width; ++x) {
      // Alpha has 8 bits even beside 16-bit colours, hence the 255 for both kinds of sample.
      const int a = alpha.row(y)[x];
      for (int i = 0; i < image.planes(); ++i, ++sample) {
        // With alpha 128 a stored 60 becomes 119. The limit catches colours brighter than their
        // alpha allows, and at alpha 0 the stored value stays, as there is nothing to divide by.
        if (a > 0) *sample = static_cast<Sample>(std::min(full, *sample * 255 / a));
      }
    }
  }
}

/// Through the library's own conversion to RGB, with alpha.
bool readForeign(const Tiff& file, Builder& image, Builder& alpha) {
  const PixelSize size = image.size();
  // The library expects room for 1024 characters here.
  char reason[1024];
  if (!TIFFRGBAImageOK(file, reason)) return false;
  const std::uint64_t bytes = std::uint64_t(size.width) * std::uint64_t(size.height) * 4;
  const auto pixels = bytes > largestImage ? nullptr : zeros(bytes);
  if (!pixels) return false;
  auto* words = reinterpret_cast<std::uint32_t*>(pixels.get());
  // By default the library delivers the lowest row first; here the top row is asked for first. The
  // 1 makes it stop at the first error.
  if (!TIFFReadRGBAImageOriented(file, std::uint32_t(size.width), std::uint32_t(size.height), words,
                                 ORIENTATION_TOPLEFT, 1)) {
    return false;
  }
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x, ++words) {
      std::uint8_t* pixel = image.row(y) + x * 3;
      // The library packs each pixel into one word; its macros take the parts out, and blue goes
      // first as in other RGB images.
      pixel[0] = static_cast<std::uint8_t>(TIFFGetB(*words));
      pixel[1] = static_cast<std::uint8_t>(TIFFGetG(*words));
      pixel[2] = static_cast<std::uint8_t>(TIFFGetR(*words));
      alpha.row(y)[x] = static_cast<std::uint8_t>(TIFFGetA(*words));
    }
  }
  return true;
}

/// Where the pictures lie. Smaller copies and masks of those before them are none of their own.
std::vector<tdir_t> pagesOf(TIFF* file) {
  // The first page counts in any case, even if it is marked as a smaller copy.
  std::vector<tdir_t> pages{0};
  if (!TIFFSetDirectory(file, 0)) return pages;
  // Each call moves the handle on, so the current page is a different one afterwards. Callers must
  // choose their page again.
  while (TIFFReadDirectory(file)) {
    std::uint32_t kind = 0;
    TIFFGetFieldDefaulted(file, TIFFTAG_SUBFILETYPE, &kind);
    if ((kind & (FILETYPE_REDUCEDIMAGE | FILETYPE_MASK)) == 0)
      pages.push_back(TIFFCurrentDirectory(file));
  }
  return pages;
}

}  // namespace

Outcome<FileHeader> readTiffHeader(std::string_view bytes) {
  const Tiff file(bytes);
  if (!file) return damaged();
  const auto layout = layoutOf(file);
  if (!layout) return layout.result();
  const Properties properties = propertiesOf(file, *layout);
  FileHeader header{layout->kind, layout->size, layout->colours, properties.horizontal,
                    properties.vertical};
  if (liesOnItsSide(file.get<std::uint16_t>(TIFFTAG_ORIENTATION, 1))) {
    std::swap(header.size.width, header.size.height);
    std::swap(header.horizontal, header.vertical);
  }
  // Has to come last: counting the pages leaves the first page, from which everything above was
  // read.
  header.pages = int(pagesOf(file).size());
  return header;
}

Outcome<ImagePtr> readTiff(std::string_view bytes, int page) {
  const Tiff file(bytes);
  if (!file) return damaged();
  // The first page needs no walk through the whole file.
  const std::vector<tdir_t> pages = page == 0 ? std::vector<tdir_t>{0} : pagesOf(file);
  if (page < 0 || std::size_t(page) >= pages.size() ||
      !TIFFSetDirectory(file, pages[std::size_t(page)])) {
    return Result::failure("The picture file has no such page.");
  }
  const auto layout = layoutOf(file);
  if (!layout) return layout.result();
  auto image = Builder::make(layout->kind, layout->size, layout->colours);
  if (!image) return image.result();
  // Made in any case, because readForeign always writes alpha; it is kept only if the file has an
  // alpha sample.
  auto alpha = Builder::make(Kind::mask, layout->size);
  if (!alpha) return alpha.result();
  image->properties = propertiesOf(file, *layout);

  const bool hasAlpha = layout->alpha >= 0;
  if (layout->isForeign) {
    // The library has already turned the colours into its own RGB.
    image->properties.profile = nullptr;
    if (!readForeign(file, *image, *alpha)) return damaged();
  } else if (!Reader(file, *layout, *image, hasAlpha ? &*alpha : nullptr).read()) {
    return damaged();
  }
  if (hasAlpha && layout->isPremultiplied) {
    // Only grey and RGB are divided by alpha; other kinds keep the values that were read.
    const Kind kind = image->kind();
    if (kind == Kind::rgb || kind == Kind::grey) unmultiply<std::uint8_t>(*image, *alpha);
    if (kind == Kind::rgb16 || kind == Kind::grey16) unmultiply<std::uint16_t>(*image, *alpha);
  }
  // Only now, since unmultiply above still needs the builder.
  if (hasAlpha) image->properties.alpha = alpha->finish();
  const int orientation = orientationOf(file.get<std::uint16_t>(TIFFTAG_ORIENTATION, 1));
  return upright(image->finish(), layout->isForeign ? 1 : orientation);
}

namespace {

std::uint16_t photometricOf(Kind kind) {
  switch (kind) {
    case Kind::rgb:
    case Kind::rgb16:
      return PHOTOMETRIC_RGB;
    case Kind::cmyk:
    case Kind::deviceN:
      return PHOTOMETRIC_SEPARATED;
    case Kind::lab:
      return PHOTOMETRIC_CIELAB;
    case Kind::palette:
      return PHOTOMETRIC_PALETTE;
    default:
      // Black and white, grey and masks all count upwards from black.
      return PHOTOMETRIC_MINISBLACK;
  }
}

/// One row as the file keeps it: red first, a and b signed, alpha behind each pixel.
void arrange(const Image& image, int y, std::uint8_t* to) {
  const std::uint8_t* from = image.row(y);
  const Kind kind = image.kind();
  const std::size_t wide = image.bitsPerPlane() == 16 ? 2 : 1;
  const auto planes = static_cast<std::size_t>(image.planes());
  if (kind == Kind::blackWhite) {
    // Packed bits already have the order of the file, so the row is copied whole: 10 pixels take 2
    // bytes.
    std::memcpy(to, from, std::size_t(image.width() + 7) / 8);
    return;
  }
  const bool isRgb = kind == Kind::rgb || kind == Kind::rgb16;
  for (int x = 0; x < image.width(); ++x, from += planes * wide) {
    for (std::size_t i = 0; i < planes; ++i, to += wide) {
      // Swaps red and blue and leaves other kinds in order; both bytes of a wide sample stay
      // together.
      std::memcpy(to, from + (isRgb ? 2 - i : i) * wide, wide);
      // The counterpart of the flips in findKind: 128, the neutral middle, becomes a signed 0.
      if (kind == Kind::lab && i > 0) *to ^= 0x80;
    }
    if (!image.alpha()) continue;
    // Alpha has 8 bits; beside wide samples its byte is written twice, so 0x80 becomes 0x8080 and
    // 255 becomes 65535.
    for (std::size_t i = 0; i < wide; ++i) *to++ = image.alpha()->row(y)[x];
  }
}

void setPalette(const Tiff& file, const Palette& palette) {
  std::vector<std::uint16_t> channels[3];
  for (int i = 0; i < 256; ++i) {
    const Rgb colour = palette[i];
    // Multiplying by 257 repeats the byte in both halves, so 255 becomes the full 65535, and the
    // upper byte gives back the exact colour.
    channels[0].push_back(static_cast<std::uint16_t>(colour.red * 257));
    channels[1].push_back(static_cast<std::uint16_t>(colour.green * 257));
    channels[2].push_back(static_cast<std::uint16_t>(colour.blue * 257));
  }
  TIFFSetField(file, TIFFTAG_COLORMAP, channels[0].data(), channels[1].data(), channels[2].data());
}

void setInks(const Tiff& file, const std::vector<colour::Colour>& inks) {
  std::string names;
  for (const colour::Colour& colour : inks) {
    const colour::Ink* ink = colour.ink();
    names += ink ? ink->name : "Ink";
    // The zero byte ends each name and counts in the size given below: "Cyan" and "Gold" take 10
    // bytes.
    names += '\0';
  }
  TIFFSetField(file, TIFFTAG_INKSET, INKSET_MULTIINK);
  TIFFSetField(file, TIFFTAG_NUMBEROFINKS, std::uint16_t(inks.size()));
  TIFFSetField(file, TIFFTAG_INKNAMES, std::uint16_t(names.size()), names.data());
}

}  // namespace

Outcome<std::string> writeTiff(const Image& image, const WriteOptions& options) {
  Tiff file;
  if (!file) return Result::failure("The picture could not be written as TIFF.");
  const Properties& properties = image.properties();
  const int samples = image.planes() + (image.alpha() ? 1 : 0);
  TIFFSetField(file, TIFFTAG_IMAGEWIDTH, std::uint32_t(image.width()));
  TIFFSetField(file, TIFFTAG_IMAGELENGTH, std::uint32_t(image.height()));
  TIFFSetField(file, TIFFTAG_BITSPERSAMPLE, std::uint16_t(image.bitsPerPlane()));
  TIFFSetField(file, TIFFTAG_SAMPLESPERPIXEL, std::uint16_t(samples));
  TIFFSetField(file, TIFFTAG_PLANARCONFIG, PLANARCONFIG_CONTIG);
  TIFFSetField(file, TIFFTAG_ORIENTATION, ORIENTATION_TOPLEFT);
  TIFFSetField(file, TIFFTAG_PHOTOMETRIC, photometricOf(image.kind()));
  TIFFSetField(file, TIFFTAG_RESOLUTIONUNIT, RESUNIT_INCH);
  TIFFSetField(file, TIFFTAG_XRESOLUTION, properties.horizontal.perInch());
  TIFFSetField(file, TIFFTAG_YRESOLUTION, properties.vertical.perInch());
  if (options.compressed) {
    const bool isFax = image.kind() == Kind::blackWhite;
    // The fax method knows only single bits, so everything else takes LZW.
    TIFFSetField(file, TIFFTAG_COMPRESSION, isFax ? COMPRESSION_CCITTFAX4 : COMPRESSION_LZW);
    // The predictor stores differences between neighbours. These are small for colours, but not
    // for palette places, whose numbers say nothing about likeness.
    const bool isEven = !isFax && image.kind() != Kind::palette;
    if (isEven) TIFFSetField(file, TIFFTAG_PREDICTOR, PREDICTOR_HORIZONTAL);
  }
  if (image.alpha()) {
    // The colours of an image are not multiplied by its alpha, and readers have to be told so.
    const std::uint16_t kind = EXTRASAMPLE_UNASSALPHA;
    TIFFSetField(file, TIFFTAG_EXTRASAMPLES, std::uint16_t(1), &kind);
  }
  if (properties.profile) {
    const auto& profile = properties.profile->bytes();
    TIFFSetField(file, TIFFTAG_ICCPROFILE, std::uint32_t(profile.size()), profile.data());
  }
  if (image.palette()) setPalette(file, *image.palette());
  if (image.kind() == Kind::deviceN) setInks(file, properties.inks);
  // The default depends on width, samples and bits, so those tags must be set by now.
  TIFFSetField(file, TIFFTAG_ROWSPERSTRIP, TIFFDefaultStripSize(file, 0));

  std::vector<std::uint8_t> row(static_cast<std::size_t>(TIFFScanlineSize(file)));
  for (int y = 0; y < image.height(); ++y) {
    arrange(image, y, row.data());
    if (TIFFWriteScanline(file, row.data(), std::uint32_t(y), 0) < 0) {
      return Result::failure("The picture could not be written as TIFF.");
    }
  }
  // Written here rather than left to closing, so that a failure can still be reported.
  if (!TIFFWriteDirectory(file)) {
    return Result::failure("The picture could not be written as TIFF.");
  }
  return file.finish();
}

}  // namespace raster::files

/*
 * Reads the first picture of a GIF and writes a single one, through giflib. The library calls
 * readBytes() and writeBytes() with a pointer to the caller's string, which must therefore outlive
 * the open file. Reading runs in the order of the file: findPicture() passes the extensions and
 * notes the transparent place, then the rows are decoded. Writing first looks for a palette place
 * to stand for hidden pixels, then puts out screen, control block, picture description and rows in
 * that order.
 */
#include <gif_lib.h>

#include <algorithm>
#include <array>
#include <cstring>

#include "raster/files/Formats.h"

namespace raster::files {

namespace {

struct Close {
  void operator()(GifFileType* file) const { DGifCloseFile(file, nullptr); }
};
using Open = std::unique_ptr<GifFileType, Close>;

// Moves the caller's view forward, so the view itself is the reading position. At the end fewer
// bytes than wanted are returned, from which the library knows that the file stops short.
int readBytes(GifFileType* file, GifByteType* to, int count) {
  auto& rest = *static_cast<std::string_view*>(file->UserData);
  const std::size_t taken = std::min(rest.size(), static_cast<std::size_t>(count));
  std::memcpy(to, rest.data(), taken);
  rest.remove_prefix(taken);
  return static_cast<int>(taken);
}

/// In which order the rows of a picture are stored.
std::vector<int> rowOrder(int height, bool isInterlaced) {
  std::vector<int> order;
  constexpr int starts[] = {0, 4, 2, 1};
  constexpr int steps[] = {8, 8, 4, 2};
  // Ten interlaced rows come as 0, 8, 4, 2, 6, 1, 3, 5, 7, 9. Reader and writer share this order.
  for (int pass = 0; pass < (isInterlaced ? 4 : 1); ++pass) {
    const int step = isInterlaced ? steps[pass] : 1;
    for (int y = isInterlaced ? starts[pass] : 0; y < height; y += step) order.push_back(y);
  }
  return order;
}

/// Goes to the first picture. `clear` becomes the place that is transparent, or -1.
bool findPicture(GifFileType* file, int& clear) {
  GifRecordType record = UNDEFINED_RECORD_TYPE;
  // Leaves `clear` alone where no control block comes, so callers set it to -1 first. The end mark
  // and a failed read both give false.
  while (DGifGetRecordType(file, &record) == GIF_OK && record != TERMINATE_RECORD_TYPE) {
    if (record == IMAGE_DESC_RECORD_TYPE) return DGifGetImageDesc(file) == GIF_OK;
    int code = 0;
    GifByteType* data = nullptr;
    if (DGifGetExtension(file, &code, &data) != GIF_OK) return false;
    while (data) {
      GraphicsControlBlock control;
      // The first byte of a block is its length; a control block must have exactly four after it.
      if (code == GRAPHICS_EXT_FUNC_CODE && data[0] == 4 &&
          DGifExtensionToGCB(4, data + 1, &control) == GIF_OK) {
        clear = control.TransparentColor;
      }
      if (DGifGetExtensionNext(file, &data) != GIF_OK) return false;
    }
  }
  return false;
}

/// Goes past the picture that findPicture() has found.
bool skipPicture(GifFileType* file) {
  int size = 0;
  GifByteType* data = nullptr;
  // The packed data is passed block by block without unpacking it. It has to be read to its end
  // before the next record can be asked for.
  bool isSound = DGifGetCode(file, &size, &data) == GIF_OK;
  while (isSound && data) isSound = DGifGetCodeNext(file, &data) == GIF_OK;
  return isSound;
}

Palette paletteOf(const ColorMapObject* map) {
  std::vector<Rgb> colours;
  for (int i = 0; map && i < map->ColorCount; ++i) {
    colours.push_back({map->Colors[i].Red, map->Colors[i].Green, map->Colors[i].Blue});
  }
  return Palette(std::move(colours));
}

}  // namespace

Outcome<FileHeader> readGifHeader(std::string_view bytes) {
  const Open file(DGifOpen(&bytes, readBytes, nullptr));
  if (!file) return damaged();
  FileHeader header;
  header.kind = Kind::palette;
  header.size = {file->SWidth, file->SHeight};
  int clear = -1;
  // A second picture makes it an animation. All three calls advance the same file, so their order
  // matters, and a file that breaks off after the first picture counts as still.
  header.isAnimated =
      findPicture(file.get(), clear) && skipPicture(file.get()) && findPicture(file.get(), clear);
  return header;
}

Outcome<ImagePtr> readGif(std::string_view bytes) {
  const Open file(DGifOpen(&bytes, readBytes, nullptr));
  int clear = -1;
  if (!file || !findPicture(file.get(), clear)) return damaged();

  const GifImageDesc& place = file->Image;
  const PixelRect inside{place.Left, place.Top, place.Left + place.Width, place.Top + place.Height};
  // Files exist that forget to say how large the whole is.
  const PixelSize size{std::max(file->SWidth, inside.right),
                       std::max(file->SHeight, inside.bottom)};
  auto image = Builder::make(Kind::palette, size);
  if (!image) return image.result();
  auto alpha = Builder::make(Kind::mask, size);
  if (!alpha) return alpha.result();
  // A picture's own colours go before those of the whole file. With neither, the palette is empty.
  const ColorMapObject* map = place.ColorMap ? place.ColorMap : file->SColorMap;
  image->properties.palette = std::make_shared<const Palette>(paletteOf(map));

  for (const int y : rowOrder(place.Height, place.Interlace)) {
    std::uint8_t* row = image->row(inside.top + y) + inside.left;
    if (DGifGetLine(file.get(), row, place.Width) != GIF_OK) return damaged();
    std::uint8_t* shown = alpha->row(inside.top + y) + inside.left;
    // Without a transparent place `clear` is -1, which no byte equals, so the whole row is shown.
    for (int x = 0; x < place.Width; ++x) shown[x] = row[x] == clear ? 0 : 255;
  }
  const bool isWhole = inside == PixelRect{0, 0, size.width, size.height};
  // Alpha is kept only if it can hide something: a transparent place, or a margin that the picture
  // does not cover.
  if (clear >= 0 || !isWhole) image->properties.alpha = alpha->finish();
  return image->finish();
}

namespace {

struct Finish {
  void operator()(GifFileType* file) const { EGifCloseFile(file, nullptr); }
};

// An exception must not pass through the library's C code, so lack of memory is reported as
// nothing written.
int writeBytes(GifFileType* file, const GifByteType* from, int count) {
  try {
    static_cast<std::string*>(file->UserData)
        ->append(reinterpret_cast<const char*>(from), static_cast<std::size_t>(count));
    return count;
  } catch (const std::bad_alloc&) {
    return 0;
  }
}

// GIF knows only shown and hidden, so alpha is cut in the middle.
bool isClear(const Image& image, int x, int y) {
  return image.alpha() && image.alpha()->row(y)[x] < 128;
}

/// A place that no visible pixel uses, or -1.
int freePlace(const Image& image) {
  std::array<bool, 256> isUsed{};
  for (int y = 0; y < image.height(); ++y) {
    for (int x = 0; x < image.width(); ++x) {
      // Colours under hidden pixels are not counted, since those pixels will be written with the
      // free place.
      if (!isClear(image, x, y)) isUsed[image.row(y)[x]] = true;
    }
  }
  const auto found = std::ranges::find(isUsed, false);
  return found == isUsed.end() ? -1 : static_cast<int>(found - isUsed.begin());
}

}  // namespace

Outcome<std::string> writeGif(const Image& image, const WriteOptions& options) {
  const Result failed = Result::failure("The picture could not be written as GIF.");
  if (image.width() > 0xFFFF || image.height() > 0xFFFF) {
    return Result::failure("The picture is too large for GIF.");
  }
  const int clear = image.alpha() ? freePlace(image) : -1;
  // If visible pixels use all 256 places, none can stand for hidden ones.
  if (image.alpha() && clear < 0) return failed;

  std::array<GifColorType, 256> colours{};
  // The free place may lie just past the palette: 16 colours, all in use, give place 16 and a
  // count of 17.
  const int count = std::max(image.palette()->size(), clear + 1);
  for (int i = 0; i < count; ++i) {
    const Rgb colour = (*image.palette())[i];
    colours[static_cast<std::size_t>(i)] = {colour.red, colour.green, colour.blue};
  }
  // The library takes colour maps only in powers of two, so 17 colours need 5 bits and a map of
  // 32. The array has 256 entries, enough for any such map.
  const int bits = std::max(1, GifBitSize(count));
  const std::unique_ptr<ColorMapObject, decltype(&GifFreeMapObject)> map(
      GifMakeMapObject(1 << bits, colours.data()), GifFreeMapObject);

  std::string bytes;
  // Declared after the string and the map, so that on an early return the file is closed while
  // both still exist.
  std::unique_ptr<GifFileType, Finish> file(EGifOpen(&bytes, writeBytes, nullptr));
  if (!file || !map) return failed;
  // The version is written with the screen description and so must be set before it; control
  // blocks belong to the newer one.
  EGifSetGifVersion(file.get(), true);
  // Once a step fails, the later ones are skipped and the failure is returned at the end.
  bool isWhole =
      EGifPutScreenDesc(file.get(), image.width(), image.height(), 8, 0, map.get()) == GIF_OK;
  // The control block applies to the picture that follows it, so it comes before the description.
  if (clear >= 0) {
    const GraphicsControlBlock control{DISPOSAL_UNSPECIFIED, false, 0, clear};
    GifByteType data[4];
    EGifGCBToExtension(&control, data);
    isWhole = isWhole && EGifPutExtension(file.get(), GRAPHICS_EXT_FUNC_CODE, 4, data) == GIF_OK;
  }
  isWhole = isWhole && EGifPutImageDesc(file.get(), 0, 0, image.width(), image.height(),
                                        options.interlaced, nullptr) == GIF_OK;
  std::vector<GifPixelType> row(static_cast<std::size_t>(image.width()));
  for (const int y : rowOrder(image.height(), options.interlaced)) {
    if (!isWhole) break;
    for (int x = 0; x < image.width(); ++x) {
      const int place = isClear(image, x, y) ? clear : image.row(y)[x];
      // A place beyond the colours is drawn as the last one: with four colours, 200 becomes 3.
      row[static_cast<std::size_t>(x)] = static_cast<GifPixelType>(std::min(place, count - 1));
    }
    isWhole = EGifPutLine(file.get(), row.data(), image.width()) == GIF_OK;
  }
  if (!isWhole) return failed;
  // Closing writes the end mark.
  file.reset();
  return bytes;
}

}  // namespace raster::files

/*
 * Tells a picture's format from its first bytes and hands the bytes to that format's reader, for
 * the header alone or for the whole picture. Writing goes the other way: the picture is first
 * brought to a kind the format can hold, with transparency and profile dealt with, and then given
 * to the format's writer. PNG and GIF get a second attempt with other colours when the first
 * writing fails. Failures of any step are passed on to the caller as they come.
 */
#include "raster/Files.h"

#include "raster/Compose.h"
#include "raster/Convert.h"
#include "raster/Mask.h"
#include "raster/Palettes.h"
#include "raster/Profiles.h"
#include "raster/Transform.h"
#include "raster/files/Formats.h"

namespace raster {

namespace {

using files::unknownKind;

/// The kind in which a format holds a picture.
Kind storedKind(const Image& image, FileFormat format) {
  // Inks and Lab count as one group here: PNG and BMP turn all three into RGB, while JPEG keeps
  // CMYK and TIFF keeps them all.
  const Kind kind = image.kind();
  const bool isInk = kind == Kind::cmyk || kind == Kind::deviceN || kind == Kind::lab;
  switch (format) {
    case FileFormat::png:
      // One bit for each pixel leaves no room for an alpha beside it, so black and white with
      // alpha becomes grey.
      return isInk ? Kind::rgb : kind == Kind::blackWhite && image.alpha() ? Kind::grey : kind;
    case FileFormat::jpeg:
      if (kind == Kind::deviceN) return Kind::cmyk;
      if (kind == Kind::blackWhite || kind == Kind::grey16) return Kind::grey;
      return image.isMask() || kind == Kind::cmyk ? kind : Kind::rgb;
    case FileFormat::tiff:
      return kind == Kind::blackWhite && image.alpha() ? Kind::grey : kind;
    case FileFormat::gif:
      return Kind::palette;
    case FileFormat::bmp:
      if (kind == Kind::grey16) return Kind::grey;
      return isInk || kind == Kind::rgb16 ? Kind::rgb : kind;
  }
  return kind;
}

/// Leaves one place of a palette free for what is transparent.
Outcome<ImagePtr> withFreePlace(const Image& image, const colour::Conversion& conversion) {
  // Goes through RGB even for a picture with a palette, so that the colours can be chosen anew.
  // With at most 255 of them, one of the 256 places a byte can name stays unused.
  const auto colours = converted(image, Kind::rgb, conversion);
  if (!colours) return colours;
  Reduction reduction;
  reduction.palette = optimisedPalette(**colours, 255, conversion);
  return converted(**colours, Kind::palette, conversion, reduction);
}

Outcome<ImagePtr> prepared(const Image& image, FileFormat format,
                           const colour::Conversion& conversion) {
  // Alpha is settled before the kind is chosen, as flattening may change the kind; the flat
  // picture therefore passes through here again from the start.
  const bool hidesAlpha = format == FileFormat::jpeg || format == FileFormat::bmp;
  if (hidesAlpha && image.alpha()) {
    const auto flat = flattened(image, conversion);
    if (!flat) return flat;
    return prepared(**flat, format, conversion);
  }
  const Kind kind = storedKind(image, format);
  // A GIF pixel is either clear or opaque, so half-transparent ones are decided before the colours
  // are reduced. A picture that already has a palette skips this and keeps its colours; toBytes
  // reduces them only if writing fails.
  if (format == FileFormat::gif && image.alpha() && kind != image.kind()) {
    const auto whole = withoutHalfSeen(image, conversion);
    return whole ? withFreePlace(**whole, conversion) : whole;
  }
  // BMP and GIF are written without a profile, so there the colours themselves are converted even
  // if the kind stays. Otherwise `with` makes a new image on the same pixels, since only a
  // reference is at hand and a shared pointer must be returned.
  const bool holdsProfile = format != FileFormat::bmp && format != FileFormat::gif;
  if (kind == image.kind())
    return holdsProfile ? image.with(image.properties()) : withoutProfile(image, conversion);
  return converted(image, kind, conversion);
}

// `page` matters to TIFF alone and `enough` to JPEG alone; the other readers ignore them.
Outcome<ImagePtr> readAll(std::string_view bytes, int page, int enough) {
  const auto format = formatOf(bytes);
  if (!format) return unknownKind();
  switch (*format) {
    case FileFormat::png:
      return files::readPng(bytes);
    case FileFormat::jpeg:
      return files::readJpeg(bytes, enough);
    case FileFormat::tiff:
      return files::readTiff(bytes, page);
    case FileFormat::gif:
      return files::readGif(bytes);
    case FileFormat::bmp:
      return files::readBmp(bytes);
  }
  return unknownKind();
}

}  // namespace

std::optional<FileFormat> formatOf(std::string_view bytes) {
  // The TIFF marks carry their length because they contain a zero byte: taken as plain literals,
  // "MM\0*" would end after "MM" and match far too much. Bytes shorter than a mark don't match it,
  // so empty input has no format.
  constexpr std::pair<std::string_view, FileFormat> marks[] = {
      {"\x89PNG\r\n\x1A\n", FileFormat::png},
      {"\xFF\xD8\xFF", FileFormat::jpeg},
      {"GIF87a", FileFormat::gif},
      {"GIF89a", FileFormat::gif},
      {{"II*\0", 4}, FileFormat::tiff},
      {{"MM\0*", 4}, FileFormat::tiff},
      {{"II+\0", 4}, FileFormat::tiff},
      {{"MM\0+", 4}, FileFormat::tiff},
      {"BM", FileFormat::bmp}};
  for (const auto& [mark, format] : marks) {
    if (bytes.starts_with(mark)) return format;
  }
  return std::nullopt;
}

Outcome<FileHeader> readHeader(std::string_view bytes) {
  const auto format = formatOf(bytes);
  if (!format) return unknownKind();
  switch (*format) {
    case FileFormat::png:
      return files::readPngHeader(bytes);
    case FileFormat::jpeg:
      return files::readJpegHeader(bytes);
    case FileFormat::tiff:
      return files::readTiffHeader(bytes);
    case FileFormat::gif:
      return files::readGifHeader(bytes);
    case FileFormat::bmp:
      return files::readBmpHeader(bytes);
  }
  return unknownKind();
}

Outcome<ImagePtr> read(std::string_view bytes, int page, int enough) {
  const auto image = readAll(bytes, page, enough);
  // Many programs write one that hides nothing, and what can be seen through is printed otherwise.
  if (!image || !(*image)->alpha() || seenAlpha(**image)) return image;
  // The pixels are shared with the image just read; only the alpha that is opaque everywhere is
  // dropped.
  Properties properties = (*image)->properties();
  properties.alpha = nullptr;
  return (*image)->with(std::move(properties));
}

Outcome<std::string> toBytes(const Image& image, FileFormat format,
                             const colour::Conversion& conversion, const WriteOptions& options) {
  auto ready = prepared(image, format, conversion);
  if (!ready) return ready.result();
  switch (format) {
    case FileFormat::png: {
      auto bytes = files::writePng(**ready, options);
      // Only a palette picture gets a second attempt; for other kinds the first failure is final.
      if (bytes || (*ready)->kind() != Kind::palette) return bytes;
      // Transparency that doesn't follow the palette needs colours of its own.
      ready = converted(**ready, Kind::rgb, conversion);
      return ready ? files::writePng(**ready, options) : Outcome<std::string>(ready.result());
    }
    case FileFormat::jpeg:
      return files::writeJpeg(**ready, options);
    case FileFormat::tiff:
      return files::writeTiff(**ready, options);
    case FileFormat::gif: {
      auto bytes = files::writeGif(**ready, options);
      // Without alpha a failure has nothing to do with a missing free place, so it is returned.
      // With alpha, the palette may be full: it is reduced to 255 colours and written once more.
      if (bytes || !(*ready)->alpha()) return bytes;
      ready = withFreePlace(**ready, conversion);
      return ready ? files::writeGif(**ready, options) : Outcome<std::string>(ready.result());
    }
    case FileFormat::bmp:
      return files::writeBmp(**ready);
  }
  return unknownKind();
}

namespace files {

// Numbers outside 1 to 8 are treated as 1, which changes nothing; place 0 of the table only fills
// the gap. For example, 6 is one quarter turn, and 7 a mirroring and then one quarter turn.
Outcome<ImagePtr> upright(ImagePtr image, int orientation) {
  // Each number stands for a mirroring, followed by so many quarter turns clockwise.
  constexpr std::pair<bool, int> ways[] = {{false, 0}, {false, 0}, {true, 0}, {false, 2}, {true, 2},
                                           {true, 3},  {false, 1}, {true, 1}, {false, 3}};
  const auto [isMirrored, quarters] = ways[orientation >= 1 && orientation <= 8 ? orientation : 1];
  // Mirroring must come before turning: the other way round, 5 would give the result of 7.
  if (isMirrored) {
    auto mirror = mirrored(*image, true);
    if (!mirror) return mirror;
    image = *mirror;
  }
  return quarters == 0 ? Outcome<ImagePtr>(std::move(image)) : turned(*image, quarters);
}

}  // namespace files

}  // namespace raster

// The formats one by one: for Files.cpp only.
#pragma once

#include "raster/Builder.h"
#include "raster/Files.h"

namespace raster::files {

Outcome<FileHeader> readPngHeader(std::string_view bytes);
Outcome<ImagePtr> readPng(std::string_view bytes);
/// Any kind but inks and Lab.
Outcome<std::string> writePng(const Image& image, const WriteOptions& options);

Outcome<FileHeader> readJpegHeader(std::string_view bytes);
Outcome<ImagePtr> readJpeg(std::string_view bytes, int enough);
/// Greys, RGB or CMYK, without alpha.
Outcome<std::string> writeJpeg(const Image& image, const WriteOptions& options);

Outcome<FileHeader> readTiffHeader(std::string_view bytes);
Outcome<ImagePtr> readTiff(std::string_view bytes, int page);
/// Any kind.
Outcome<std::string> writeTiff(const Image& image, const WriteOptions& options);

Outcome<FileHeader> readGifHeader(std::string_view bytes);
Outcome<ImagePtr> readGif(std::string_view bytes);
/// Places in a palette that has one to spare where there is alpha.
Outcome<std::string> writeGif(const Image& image, const WriteOptions& options);

Outcome<FileHeader> readBmpHeader(std::string_view bytes);
Outcome<ImagePtr> readBmp(std::string_view bytes);
/// Without inks, Lab, 16 bits and alpha.
Outcome<std::string> writeBmp(const Image& image);

/// How pictures of cameras lie: the numbers that TIFF and Exif use, 1 for upright.
Outcome<ImagePtr> upright(ImagePtr image, int orientation);
inline bool liesOnItsSide(int orientation) {
  return orientation >= 5 && orientation <= 8;
}

inline Result damaged() {
  return Result::failure("The picture file is damaged or incomplete.");
}
inline Result unknownKind() {
  return Result::failure("Pictures of this kind cannot be read.");
}

}  // namespace raster::files

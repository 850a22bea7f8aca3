// Reading and writing pictures in the common file formats.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/Result.h"
#include "raster/Image.h"

namespace raster {

enum class FileFormat { png, jpeg, tiff, gif, bmp };

/// Told by the first bytes, whatever the file is called.
std::optional<FileFormat> formatOf(std::string_view bytes);

/// What a file says about its picture.
struct FileHeader {
  Kind kind = Kind::rgb;
  PixelSize size;
  int planes = 1;
  Resolution horizontal = Resolution::perInch(72);
  Resolution vertical = Resolution::perInch(72);
  /// How many pictures the file holds.
  int pages = 1;
  /// It moves; only its first frame is read.
  bool isAnimated = false;
};

/// Pixels are not decoded.
Outcome<FileHeader> readHeader(std::string_view bytes);

/// The whole picture, upright, with its resolution, profile and transparency. A file that ends too
/// early, or is damaged otherwise, is a failure. Who reduces the picture says how many pixels are
/// `enough` for its longer side: some formats are read much more quickly then.
Outcome<ImagePtr> read(std::string_view bytes, int page = 0, int enough = 0);

struct WriteOptions {
  /// Of JPEG, from 1 to 100.
  int quality = 90;
  /// Shown coarsely at first while it is loaded: PNG, JPEG and GIF.
  bool interlaced = false;
  /// TIFF and PNG stay exact either way.
  bool compressed = true;
};

/// The bytes of a file. Where a format cannot hold the picture as it is, it gets what comes
/// closest: RGB for inks, a palette in GIF, white paper behind transparency in JPEG and BMP.
Outcome<std::string> toBytes(const Image& image, FileFormat format,
                             const colour::Conversion& conversion,
                             const WriteOptions& options = {});

}  // namespace raster

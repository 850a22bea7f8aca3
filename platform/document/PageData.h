// What a page has beside its name.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/Geometry.h"
#include "colour/Colour.h"

namespace raster {
class Image;
}

namespace document {

struct PageBackground {
  enum class Kind : std::uint8_t { none, colour, image };

  Kind kind = Kind::none;
  colour::Colour colour;
  std::shared_ptr<const raster::Image> image;
  /// The file that it is linked to; empty for an image that belongs to the drawing.
  std::string file;
  /// Of the image; nothing for its own size.
  std::int32_t width = 0;
  std::int32_t height = 0;

  friend bool operator==(const PageBackground&, const PageBackground&) = default;
};

/// Coordinates on a page are counted from its centre.
struct PageData {
  std::int32_t width = 0;
  std::int32_t height = 0;
  /// Number of the paper in the list of papers; 0 for a size of its own.
  std::int32_t paperType = 0;
  /// It keeps its size when that of the document changes.
  bool hasOwnSize = false;
  /// Null for that of the document, which the master page has.
  std::shared_ptr<const PageBackground> background = {};
  /// What a newer version has stored with it.
  std::string unknown = {};

  friend bool operator==(const PageData& a, const PageData& b) {
    return a.width == b.width && a.height == b.height && a.paperType == b.paperType &&
           a.hasOwnSize == b.hasOwnSize && a.unknown == b.unknown &&
           (a.background == b.background ||
            (a.background && b.background && *a.background == *b.background));
  }

  Rect area() const {
    return {-(width / 2), height - height / 2, width - width / 2, -(height / 2)};
  }
};

}  // namespace document

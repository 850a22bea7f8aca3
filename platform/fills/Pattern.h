// Fills that repeat a small picture.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "colour/Colour.h"
#include "fills/Screen.h"
#include "geometry/Path.h"

namespace raster {
class Image;
}

namespace fills {

class Fill;
class Outline;

/// How tiles lie beside each other. Their place, rotation and skew is the fill's placement.
struct Tiling {
  static constexpr std::int32_t smallest = unitsPerInch / 10;
  static constexpr std::int32_t greatest = 60 * unitsPerInch;
  static constexpr std::int32_t greatestPercentage = 500;

  /// In document units; in percent of the object's box when isRelative().
  std::int32_t width = 2 * unitsPerInch;
  std::int32_t height = 2 * unitsPerInch;
  /// By how many percent each row is shifted against the one before; each column with
  /// `shiftsColumns`.
  int shift = 0;
  bool shiftsColumns = false;
  /// Every other tile is turned over, so that edges meet.
  bool mirrored = false;
  /// The tiles are stretched, rotated and skewed with the object.
  bool followsObject = false;

  friend bool operator==(const Tiling&, const Tiling&) = default;

  bool isRelative() const { return followsObject && width <= greatestPercentage; }
};

/// A picture of dots in two colours.
struct DotPattern {
  /// Rows from top to bottom, each beginning with a new byte; the highest bit is the leftmost dot,
  /// and a dot that is set has the foreground colour.
  struct Dots {
    std::uint16_t width = 0;
    std::uint16_t height = 0;
    std::vector<std::uint8_t> rows;

    Dots() = default;
    Dots(int width, int height)
        : width(static_cast<std::uint16_t>(width)),
          height(static_cast<std::uint16_t>(height)),
          rows(std::size_t(rowBytes()) * height) {}

    friend bool operator==(const Dots&, const Dots&) = default;

    int rowBytes() const { return (width + 7) / 8; }
    bool at(int x, int y) const { return rows[y * rowBytes() + x / 8] & (0x80 >> x % 8); }
    void set(int x, int y, bool on) {
      std::uint8_t& byte = rows[y * rowBytes() + x / 8];
      byte = static_cast<std::uint8_t>(on ? byte | 0x80 >> x % 8 : byte & ~(0x80 >> x % 8));
    }
  };

  Dots dots;
  colour::Colour foreground = colour::Colour::black();
  colour::Colour background = colour::Colour::white();
  Tiling tiling;
  Screen screen;

  friend bool operator==(const DotPattern&, const DotPattern&) = default;
};

/// A picture of pixels in any colours.
struct ImagePattern {
  /// The file it was read from.
  std::string name;
  std::shared_ptr<const raster::Image> image;
  Tiling tiling;

  friend bool operator==(const ImagePattern&, const ImagePattern&);
};

/// A small drawing.
struct DrawingPattern {
  struct Shape {
    geometry::Path path;
    std::shared_ptr<const Fill> fill;
    std::shared_ptr<const Outline> outline;

    friend bool operator==(const Shape&, const Shape&);
  };
  struct Drawing {
    /// The part of the drawing that becomes a tile.
    Rect extent;
    std::vector<Shape> shapes;

    friend bool operator==(const Drawing&, const Drawing&) = default;
  };

  /// The file it was read from.
  std::string name;
  std::shared_ptr<const Drawing> drawing;
  Tiling tiling;

  friend bool operator==(const DrawingPattern&, const DrawingPattern&);
};

}  // namespace fills

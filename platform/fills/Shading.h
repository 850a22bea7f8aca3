// The pixels of fills that are not of one colour.
//
// A shading answers rows of pixels: alpha, red, green and blue from the highest byte down, colours
// multiplied by alpha. It never changes, any number of threads may ask it, and a pixel is the same
// in whatever row it is asked for.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "fills/Placement.h"
#include "raster/Image.h"

namespace fills {

/// The colours of a fountain in order, evenly spaced from first to last: `count` of them, or one
/// for each of its steps.
std::vector<std::uint32_t> colourRow(const Fountain& fountain, const colour::Conversion& conversion,
                                     int count);

/// Leaves the ends where they are and moves the middle to a place told in percent.
double shiftedToMidPoint(double part, int midPoint);

class FountainShading {
 public:
  /// `steps` for fountains that have no number of their own; 0 for as smooth as can be seen.
  FountainShading(const Fountain& fountain, const Frame& frame, const Matrix& pageToPixels,
                  const colour::Conversion& conversion, int steps = 0);

  void row(int x, int y, int count, std::uint32_t* pixels) const;
  std::size_t bytes() const { return sizeof *this + colours_.capacity() * sizeof(std::uint32_t); }

 private:
  template <class Part>
  void paint(int x, int y, int count, std::uint32_t* pixels, Part part) const;

  FountainType type_;
  Matrix toUnit_;
  RealPoint light_;
  std::vector<std::uint32_t> colours_;
};

/// The fields of a mesh, cut into triangles that are small enough to have straight sides.
class MeshShading {
 public:
  MeshShading(const Mesh& mesh, const Frame& frame, const Matrix& pageToPixels,
              const colour::Conversion& conversion);

  /// Beside the mesh lies the colour of its border.
  void row(int x, int y, int count, std::uint32_t* pixels) const;
  std::size_t bytes() const;

 private:
  struct Corner {
    RealPoint place;
    std::array<float, 3> light;
  };
  using Triangle = std::array<std::uint32_t, 3>;

  std::size_t bandOf(double y) const;

  std::vector<Corner> corners_;
  std::vector<Triangle> triangles_;
  /// The triangles that reach into each of so many bands from top to bottom.
  std::vector<std::vector<std::uint32_t>> bands_;
  double top_ = 0;
  double bottom_ = 0;
};

/// How large a tile's picture should be to be sharp, within reason.
PixelSize tileSizeInPixels(const Fill& fill, const Frame& frame, const Matrix& pageToPixels);

/// The picture of one tile of a dot pattern, an image pattern or a texture; null for other fills.
/// Drawing patterns are drawn by whoever draws everything else.
std::shared_ptr<const raster::Picture> tilePicture(const Fill& fill, PixelSize size,
                                                   const colour::Conversion& conversion);

class TileShading {
 public:
  /// The picture may be shared by all objects with the fill; it is not empty.
  TileShading(const Fill& fill, std::shared_ptr<const raster::Picture> picture, const Frame& frame,
              const Matrix& pageToPixels);

  void row(int x, int y, int count, std::uint32_t* pixels) const;

 private:
  std::shared_ptr<const raster::Picture> picture_;
  Matrix toTiles_;
  double shift_ = 0;
  bool shiftsColumns_ = false;
  bool mirrored_ = false;
  /// Beyond a border lies the opposite one of the next tile.
  bool wrapsX_ = true;
  bool wrapsY_ = true;
};

}  // namespace fills

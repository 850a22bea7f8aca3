/*
 * Turns a shading into a picture by cutting it into small triangles and painting these with
 * samples mixed between their corners. MeshReader reads function areas, free triangles, rows of
 * corners or patches from the dictionary and the packed bits, and leaves one list of triangles in
 * page coordinates. pictureOfMesh clips their box to what is seen, chooses a resolution and lets
 * paint fill an image and its alpha together. Colours become samples at the corners already, so
 * that paint has plain numbers to mix.
 */
#include "filters/foreign/pdf/Meshes.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "filters/foreign/Mapping.h"
#include "filters/foreign/pdf/Bits.h"
#include "filters/foreign/pdf/ColourSpace.h"
#include "filters/foreign/pdf/Inflate.h"
#include "filters/foreign/pdf/Interpreter.h"
#include "raster/Builder.h"

namespace foreign::pdf {

namespace {

constexpr double dotsPerInch = 200;
constexpr double longestSide = 1200;
constexpr std::size_t mostTriangles = 2'000'000;
/// Into so many stripes a patch is cut each way, and the area of a function.
constexpr int stripesOfPatch = 12;
constexpr int stripesOfFunction = 200;

/// The samples of a pixel, from 0 to 255.
using Samples = std::array<float, 4>;

// Samples lie in the order of the image's planes: blue, green, red and an unused 0, or the four
// inks.
struct Corner {
  RealPoint place;
  Samples samples = {};
};
using Triangle = std::array<Corner, 3>;

class MeshReader {
 public:
  // The widths in bits below are read by whole() while members are initialised, so dictionary_ has
  // to stay declared before them.
  MeshReader(Object dictionary, const ColourSpace& space, std::string_view bytes,
             const Matrix& toPage)
      : dictionary_(dictionary),
        space_(space),
        function_(Function::read(dictionary.getKey("/Function"))),
        ranges_(numbersOf(dictionary.getKey("/Decode"))),
        bits_(bytes),
        toPage_(toPage) {}

  std::vector<Triangle> read();

 private:
  // A missing value or one that is no integer counts as the least, and others are brought into the
  // range. A width is thus at least 1 bit, and number() doesn't divide by 0.
  int whole(const char* key, int least, int most) {
    Object value = dictionary_.getKey(key);
    return value.isInteger() ? int(std::clamp<long long>(value.getIntValue(), least, most)) : least;
  }
  bool goesOn() const { return !bits_.hasRunOut() && triangles_.size() < mostTriangles; }

  // Spreads the whole range of the bits over a pair in /Decode: pairs 0 and 1 are for x and y,
  // those from 2 on for colours. With 8 bits and the pair -100 and 100, 51 gives 51 / 255 = 0.2
  // and so -60.
  double number(int bits, std::size_t range) {
    return std::lerp(ranges_[2 * range], ranges_[2 * range + 1],
                     bits_.next(bits) / (std::exp2(bits) - 1));
  }
  RealPoint point() { return toPage_.map(RealPoint{number(placeBits_, 0), number(placeBits_, 1)}); }
  std::vector<double> values();
  Samples samplesOf(const std::vector<double>& values) const;
  Corner corner();

  template <class CornerAt>
  void addGrid(int stripes, CornerAt&& cornerAt);
  void addRows(const std::vector<Corner>& corners, std::size_t columns);
  void readFunction();
  void readTriangles();
  void readPatches(std::size_t points);

  Object dictionary_;
  const ColourSpace& space_;
  std::shared_ptr<const Function> function_;
  std::vector<double> ranges_;
  Bits bits_;
  Matrix toPage_;
  int placeBits_ = whole("/BitsPerCoordinate", 1, 32);
  int valueBits_ = whole("/BitsPerComponent", 1, 32);
  int flagBits_ = whole("/BitsPerFlag", 2, 8);
  std::vector<Triangle> triangles_;
};

std::vector<double> MeshReader::values() {
  std::vector<double> values(function_ ? 1 : space_.parts);
  for (std::size_t i = 0; i < values.size(); ++i) values[i] = number(valueBits_, 2 + i);
  return values;
}

Samples MeshReader::samplesOf(const std::vector<double>& values) const {
  std::vector<double> parts = function_ ? function_->at(values) : values;
  if (space_.kind != ColourSpace::Kind::cmyk) {
    const colour::Rgb c = colour::Conversion::plain()->rgb(space_.colour(parts));
    return {float(c.blue), float(c.green), float(c.red)};
  }
  parts.resize(4);
  Samples inks;
  std::ranges::transform(parts, inks.begin(),
                         [](double ink) { return float(std::clamp(toUnit(ink * 255), 0, 255)); });
  return inks;
}

Corner MeshReader::corner() {
  const Corner corner{point(), samplesOf(values())};
  // Corners of triangles end on a whole byte, so the bits left over are skipped.
  bits_.toNextByte();
  return corner;
}

// Corner i lies below corner i - columns, and each square between two rows becomes two triangles.
// With 3 columns and 6 corners, i = 3 gives 0, 1, 3 and 1, 3, 4, and i = 4 gives 1, 2, 4 and 2, 4,
// 5. The last corner of a row has no neighbour to the right and is passed over.
void MeshReader::addRows(const std::vector<Corner>& corners, std::size_t columns) {
  for (std::size_t i = columns; i + 1 < corners.size(); ++i) {
    if ((i + 1) % columns == 0) continue;
    triangles_.push_back({corners[i - columns], corners[i - columns + 1], corners[i]});
    triangles_.push_back({corners[i - columns + 1], corners[i], corners[i + 1]});
  }
}

template <class CornerAt>
void MeshReader::addGrid(int stripes, CornerAt&& cornerAt) {
  std::vector<Corner> corners;
  for (int v = 0; v <= stripes; ++v) {
    for (int u = 0; u <= stripes; ++u)
      corners.push_back(cornerAt(double(u) / stripes, double(v) / stripes));
  }
  addRows(corners, std::size_t(stripes) + 1);
}

void MeshReader::readFunction() {
  std::vector<double> domain = numbersOf(dictionary_.getKey("/Domain"));
  if (domain.size() != 4) domain = {0, 1, 0, 1};
  const Matrix toPage = then(matrixOf(dictionary_.getKey("/Matrix")), toPage_);
  addGrid(stripesOfFunction, [&](double u, double v) {
    const RealPoint p{std::lerp(domain[0], domain[1], u), std::lerp(domain[2], domain[3], v)};
    return Corner{toPage.map(p), samplesOf({p.x, p.y})};
  });
}

/// A triangle stands alone, or shares a side with the one before.
void MeshReader::readTriangles() {
  for (Triangle triangle;;) {
    const unsigned side = bits_.next(flagBits_) & 3;
    // 1 keeps the last two corners, other values the first and the third. The third place is read
    // anew.
    if (side != 0) triangle = {triangle[side == 1 ? 1 : 0], triangle[2]};
    for (std::size_t i = side == 0 ? 0 : 2; i < 3; ++i) {
      // Each corner of a free triangle has a flag. That of the first was read above; the others
      // mean nothing here but must be taken from the bits.
      if (side == 0 && i > 0) bits_.next(flagBits_);
      triangle[i] = corner();
    }
    if (!goesOn()) return;
    triangles_.push_back(triangle);
  }
}

/// Twelve points around its edge, perhaps four inside, and the colours of its corners. It too may
/// share a side with the one before.
void MeshReader::readPatches(std::size_t points) {
  std::array<RealPoint, 12> edge;
  std::array<std::vector<double>, 4> colours;
  colours.fill(std::vector<double>(function_ ? 1 : space_.parts));
  for (;;) {
    const unsigned side = bits_.next(flagBits_) & 3;
    // Turns the shared side to the front: with 1, the old points 3 to 6 become 0 to 3, and the
    // colours 1 and 2 become 0 and 1. For 0 nothing moves, and everything is read anew.
    std::ranges::rotate(edge, edge.begin() + 3 * side);
    std::ranges::rotate(colours, colours.begin() + side);
    for (std::size_t i = side == 0 ? 0 : 4; i < points; ++i) {
      // The inner ones follow from the edge, nearly always.
      const RealPoint place = point();
      if (i < edge.size()) edge[i] = place;
    }
    for (std::size_t i = side == 0 ? 0 : 2; i < colours.size(); ++i) colours[i] = values();
    bits_.toNextByte();
    if (!goesOn()) return;
    using geometry::Segment;
    const Segment left{edge[0], edge[1], edge[2], edge[3]}, top{edge[3], edge[4], edge[5], edge[6]};
    const Segment right{edge[9], edge[8], edge[7], edge[6]},
        bottom{edge[0], edge[11], edge[10], edge[9]};
    addGrid(stripesOfPatch, [&](double u, double v) {
      const double weights[] = {(1 - u) * (1 - v), (1 - u) * v, u * v, u * (1 - v)};
      RealPoint place =
          left.at(v) * (1 - u) + right.at(v) * u + bottom.at(u) * (1 - v) + top.at(u) * v;
      std::vector<double> mixed(colours[0].size());
      for (std::size_t i = 0; i < colours.size(); ++i) {
        // The two pairs of sides count the corners twice, so they are taken off once. At u = v = 0
        // left and bottom both give edge[0], and one of them goes.
        place = place - edge[3 * i] * weights[i];
        for (std::size_t k = 0; k < mixed.size(); ++k) mixed[k] += colours[i][k] * weights[i];
      }
      return Corner{place, samplesOf(mixed)};
    });
  }
}

std::vector<Triangle> MeshReader::read() {
  enum Type { ofFunction = 1, freeTriangles = 4, rows, patches, patchesWithInnerPoints };
  const int type = whole("/ShadingType", 0, 8);
  if (type == ofFunction && function_) readFunction();
  // number() takes its ranges unchecked, so too few of them end the reading here. With three parts
  // and no function 4 + 6 = 10 are needed; a function area needs none and comes before.
  if (ranges_.size() < 4 + 2 * (function_ ? 1 : space_.parts)) return std::move(triangles_);
  if (type == freeTriangles) readTriangles();
  if (type == patches || type == patchesWithInnerPoints) readPatches(type == patches ? 12 : 16);
  if (type == rows) {
    std::vector<Corner> corners;
    for (Corner next = corner(); goesOn() && corners.size() < mostTriangles / 2; next = corner()) {
      corners.push_back(next);
    }
    addRows(corners, std::size_t(whole("/VerticesPerRow", 2, 1'000'000)));
  }
  return std::move(triangles_);
}

/// Answers how many pixels were looked at.
std::int64_t paint(const Triangle& corners, const Matrix& toPixels, raster::Builder& image,
                   raster::Builder& alpha) {
  const RealPoint a = toPixels.map(corners[0].place);
  const RealPoint b = toPixels.map(corners[1].place) - a, c = toPixels.map(corners[2].place) - a;
  const double area = cross(b, c);
  // Flat triangles would divide by 0. Written this way round, the test also stops an area that
  // isn't a number.
  if (!(std::abs(area) > 1e-9)) return 0;
  const auto span = [](double from, double first, double second, int size) {
    const auto [least, most] = std::minmax({from, from + first, from + second});
    return std::pair(std::clamp(toUnit(least - 1), 0, size), std::clamp(toUnit(most + 1), 0, size));
  };
  const auto [left, right] = span(a.x, b.x, c.x, image.size().width);
  const auto [top, bottom] = span(a.y, b.y, c.y, image.size().height);
  // A pixel beside an edge is painted too, so that no paper shows between the mesh and its clip.
  const double slack[] = {length(c - b) / std::abs(area), length(c) / std::abs(area),
                          length(b) / std::abs(area)};
  for (int y = top; y < bottom; ++y) {
    for (int x = left; x < right; ++x) {
      const RealPoint p = RealPoint{x + 0.5, y + 0.5} - a;
      const double second = cross(p, c) / area, third = cross(b, p) / area;
      const double weights[] = {1 - second - third, second, third};
      bool isInside = true, isNear = true;
      for (int i = 0; i < 3; ++i) {
        isInside = isInside && weights[i] >= 0;
        // slack is what a weight loses on one pixel away from its side, so this reaches 0.7 pixels
        // out. For a triangle 10 pixels high it is 0.1, and weights down to -0.07 count.
        isNear = isNear && weights[i] >= -0.7 * slack[i];
      }
      // Pixels inside replace earlier ones, those just outside fill empty places alone.
      if (!isInside && (!isNear || alpha.row(y)[x] != 0)) continue;
      alpha.row(y)[x] = 255;
      for (int plane = 0; plane < image.planes(); ++plane) {
        double sample = 0;
        for (int i = 0; i < 3; ++i) sample += weights[i] * corners[i].samples[plane];
        // Weights below 0 can carry samples beyond those of the corners, hence the clamp.
        image.row(y)[x * image.planes() + plane] = std::uint8_t(std::clamp(toUnit(sample), 0, 255));
      }
    }
  }
  return std::int64_t(right - left) * (bottom - top);
}

}  // namespace

Picture pictureOfMesh(Object shading, Object resources, const Matrix& toPage,
                      const geometry::Box& seen) {
  Object dictionary = shading.isStream() ? shading.getDict() : shading;
  const ColourSpacePtr space = ColourSpace::read(member(dictionary, "/ColorSpace"), resources);
  if (!space) return {};
  const std::string bytes = contentOf(shading);
  const std::vector<Triangle> triangles = MeshReader(dictionary, *space, bytes, toPage).read();
  geometry::Box box;
  for (const Triangle& triangle : triangles) {
    for (const Corner& corner : triangle) box.include(corner.place);
  }
  box = {std::max(box.left, seen.left), std::max(box.bottom, seen.bottom),
         std::min(box.right, seen.right), std::min(box.top, seen.top)};
  const RealPoint size{box.right - box.left, box.top - box.bottom};
  if (!(size.x > 0 && size.y > 0)) return {};
  // Up to 6 inches get 200 dots each. A side of 12 inches reaches the limit of 1200 and gets 100.
  const double scale = std::min(dotsPerInch / unitsPerInch, longestSide / std::max(size.x, size.y));
  const PixelSize pixels{toUnit(size.x * scale) + 1, toUnit(size.y * scale) + 1};
  const bool hasInks = space->kind == ColourSpace::Kind::cmyk;
  auto image = raster::Builder::make(hasInks ? raster::Kind::cmyk : raster::Kind::rgb, pixels);
  auto alpha = raster::Builder::make(raster::Kind::mask, pixels);
  if (!image || !alpha) return {};
  const Matrix onBox = onto(box);
  const Matrix toPixels = then(onBox.inverted(), {double(pixels.width), 0, 0, 0,
                                                  -double(pixels.height), double(pixels.height)});
  // Triangles of a sound mesh lie beside each other.
  std::int64_t allowance =
      30 * (std::int64_t(pixels.width) * pixels.height + std::int64_t(triangles.size()));
  for (const Triangle& triangle : triangles) {
    // Triangles that overlap far too much, as in a damaged mesh, use up the allowance, and the
    // picture is given up before it takes too long.
    if ((allowance -= paint(triangle, toPixels, *image, *alpha)) < 0) return {};
  }
  image->properties.alpha = alpha->finish();
  return {image->finish(), onBox};
}

}  // namespace foreign::pdf

/*
 * Turns a mesh into triangles with coloured corners and paints them one row of pixels at a time.
 * The constructor samples the mesh in equal steps, maps the corners to pixels and enters the
 * number of each triangle in every horizontal band that it touches. row() then has to look only at
 * the triangles of one band, and continues the colours at the border into the pixels beside the
 * mesh.
 */
#include <algorithm>
#include <cmath>

#include "colour/Conversion.h"
#include "fills/Shading.h"

namespace fills {
namespace {

// Sides of triangles are about so long, in pixels, unless there would be too many.
constexpr double sideLength = 6;
constexpr int mostSteps = 24;
constexpr int mostCells = 40'000;
constexpr std::size_t mostBands = 512;

using Light = std::array<float, 3>;

std::uint32_t pixelOf(const Light& light) {
  const auto byte = [](float v) {
    // Adding a half rounds; after the clamp, 255.5 is still cut to 255.
    return static_cast<std::uint32_t>(std::clamp(v, 0.0f, 255.0f) + 0.5f);
  };
  return 0xFF000000u | byte(light[0]) << 16 | byte(light[1]) << 8 | byte(light[2]);
}

Light between(const Light& a, const Light& b, double part) {
  const auto mixed = [&](int i) { return a[i] + (b[i] - a[i]) * static_cast<float>(part); };
  return {mixed(0), mixed(1), mixed(2)};
}

/// Where a row of pixels meets the side of a triangle.
struct Crossing {
  double x = 0;
  Light light{};
};

/// So many steps make the sides of a field straight enough.
int stepsFor(const Mesh& mesh, const Matrix& toPixels) {
  const RealPoint across = toPixels.mapVector({1.0 / mesh.columns, 0});
  const RealPoint up = toPixels.mapVector({0, 1.0 / mesh.rows});
  // A field 100 pixels long asks for int(100 / 6) + 1 = 17 steps, but in a grid of 50 by 50 it
  // gets sqrt(40000 / 2500) = 4.
  const int most = int(std::sqrt(double(mostCells) / (mesh.columns * mesh.rows)));
  // The cap keeps the conversion to int in range.
  const double size = std::min(std::max(length(across), length(up)), 1e6);
  return std::clamp(int(size / sideLength) + 1, 1, std::clamp(most, 1, mostSteps));
}

}  // namespace

MeshShading::MeshShading(const Mesh& mesh, const Frame& frame, const Matrix& pageToPixels,
                         const colour::Conversion& conversion) {
  const Matrix toBox{double(frame.box.width()),  0,
                     double(frame.box.left),     0,
                     double(frame.box.height()), double(frame.box.bottom)};
  const Matrix toPixels = then(then(toBox, frame.toPage), pageToPixels);
  const int steps = stepsFor(mesh, toPixels);
  const int columns = mesh.columns * steps, rows = mesh.rows * steps;

  std::vector<Light> lights;
  for (const MeshNode& node : mesh.nodes) {
    // Colours are converted once per node, and then mixed as red, green and blue.
    const colour::Rgb rgb = conversion.rgb(node.colour);
    lights.push_back({float(rgb.red), float(rgb.green), float(rgb.blue)});
  }
  top_ = HUGE_VAL;
  bottom_ = -HUGE_VAL;
  corners_.reserve(std::size_t(columns + 1) * (rows + 1));
  for (int row = 0; row <= rows; ++row) {
    // The last row of corners has no field beyond it, so it belongs to the last one, with `up` =
    // 1.
    const int field = std::min(row / steps, mesh.rows - 1);
    const double up = double(row) / steps - field;
    for (int column = 0; column <= columns; ++column) {
      const int place = std::min(column / steps, mesh.columns - 1);
      const double across = double(column) / steps - place;
      const auto onLine = [&](int line) {
        const std::size_t first = mesh.index(place, line);
        return between(lights[first], lights[first + 1], across);
      };
      const Corner& corner = corners_.emplace_back(
          toPixels.map(mesh.placeOf({double(column) / steps, double(row) / steps})),
          between(onLine(field), onLine(field + 1), up));
      top_ = std::min(top_, corner.place.y);
      bottom_ = std::max(bottom_, corner.place.y);
    }
  }

  // About one band for each pixel of height, from 1 to `mostBands`.
  bands_.resize(std::clamp<std::size_t>(std::size_t(std::min(bottom_ - top_, 1e6)), 1, mostBands));
  const auto add = [&](const Triangle& triangle) {
    const auto [first, last] =
        std::minmax({corners_[triangle[0]].place.y, corners_[triangle[1]].place.y,
                     corners_[triangle[2]].place.y});
    // The number is entered before the triangle is stored, so size() is still its index.
    for (std::size_t band = bandOf(first); band <= bandOf(last); ++band)
      bands_[band].push_back(std::uint32_t(triangles_.size()));
    triangles_.push_back(triangle);
  };
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      const auto corner = std::uint32_t(row * (columns + 1) + column);
      const std::uint32_t above = corner + std::uint32_t(columns) + 1;
      add({corner, corner + 1, above});
      add({corner + 1, above + 1, above});
    }
  }
}

std::size_t MeshShading::bandOf(double y) const {
  // A mesh without height goes to band 0. For y = bottom_ the part is 1, which the limit below
  // puts in the last band.
  const double part = bottom_ > top_ ? (y - top_) / (bottom_ - top_) : 0;
  return std::min(std::size_t(std::clamp(part, 0.0, 1.0) * double(bands_.size())),
                  bands_.size() - 1);
}

std::size_t MeshShading::bytes() const {
  std::size_t bytes = sizeof *this + corners_.capacity() * sizeof(Corner) +
                      triangles_.capacity() * sizeof(Triangle);
  for (const auto& band : bands_) bytes += sizeof band + band.capacity() * sizeof(std::uint32_t);
  return bytes;
}

void MeshShading::row(int x, int y, int count, std::uint32_t* pixels) const {
  // Half a pixel beside the mesh the row is that of its border.
  const double inset = std::min(0.001, (bottom_ - top_) / 4);
  const double line = std::clamp(y + 0.5, top_ + inset, bottom_ - inset);
  // Between sides that were pulled inwards too.
  std::fill_n(pixels, count, pixelOf(corners_.front().light));
  Crossing first{HUGE_VAL, {}}, last{-HUGE_VAL, {}};
  const auto placeOf = [&](double at) {
    // The first pixel whose middle is not left of `at`: with x = 0, 3.2 gives 3 and 3.6 gives 4.
    // As both ends are reckoned so, neighbours do not both paint a pixel at their common side.
    return int(std::clamp(std::ceil(at - 0.5), double(x), double(x) + count)) - x;
  };
  for (const std::uint32_t number : bands_[bandOf(line)]) {
    Crossing ends[2];
    int found = 0;
    for (int side = 0; side < 3; ++side) {
      // Both triangles at a side reckon from the same end, so that no gap is left between them.
      std::uint32_t from = triangles_[number][side], to = triangles_[number][(side + 1) % 3];
      if (from > to) std::swap(from, to);
      const Corner &a = corners_[from], &b = corners_[to];
      // A corner on the line counts as above it, so a line through a corner crosses two sides or
      // none, and level sides never reach the division.
      if ((a.place.y <= line) == (b.place.y <= line)) continue;
      const double part = (line - a.place.y) / (b.place.y - a.place.y);
      ends[found++ & 1] = {a.place.x + (b.place.x - a.place.x) * part,
                           between(a.light, b.light, part)};
    }
    if (found < 2) continue;
    if (ends[0].x > ends[1].x) std::swap(ends[0], ends[1]);
    if (ends[0].x < first.x) first = ends[0];
    if (ends[1].x > last.x) last = ends[1];
    const double width = std::max(ends[1].x - ends[0].x, 1e-9);
    const int end = placeOf(ends[1].x);
    for (int i = placeOf(ends[0].x); i < end; ++i) {
      pixels[i] = pixelOf(between(ends[0].light, ends[1].light, (x + i + 0.5 - ends[0].x) / width));
    }
  }
  // No triangle met the line, so the colour of the first corner stays in the whole row.
  if (first.x > last.x) return;
  std::fill(pixels, pixels + placeOf(first.x), pixelOf(first.light));
  std::fill(pixels + placeOf(last.x), pixels + count, pixelOf(last.light));
}

}  // namespace fills

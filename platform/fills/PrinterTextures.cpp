/*
 * Makes drawings from the few numbers of a texture. `completed` first checks that the texture is
 * known and fills in and limits its values; the helpers rely on that and look up its motif without
 * asking again. The motif is drawn once, and `repeated` lays copies of its figures over an area: a
 * single tile at the origin for a pattern, or a part of the page counted from the object's corner.
 */
#include "fills/PrinterTextures.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "fills/Motifs.h"
#include "geometry/Shapes.h"

namespace fills {
namespace {

using geometry::Path;
using Shapes = std::vector<DrawingPattern::Shape>;

// In the order of PrinterValue, which is the index. Sizes count tenths of a millimetre, so 5 to
// 1000 is 0.5 to 100 mm; line widths count hundredths, so 1 to 500 is 0.01 to 5 mm.
constexpr PrinterValueRange ranges[] = {{5, 1000, unitsPerMillimetre / 10},
                                        {1, 500, unitsPerMillimetre / 100},
                                        {0, 100},
                                        {clearGround, 100},
                                        {0, 9999}};

const MotifKind* kindOf(const PrinterTexture& texture) {
  const auto kinds = motifKinds();
  // Numbers count from 1, so 0 is as unknown as one past the end.
  return texture.number > 0 && texture.number <= kinds.size() ? &kinds[texture.number - 1]
                                                              : nullptr;
}

std::int32_t valueOf(const PrinterTexture& texture, PrinterValue value) {
  return texture.values[std::size_t(value)] * rangeOf(value).unit;
}

Point tileOf(const PrinterTexture& whole) {
  // Whole units keep all neighbouring copies the same distance apart.
  return rounded(kindOf(whole)->cells * valueOf(whole, PrinterValue::size));
}

/// Adds those of the figures, moved, that touch the area.
void repeat(const std::vector<Path>& figures, Point by, const Rect& area, Path& all) {
  for (const Path& figure : figures) {
    Path moved = figure;
    moved.transform(Matrix::translation(by.x, by.y));
    if (moved.pointBox().touches(area)) all.append(moved);
  }
}

std::optional<Shapes> repeated(const PrinterTexture& whole, Point corner, const Rect& area,
                               std::size_t mostPoints) {
  const MotifKind& kind = *kindOf(whole);
  Motif motif(valueOf(whole, PrinterValue::size), int(kind.cells.x),
              valueOf(whole, PrinterValue::variation));
  kind.draw(motif);
  Outline pen(valueOf(whole, PrinterValue::lineWidth),
              colour::Colour::cmyk(0, 0, 0, valueOf(whole, PrinterValue::ink)));
  pen.cap = geometry::Cap::round;
  pen.join = geometry::Join::round;

  // A line that runs just outside the area still shows inside it by half its width.
  const Rect reach = area.grown(pen.width);
  const Point tile = tileOf(whole);
  // Figures reach into the tiles beside their own.
  const auto first = [](double from, double size) { return std::floor(from / size) - 1; };
  // One tile more on each side than the area touches. With tiles 100 wide from 0 and a reach from
  // 250 to 420, columns 1 to 5 are laid although only 2 to 4 are touched.
  const double left = first(double(reach.left) - corner.x, tile.x);
  const double right = first(double(reach.right) - corner.x, tile.x) + 2;
  const double bottom = first(double(reach.bottom) - corner.y, tile.y);
  const double top = first(double(reach.top) - corner.y, tile.y) + 2;
  Path lines, specks;
  for (double row = bottom; row <= top; ++row) {
    for (double column = left; column <= right; ++column) {
      const Point by = rounded({corner.x + column * tile.x, corner.y + row * tile.y});
      repeat(motif.lines, by, reach, lines);
      repeat(motif.specks, by, reach, specks);
      // Asked after each tile, so that a dense texture on a large area is given up early, and as a
      // whole.
      if (lines.points.size() + specks.points.size() > mostPoints) return std::nullopt;
    }
  }

  Shapes shapes;
  // A clear ground adds no shape at all.
  if (const int ground = valueOf(whole, PrinterValue::ground); ground != clearGround) {
    shapes.push_back({geometry::rectangle(reach),
                      std::make_shared<const Fill>(colour::Colour::cmyk(0, 0, 0, ground)),
                      nullptr});
  }
  if (!specks.isEmpty()) {
    // Specks are filled and have no outline; lines are the other way round. Both take the same
    // ink.
    shapes.push_back({std::move(specks), std::make_shared<const Fill>(pen.colour), nullptr});
  }
  if (!lines.isEmpty()) {
    shapes.push_back({std::move(lines), nullptr, std::make_shared<const Outline>(pen)});
  }
  return shapes;
}

}  // namespace

PrinterValueRange rangeOf(PrinterValue value) {
  return ranges[std::size_t(value)];
}

std::span<const PrinterTexture> printerTextures() {
  static const std::vector<PrinterTexture> all = [] {
    constexpr std::int16_t finePen = 18;
    std::vector<PrinterTexture> textures;
    for (const MotifKind& kind : motifKinds()) {
      // The number is the place in this list plus one, which `completed` relies on. Motifs without
      // chance have four values instead of five, as variation is the last. The pen of 18 is 0.18
      // mm.
      textures.push_back({std::uint16_t(textures.size() + 1),
                          std::uint16_t(std::size(ranges) - !kind.isRandom),
                          {kind.size, finePen, 100, clearGround, 0}});
    }
    return textures;
  }();
  return all;
}

std::string nameOf(const PrinterTexture& texture) {
  const MotifKind* kind = kindOf(texture);
  return kind ? loadString("motif." + std::string(kind->name)) : std::string();
}

std::optional<PrinterTexture> completed(const PrinterTexture& texture) {
  if (!kindOf(texture)) return std::nullopt;
  PrinterTexture whole = printerTextures()[texture.number - 1];
  // Values that are not given keep their first setting, and surplus ones are dropped. Given just 2
  // and 600, size becomes 5 and line width 500, while ink stays at 100.
  for (std::size_t i = 0; i < std::min(texture.valueCount, whole.valueCount); ++i) {
    whole.values[i] = std::clamp(texture.values[i], ranges[i].least, ranges[i].most);
  }
  return whole;
}

Fill tilesOf(const PrinterTexture& texture) {
  Fill fill;
  if (const auto whole = completed(texture)) {
    const Point tile = tileOf(*whole);
    fill.content.emplace<DrawingPattern>().tiling = {.width = tile.x, .height = tile.y};
  }
  return fill;
}

DrawingPattern patternOf(const PrinterTexture& texture) {
  DrawingPattern pattern;
  if (const auto whole = completed(texture)) {
    const Rect extent = Rect::between({}, tileOf(*whole));
    // Without a limit on points `repeated` always has a result, so it can be read directly. It
    // also lays the neighbouring tiles, whose figures may reach into this one.
    pattern.drawing = std::make_shared<const DrawingPattern::Drawing>(
        DrawingPattern::Drawing{extent, *repeated(*whole, {}, extent, SIZE_MAX)});
  }
  return pattern;
}

std::optional<Shapes> shapesOf(const PrinterTexture& texture, const Frame& frame, const Rect& area,
                               std::size_t mostPoints) {
  const auto whole = completed(texture);
  if (!whole) return std::nullopt;
  // Only this corner goes through the object's matrix; turning or stretching the object leaves the
  // lines as they are.
  const Point corner = rounded(frame.toPage.map(RealPoint(frame.box.left, frame.box.bottom)));
  return repeated(*whole, corner, area, mostPoints);
}

}  // namespace fills

/*
 * Turns objects of a document into a repeating pattern or into a grid of two-coloured dots. A Tile
 * plays the source into a Collector, which gathers shapes, pictures and the box around them, and
 * then settles which part is the tile. patternOf keeps the shapes if they can stand for
 * everything; otherwise it takes the single picture as it is or draws the tile into pixels. dotsOf
 * draws the tile small and splits its pixels by brightness. Both give up on an empty tile before
 * they measure it.
 */
#include "panels/TileMaking.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "display/Painting.h"
#include "display/Play.h"
#include "document/PageData.h"
#include "fills/Ink.h"
#include "fills/Relaying.h"
#include "geometry/Bounds.h"
#include "geometry/Shapes.h"
#include "geometry/WholeBox.h"
#include "names/texts/panels.h"
#include "raster/Convert.h"

namespace panels {

namespace {

using fills::DrawingPattern;

/// Every object that is filled with it has to draw the whole tile.
constexpr std::size_t mostShapes = 5000;
constexpr std::int32_t largestPageAsTile = 100 * unitsPerMillimetre;
constexpr int longestPicture = 2048;
constexpr int mostDots = 256;

/// The fill of a shape whose transformation goes into its path.
fills::FillPtr laidOnPage(const display::DrawnPath& drawn, const geometry::Path& onPage) {
  // Without a fill box of its own the shape's bounds serve, taken before the transformation, as
  // the matrix is handed over beside them.
  const Rect box = drawn.fillBox.isEmpty() ? geometry::bounds(*drawn.path) : drawn.fillBox;
  return laidOn({geometry::bounds(onPage), {}}, drawn.fill, {box, drawn.matrix});
}

// Receives what is played and sorts it into shapes and pictures. Once needsPixels is set it stays
// set and no further shapes are kept, but box goes on growing, since the size of the tile is
// needed either way.
class Collector : public display::Port {
 public:
  std::vector<DrawingPattern::Shape> shapes;
  std::vector<display::DrawnImage> images;
  /// Something was drawn that shapes cannot stand for.
  bool needsPixels = false;
  Rect box;

  void beginGroup(const display::DrawnGroup& group) override {
    needsPixels = needsPixels || !group.isPlain();
    // Groups without a clip push an empty box too, so that endGroup always has one to take off.
    // include passes over the empty ones.
    clips_.push_back(group.clip ? geometry::bounds(mapped(*group.clip, group.clipMatrix)) : Rect());
  }
  void endGroup() override { clips_.pop_back(); }

  void path(const display::DrawnPath& drawn) override {
    const bool hasOutline = drawn.outline && !drawn.outline->isNone();
    const bool hasFill = drawn.fill && !drawn.fill->isNone();
    // A frame that draws nothing tells how much room the user wants around the others.
    DrawingPattern::Shape shape{mapped(*drawn.path, drawn.matrix), nullptr, nullptr};
    include(geometry::bounds(shape.path));
    if (hasFill) shape.fill = laidOnPage(drawn, shape.path);
    if (hasOutline) {
      // A pen reaches beyond the path, so the tile has to make room for its whole area.
      include(geometry::bounds(fills::areaOf(*drawn.outline, *drawn.path, drawn.matrix)));
      auto pen = std::make_shared<fills::Outline>(*drawn.outline);
      // The path has taken in the matrix, so the pen must grow with it: at a mean scale of 2, a
      // width of 10 becomes 20. The outline is copied first because the drawn one belongs to
      // others.
      pen->width = toUnit(pen->width * fills::penToPage(*pen, drawn.matrix).meanScale());
      shape.outline = std::move(pen);
    }
    // Patterns within patterns could go on for ever.
    needsPixels =
        needsPixels || shapes.size() == mostShapes || (hasFill && drawn.fill->as<DrawingPattern>());
    // The shape that arrives when 5000 are already held sets needsPixels and is dropped. Those
    // collected before it stay in the list, but patternOf then ignores them.
    if (!needsPixels && (hasFill || hasOutline)) shapes.push_back(std::move(shape));
  }

  void text(const display::DrawnText& drawn) override {
    // Each letter goes through path() as a shape of its own, so letters count towards the limit
    // and obey the same rules. The letter's matrix is applied here, the one of the text in path().
    for (const text::PlacedGlyph& letter : drawn.glyphs) {
      const geometry::Path& outline = letter.face->outline(letter.glyph).path;
      // A letter's own fill or outline goes before that of the text; either may be missing alone.
      const text::CharacterFormat* own = letter.format;
      if (outline.isEmpty()) continue;
      path({.path = std::make_shared<const geometry::Path>(mapped(outline, letter.matrix)),
            .matrix = drawn.matrix,
            .fill = own && own->fill ? own->fill : drawn.fill,
            .outline = own && own->outline ? own->outline : drawn.outline,
            .fillBox = drawn.fillBox});
    }
  }

  void image(const display::DrawnImage& drawn) override {
    images.push_back(drawn);
    include(drawn.matrix.mapBox(drawn.clip ? geometry::bounds(*drawn.clip) : drawn.box));
  }
  void lens(const display::DrawnLens&) override { needsPixels = true; }

  /// Null unless all is one whole picture that stands upright.
  raster::ImagePtr onlyImage() const {
    // Shapes count only if they have a fill or an outline, so an invisible frame does not rule the
    // picture out here.
    if (needsPixels || !shapes.empty() || images.size() != 1) return nullptr;
    const display::DrawnImage& only = images.front();
    const Matrix& matrix = only.matrix;
    // Both scales must be positive and nothing may be skewed: a mirrored or turned picture has to
    // be drawn anew, as its pixels alone would lose that.
    const bool isUpright = matrix.a > 0 && matrix.e > 0 && matrix.b == 0 && matrix.d == 0;
    const bool isWhole = !only.clip || geometry::isBox(*only.clip, only.box);
    return isUpright && isWhole && !only.colours ? only.image : nullptr;
  }

 private:
  static geometry::Path mapped(geometry::Path path, const Matrix& matrix) {
    path.transform(matrix);
    return path;
  }

  void include(Rect part) {
    // A part counts only as far as all open groups let it show, so hidden pieces do not enlarge
    // the tile.
    for (const Rect& clip : clips_) part = clip.isEmpty() ? part : part.intersected(clip);
    box.include(part);
  }

  std::vector<Rect> clips_;
};

/// What a source draws, and which part of that is the tile.
class Tile {
 public:
  // Source and look are kept by reference and have to outlive the tile.
  Tile(const TileSource& source, const display::Look& look) : source_(source), look_(look) {
    const document::Version& version = source.version;
    // No objects, or a first one that is not found, leads to the first page and to what is
    // printable there.
    const document::Node* first = version.find(source.objects.empty() ? 0 : source.objects.front());
    page_ = first ? version.pageOf(*first) : version.pages().front();
    display::play(version, {.pages = {page_->id}, .only = source.objects, .onlyPrintable = !first},
                  drawn);
    extent = drawn.box;
    // Chosen objects and a lone picture keep their own box; only a whole page may bring its
    // margins along.
    if (first || extent.isEmpty() || drawn.onlyImage()) return;
    const Rect paper = page_->details->page->area();
    const bool isSmall = std::max(paper.width(), paper.height()) <= largestPageAsTile;
    // A page of 80 by 60 mm becomes the tile with its margins. On one of 210 by 297 mm, a drawing
    // that lies wholly inside keeps its own box, while one that runs over the edge is cut to the
    // paper. Objects entirely off the paper keep their box as well.
    if (paper.touches(extent) && (isSmall || !paper.contains(extent))) extent = paper;
  }

  // picture() and tiling() divide by the sides, so this has to be asked before either.
  bool isEmpty() const { return extent.width() == 0 || extent.height() == 0; }

  raster::Picture picture(double longest, display::Pixel background) const {
    const double width = double(extent.width()), height = double(extent.height());
    const auto pixels = [&](double side) {
      // The longer side gets `longest` pixels and the other follows: 400 by 100 units at 2048 give
      // 2048 by 512. A very thin tile still gets one pixel.
      return std::max(1, int(std::lround(side * longest / std::max(width, height))));
    };
    const PixelSize size{pixels(width), pixels(height)};
    // Each direction has its own scale because the sizes were rounded; with a common one the
    // drawing could miss the edge and leave a seam between tiles.
    const double x = size.width / width, y = size.height / height;
    // Heights on the page grow upwards and rows of pixels downwards, hence the negative scale; the
    // top of the extent lands on row 0.
    return display::pictureOf({.version = source_.version,
                               .pages = {{page_->id, {}}},
                               .look = look_,
                               .only = source_.objects,
                               .onlyPrintable = source_.objects.empty(),
                               .background = background},
                              {x, 0, -x * extent.left, 0, -y, y * extent.top}, size);
  }

  fills::Tiling tiling() const {
    const double width = double(extent.width()), height = double(extent.height());
    // Enlarges a tile whose shorter side is too small, but never so far that the longer one
    // exceeds the greatest size. A tile with half the smallest height is doubled both ways if its
    // width allows.
    const double scale = std::min(std::max(1.0, fills::Tiling::smallest / std::min(width, height)),
                                  fills::Tiling::greatest / std::max(width, height));
    const auto side = [scale](double length) {
      // Proportions give way only here, when a tile is too long and thin for both limits.
      return std::clamp(toUnit(length * scale), fills::Tiling::smallest, fills::Tiling::greatest);
    };
    return {.width = side(width), .height = side(height)};
  }

  Collector drawn;
  Rect extent;

 private:
  const TileSource& source_;
  const display::Look& look_;
  const document::Node* page_;
};

Result nothingToTile() {
  return Result::failure(texts::tilesNothing);
}

}  // namespace

Outcome<fills::Fill> patternOf(const TileSource& source, const display::Look& look, TileKind kind) {
  Tile tile(source, look);
  if (tile.isEmpty()) return nothingToTile();
  const bool hasOnlyShapes = !tile.drawn.needsPixels && tile.drawn.images.empty();
  const auto drawingOf = [&](std::vector<DrawingPattern::Shape> shapes) {
    return DrawingPattern{source.name,
                          std::make_shared<const DrawingPattern::Drawing>(
                              DrawingPattern::Drawing{tile.extent, std::move(shapes)}),
                          tile.tiling()};
  };
  fills::Fill fill;
  if (hasOnlyShapes && kind != TileKind::picture) {
    fill.content = drawingOf(std::move(tile.drawn.shapes));
    return fill;
  }
  Outcome<raster::ImagePtr> image = tile.drawn.onlyImage();
  // A null picture is no failure yet; it means that the tile must be drawn. The clear background
  // keeps bare places transparent in the pattern.
  if (!*image) image = raster::imageOf(tile.picture(longestPicture, display::clearPixel));
  if (!image) return image.result();
  fill.content = fills::ImagePattern{source.name, *image, tile.tiling()};
  if (kind != TileKind::drawing) return fill;
  *fill.tiling() = {.width = 100, .height = 100, .followsObject = true};
  // The picture fill is moved into a shared one, and `fill` then gets new content: a drawing whose
  // single rectangle covers the tile and is filled with that picture.
  auto picture = std::make_shared<const fills::Fill>(std::move(fill));
  fill.content = drawingOf({{geometry::rectangle(tile.extent), std::move(picture), nullptr}});
  return fill;
}

Outcome<fills::DotPattern::Dots> dotsOf(const TileSource& source, const display::Look& look) {
  const Tile tile(source, look);
  if (tile.isEmpty()) return nothingToTile();
  const raster::ImagePtr image = tile.drawn.onlyImage();
  // A lone picture sets the number of dots by its own size, so small ones are not blown up: 40
  // pixels give 40 dots along the longer side, 1000 give 256.
  const int longest =
      image ? std::min(std::max(image->width(), image->height()), mostDots) : mostDots;
  // White behind the objects makes bare places count as light, so they become background.
  const raster::Picture picture = tile.picture(longest, display::white);
  fills::DotPattern::Dots dots(picture.width, picture.height);
  for (int y = 0; y < picture.height; ++y) {
    for (int x = 0; x < picture.width; ++x) {
      const display::Pixel p = picture.row(y)[x];
      // The weights add up to 256, so the sum is the grey level times 256 and the limit is level
      // 128. Full level in the weight 77 channel alone gives 19635, below 32768 and thus dark; in
      // the weight 151 channel alone it gives 38505, which is light.
      dots.set(x, y, (p >> 16 & 255) * 77 + (p >> 8 & 255) * 151 + (p & 255) * 28 < 128 * 256);
    }
  }
  return dots;
}

}  // namespace panels

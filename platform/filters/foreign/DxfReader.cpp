/*
 * Draws a DXF file through a Port as one page of layers, groups, shapes and texts. The entities
 * are walked at least twice by a Reader: first into a Measure, which keeps a bounding box, then
 * into the caller's port with the scale and offset found from that box. In a walk drawAll settles
 * the look of an entity and passes it to drawOne, which draws it or goes through drawBlock back
 * into drawAll for the contents of a block. Matrices are composed on the way down, and then(a, b)
 * applies a first. A count of entities shared by the whole walk ends it when there are too many.
 */
#include "filters/foreign/DxfReader.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <span>

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/dxf/Colours.h"
#include "filters/foreign/dxf/Curves.h"
#include "filters/foreign/dxf/Dimensions.h"
#include "filters/foreign/dxf/Entities.h"
#include "filters/foreign/dxf/Hatches.h"
#include "filters/foreign/dxf/Texts.h"
#include "filters/foreign/dxf/Units.h"
#include "geometry/Segment.h"
#include "names/texts/drawing.h"

namespace foreign {

namespace {

using dxf::degree;
using dxf::Entity;
using dxf::entryOf;
using dxf::Pair;
using dxf::unitOf;
using dxf::Vertex;
using geometry::Path;

constexpr double turn = 2 * std::numbers::pi;
/// Blocks can hold each other, so that a small file draws without end.
constexpr long mostEntities = 3'000'000;
// The limit on entities alone would let a block that holds itself recurse until the stack is full.
// drawBlock, drawBalloon and layersIn stop at this depth.
constexpr int deepest = 24;
/// Each is looked for in the whole block.
constexpr std::size_t mostLayersOfBlock = 32;
/// Larger drawings are made smaller by powers of ten.
constexpr double largestSide = 40'000.0 * unitsPerMillimetre;
/// Of a sheet that is made for what is drawn: on much larger ones nobody would see its lines.
constexpr double largestSheet = 2'000.0 * unitsPerMillimetre;
/// Rulers can't count from farther away.
constexpr double farthestZero = 100'000.0 * unitsPerMillimetre;
// Taken for widths below 0 that neither the layer nor the block settles, and for entities outside
// blocks that ask for the width of their block.
constexpr double usualLineWidth = 0.25 * unitsPerMillimetre;

/// Finds out how large a drawing is.
class Measure : public Port {
 public:
  // Takes the points of the path without the width of its line, so that a wide line can reach
  // beyond the box.
  void shape(const Shape& shape) override { box.include(geometry::Box(shape.path->pointBox())); }
  void picture(const Picture&) override {}
  // Estimates the room of a text, as no font is at hand here: a character counts for at least 0.6
  // of the size, so that ten of them at size 100 are 600 wide or more. Pieces of one text must
  // come in their order, since along_ and depth_ go on from piece to piece and start again with a
  // text that neither continues a line nor begins the next.
  void text(const Text& text) override {
    if (!text.continuesLine && !text.beginsNextLine) depth_ = 0;
    if (!text.continuesLine) along_ = 0;
    const double width = std::max(text.width, 0.6 * text.size * double(text.characters.size()));
    const auto breaks = [&] {
      return text.wrapWidth > 0 ? std::floor(along_ / text.wrapWidth) : 0;
    };
    // Line breaks are the full wrap widths passed by this piece, but no more than it has spaces to
    // break at. With a wrap width of 250 a piece that goes from 0 to 600 passes two; if it holds
    // one space, one break is counted.
    const double before = breaks();
    along_ += width;
    const double broken =
        std::min(breaks() - before, double(std::ranges::count(text.characters, ' ')));
    depth_ += text.lineDistance * (broken + (text.beginsNextLine ? 1 : 0));
    const double shown = text.wrapWidth > 0 ? std::min(along_, text.wrapWidth) : along_;
    // An anchor of 0 lets the text run to the right of its origin, 1 centres it there and 2 ends
    // it there.
    const double left = -shown * int(text.anchor) / 2;
    // The lift divides the depth of the further lines: at 0 they hang below the origin, at 1 the
    // first line rises by their whole depth.
    for (const RealPoint end : {RealPoint{left, -depth_ * (1 - text.lift)},
                                {left + shown, text.size + depth_ * text.lift}}) {
      box.include(RealPoint(rounded(text.matrix.map(end))));
    }
  }

  // The result, in the units of the matrix that the drawing was measured with; roomOf divides that
  // scale out again.
  geometry::Box box;

 private:
  /// Of the texts that go on with each other: the length of the last line, and how far it lies
  /// below the first.
  double along_ = 0;
  double depth_ = 0;
};

/// Flat entities lie in a plane of their own, which is seen from above.
Matrix planeOf(const Entity& entity) {
  // Types that aren't listed keep their points as they are, even if they tell a direction.
  constexpr std::string_view flat[] = {"ARC",        "ATTRIB",   "CIRCLE", "HATCH", "INSERT",
                                       "LWPOLYLINE", "POLYLINE", "SOLID",  "TEXT",  "TRACE"};
  if (!entity.has(230) || std::ranges::count(flat, entity.type) == 0) return {};
  const double size = std::hypot(entity.number(210), entity.number(220), entity.number(230));
  if (size == 0) return {};
  const double x = entity.number(210) / size, y = entity.number(220) / size,
               z = entity.number(230) / size;
  // Close to the vertical just the sign of z counts. Seen from below, the plane is mirrored: (3,
  // 2) comes to (-3, 2).
  if (std::abs(x) < 1 / 64. && std::abs(y) < 1 / 64.)
    return Matrix::scaling(std::copysign(1, z), 1);
  // Otherwise the x axis of the plane is level, at right angles to the direction, and its y axis
  // stands on both; the height moves the plane along the direction. For the direction (1, 0, 0)
  // and a height of 2 the point (5, 7) comes to (2, 5), as its 7 runs along the line of sight.
  const double across = std::hypot(x, y);
  // An LWPOLYLINE tells its height once for all corners, the others as the z of their first point.
  const double height = entity.number(entity.type == "LWPOLYLINE" ? 38 : 30);
  return {-y / across, -z * x / across, x * height, x / across, -z * y / across, y * height};
}

/// Layers tell it among what programs add for themselves.
int transparencyOf(const Entity& layer) {
  // The value is the first 1071 behind the name of the program's data. Without the name the second
  // search starts at the end, and 0 comes back, which lookOf takes for opaque.
  const auto name = std::ranges::find(layer.pairs, "AcCmTransparency", &Pair::value);
  const auto told =
      std::find_if(name, layer.pairs.end(), [](const Pair& pair) { return pair.code == 1071; });
  return told == layer.pairs.end() ? 0 : told->whole();
}

// Maps a unit circle by a matrix whose columns are the two half axes and the centre. The angles
// therefore count along that circle, before it is stretched, and aren't those seen from the centre
// of the ellipse.
Path ellipseOf(const Entity& entity, const Matrix& toPage) {
  const RealPoint centre = entity.point(10), axis = entity.point(11);
  const double from = std::fmod(entity.number(41), turn);
  double to = std::fmod(entity.number(42, turn), turn);
  // Has to look at the angles as they stand in the file: fmod makes 0 of a full turn, and a whole
  // ellipse would be left with equal ends. An arc from 5 to 1 isn't whole and goes on to 1 + 2π,
  // about 7.28.
  const bool isWhole = std::abs(entity.number(42, turn) - entity.number(41)) > turn - 1e-6;
  if (to <= from || isWhole) to = isWhole ? from + turn : to + turn;
  // The other axis stands at right angles to this one and to the direction of the plane.
  const double z = entity.number(230, 1), rise = entity.number(31);
  // For the direction (0, 0, 1), a long half axis (4, 0) and a ratio of 0.5 this gives (0, 2).
  const RealPoint other =
      RealPoint{entity.number(220) * rise - z * axis.y, z * axis.x - entity.number(210) * rise} *
      entity.number(40);
  Path path;
  dxf::appendArc(path, then({axis.x, other.x, centre.x, axis.y, other.y, centre.y}, toPage), from,
                 to, true);
  if (isWhole) path.close();
  return path;
}

// Equal neighbours are kept, which the drawing of a POINT relies on. Points are rounded after they
// are mapped, so that errors don't grow with the matrix.
Path brokenLine(const std::vector<RealPoint>& points, const Matrix& toPage, bool isClosed = false) {
  Path path;
  for (const RealPoint point : points) {
    path.isEmpty() ? path.moveTo(rounded(toPage.map(point)))
                   : path.lineTo(rounded(toPage.map(point)));
  }
  if (isClosed) path.close();
  return path;
}

/// The edges of a body, whose faces name their corners by numbers; those below 0 begin no edge.
Path facesOf(std::span<const Entity> vertices, const Matrix& toPage) {
  // The faces stand in the same list as the corners and are numbered along with them. Entries that
  // are mere corners have no codes 71 to 74 and so add no edge.
  Path path;
  for (const Entity& face : vertices) {
    std::vector<int> corners;
    for (int code = 71; code <= 74 && face.whole(code) != 0; ++code)
      corners.push_back(face.whole(code));
    // An edge goes from each corner to the next, and from the last to the first. Numbers count
    // from 1. A face with 1, -2, 3 gives the edges 1 to 2 and 3 to 1; the one that starts at 2 is
    // left out. Numbers beyond the list are passed over.
    for (std::size_t i = 0; i < corners.size(); ++i) {
      const auto from = std::size_t(corners[i]),
                 to = std::size_t(std::abs(corners[(i + 1) % corners.size()]));
      if (corners[i] < 0 || from > vertices.size() || to > vertices.size()) continue;
      path.append(brokenLine({vertices[from - 1].point(10), vertices[to - 1].point(10)}, toPage));
    }
  }
  return path;
}

/// The lines of a net of vertices, row by row.
Path netOf(const Entity& net, std::span<const Entity> vertices, const Matrix& toPage) {
  // closedColumns joins the ends of the lines along the rows, closedRows those of the lines along
  // the columns. Vertices that just steer a smooth surface aren't on it and would upset the count
  // of the grid.
  constexpr int closedRows = 1, closedColumns = 32, isSmooth = 4, steersSmoothOne = 16;
  std::vector<RealPoint> points;
  for (const Entity& vertex : vertices) {
    if (!(vertex.whole(70) & steersSmoothOne)) points.push_back(vertex.point(10));
  }
  const int flags = net.whole(70);
  // A smoothed net tells the size of its finer grid apart from that of the vertices it was made
  // of.
  const bool hasOwnCount = (flags & isSmooth) && net.whole(73) > 1 && net.whole(74) > 1;
  const auto rows = std::size_t(std::max(net.whole(hasOwnCount ? 73 : 71), 0)),
             columns = std::size_t(std::max(net.whole(hasOwnCount ? 74 : 72), 0));
  Path path;
  // Division keeps the check free of overflow, which rows * columns might not be. A net of 3 by 4
  // needs 12 points: with 11, 11 / 4 is 2 and nothing is drawn. Both loops below index without
  // further checks.
  if (rows == 0 || columns == 0 || points.size() / columns < rows) return path;
  std::vector<RealPoint> line;
  for (std::size_t row = 0; row < rows; ++row) {
    line.assign(points.begin() + std::ptrdiff_t(row * columns),
                points.begin() + std::ptrdiff_t((row + 1) * columns));
    path.append(brokenLine(line, toPage, flags & closedColumns));
  }
  for (std::size_t column = 0; column < columns; ++column) {
    line.clear();
    for (std::size_t row = 0; row < rows; ++row) line.push_back(points[row * columns + column]);
    path.append(brokenLine(line, toPage, flags & closedRows));
  }
  return path;
}

/// Parallel lines. At each corner it is told how far along its bisector every one of them passes.
Path linesOf(const Entity& entity, const Matrix& toPage) {
  // The codes are read in their order, since their meaning hangs on it. A code 11 starts a corner
  // and goes back to the first line; after a 74 the first 41 is the distance of the next line, and
  // further 41s up to the next 74 are skipped. Two lines with three corners thus give two lists of
  // three points.
  constexpr int closed = 2;
  std::vector<std::vector<RealPoint>> lines;
  RealPoint corner, bisector;
  std::size_t line = 0;
  bool isDistance = false;
  for (const Pair& pair : entity.pairs) {
    if (pair.code == 11) corner.x = pair.number(), line = 0;
    if (pair.code == 21) corner.y = pair.number();
    if (pair.code == 13) bisector.x = pair.number();
    if (pair.code == 23) bisector.y = pair.number();
    if (pair.code == 74) isDistance = true;
    // The flag is cleared by the first 41 that follows it, because && and || leave exchange
    // uncalled for other codes.
    if (pair.code != 41 || !std::exchange(isDistance, false)) continue;
    if (line == lines.size()) lines.emplace_back();
    lines[line++].push_back(corner + bisector * pair.number());
  }
  Path path;
  for (const auto& points : lines)
    path.append(brokenLine(points, toPage, entity.whole(71) & closed));
  return path;
}

/// Of two opposite corners.
std::vector<RealPoint> rectangleOf(const std::vector<RealPoint>& corners) {
  // Goes round the rectangle, so that the closed line doesn't cross itself: (0, 0) and (4, 3) give
  // (0, 0), (4, 0), (4, 3), (0, 3). Callers make sure that there are two corners.
  return {corners[0], {corners[1].x, corners[0].y}, corners[1], {corners[0].x, corners[1].y}};
}

/// What hides all below it tells its corners as an image does: in pixels, from the upper left one.
Path coverOf(const Entity& entity, const Matrix& toPage) {
  // Codes 11 and 12 are the steps of one pixel to the right and up, 23 is the height in pixels.
  const RealPoint right = entity.point(11), up = entity.point(12);
  // The zero point of the pixels is the middle of the upper left one, hence the halves. In an
  // image one pixel high the corner (-0.5, -0.5) comes to the place of code 10 plus one step up,
  // which is the upper left end.
  const RealPoint corner = entity.point(10) + right * 0.5 + up * (entity.number(23) - 0.5);
  std::vector<RealPoint> corners = entity.points(14);
  if (corners.size() == 2) corners = rectangleOf(corners);
  return brokenLine(corners, then({right.x, -up.x, corner.x, right.y, -up.y, corner.y}, toPage),
                    true);
}

/// Of a block that is seen in part. The clip tells its corners as they lay in the drawing when it
/// was made, and the way back from there into the block.
std::shared_ptr<const Path> clipOf(const Entity& clip, const Matrix& toPage) {
  // Null stands for a block that isn't clipped: the clip is switched off, or has too few corners
  // or numbers.
  const std::vector<double> back = clip.numbers(40);
  std::vector<RealPoint> corners = clip.points(10);
  // Two matrices of three lines stand behind all else.
  constexpr std::size_t size = 24;
  if (clip.whole(71, 1) == 0 || corners.size() < 2 || back.size() < size) return nullptr;
  if (corners.size() == 2) corners = rectangleOf(corners);
  // The first of the two matrices is used. Of its lines of four numbers the third, for z, is left
  // out, and so is the last line. `toPage` must hold the placing of the block already, as the
  // corners are in the block after this matrix.
  const double* const m = &back[back.size() - size];
  return std::make_shared<Path>(
      brokenLine(corners, then({m[0], m[1], m[3], m[4], m[5], m[7]}, toPage), true));
}

/// `vertices` follow a POLYLINE; an LWPOLYLINE holds its own.
std::vector<Vertex> cornersOf(const Entity& polyline, std::span<const Entity> vertices) {
  std::vector<Vertex> corners;
  constexpr int onlySteersSpline = 16;
  for (const Entity& vertex : vertices) {
    if (vertex.whole(70) & onlySteersSpline) continue;
    // A vertex without widths of its own takes those of its polyline.
    corners.push_back({vertex.point(10), vertex.number(42), vertex.number(40, polyline.number(40)),
                       vertex.number(41, polyline.number(41))});
  }
  if (polyline.type == "POLYLINE") return corners;
  // A common width other than 0 outweighs the widths told at single corners.
  const double width = polyline.number(43);
  // The corners aren't marked off from each other: a code 10 begins one, and what follows belongs
  // to it. Codes before the first 10 have no corner to go to.
  for (const Pair& pair : polyline.pairs) {
    if (pair.code == 10) corners.push_back({{pair.number(), 0}, 0, width, width});
    if (corners.empty()) continue;
    if (pair.code == 20) corners.back().place.y = pair.number();
    if (pair.code == 40 && width == 0) corners.back().startWidth = pair.number();
    if (pair.code == 41 && width == 0) corners.back().endWidth = pair.number();
    if (pair.code == 42) corners.back().bulge = pair.number();
  }
  return corners;
}

// Walks the file once for one port. Both are held by reference and must outlive it. A second call
// of draw on the same reader would go on with the old count and the old layer, which is why each
// walk makes its own.
class Reader {
 public:
  Reader(const dxf::File& file, Port& port)
      : file_(file),
        port_(port),
        lineTypeScale_(entryOf(file.variables, "$LTSCALE").number(40, 1)),
        millimetre_(unitsPerMillimetre / unitOf(file)) {}

  /// True unless there was too much to draw.
  bool draw(const Matrix& toPage);

 private:
  // An entity's look with all references to layers and blocks resolved. The defaults are what
  // entities outside blocks get when they ask for the look of their block.
  struct Look {
    colour::Colour colour = colour::Colour::black();
    double opacity = 1;
    double width = usualLineWidth;
    std::string_view lineType;
    double lineTypeScale = 1;
    std::string_view layer = "0";
    /// Of a block on a frozen layer, which hides all of it, whatever layers that has itself.
    bool isFrozen = false;
  };

  void drawAll(std::span<const Entity> entities, const Matrix& toPage, const Look& block,
               int depth);
  void drawOne(const Entity& entity, std::span<const Entity> vertices, const Matrix& toPage,
               const Look& look, int depth);
  void drawBlock(const Entity& entity, const Matrix& toPage, const Look& look, int depth);
  void drawDimension(const Entity& entity, const Matrix& toPage, const Look& look, int depth);
  void drawPolyline(const Entity& entity, std::span<const Entity> vertices, const Matrix& toPage,
                    const Look& look);
  void drawLeader(const std::vector<RealPoint>& points, double arrow, const Matrix& toPage,
                  const Look& look);
  void drawArrow(const std::vector<RealPoint>& points, double size, const Matrix& toPage,
                 const Look& look);
  void drawNote(const Entity& entity, const Matrix& toPage, const Look& look, int depth);
  bool drawBalloon(const Entity& entity, const Entity& note, const Matrix& toPage, const Look& look,
                   int depth);
  void drawTexts(const Entity& entity, const Matrix& toPage, const Look& look);
  void stroke(Path path, const Line& line);
  void fill(Path path, const Look& look);

  Look lookOf(const Entity& entity, const Look& block) const;
  Line lineOf(const Look& look, const Matrix& toPage) const;
  Layer layerNamed(std::string_view name) const;
  // A layer that is merely switched off by a negative colour isn't frozen: it hides its own
  // objects, but not the whole of a block that is inserted on it.
  bool isFrozen(std::string_view layer) const { return entryOf(file_.layers, layer).whole(70) & 1; }
  void enterLayer(std::string_view name);
  /// On which a block has objects; "0" is that of its insert.
  const std::vector<std::string_view>& layersIn(std::string_view block, int depth);
  void drawInsert(const Entity& entity, const Matrix& toPage, const Look& look);

  const dxf::File& file_;
  Port& port_;
  double lineTypeScale_;
  // A millimetre in units of the file: 1 for a file in millimetres, 0.001 for one in metres.
  double millimetre_;
  /// From the file to the page.
  double scale_ = 1;
  /// The sheets that a model is printed on count only where there is no model.
  bool drawsSheet_ = false;
  // The layer begun at the port and not yet ended; none before the first.
  std::optional<std::string_view> layer_;
  dxf::Table<std::vector<std::string_view>> layersOfBlocks_;
  /// Of a block that has objects on several, the one whose objects are drawn now.
  std::optional<std::string_view> drawnLayer_;
  // Grows with the work rather than with the plain number: long entities, texts and copies of
  // blocks add to it as well.
  long entities_ = 0;
};

bool Reader::draw(const Matrix& toPage) {
  const auto liesOnSheet = [](const Entity& each) { return each.whole(67) == 1; };
  // Without any entity this is true as well, which does no harm as there is nothing to choose
  // from.
  drawsSheet_ = std::ranges::all_of(file_.entities, liesOnSheet);
  // Viewports are windows onto the model, so that a sheet with nothing else on it is no loss.
  const bool hasSheet = std::ranges::any_of(file_.entities, [&](const Entity& each) {
    return each.type != "VIEWPORT" && liesOnSheet(each);
  });
  if (hasSheet && !drawsSheet_) port_.lost(Loss::sheets);
  // Must be known before the first layer begins, since enterLayer sizes its dashes by it.
  scale_ = toPage.meanScale();
  drawAll(file_.entities, toPage, {}, 0);
  // A layer is ended by the one that follows it; the last has none.
  if (layer_) port_.endLayer();
  return entities_ <= mostEntities;
}

Layer Reader::layerNamed(std::string_view name) const {
  // An entry without a name or colour is given the name that was asked for and colour 7.
  const Entity& layer = entryOf(file_.layers, name);
  // A negative colour hides a layer, and so does a flag.
  return {dxf::utf8(layer.has(2) ? layer.text(2) : name),
          layer.whole(62, 7) >= 0 && (layer.whole(70) & 1) == 0, layer.whole(290, 1) != 0,
          (layer.whole(70) & 4) != 0,
          layer.has(420) ? dxf::trueColourOf(layer.whole(420))
                         : dxf::colourOf(std::abs(layer.whole(62, 7)))};
}

void Reader::enterLayer(std::string_view name) {
  // Neighbours on one layer share one run. Layers don't nest: the old one is ended before the next
  // begins, and a layer that turns up again later is begun again.
  if (name == layer_) return;
  if (layer_) port_.endLayer();
  Layer layer = layerNamed(name);
  const Entity& type = entryOf(file_.lineTypes, entryOf(file_.layers, name).text(6));
  layer.dashes = dxf::dashesOf(type.numbers(49), lineTypeScale_ * scale_);
  if (!layer.dashes.empty()) layer.lineType = dxf::utf8(type.text(2));
  port_.beginLayer(layer);
  layer_ = name;
}

// Starts from the look of the block, so that whatever an entity takes "by block" is simply left as
// it is; the steps below overwrite what it tells itself or takes from its layer.
Reader::Look Reader::lookOf(const Entity& entity, const Look& block) const {
  constexpr int byBlock = 0, byLayer = 256;
  Look look = block;
  // What lies on the layer 0 of a block comes onto the layer that the block is put on.
  const std::string_view own =
      entity.has(8) && entity.text(8) != "0" ? entity.text(8) : block.layer;
  // Within a frozen block the layer stays that of the block, so that hiding this one layer hides
  // the whole block.
  if (!block.isFrozen) look.layer = own;
  look.isFrozen = block.isFrozen || (entity.type == "INSERT" && isFrozen(own));
  const Entity& layer = entryOf(file_.layers, own);
  const int number = entity.whole(62, byLayer);
  // The layer gives the colour when the entity has no true colour and its number is missing or
  // 256. A layer with -3 is hidden, but its colour is still 3, hence the abs.
  const Entity& coloured = number == byLayer && !entity.has(420) ? layer : entity;
  if (coloured.has(420)) {
    look.colour = dxf::trueColourOf(coloured.whole(420));
  } else if (number != byBlock) {
    look.colour = dxf::colourOf(std::abs(coloured.whole(62, 7)));
  }
  constexpr int asBlock = 1 << 24, isTold = 1 << 25;
  // With asBlock the opacity of the block stays. With isTold the lowest byte is the opacity:
  // 0x0200007F gives 127 / 255, about half. With neither flag the layer is asked in the same form.
  int transparency = entity.whole(440);
  if (!(transparency & (asBlock | isTold))) transparency = transparencyOf(layer);
  if (!(transparency & asBlock))
    look.opacity = transparency & isTold ? (transparency & 255) / 255.0 : 1;
  // In hundredths of a millimetre; below 0 it is told elsewhere.
  const int width = entity.whole(370, -1) == -1 ? layer.whole(370, -3) : entity.whole(370);
  // -1 asks the layer, -2 keeps the width of the block, and other numbers below 0 give the usual
  // one. 50 is half a millimetre; 0 becomes a hairline.
  if (width != -2) {
    look.width = width < 0 ? usualLineWidth
                           : std::max(width * (unitsPerMillimetre / 100.0),
                                      double(fills::Outline::hairline));
  }
  const std::string_view type = entity.text(6);
  if (!equalsIgnoringCase(type, "BYBLOCK")) {
    look.lineType = type.empty() || equalsIgnoringCase(type, "BYLAYER") ? layer.text(6) : type;
  }
  // Isn't multiplied with that of the block: the scale of an insert reaches the dashes through the
  // matrix in lineOf.
  look.lineTypeScale = entity.number(48, 1);
  return look;
}

Line Reader::lineOf(const Look& look, const Matrix& toPage) const {
  // The lower limit keeps scales of 0 or less from reaching the dashes.
  const double scale = std::max(lineTypeScale_ * look.lineTypeScale, 1e-6) * toPage.meanScale();
  std::vector<double> dashes =
      dxf::dashesOf(entryOf(file_.lineTypes, look.lineType).numbers(49), scale);
  // Round ends of dashes would close narrow gaps. Of a pattern too small for its drawing a line is
  // seen.
  double widestGap = 0;
  // Dashes and gaps take turns, starting with a dash, so that gaps have odd places.
  for (std::size_t i = 1; i < dashes.size(); i += 2) widestGap = std::max(widestGap, dashes[i]);
  if (widestGap < look.width / 2) dashes.clear();
  const bool hasNarrowGaps = !dashes.empty() && widestGap < 1.5 * look.width;
  return {.pen = {.width = look.width,
                  .cap = hasNarrowGaps ? geometry::Cap::flat : geometry::Cap::round,
                  .join = geometry::Join::round,
                  .dashes = std::move(dashes)},
          .colour = look.colour,
          .opacity = look.opacity};
}

void Reader::stroke(Path path, const Line& line) {
  if (path.points.size() > 1)
    port_.shape({.path = std::make_shared<Path>(std::move(path)), .line = line});
}

void Reader::fill(Path path, const Look& look) {
  if (path.points.size() < 2) return;
  port_.shape({.path = std::make_shared<Path>(std::move(path)),
               .rule = geometry::FillRule::nonZero,
               .fill = {.colour = look.colour, .opacity = look.opacity}});
}

// Draws a list of entities, either the drawing itself at depth 0 or the contents of a block.
// Layers are entered at depth 0 alone; further down an entity has to fit the layer that is open,
// or is left out.
void Reader::drawAll(std::span<const Entity> entities, const Matrix& toPage, const Look& block,
                     int depth) {
  // Attributes follow the block that they belong to.
  Look inserted = block;
  while (!entities.empty() && entities_ <= mostEntities) {
    const Entity& entity = entities.front();
    // The vertices behind an entity are taken along with it, so that they don't come up as
    // entities of their own.
    std::size_t end = 1;
    while (end < entities.size() && entities[end].type == "VERTEX") ++end;
    const std::span<const Entity> vertices = entities.subspan(1, end - 1);
    entities = entities.subspan(end);
    // An entity with four vertices and 1,000 pairs counts as 5 + 10 = 15. It is counted before
    // anything is skipped, so that invisible ones can't make the walk endless.
    const long size = long(end + entity.pairs.size() / 100);
    entities_ += size;
    const bool isInvisible =
        entity.whole(60) == 1 || (entity.type == "ATTRIB" && (entity.whole(70) & 1) != 0);
    // Inside blocks the sheet flag isn't asked, as it sorts the entities of the drawing itself.
    if (isInvisible || entity.type == "SEQEND" ||
        (depth == 0 && (entity.whole(67) == 1) != drawsSheet_))
      continue;
    // An attribute stands behind its INSERT in the list, not in the block, and so gets the look
    // that was kept from there.
    const Look look = lookOf(entity, entity.type == "ATTRIB" ? inserted : block);
    if (entity.type == "INSERT") inserted = look;
    if (depth == 0) {
      enterLayer(look.layer);
    } else if (drawnLayer_) {
      // A nested insert passes whatever its layer is, since its contents are sorted when they are
      // reached. A frozen one counts as one object on its layer.
      const bool isOnOne = entity.type != "INSERT" || look.isFrozen;
      if (isOnOne && !equalsIgnoringCase(look.layer, *drawnLayer_)) {
        // The block is walked once for each of its layers. Without this its entities would count
        // again in each walk, and large blocks would reach the limit too early.
        entities_ -= size;
        continue;
      }
    } else if (look.layer != block.layer) {
      // A dimension lies on one layer: what another one would hide is left out.
      if (!layerNamed(look.layer).isVisible || equalsIgnoringCase(look.layer, "Defpoints"))
        continue;
    }
    // The plane of the entity comes first, then the way to the page.
    const Matrix laid = then(planeOf(entity), toPage);
    depth == 0 && entity.type == "INSERT" ? drawInsert(entity, laid, look)
                                          : drawOne(entity, vertices, laid, look, depth);
  }
}

// Simple lines leave their path for the stroke at the end. The other types draw by themselves and
// leave it empty.
void Reader::drawOne(const Entity& entity, std::span<const Entity> vertices, const Matrix& toPage,
                     const Look& look, int depth) {
  const std::string_view type = entity.type;
  const RealPoint place = entity.point(10);
  Path path;
  if (type == "LINE" || type == "POINT") {
    // A POINT becomes a line from its place to itself, which is left to the round ends of the pen
    // to show.
    path = brokenLine({place, type == "LINE" ? entity.point(11) : place}, toPage);
  } else if (type == "CIRCLE" || type == "ARC") {
    const double radius = entity.number(40);
    // Brings the angles between -180 and 180 degrees. An arc from 350 to 10 becomes -10 to 10 and
    // spans 20 degrees; one from 90 to 45 ends at 405. A CIRCLE that tells no angles has equal
    // ends and so gets a full turn.
    const double from = std::remainder(entity.number(50), 360) * degree;
    const double to = std::remainder(entity.number(51), 360) * degree;
    dxf::appendArc(path, then({radius, 0, place.x, 0, radius, place.y}, toPage), from,
                   to <= from ? to + turn : to, true);
    if (type == "CIRCLE") path.close();
  } else if (type == "ELLIPSE") {
    path = ellipseOf(entity, toPage);
  } else if (type == "LWPOLYLINE" || type == "POLYLINE") {
    drawPolyline(entity, vertices, toPage, look);
  } else if (type == "SPLINE") {
    const bool isClosed = (entity.whole(70) & 1) != 0;
    const std::vector<RealPoint> through = entity.points(11);
    // One that comes back to its beginning by itself may have a corner there.
    const bool isRound = isClosed && ((entity.whole(70) & 2) != 0 || through.empty() ||
                                      through.front() != through.back());
    path = dxf::pathOf({entity.whole(71), entity.numbers(40), entity.points(10), entity.numbers(41),
                        through, isRound, entity.point(12), entity.point(13)},
                       toPage);
    // Closing matters where the ends meet, too: they get a join there instead of two caps. An
    // empty path has no front to compare.
    if (!path.isEmpty() && (isClosed || path.points.front() == path.points.back())) path.close();
  } else if (type == "SOLID" || type == "TRACE") {
    // The last two corners stand crosswise.
    fill(brokenLine(
             {place, entity.point(11), entity.point(entity.has(13) ? 13 : 12), entity.point(12)},
             toPage, true),
         look);
  } else if (type == "3DFACE") {
    path = brokenLine({place, entity.point(11), entity.point(12), entity.point(13)}, toPage, true);
  } else if (type == "MLINE") {
    path = linesOf(entity, toPage);
  } else if (type == "WIPEOUT") {
    // Hides by painting white over what was drawn before it, so it relies on the order of the
    // entities.
    fill(coverOf(entity, toPage), {.colour = colour::Colour::rgb(255, 255, 255)});
  } else if (type == "HATCH") {
    const Shape area = dxf::shapeOfHatch(entity, lineOf(look, toPage), toPage, millimetre_, port_);
    if (!area.fill.isNone()) port_.shape(area);
  } else if (type == "TEXT" || type == "MTEXT" || type == "ATTRIB") {
    drawTexts(entity, toPage, look);
  } else if (type == "DIMENSION") {
    drawDimension(entity, toPage, look, depth);
  } else if (type == "INSERT" || type == "ARC_DIMENSION" || type == "ACAD_TABLE") {
    // The last two bring a block that is drawn already; drawBlock scales, turns and repeats just
    // an INSERT.
    drawBlock(entity, toPage, look, depth);
  } else if (type == "LEADER") {
    // A size of 0 makes drawArrow draw nothing.
    const double arrow = entity.whole(71, 1) == 1 ? dxf::arrowOf(entity, file_) : 0;
    drawLeader(entity.points(10), arrow, toPage, look);
  } else if (type == "MULTILEADER" || type == "MLEADER") {
    drawNote(entity, toPage, look, depth);
  } else if (type == "IMAGE" || type.ends_with("UNDERLAY")) {
    port_.lost(Loss::linkedFile);
  } else if (type != "ATTDEF" && type != "VIEWPORT") {
    // An ATTDEF is a pattern for attributes, and a VIEWPORT shows no objects of its own, so that
    // leaving them out is no loss.
    port_.lost(Loss::unknownObject);
  }
  if (!path.isEmpty()) stroke(std::move(path), lineOf(look, toPage));
}

void Reader::drawPolyline(const Entity& entity, std::span<const Entity> vertices,
                          const Matrix& toPage, const Look& look) {
  constexpr int closed = 1, net = 16, ofFaces = 64;
  Line line = lineOf(look, toPage);
  // Bodies and nets share the type with plain polylines and are told apart by flags. Their
  // vertices would give a senseless line if they were joined in order.
  if (entity.type == "POLYLINE" && (entity.whole(70) & ofFaces))
    return stroke(facesOf(vertices, toPage), line);
  if (entity.type == "POLYLINE" && (entity.whole(70) & net))
    return stroke(netOf(entity, vertices, toPage), line);
  const bool isClosed = entity.whole(70) & closed;
  const std::vector<Vertex> corners = cornersOf(entity, vertices);
  if (corners.empty()) return;
  Path path;
  dxf::appendPolyline(path, toPage, corners, isClosed);
  const double width = corners.front().startWidth;
  // The last corner of an open polyline begins no segment, so its widths don't count: 2, 2 and 0
  // are even when it is open, but not when it is closed.
  const bool isEven = std::all_of(
      corners.begin(), corners.end() - !isClosed,
      [&](const Vertex& corner) { return corner.startWidth == width && corner.endWidth == width; });
  if (isEven && width > 0) {
    // This width is in units of the file and grows with the drawing, unlike that of the look,
    // which is in units of the page already.
    line.pen.width = width * toPage.meanScale();
    line.pen.cap = geometry::Cap::flat;
    line.pen.join = geometry::Join::mitred;
  }
  if (isEven) return stroke(std::move(path), line);
  // No pen changes its width on the way, so the area is filled and the thin line keeps narrow ends
  // visible. The group holds the two together.
  port_.beginGroup({});
  stroke(std::move(path), line);
  fill(dxf::areaOfPolyline(toPage, corners, isClosed), look);
  port_.endGroup();
}

/// The arrow is at the first point.
void Reader::drawLeader(const std::vector<RealPoint>& points, double arrow, const Matrix& toPage,
                        const Look& look) {
  if (points.size() < 2) return;
  port_.beginGroup({});
  stroke(brokenLine(points, toPage), lineOf(look, toPage));
  drawArrow(points, arrow, toPage, look);
  port_.endGroup();
}

void Reader::drawArrow(const std::vector<RealPoint>& points, double size, const Matrix& toPage,
                       const Look& look) {
  const RealPoint way = points[1] - points[0];
  // Points that coincide give the arrow no direction, and the division below would fail.
  if (size <= 0 || length(way) == 0) return;
  // The arrow is as long as `size` and a third as wide. From (0, 0) towards the right with a size
  // of 6 its other corners are (6, 1) and (6, -1).
  const RealPoint along = way * (size / length(way)), across{-along.y / 6, along.x / 6};
  fill(
      brokenLine({points[0], points[0] + along + across, points[0] + along - across}, toPage, true),
      look);
}

/// A text or a block with leaders. Its codes mean what the part that they stand in makes of them.
void Reader::drawNote(const Entity& entity, const Matrix& toPage, const Look& look, int depth) {
  Entity note, leader, line;
  Entity* part = &note;
  std::vector<std::vector<RealPoint>> lines;
  port_.beginGroup({});
  // 302 begins a leader and 303 ends it; within one, 304 begins a line and 305 ends it. Outside a
  // leader 304 is the text of the note, so the part that is open has to be known. Beginning a
  // leader or line empties the old one. At 301 the contents are over.
  for (const Pair& pair : entity.pairs) {
    if (pair.code == 301) break;
    if (pair.code == 302) {
      *(part = &leader) = {};
    } else if (pair.code == 304 && part == &leader) {
      *(part = &line) = {};
    } else if (pair.code == 305) {
      part = &leader;
      lines.push_back(line.points(10));
    } else if (pair.code == 303) {
      part = &note;
      // Draws the lines once their leader is complete, as its landing may be told after them, and
      // empties the list for the next leader.
      for (std::vector<RealPoint>& points : std::exchange(lines, {})) {
        points.push_back(leader.point(10));
        // From a landing at (10, 5) with the direction (1, 0) and a length of 2 each line goes on
        // to (12, 5). The size of the arrow is that of code 140, which the note must have told by
        // then.
        points.push_back(leader.point(10) + leader.point(11) * leader.number(40));
        drawLeader(points, note.number(140), toPage, look);
      }
    } else {
      part->pairs.push_back(pair);
    }
  }
  if (note.has(304)) {
    Entity text{"MTEXT", {{1, note.text(304)}}};
    constexpr std::pair<int, int> asInTexts[] = {{12, 10}, {22, 20}, {13, 11}, {23, 21},
                                                 {41, 40}, {43, 41}, {171, 71}};
    // Under the codes of an MTEXT the numbers of the note can go through drawTexts like those of
    // any other text.
    for (const auto& [own, code] : asInTexts) text.pairs.push_back({code, {}, note.number(own)});
    // The highest byte tells what the others are.
    enum Kind : std::uint32_t { trueColour = 0xC2, numbered = 0xC3 };
    // Such numbers are negative when read as int, so that they are made unsigned before the shift.
    // 0xC2FF0000 is the true colour 0xFF0000; other kinds leave the colour of the note.
    const auto told = std::uint32_t(note.whole(90));
    Look own = look;
    if (told >> 24 == trueColour) own.colour = dxf::trueColourOf(int(told & 0xFFFFFF));
    if (told >> 24 == numbered) own.colour = dxf::colourOf(int(told & 255));
    drawTexts(text, toPage, own);
  } else if (note.has(341) && !drawBalloon(entity, note, toPage, look, depth)) {
    port_.lost(Loss::unknownObject);
  }
  port_.endGroup();
}

/// The block of a note, with the texts that the note has for it. False when there is none.
bool Reader::drawBalloon(const Entity& entity, const Entity& note, const Matrix& toPage,
                         const Look& look, int depth) {
  // The note names its block by handle, whereas blocks are filed by name, hence the search.
  const auto block = std::ranges::find_if(
      file_.blocks, [&](const auto& each) { return each.second.handle == note.text(341); });
  if (block == file_.blocks.end() || depth >= deepest) return false;
  // A copy, because the definitions of attributes in it are turned into attributes with the words
  // of this note.
  std::vector<Entity> entities = block->second.entities;
  std::string_view place;
  // A 330 names a definition, and the 302 behind it gives its words. A 302 that begins a leader
  // matches no definition unless the 330 before it happens to name one.
  for (const Pair& pair : entity.pairs) {
    if (pair.code == 330) place = pair.value;
    if (pair.code != 302) continue;
    for (Entity& each : entities) {
      if (each.type != "ATTDEF" || each.text(5) != place) continue;
      each.type = "ATTRIB";
      // Put in front, ahead of the words that the definition has itself.
      each.pairs.insert(each.pairs.begin(), {1, pair.value});
    }
  }
  // The order counts: the base point goes to zero first, so that scaling and turning happen around
  // it, and the place comes last.
  Matrix placed = Matrix::translation(-block->second.base.x, -block->second.base.y);
  placed = then(placed, Matrix::scaling(note.number(16, 1), note.number(26, 1)));
  // The note tells its angle in radians, but rotation takes degrees: π / 2 becomes 90.
  placed = then(placed, Matrix::rotation(note.number(46) / degree));
  placed = then(placed, Matrix::translation(note.number(15), note.number(25)));
  drawAll(entities, then(placed, toPage), look, depth + 1);
  return true;
}

void Reader::drawTexts(const Entity& entity, const Matrix& toPage, const Look& look) {
  for (Text& text : dxf::textsOf(entity, file_, look.colour, toPage)) {
    // Texts cost more than lines: one with 40 characters counts as 9 more.
    entities_ += 5 + long(text.characters.size() / 10);
    text.fill.opacity = look.opacity;
    port_.text(text);
  }
}

const std::vector<std::string_view>& Reader::layersIn(std::string_view name, int depth) {
  // The entry is made before its contents are looked at, so that a block that holds itself meets
  // its own empty list and the search ends.
  const auto [known, isNew] = layersOfBlocks_.try_emplace(name);
  // Deeper calls add entries while this reference is held, so the table has to leave its elements
  // where they are.
  std::vector<std::string_view>& layers = known->second;
  const auto block = file_.blocks.find(name);
  if (!isNew || block == file_.blocks.end() || depth >= deepest) return layers;
  std::vector<std::string_view> found;
  const auto add = [&](std::string_view layer) {
    const bool isKnown = std::ranges::any_of(
        found, [&](std::string_view each) { return equalsIgnoringCase(each, layer); });
    if (!isKnown && !equalsIgnoringCase(layer, "Defpoints")) found.push_back(layer);
  };
  for (const Entity& entity : block->second.entities) {
    // These have no layer to add: vertices go with their polyline, and the others aren't drawn.
    if (entity.type == "VERTEX" || entity.type == "SEQEND" || entity.type == "ATTDEF") continue;
    const std::string_view own = entity.has(8) ? entity.text(8) : "0";
    if (entity.type != "INSERT" || (own != "0" && isFrozen(own))) {
      add(own);
    } else {
      // Objects on layer 0 of the inner block come onto the layer of its insert. If that is
      // "Walls" and the block has objects on 0 and "Doors", this adds "Walls" and "Doors".
      for (const std::string_view inner : layersIn(entity.text(2), depth + 1))
        add(inner == "0" ? own : inner);
    }
  }
  return layers = std::move(found);
}

/// A group lies on one layer, so that a block with objects on several becomes one on each.
void Reader::drawInsert(const Entity& entity, const Matrix& toPage, const Look& look) {
  const std::vector<std::string_view>& layers = layersIn(entity.text(2), 0);
  // Then the block is drawn once, as a whole, on the layer that drawAll has entered. drawnLayer_
  // stays empty, and drawAll leaves out what lies on other, hidden layers.
  if (layers.empty() || layers.size() > mostLayersOfBlock || look.isFrozen)
    return drawOne(entity, {}, toPage, look, 0);
  // One pass over the whole block for each layer, in which drawAll skips the objects of the
  // others.
  for (const std::string_view layer : layers) {
    const std::string_view name = layer == "0" ? look.layer : layer;
    // Its own layer may be among them under its name, too.
    if (layer != "0" && equalsIgnoringCase(layer, look.layer) &&
        std::ranges::count(layers, "0") > 0)
      continue;
    enterLayer(name);
    drawnLayer_ = name;
    drawOne(entity, {}, toPage, look, 0);
    // Has to be empty again before the next entity, which may be one that isn't sorted by layers.
    drawnLayer_.reset();
  }
}

void Reader::drawBlock(const Entity& entity, const Matrix& toPage, const Look& look, int depth) {
  const auto block = file_.blocks.find(entity.text(2));
  if (block == file_.blocks.end()) return port_.lost(Loss::unknownObject);
  if (block->second.isLinked && block->second.entities.empty()) return port_.lost(Loss::linkedFile);
  if (depth >= deepest) return;
  const bool isInserted = entity.type == "INSERT";
  // The limits keep the product within an int, at most a million copies, and make numbers of 0 or
  // less one copy.
  const int columns = isInserted ? std::clamp(entity.whole(70, 1), 1, 1000) : 1;
  const int rows = isInserted ? std::clamp(entity.whole(71, 1), 1, 1000) : 1;
  Group group;
  // Blocks that programs make for themselves have such names.
  if (!block->first.starts_with('*')) group.name = dxf::utf8(block->first);
  const auto clip = file_.clips.find(entity.text(5));
  // Each copy counts, even of an empty block, so that nested grids reach the limit on entities.
  for (int i = 0; i < columns * rows && ++entities_ <= mostEntities; ++i) {
    Matrix placed;
    // Base point to zero, scaling, place in the grid, turning, then the place of the insert. The
    // distances of the grid are turned along but not scaled. With 3 columns, copy 4 lies in the
    // second column and second row: distances of 10 and 20 put it at (10, 20), and a turn of 90
    // degrees at (-20, 10).
    if (isInserted) {
      placed = Matrix::translation(-block->second.base.x, -block->second.base.y);
      placed = then(placed, Matrix::scaling(entity.number(41, 1), entity.number(42, 1)));
      placed = then(placed, Matrix::translation(i % columns * entity.number(44),
                                                i / columns * entity.number(45)));
      placed = then(placed, Matrix::rotation(entity.number(50)));
    }
    // The block of a dimension is drawn in the coordinates of the drawing already, and code 10 is
    // a point of its line there, not a place to put it.
    if (!entity.type.ends_with("DIMENSION"))
      placed = then(placed, Matrix::translation(entity.number(10), entity.number(20)));
    // Made anew for each copy, because the clip moves with it.
    if (isInserted && clip != file_.clips.end())
      group.clip = clipOf(clip->second, then(placed, toPage));
    port_.beginGroup(group);
    drawAll(block->second.entities, then(placed, toPage), look, depth + 1);
    port_.endGroup();
  }
}

void Reader::drawDimension(const Entity& entity, const Matrix& toPage, const Look& look,
                           int depth) {
  Group group;
  // Without a measure it is still drawn, but as a plain group.
  group.dimension = dxf::measureOf(entity, file_, toPage);
  if (!group.dimension) port_.lost(Loss::dimensions);
  port_.beginGroup(group);
  // The block holds the dimension as it was last drawn. Where there is none it is put together
  // from its points.
  if (file_.blocks.contains(entity.text(2))) {
    drawBlock(entity, toPage, look, depth);
  } else {
    dxf::PlainDimension plain = dxf::plainOf(entity, file_);
    plain.text.pairs.push_back({1, plain.words});
    for (const auto& [from, to] : plain.extensions)
      stroke(brokenLine({from, to}, toPage), lineOf(look, toPage));
    if (plain.tick > 0) {
      const RealPoint start = plain.line.front().place, end = plain.line.back().place;
      // The lower limit avoids a division by zero when both ends coincide.
      const RealPoint along = (end - start) * (plain.tick / std::max(length(end - start), 1e-9));
      // Turns the direction by 45 degrees. On a level line with a tick of 2, `along` is (2, 0) and
      // the stroke reaches from 2 left and below the end to 2 right and above it.
      const RealPoint askew{along.x - along.y, along.x + along.y};
      for (const RealPoint place : {start, end})
        stroke(brokenLine({place - askew, place + askew}, toPage), lineOf(look, toPage));
    }
    Path line;
    dxf::appendPolyline(line, toPage, plain.line, false);
    stroke(std::move(line), lineOf(look, toPage));
    for (const auto& [tip, tail] : plain.arrows) drawArrow({tip, tail}, plain.arrow, toPage, look);
    drawTexts(plain.text, toPage, look);
  }
  port_.endGroup();
}

/// The room that the drawing takes, in our units. Maps lie far from their zero point, so that it is
/// looked at from very far when it does not fit otherwise.
std::optional<geometry::Box> roomOf(const dxf::File& file) {
  // Tries 1e-2, 1e-5, 1e-8 and at last 1e-11, which is taken however large the box is. A drawing
  // that reaches to 5e12 gives 5e10 at first, beyond the limit, and 5e7 at the second try. Smaller
  // scales make the box coarser because points are rounded, so the largest that fits is used.
  for (double small = 1e-2;; small *= 1e-3) {
    Measure measure;
    if (!Reader(file, measure).draw(Matrix::scaling(unitOf(file) * small, unitOf(file) * small)))
      return std::nullopt;
    // Nothing to see gets a sheet of 210 by 297 millimetres, so that the page has a size.
    if (measure.box.isEmpty())
      return geometry::Box(0, 0, 210 * unitsPerMillimetre, 297 * unitsPerMillimetre);
    const geometry::Box& box = measure.box;
    if (small < 1e-9 || std::max({-box.left, -box.bottom, box.right, box.top}) < 2e9) {
      return geometry::Box(box.left / small, box.bottom / small, box.right / small,
                           box.top / small);
    }
  }
}

}  // namespace

// A `worldScale` above 0 is that of the drawing this one goes into: 100 stands for 1:100.
// Otherwise a sheet is made to fit. Both failures are found before the port is called for the
// first time, so it then holds no half-drawn page.
Result readDxf(std::string_view bytes, Port& port, double worldScale) {
  const dxf::File file = dxf::File::read(bytes);
  if (!file.isWhole) return Result::failure(texts::importDamaged);
  const std::optional<geometry::Box> room = roomOf(file);
  if (!room) return Result::failure(texts::importTooMany);
  const RealPoint middle{(room->left + room->right) / 2, (room->bottom + room->top) / 2};
  const RealPoint size{room->right - room->left, room->top - room->bottom};
  const double side = std::max(size.x, size.y);
  double scale = worldScale > 0 ? 1 / worldScale : 1;
  // Without a given scale, a plan 90,000 millimetres wide goes to 9,000 and then 900, below the
  // limit of 2,000; the page is told a scale of 100. The loss is reported once for each step.
  while (side * scale > (worldScale > 0 ? largestSide : largestSheet)) {
    scale /= 10;
    // A new drawing takes the scale that it needs; one that is there has its own.
    if (worldScale > 0) port.lost(Loss::scale);
  }

  // A fiftieth of the longer side and one millimetre: 3 for a drawing of 100. The fixed part gives
  // even a single point a page.
  const double margin = side * scale / 50 + unitsPerMillimetre;
  const RealPoint corner = size * (scale / 2) + RealPoint{margin, margin};
  // The page lies around (0, 0), where the matrix below puts the middle of the drawing.
  Page page{Rect::between(rounded(corner * -1), rounded(corner)), {}, 1 / scale};
  // Where the zero point of the file comes to lie, so that rulers can count from it.
  const RealPoint zero = middle * -scale;
  if (std::max(std::abs(zero.x), std::abs(zero.y)) < farthestZero) {
    page.zero = rounded(zero);
  } else {
    port.lost(Loss::zeroPoint);
  }
  port.beginPage(page);
  const double unit = unitOf(file) * scale;
  // `middle` is in our units already and needs just the scale, whereas coordinates of the file
  // need `unit`, which holds both factors.
  Reader(file, port).draw({unit, 0, -middle.x * scale, 0, unit, -middle.y * scale});
  port.endPage();
  return {};
}

// Tells which code page the texts need, or 0 for no conversion. The start may be cut off anywhere,
// so isWhole isn't asked here as it is in readDxf.
int codePageOfDxf(std::string_view start) {
  const dxf::File file = dxf::File::read(start);
  const std::string name = toUpper(entryOf(file.variables, "$DWGCODEPAGE").text(3));
  // From this version on all files are written in UTF-8.
  const bool isOld = entryOf(file.variables, "$ACADVER").text(1) < "AC1021";
  // Versions compare as text: "AC1015" is older, "AC1032" is not.
  if (!isOld || !name.starts_with("ANSI_") || start.starts_with(dxf::binaryStart)) return 0;
  // The western characters are read without help.
  const int codePage = std::atoi(name.substr(5, 4).c_str());
  return codePage == 1252 ? 0 : codePage;
}

}  // namespace foreign

/*
 * Builds two documents whose objects stand in a grid of cells around the origin. looks and
 * contents pass a function to drawing, which opens one edit, wraps its draft in a Sheet and
 * returns the finished document. The functions that add objects share that Sheet and its running
 * cell number, so the order of calls decides where an object lands. Shapes are made around the
 * origin, get their fill, pen and details as nodes, and are moved to their cell last.
 */
#include "platform/display/Samples.h"
#include "harness/Unlogged.h"

#include <cmath>
#include <numbers>

#include "document/DocumentData.h"
#include "fills/Arrowhead.h"
#include "fills/Lens.h"
#include "fills/Library.h"
#include "fills/TextureCatalogue.h"
#include "platform/raster/Samples.h"
#include "text/Layout.h"

using colour::Colour;
using document::Details;
using document::Node;
using document::NodeId;
using fills::Fill;
using fills::FillPtr;
using fills::Outline;
using fills::OutlinePtr;
using geometry::Path;

namespace samples {
namespace {

constexpr int mm = unitsPerMillimetre;
// Objects stand in cells, row by row from the top left.
constexpr int cell = 20 * mm;
// With rows, this also places the grid: the origin lies between columns 3 and 4, in the middle of
// row 2.
constexpr int columns = 8;
constexpr int rows = 5;
// Of an object in its cell, from the cell's middle.
constexpr int half = 8 * mm;

const Colour red = Colour::rgb(200, 40, 40);
const Colour blue = Colour::rgb(30, 70, 180);
const Colour yellow = Colour::rgb(250, 210, 60);

// x and y are half the width and half the height, so box() takes 16 by 16 mm of a cell of 20 mm.
Path box(int x = half, int y = half) {
  Path path;
  path.moveTo({-x, -y});
  path.lineTo({x, -y});
  path.lineTo({x, y});
  path.lineTo({-x, y});
  path.close();
  return path;
}

// Ten corners, 36 degrees apart and starting at the top. The even ones are the tips at full
// radius, the odd ones the notches at radius / 2.5.
Path star() {
  Path path;
  for (int i = 0; i < 10; ++i) {
    const double angle = std::numbers::pi * (0.5 + i / 5.0);
    const RealPoint p =
        RealPoint{std::cos(angle), std::sin(angle)} * (i % 2 == 0 ? half : half / 2.5);
    i == 0 ? path.moveTo(rounded(p)) : path.lineTo(rounded(p));
  }
  path.close();
  return path;
}

/// Two circles: the smaller one is a hole.
Path ring() {
  Path path;
  // Both circles run in the same direction. The inner one is thus a hole by the even-odd rule, but
  // would be filled by the non-zero rule.
  for (const int r : {half, half / 2}) {
    // Handles of 0.5523 times the radius let a cubic curve follow a quarter of a circle closely.
    const int c = int(r * 0.5523);
    path.moveTo({r, 0});
    path.curveTo({r, c}, {c, r}, {0, r});
    path.curveTo({-c, r}, {-r, c}, {-r, 0});
    path.curveTo({-r, -c}, {-c, -r}, {0, -r});
    path.curveTo({c, -r}, {r, -c}, {r, 0});
    path.close();
  }
  return path;
}

// The handles lie 16 mm above and below the middle, outside the cell, but the curve stays between
// the heights of its two ends, 4 mm either way. It is left open.
Path wave() {
  Path path;
  path.moveTo({-half, -half / 2});
  path.curveTo({-half / 2, half * 2}, {half / 2, -half * 2}, {half, half / 2});
  return path;
}

// Open, with two ends and one join of about 56 degrees, so that caps and joins both show.
Path corner() {
  Path path;
  path.moveTo({-half, -half / 2});
  path.lineTo({half / 2, half / 2});
  path.lineTo({half / 2, -half / 2});
  return path;
}

// A path whose bounds have no height.
Path level() {
  Path path;
  path.moveTo({-half, 0});
  path.lineTo({half, 0});
  return path;
}

FillPtr plain(const Colour& colour) {
  return std::make_shared<const Fill>(colour);
}
// The width is cut, not rounded, to whole document units.
OutlinePtr pen(double millimetres, const Colour& colour = Colour::black()) {
  return std::make_shared<const Outline>(int(millimetres * mm), colour);
}

// Takes the content by value, so callers can go on changing their own copy for the next object.
// The result converts to FillPtr where a const fill is wanted.
template <class Content>
std::shared_ptr<Fill> filled(Content content) {
  auto fill = std::make_shared<Fill>();
  fill->content = std::move(content);
  return fill;
}

Node object(Path path, FillPtr fill, OutlinePtr outline = nullptr) {
  Node node;
  node.pathType = document::PathType::curve;
  node.path = std::make_shared<const Path>(std::move(path));
  node.fill = std::move(fill);
  node.outline = std::move(outline);
  return node;
}

// Changes a copy of the details, or new ones if the node has none. Nodes that share the old
// details are not affected, and changes add up: a second call keeps what the first one set.
Node with(Node node, const std::function<void(Details&)>& change) {
  auto details =
      node.details ? std::make_shared<Details>(*node.details) : std::make_shared<Details>();
  change(*details);
  node.details = std::move(details);
  return node;
}

Node transparent(Node node, const fills::Transparency& transparency) {
  return with(std::move(node), [&](Details& details) {
    details.transparency = std::make_shared<const fills::Transparency>(transparency);
  });
}

Node lens(Node node, const fills::Lens& lens) {
  return with(std::move(node),
              [&](Details& details) { details.lens = std::make_shared<const fills::Lens>(lens); });
}

// Has no path of its own; its members are added below it with addInto.
Node group() {
  Node node;
  node.treeNodeType = document::TreeNodeType::group;
  return node;
}

/// Puts objects one after the other into the cells of a page.
class Sheet {
 public:
  // Keeps a reference to the draft, so a Sheet must not outlive the edit that it draws in.
  explicit Sheet(document::Draft& draft)
      : draft_(draft), layer_(draft.version().data().activeLayer) {}

  // Cells are numbered row by row: row 2, column 1 is 2 * 8 + 1 = 17. Nothing checks whether a
  // cell is taken, so jumping back puts objects over earlier ones.
  void skipTo(int row, int column = 0) { next_ = row * columns + column; }

  /// In the next cell, moved by parts of it.
  NodeId add(Node node) {
    const NodeId id = addHere(std::move(node));
    ++next_;
    return id;
  }
  /// In the next cell too, but others follow there.
  NodeId addHere(Node node, Point shift = {}) {
    return draft_.add(moved(std::move(node), shift), document::Spot::frontOf(layer_));
  }
  // The child is moved to the current cell as well. Its parent must therefore come from addHere:
  // after add, next_ would already stand at the following cell and the child would land there.
  void addInto(NodeId parent, Node node, Point shift = {}) {
    draft_.add(moved(std::move(node), shift), document::Spot::frontOf(parent));
  }

 private:
  Node moved(Node node, Point shift) const {
    // For cell 17 this is (1 - 4 + 0.5) * 20 = -50 mm, and y is (2.5 - 0.5 - 2) * 20 = 0. The
    // division next_ / columns has to stay one of whole numbers, as it gives the row; y falls as
    // rows go down.
    const double x = (next_ % columns - columns / 2.0 + 0.5) * cell + shift.x;
    const double y = (rows / 2.0 - 0.5 - next_ / columns) * cell + shift.y;
    // The node's own transformation comes first, so a turned or scaled object turns around its own
    // middle and not around the origin.
    node.transformation = then(node.transformation, Matrix::translation(x, y));
    return node;
  }

  document::Draft& draft_;
  NodeId layer_;
  int next_ = 0;
};

// The Sheet lives only while the edit runs, so draw must not keep a reference to it.
std::unique_ptr<ZAdadTransDoc> drawing(const std::function<void(Sheet&)>& draw) {
  auto document = std::make_unique<ZAdadTransDoc>();
  const Result result = Unlogged::edit(*document, [&](document::Draft& draft) {
    Sheet sheet(draft);
    draw(sheet);
    return Result();
  });
  // Nobody gets a document whose edit has failed.
  if (!result) std::abort();
  return document;
}

fills::Fountain fountain(fills::FountainType type) {
  fills::Fountain fountain;
  fountain.type = type;
  fountain.angle = 30 * angleUnitsPerDegree;
  fountain.stops = {{blue, 0}, {yellow, 60}, {red, 100}};
  fountain.blend = fills::FountainBlend::stops;
  return fountain;
}

// Takes exactly sixteen cells, the first two rows, so that addOutlines begins with row 2. One
// object more or less here moves all outlines.
void addFills(Sheet& sheet) {
  sheet.add(object(ring(), plain(blue)));
  for (const int type : {1, 2, 3, 4}) {
    // Odd types get a box, even ones a star.
    sheet.add(object(type % 2 ? box() : star(), filled(fountain(fills::FountainType(type)))));
  }
  fills::Fountain bands = fountain(fills::FountainType::linear);
  bands.steps = 5;
  bands.edgePad = 10;
  sheet.add(object(box(), filled(bands)));
  // Without an inside.
  sheet.add(object(wave(), plain(yellow), pen(0.5)));
  Node hiddenPen = object(star(), plain(yellow));
  // Twice the width would lie half inside the star; behind the opaque yellow only the outer part
  // of the pen is seen.
  Outline behind(2 * mm, red);
  behind.behindFill = true;
  hiddenPen.outline = std::make_shared<const Outline>(behind);
  sheet.add(std::move(hiddenPen));

  fills::Tiling tiling{.width = 4 * mm, .height = 4 * mm, .shift = 50};
  fills::Library library;
  fills::DotPattern dots;
  dots.dots = library.dotPatterns().at(3);
  dots.foreground = blue;
  dots.background = yellow;
  dots.tiling = tiling;
  sheet.add(object(box(), filled(dots)));
  fills::ImagePattern images;
  images.image = raster::test::gradient(24, 24);
  images.tiling = tiling;
  // Changes the pattern's own copy; the drawing pattern below still gets the unmirrored tiling.
  images.tiling.mirrored = true;
  sheet.add(object(ring(), filled(images)));
  fills::DrawingPattern drawings;
  // The box is given as left, top, right, bottom with y upwards: one whole cell around the star.
  drawings.drawing =
      std::make_shared<const fills::DrawingPattern::Drawing>(fills::DrawingPattern::Drawing{
          {-cell / 2, cell / 2, cell / 2, -cell / 2}, {{star(), plain(red), pen(1)}}});
  drawings.tiling = tiling;
  sheet.add(object(box(), filled(drawings)));
  // A copy, so the catalogue keeps its tiling. It needs at least one entry, since front() of an
  // empty container is undefined.
  fills::Texture texture = fills::textureCatalogue().front();
  texture.tiling = {.width = 16 * mm, .height = 16 * mm};
  sheet.add(object(star(), filled(texture)));
  fills::Hatch hatch;
  hatch.background = yellow;
  // A new Hatch already has its first line, so this element can be written without adding one.
  hatch.lines[0].pen = Outline(mm / 3);
  hatch.lines[0].spacing = 2 * mm;
  sheet.add(object(ring(), filled(hatch), pen(0.35)));
  // The fill above holds its own copy. From here the hatch has no background and gets a second set
  // of lines.
  hatch.background = {};
  // push_back copes with an element of its own vector, even when it has to allocate anew.
  hatch.lines.push_back(hatch.lines[0]);
  hatch.lines[1].angle = -45 * angleUnitsPerDegree;
  sheet.add(object(box(), filled(hatch)));
  sheet.add(object(box(), filled(fills::PrinterTexture{999, 0, {}})));
  Node turned = object(box(half, half / 2), filled(dots));
  turned.transformation = Matrix::rotation(30);
  sheet.add(std::move(turned));
}

void addOutlines(Sheet& sheet) {
  // Each outline starts blue and 1 mm wide, and the callback changes what its sample is to show.
  // The objects have no fill, so nothing hides the inner half of a pen.
  const auto add = [&](Path path, const std::function<void(Outline&)>& change) {
    Outline outline(mm, blue);
    change(outline);
    sheet.add(object(std::move(path), nullptr, std::make_shared<const Outline>(outline)));
  };
  add(star(), [](Outline& o) { o.width = Outline::hairline; });
  add(star(), [](Outline& o) { o.width = 2 * mm; });
  add(corner(), [](Outline& o) {
    o.width = 3 * mm;
    o.cap = geometry::Cap::round;
    o.join = geometry::Join::round;
  });
  add(corner(), [](Outline& o) {
    o.width = 3 * mm;
    o.cap = geometry::Cap::square;
    o.join = geometry::Join::bevelled;
  });
  add(wave(), [](Outline& o) {
    o.kind = fills::OutlineKind::dashed;
    o.dashes = {3, 2, 1, 2};
  });
  add(ring(), [](Outline& o) {
    o.kind = fills::OutlineKind::dashed;
    o.dashes = {1, 2};
    o.cap = geometry::Cap::round;
  });
  add(wave(), [](Outline& o) {
    o.width = 3 * mm;
    o.nibStretch = 20;
    o.nibAngle = 45 * angleUnitsPerDegree;
  });
  add(level(), [](Outline& o) { o.width = Outline::hairline; });

  fills::Library library;
  add(wave(), [&](Outline& o) {
    o.width = mm / 2;
    o.startArrow = library.arrowhead(1);
    o.endArrow = library.arrowhead(3);
  });
  add(star(), [&](Outline& o) {
    o.width = 2 * mm;
    library.enhancedStyles().front().applyTo(o);
  });
  // A ring pressed to 0.4 of its height, drawn twice: first with a pen that ignores the object's
  // scaling, then with one that follows it.
  Node squeezed = object(ring(), nullptr);
  squeezed.transformation = Matrix::scaling(1, 0.4);
  Outline outline(2 * mm, red);
  squeezed.outline = std::make_shared<const Outline>(outline);
  sheet.add(squeezed);
  outline.scalesWithObject = true;
  // Needs a new Outline, since the node already added shares the first one. The node itself was
  // passed by value and can be used again.
  squeezed.outline = std::make_shared<const Outline>(outline);
  sheet.add(squeezed);
}

// The cropped image has a ring as its path, with a pen, and is turned by 20 degrees; the other has
// no path at all. Both show the same image in a box of 16 mm.
Node image(bool isCropped) {
  Node node = isCropped ? object(ring(), nullptr, pen(0.5)) : Node();
  node.pathType = document::PathType::bitmap;
  node.transformation = Matrix::rotation(isCropped ? 20 : 0);
  return with(std::move(node), [](Details& details) {
    details.image = raster::test::gradient(40, 40);
    details.imageBox = {-half, half, half, -half};
  });
}

text::CharacterFormat letters(double points) {
  text::CharacterFormat format;
  // All types of the format get the same family and size, so the look doesn't depend on which of
  // them a letter uses.
  for (text::Type& type : format.types) {
    type.family = "DejaVu Sans";
    type.size = text::fromPoints(points);
  }
  return format;
}

Node textObject(std::shared_ptr<const text::Story> story, const text::Frame& frame, FillPtr fill,
                OutlinePtr outline = nullptr) {
  Node node;
  node.pathType = frame.kind == text::Frame::Kind::box ? document::PathType::paragraphText
                                                       : document::PathType::artisticText;
  node.fill = std::move(fill);
  node.outline = std::move(outline);
  // Story and layout belong together: the layout is made from this very story and frame, so a node
  // given another story needs a new layout too.
  return with(std::move(node), [&](Details& details) {
    details.story = story;
    details.layout = text::Layout::of(story, {frame});
  });
}

void addTexts(Sheet& sheet) {
  const text::CharacterFormat large = letters(36);
  sheet.addHere(textObject(text::Story::of("Rad", large), {},
                           filled(fountain(fills::FountainType::linear)), pen(0.2)),
                {-half, -half / 2});
  // Leaves two columns free, because a word of 36 points is wider than one cell.
  sheet.skipTo(0, 3);
  text::CharacterFormat underlined = letters(9);
  for (text::Type& type : underlined.types) type.underline = text::LineKind::thin;
  underlined.fill = plain(red);
  auto story =
      text::Story::of("Bearings run on balls. Oil them well, and they run for years.", letters(9));
  // The range counts from zero and leaves out its end: "Bearings " takes 0 to 8, so "run" is 9 to
  // 11. The text stays the same and only its format changes. replace hands back the new story in
  // its result, which has to be assigned.
  story = story->replace({9, 12}, "run", std::make_shared<const text::CharacterFormat>(underlined))
              .story;
  text::Frame frame;
  frame.kind = text::Frame::Kind::box;
  // From 8 mm left of the middle of column 3, the frame ends 26 mm right of it, inside column 4.
  // The next free column is therefore 5.
  frame.width = 34 * mm;
  frame.height = 16 * mm;
  sheet.addHere(textObject(story, frame, plain(Colour::black())), {-half, half});
  sheet.skipTo(0, 5);
}

// Eight samples fill row 1, and the group takes the first cell of row 2. Each has a blue bar
// beneath it, without which transparency and merging would have nothing to show.
void addTransparencies(Sheet& sheet) {
  const auto under = [&] { sheet.addHere(object(box(half, half / 3), plain(blue))); };
  const auto add = [&](Node node, const fills::Transparency& transparency) {
    under();
    sheet.add(transparent(std::move(node), transparency));
  };
  const Node disc = object(star(), plain(yellow), pen(1.5, red));
  fills::Fountain greys;
  add(disc, {});
  add(disc, {.part = fills::Transparency::Part::fill});
  add(disc, {.levels = filled(greys)});
  // The levels above were filled from a copy of greys, so they stay as they were.
  greys.type = fills::FountainType::radial;
  add(disc, {.levels = filled(greys), .part = fills::Transparency::Part::outline});
  // With start at 0, these samples differ by their merge mode alone.
  for (const fills::MergeMode mode : {fills::MergeMode::multiply, fills::MergeMode::screen,
                                      fills::MergeMode::difference, fills::MergeMode::luminosity}) {
    add(disc, {.start = 0, .mergeMode = mode});
  }

  // As one: the squares don't show through each other.
  under();
  const NodeId together = sheet.addHere(transparent(group(), {.start = 30}));
  // The squares reach 4 mm from their middles, which lie about 5.3 mm apart both ways, so they do
  // overlap.
  sheet.addInto(together, object(box(half / 2, half / 2), plain(red)), {-half / 3, half / 3});
  sheet.addInto(together, object(box(half / 2, half / 2), plain(yellow)), {half / 3, -half / 3});
  sheet.skipTo(2, 1);
}

// Both contents are children of the ring and stick out beyond it, so that the clipping shows.
void addClipped(Sheet& sheet) {
  const NodeId frame = sheet.addHere(object(ring(), plain(yellow), pen(0.5)));
  sheet.addInto(frame, object(box(half, half / 3), plain(blue)), {half / 2, half / 2});
  sheet.addInto(frame, object(star(), plain(red)), {-half / 2, -half / 2});
  sheet.skipTo(2, 2);
}

void addLenses(Sheet& sheet) {
  sheet.skipTo(3);
  // A lens shows what lies beneath it, so each cell first gets a graded bar and a line across.
  const auto add = [&](const fills::Lens& what) {
    sheet.addHere(object(box(half, half / 3), filled(fountain(fills::FountainType::linear))));
    sheet.addHere(object(level(), nullptr, pen(1)), {0, half * 2 / 3});
    sheet.add(lens(object(ring(), nullptr, pen(0.2)), what));
  };
  // Relies on the kinds being numbered from 0 without gaps and on mapColours being the last; a
  // kind added after it would not be drawn.
  for (int kind = 0; kind <= int(fills::LensKind::mapColours); ++kind) {
    fills::Lens what{.kind = fills::LensKind(kind), .first = red, .second = yellow};
    if (what.kind == fills::LensKind::magnify) what.rate = 2;
    if (what.kind == fills::LensKind::fishEye) what.rate = 100;
    add(what);
  }
  add({.kind = fills::LensKind::invert, .changesPage = false});
  // Shows the first lens of the row above.
  const Point first{-columns * cell / 2 + cell / 2, -cell};
  add({.kind = fills::LensKind::magnify, .rate = 0.5, .viewPoint = first});
}

}  // namespace

// Fills take rows 0 and 1, outlines row 2 and the first four cells of row 3.
std::unique_ptr<ZAdadTransDoc> looks() {
  return drawing([](Sheet& sheet) {
    addFills(sheet);
    addOutlines(sheet);
  });
}

// addTexts leaves the sheet at column 5, where the two images follow. skipTo(1) then passes over
// the last cell of row 0, so the transparencies start a row of their own.
std::unique_ptr<ZAdadTransDoc> contents() {
  return drawing([](Sheet& sheet) {
    addTexts(sheet);
    sheet.add(image(false));
    sheet.add(image(true));
    sheet.skipTo(1);
    addTransparencies(sheet);
    addClipped(sheet);
    addLenses(sheet);
  });
}

}  // namespace samples

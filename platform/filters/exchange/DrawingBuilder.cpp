/*
 * Collects pages, layers, groups, shapes, pictures and texts, told one after the other, in a flat
 * list of items that name their parent by its index, and makes a drawing of them in finish(). Open
 * groups lie on a stack whose innermost one takes what is added. Text waits in `line` until
 * something comes that doesn't go on with it, so the other calls finish it first; otherwise it
 * would land in the wrong group, layer or page. Free texts outside groups are set in the end, on
 * several threads. Curved texts and dimensions are tied after that, because they need placed
 * objects.
 */
#include "filters/exchange/DrawingBuilder.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <mutex>

#include "base/Strings.h"
#include "base/Text.h"
#include "base/Threads.h"
#include "display/Play.h"
#include "document/NumberedProperties.h"
#include "document/PageTree.h"
#include "document/TextShapes.h"
#include "fills/NoteArrows.h"
#include "filters/exchange/Dimensions.h"
#include "filters/exchange/DrawnItems.h"
#include "filters/exchange/Flows.h"
#include "filters/exchange/Looks.h"
#include "filters/exchange/Overlaps.h"
#include "filters/exchange/Texts.h"
#include "filters/foreign/Mapping.h"
#include "filters/foreign/Stripes.h"
#include "geometry/Areas.h"
#include "geometry/Bounds.h"
#include "geometry/Shapes.h"
#include "geometry/Subpaths.h"
#include "names/texts/drawing.h"

namespace filters {
namespace {

using document::Details;
using document::Node;
using document::PathType;
using document::TreeNodeType;
using fills::Transparency;
using geometry::Path;
using NodePtr = document::Shared<Node>;

// In the object's own coordinates, with a corner at the origin. picture() gives the same box to
// the image, so that it fills its frame.
std::shared_ptr<const Path> boxPath(std::int32_t width, std::int32_t height) {
  return std::make_shared<Path>(geometry::rectangle({0, height, width, 0}));
}

bool fillsOverlaps(const Path& path, geometry::FillRule rule) {
  return rule == geometry::FillRule::nonZero && dependsOnFillRule(path);
}

// Closes the subpaths first, as filling does anyway. The result looks the same by either rule,
// which lets shape() go on with evenOdd.
std::shared_ptr<const Path> withoutOverlaps(const Path& path) {
  return std::make_shared<Path>(
      geometry::cleaned(geometry::allClosed(path), geometry::FillRule::nonZero));
}

// Tells whether the transparency must follow the gradient. The opacity of the paint as a whole
// doesn't count here.
bool fades(const foreign::Paint& paint) {
  return paint.gradient &&
         std::ranges::any_of(paint.gradient->stops,
                             [](const foreign::Stop& stop) { return stop.opacity < 1; });
}

/// Of one colour, wherever it lies.
bool isPlain(const foreign::Paint& paint) {
  return !paint.gradient && paint.hatch.empty();
}

/// Without letters that stand above or below others.
bool isPlainLine(const text::Story& story) {
  return story.paragraphCount() == 1 &&
         std::ranges::all_of(story.paragraph(0).runs,
                             [](const text::Run& run) { return run.format->verticalShift == 0; });
}

}  // namespace

// What is kept between the calls. Since parents are indexes into `items`, an item in the middle is
// never erased: it loses its node and keeps its place. Only the tail of the list is cut off.
struct DrawingBuilder::Parts : DrawnItems {
  struct Group {
    std::size_t item = 0;       ///< which holds what is drawn
    std::size_t container = 0;  ///< which cuts it out; the same without a clip
    foreign::Group look;
    // Direct ones only, counted by add(). A group that ends empty takes itself off the count of
    // its parent again.
    std::size_t children = 0;
    /// Of the paths in it, and with their lines.
    Rect box = {};
    Rect painted = {};
  };
  struct CurvedText {
    NodePtr text;
    NodePtr curve;
    FITTEXTDATA fit;
  };

  // Appends a node to the innermost open group. The reference stays good when `items` grows, since
  // the node has memory of its own; a reference to the item would not.
  Node& add(TreeNodeType type, PathType kind) {
    Item item;
    item.node = document::makeShared<Node>();
    item.node->treeNodeType = type;
    item.node->pathType = kind;
    item.page = pages.empty() ? 0 : pages.size() - 1;
    item.layer = layer;
    if (!groups.empty()) {
      item.parent = static_cast<std::ptrdiff_t>(groups.back().item);
      ++groups.back().children;
    }
    items.push_back(std::move(item));
    return *items.back().node;
  }

  /// An object on the page; `box` is the room that it takes there.
  Node& addObject(PathType kind, const Rect& box, double reach = 0) {
    // Only the innermost group grows here; it hands its box on to its parent when it ends. An
    // empty box, as of a text not yet set, changes nothing.
    if (!groups.empty() && !box.isEmpty()) {
      groups.back().box.include(box);
      groups.back().painted.include(box.grown(reach));
    }
    return add(TreeNodeType::object, kind);
  }

  static Details& details(Node& node) {
    // Nobody but this builder has the node yet.
    if (!node.details) node.details = std::make_shared<Details>();
    // Casting the const away is allowed only because the details were made here as a changeable
    // object.
    return const_cast<Details&>(*node.details);
  }

  void finishText();
  /// Dresses the node of a text.
  static void dress(Node& node, const std::vector<foreign::Text>& runs, const SetText& set);
  /// Those that nobody has had to know the room of.
  void setWaitingTexts();
  /// Letters that are turned one by one, or are clearer than others, become texts of their own, in
  /// a group.
  void setApart(const std::vector<foreign::Text>& runs);

  /// Makes a dimension of a group that another program has drawn for one; false where it can't be
  /// measured here.
  bool endDimension(const Group& group);

  /// Where things are put.
  std::size_t layer = 0;
  // The innermost is the last. While it is empty nobody asks for the box of an object, which lets
  // shape() and finishText() leave it out.
  std::vector<Group> groups;

  /// A line of text that may go on.
  std::vector<foreign::Text> line;
  struct WaitingText {
    NodePtr node;
    std::vector<foreign::Text> runs;
  };
  // Their nodes are among the items already, so that they keep their place between the other
  // objects; only the content comes later.
  std::vector<WaitingText> waitingTexts;
  std::vector<CurvedText> curvedTexts;
  // Their lines are provisional until finish() ties them.
  std::vector<NodePtr> dimensions;
  std::map<std::string, std::string> replacedFonts;

  /// Each with the page on which it begins.
  std::vector<std::pair<std::size_t, foreign::Flow>> flows;

  /// The look of the last objects, which most others share.
  fills::FillPtr lastFill;
  // What `lastFill` was made from, to compare the next paint with; the two must change together.
  foreign::Paint lastPaint;
  fills::OutlinePtr lastOutline;
  foreign::Line lastLine;
};

DrawingBuilder::DrawingBuilder(KeptLook look) : parts_(std::make_unique<Parts>()), look_(look) {}
DrawingBuilder::~DrawingBuilder() = default;

void DrawingBuilder::beginPage(const foreign::Page& page) {
  parts_->pages.push_back(page);
  parts_->layer = 0;
}

void DrawingBuilder::endPage() {
  // A line left waiting would go to the next page, since add() takes the page begun last.
  parts_->finishText();
}

void DrawingBuilder::beginLayer(const foreign::Layer& layer) {
  parts_->finishText();
  auto& layers = parts_->layers;
  // Looks from the second on: the first entry is for what lies in no layer, and must exist. A name
  // that was met before, say on an earlier page, leads to the same layer again.
  const auto known = std::find_if(layers.begin() + 1, layers.end(), [&](const Parts::Layer& each) {
    return each.name == layer.name;
  });
  // For a new layer this is the old size of the list, and so the index that the entry gets below.
  parts_->layer = std::size_t(known - layers.begin());
  if (known == layers.end()) layers.push_back({layer, parts_->items.size()});
}

void DrawingBuilder::endLayer() {
  parts_->finishText();
  parts_->layer = 0;
}

// Without a clip a group is one item. With one it is two: a curve that cuts, and in it the group
// for the content.
void DrawingBuilder::beginGroup(const foreign::Group& look) {
  Parts& p = *parts_;
  p.finishText();
  Parts::Group group;
  group.look = look;
  if (look.clip) {
    // An object that holds a group shows no more of it than lies inside.
    Node& container = p.add(TreeNodeType::object, PathType::curve);
    container.path =
        fillsOverlaps(*look.clip, look.clipRule) ? withoutOverlaps(*look.clip) : look.clip;
    group.container = p.items.size() - 1;
    // The container stands in as the innermost group just for this add(), which makes it the
    // parent. What add() counts there is dropped, so that the real group starts with no children.
    p.groups.push_back({group.container, group.container, {}});
    p.add(TreeNodeType::group, PathType::none);
    p.groups.pop_back();
    group.item = p.items.size() - 1;
  } else {
    p.add(TreeNodeType::group, PathType::none);
    group.item = group.container = p.items.size() - 1;
  }
  if (!look.name.empty()) p.details(*p.items[group.container].node).name = look.name;
  p.groups.push_back(std::move(group));
}

// Removes what turned out to be needless: empty groups, clips that cut nothing and groups around
// one object. Then it puts the look of the group on the node that is left.
void DrawingBuilder::endGroup() {
  Parts& p = *parts_;
  p.finishText();
  if (p.groups.empty()) return;
  const Parts::Group group = std::move(p.groups.back());
  p.groups.pop_back();
  if (group.children == 0) {
    // Nothing follows an empty group in the list, so cutting at the container takes away both of
    // its items.
    p.items.resize(group.container);
    if (!p.groups.empty()) --p.groups.back().children;
    return;
  }
  const foreign::Group& look = group.look;
  // Where it can't be measured nothing has been changed yet, and the lines and words go on as an
  // ordinary group.
  if (look.dimension && p.endDimension(group)) return;
  if (look.dimension) losses_.insert(foreign::Loss::dimensions);
  // Programs cut everything to the page or to its own box; that would only hinder editing.
  const bool cuts =
      look.clip &&
      (look.stencil.image || !foreign::isInside(group.painted, foreign::uprightBox(*look.clip)));
  // The name was given to the container and moves to the group with the details. The emptied item
  // stays, so that the indexes behind it still fit.
  if (look.clip && !cuts) {
    p.items[group.item].node->details = p.items[group.container].node->details;
    p.items[group.container].node = nullptr;
  }
  // The parent sees no more of a cut group than its clip, however far the content reaches.
  const Rect box = cuts ? geometry::bounds(*look.clip) : group.box;
  if (!p.groups.empty()) {
    p.groups.back().box.include(box);
    p.groups.back().painted.include(cuts ? box : group.painted);
  }
  const bool isClear =
      look.stencil.image || look.fading || transparencyOf(look.opacity, look.mergeMode);
  Node* whole = p.items[cuts ? group.container : group.item].node.get();
  // Items emptied by nested groups can lie before the one child, so the first that has a node is
  // looked for. There is one, because the count says so.
  if (group.children == 1 && !cuts && (look.name.empty() || look.isOneObject)) {
    // One object needs no group, not even to be transparent.
    std::size_t first = group.item + 1;
    while (!p.items[first].node) ++first;
    Node* const only = p.items[first].node.get();
    // An object holds one transparency, one name and one set of attributes. The group is dissolved
    // only if none of them would be overwritten: around an object with an opacity of 0.8, a group
    // with 0.5 stays.
    const bool hasRoom =
        !only->details || ((!isClear || !only->details->transparency) &&
                           (look.name.empty() || only->details->name.empty()) &&
                           (look.attributes.empty() ||
                            !only->details->properties.contains(document::svgAttributesProperty)));
    if (hasRoom) {
      p.items[group.item].node = nullptr;
      whole = only;
      if (!look.name.empty()) p.details(*only).name = look.name;
    }
  }
  if (isClear) {
    const fills::Frame frame = display::frameOf(*whole, box);
    // A stencil comes before a fading, and a fading before an even opacity; the first that is
    // there takes the opacity and the merge mode along.
    p.details(*whole).transparency =
        look.stencil.image ? transparencyOf(look.stencil, look.opacity, frame, look.mergeMode)
        : look.fading      ? transparencyOf(*look.fading, look.opacity, frame, look.mergeMode)
                           : transparencyOf(look.opacity, look.mergeMode);
  }
  const std::pair<int, const std::string&> told[] = {{document::webAddressProperty, look.address},
                                                     {document::targetFrameProperty, look.window},
                                                     {document::linkCommentProperty, look.tip}};
  for (const auto& [property, value] : told)
    if (!value.empty()) p.details(*whole).properties[property] = value;
  if (!look.attributes.empty())
    p.details(*whole).properties[document::svgAttributesProperty] = look.attributes;
}

// Reads the drawn lines and words, then puts a recipe and three provisional members in their
// place. Each return of false comes before the first change, since endGroup() goes on with the
// same items then.
bool DrawingBuilder::Parts::endDimension(const Group& group) {
  fills::OutlinePtr line;
  NodePtr text;
  std::string words;
  std::vector<NodePtr> drawn;
  for (std::size_t i = group.item + 1; i < items.size(); ++i) {
    const NodePtr& node = items[i].node;
    if (!node) continue;
    // The pen comes from the first path that has an outline.
    if (!line && node->path) line = node->outline;
    if (node->path) drawn.push_back(node);
    if (!node->details || !node->details->story) continue;
    // Limits and tolerances that stand above each other have no place in a line: of "25", "+0.2"
    // and "0" it would make another number.
    const RealPoint way =
        text ? text->transformation.inverted().map(node->transformation.map(RealPoint()))
             : RealPoint();
    // `way` leads from the start of the first text to this one, in the coordinates of the first,
    // so that words that read upwards are judged alike. More than half a millimetre off the line
    // is another line.
    if (std::abs(way.y) > unitsPerMillimetre / 2.0 || !isPlainLine(*node->details->story))
      return false;
    if (!text) text = node;
    words += node->details->story->text();
  }
  if (!text) return false;
  const text::Story& story = *text->details->story;
  text::ParagraphFormat centred;
  centred.alignment = text::Alignment::centre;
  // The words of all texts, in the order of the file, become one; the format at the beginning of
  // the first holds for all.
  const auto own = text::Story::of(words, *story.typingFormat(0), centred);
  const fills::FillPtr fill = text->fill;
  const Matrix toPage = text->transformation;
  const foreign::Dimension measured = asTold(*group.look.dimension, words);

  Node& whole = *items[group.item].node;
  whole.treeNodeType = TreeNodeType::linkGroup;
  whole.pathType = PathType::dimension;
  // Mapping the vector {1, 0} leaves out the shift and gives the way in which the letters run on
  // the page.
  details(whole).recipe = std::make_shared<const document::Recipe>(
      recipeOf(measured, words, toPage.mapVector({1, 0}), pages.back().worldScale));
  // Needs the recipe that was set just above.
  keepZeros(details(whole), words);
  keepGaps(details(whole), measured, drawn, *text);
  dimensions.push_back(items[group.item].node);
  // Drops what was drawn. `drawn` still holds its nodes, which headOf() looks at below.
  items.resize(group.item + 1);

  // What is measured is known when all is there; until then the lines lie between its ends.
  groups.push_back(group);
  auto ends = std::make_shared<Path>();
  ends->moveTo(rounded(measured.start));
  ends->lineTo(rounded(measured.end));
  fills::Outline pen = line ? *line : fills::Outline();
  // Copied before the arrowhead is set, so that the first line keeps the pen as it was.
  const auto plain = std::make_shared<const fills::Outline>(pen);
  pen.endArrow = headOf(measured, drawn, pen.width);
  if (!pen.endArrow) pen.endArrow = fills::dimensionArrow();
  for (const auto& outline : {plain, std::make_shared<const fills::Outline>(std::move(pen))}) {
    Node& member = add(TreeNodeType::object, PathType::curve);
    member.path = ends;
    member.outline = outline;
  }
  Node& said = add(TreeNodeType::object, PathType::artisticText);
  said.transformation = toPage;
  said.fill = fill;
  details(said).layout = text::Layout::of(own, {text::Frame()});
  details(said).story = own;
  // Takes off the copy that only served to make the members children. endGroup() returns right
  // after this, so the boxes go to the parent here, still those of what was drawn.
  groups.pop_back();
  if (!groups.empty()) {
    groups.back().box.include(group.box);
    groups.back().painted.include(group.painted);
  }
  return true;
}

/// Whether it only lacks the sign that it is closed, as circles of many plots do. A line alone
/// keeps the corner at which its ends lie side by side.
static bool endsWhereItBegins(const Path& path, bool hasFill) {
  // Every subpath must pass, with three points at least. With a fill any corner will do; for a
  // line alone the first and last directions may differ by about 2.5 degrees, whose cosine is
  // 0.999. A first or last step of no length gives 0 > 0, and the path stays open.
  return std::ranges::all_of(geometry::subpathsOf(path), [&](const geometry::Subpath& subpath) {
    const Point* const first = &path.points[subpath.first];
    const Point* const last = &path.points[subpath.last];
    if (last < first + 2 || *first != *last) return false;
    const RealPoint out = RealPoint(first[1]) - RealPoint(*first);
    const RealPoint in = RealPoint(*last) - RealPoint(last[-1]);
    return hasFill || dot(out, in) > 0.999 * length(out) * length(in);
  });
}

// Calls itself with simpler shapes until one object can hold the rest. This ends because each
// round removes its own cause: a closed path has no ends, a part has only a fill or only a line,
// and evenOdd no longer asks for overlaps to be removed.
void DrawingBuilder::shape(const foreign::Shape& shape) {
  Parts& p = *parts_;
  p.finishText();
  if (!shape.path || shape.path->points.size() < 2 ||
      (shape.fill.isNone() && shape.line.isNone())) {
    return;
  }
  // Measured by the room on the page, not in the coordinates of the path.
  if (shape.fill.gradient &&
      isTooFine(*shape.fill.gradient, foreign::mapped(shape.path->pointBox(), shape.matrix)))
    return drawStriped(shape, *this);
  const bool hasFill = !shape.fill.isNone();
  const bool hasLine = !shape.line.isNone();
  const bool isFaded = fades(shape.fill);
  const double fillOpacity = hasFill ? shape.fill.opacity : 1;
  const double lineOpacity = hasLine ? shape.line.opacity : 1;
  const bool hasEnds = geometry::hasOpenSubpath(*shape.path);
  // Comes before the division below, so that a circle with a fill and a line stays one object.
  if (hasEnds && hasLine && endsWhereItBegins(*shape.path, hasFill)) {
    foreign::Shape closed = shape;
    closed.path = std::make_shared<Path>(geometry::allClosed(*shape.path));
    return this->shape(closed);
  }
  const bool isOpen = hasFill && hasEnds;
  const bool overlaps = hasFill && fillsOverlaps(*shape.path, shape.rule);
  // With a fill at 0.5 and a line at 1 one object is enough, as the transparency can be for the
  // fill alone. With the fill at 1 and the line at 0.5 it takes two.
  if (hasFill && hasLine &&
      (isOpen || overlaps || (lineOpacity < 1 && (isFaded || fillOpacity != lineOpacity)))) {
    // An object has one transparency, and no fill where it is open or overlaps itself.
    foreign::Shape part = shape;
    // The fill goes first, so that the line lies above it.
    part.line = {};
    this->shape(part);
    part.line = shape.line;
    part.fill = {};
    return this->shape(part);
  }
  // Only a fill without a line comes here, as the rest was divided above; closing it adds no
  // visible line.
  if (isOpen || overlaps) {
    foreign::Shape closed = shape;
    closed.rule = geometry::FillRule::evenOdd;
    closed.path = overlaps ? withoutOverlaps(*shape.path)
                           : std::make_shared<Path>(geometry::allClosed(*shape.path));
    return this->shape(closed);
  }

  Rect box;
  // Only a gradient or a group asks for the box, and working it out for each shape would cost
  // time.
  if (shape.fill.gradient || !p.groups.empty()) {
    if (shape.matrix.isIdentity()) {
      box = geometry::bounds(*shape.path);
    } else {
      // Moves the points and not the box: a circle 20 wide, turned by 45 degrees, stays 20 wide,
      // but its turned box would be 28.3.
      Path onPage = *shape.path;
      onPage.transform(shape.matrix);
      box = geometry::bounds(onPage);
    }
  }
  // A pen that is drawn with the path grows with it, at most by the longer axis: 2 wide and
  // enlarged three times, it reaches 3 beyond the path, otherwise 1.
  const double growth = shape.line.isDrawnWithPath ? foreign::Axes::of(shape.matrix).longer : 1;
  Node& node = p.addObject(PathType::curve, box, hasLine ? shape.line.pen.width / 2 * growth : 0);
  node.path = shape.path;
  node.transformation = shape.matrix;

  const foreign::Paint& paint = shape.fill;
  // Only plain fills are shared, since others depend on the box and the matrix of their object.
  // The opacity isn't compared: it goes into the transparency of the node.
  const bool isSamePaint = p.lastFill && isPlain(paint) && isPlain(p.lastPaint) &&
                           paint.colour == p.lastPaint.colour &&
                           paint.overprints == p.lastPaint.overprints;
  if (hasFill && !isSamePaint) {
    const Rect own = isPlain(paint) ? Rect() : geometry::bounds(*shape.path);
    p.lastFill = fillOf(paint, {own, shape.matrix});
    p.lastPaint = paint;
  }
  if (hasFill) node.fill = p.lastFill;
  const foreign::Line& line = shape.line;
  const bool isSameLine = p.lastOutline && line.colour == p.lastLine.colour &&
                          line.pen == p.lastLine.pen && line.overprints == p.lastLine.overprints &&
                          line.isDrawnWithPath == p.lastLine.isDrawnWithPath;
  if (hasLine && !isSameLine) {
    p.lastOutline = outlineOf(line);
    p.lastLine = line;
  }
  if (hasLine) node.outline = p.lastOutline;

  // After the division above, a line is either opaque, and the fill alone is transparent, or as
  // clear as the fill, and both are. A missing fill or line counts as 1, so the smaller opacity is
  // the one that holds.
  const Transparency::Part part =
      hasLine && lineOpacity == 1 ? Transparency::Part::fill : Transparency::Part::all;
  const TransparencyPtr transparency =
      isFaded ? transparencyOf(*paint.gradient, fillOpacity, display::frameOf(node, box),
                               fills::MergeMode::normal, part)
              : transparencyOf(std::min(fillOpacity, lineOpacity), fills::MergeMode::normal, part);
  if (transparency) p.details(node).transparency = transparency;
}

// The matrix maps a square with sides of 1 to the place of the picture on the page.
void DrawingBuilder::picture(const foreign::Picture& picture) {
  Parts& p = *parts_;
  p.finishText();
  if (!picture.image) return;
  const Matrix& m = picture.matrix;
  // As large in its own coordinates as on the page, so that nothing is lost by rounding.
  const auto side = [](double length) { return toUnit(std::clamp(length, 1.0, 1e9)); };
  const std::int32_t width = side(m.xScale());
  const std::int32_t height = side(std::hypot(m.b, m.e));
  // Takes the size out of the matrix again: for an upright picture of 3000 by 2000, 1/3000 and
  // 1/2000 cancel the scale, and only the place is left.
  const Matrix toPage = then(Matrix::scaling(1.0 / width, 1.0 / height), m);
  Node& node = p.addObject(PathType::bitmap, toPage.mapBox({0, height, width, 0}));
  node.path = boxPath(width, height);
  node.transformation = toPage;
  Details& details = p.details(node);
  details.image = picture.image;
  details.imageBox = {0, height, width, 0};
  if (picture.isSmooth) details.properties[document::smoothPictureProperty] = std::int64_t(1);
}

void DrawingBuilder::text(const foreign::Text& text) {
  // A run that goes on with the line, or begins the next one of the same text, joins those that
  // wait.
  if (!text.continuesLine && !text.beginsNextLine) parts_->finishText();
  // An empty run counts only as a line break, which keeps empty lines.
  if (!text.characters.empty() || text.beginsNextLine) parts_->line.push_back(text);
}

void DrawingBuilder::flow(const foreign::Flow& flow) {
  parts_->finishText();
  // The page is kept as an index, because its node is made only in finish().
  parts_->flows.emplace_back(parts_->pages.size() - 1, with(look_, flow));
}

// Sets all runs together to learn where each begins, then sends each through finishText() as a
// text of its own. The group opened here also makes them be set at once instead of waiting.
void DrawingBuilder::Parts::setApart(const std::vector<foreign::Text>& runs) {
  const SetText whole = setText(runs);
  add(TreeNodeType::group, PathType::none);
  groups.push_back({items.size() - 1, items.size() - 1, {}});
  int position = 0;
  for (const foreign::Text& run : runs) {
    // Positions count characters, and a line break is one: after "ab", a run on the next line
    // begins at 3. Blank runs are counted before they are skipped, so that later ones keep their
    // places.
    if (run.beginsNextLine) ++position;
    const auto place = whole.layout->caretLine({position});
    position += int(toUtf32(run.characters).size());
    if (!place || trimmed(run.characters).empty()) continue;
    foreign::Text alone = run;
    // The turn goes into the matrix instead. If it stayed, finishText() would come back here
    // without end.
    alone.turn = alone.gap = 0;
    alone.continuesLine = alone.beginsNextLine = false;
    alone.anchor = foreign::Text::Anchor::start;
    const Matrix onLine =
        then(Matrix::rotation(run.turn), Matrix::translation(place->base.x, place->base.y));
    // The letters turn about their own place on the base line, and then follow the matrix of the
    // whole.
    alone.matrix = then(onLine, whole.toPage);
    line = {std::move(alone)};
    finishText();
  }
  const Group group = std::move(groups.back());
  groups.pop_back();
  if (groups.empty()) return;
  groups.back().box.include(group.box);
  groups.back().painted.include(group.painted);
}

void DrawingBuilder::Parts::finishText() {
  if (line.empty()) return;
  // Empties `line` before anything else, since setApart() fills it again and calls this method for
  // each run.
  const std::vector<foreign::Text> runs = std::exchange(line, {});
  const foreign::Text& first = runs.front();
  const auto standsApart = [&](const foreign::Text& run) {
    // Different opacities matter only between runs that have a fill, and only in text that isn't
    // wrapped.
    const bool isAsClear = run.fill.isNone() || first.fill.isNone() || first.wrapWidth > 0 ||
                           run.fill.opacity == first.fill.opacity;
    return run.turn != 0 || !isAsClear;
  };
  if (!first.curve && std::ranges::any_of(runs, standsApart)) return setApart(runs);
  // Setting them takes longer than all else, so that many are set at once in the end.
  if (groups.empty() && !first.curve && first.wrapWidth <= 0) {
    // The room isn't known yet, and outside groups nobody needs it. Texts in groups, wrapped or on
    // a curve are set at once below.
    addObject(PathType::artisticText, {});
    waitingTexts.push_back({items.back().node, runs});
    return;
  }

  const SetText set = setText(runs);
  const auto& [layout, toPage, replaced] = set;
  replacedFonts.insert(replaced.begin(), replaced.end());
  const Rect box = layout->inkBox(0);
  const bool isFree = layout->frames().front().kind == text::Frame::Kind::free;
  NodePtr curve;
  // The curve becomes an object too. The group counts its box, with the size of the letters around
  // it, and not that of the text, which moves to the curve only in finish().
  if (first.curve && first.curve->points.size() > 1) {
    addObject(PathType::curve, first.curve->pointBox(), first.size).path = first.curve;
    curve = items.back().node;
  }
  Node& node = addObject(isFree ? PathType::artisticText : PathType::paragraphText,
                         curve ? Rect() : toPage.mapBox(box));
  if (curve) curvedTexts.push_back({items.back().node, curve, fitOf(first)});
  dress(node, runs, set);
}

// Runs on several threads at once for waiting texts, so it may change nothing but its own node.
void DrawingBuilder::Parts::dress(Node& node, const std::vector<foreign::Text>& runs,
                                  const SetText& set) {
  const foreign::Text& first = runs.front();
  node.transformation = set.toPage;
  // To find out where the letters lie takes a third of the time that it takes to set them.
  node.fill =
      fillOf(first.fill, {isPlain(first.fill) ? Rect() : set.layout->inkBox(0), set.toPage});
  node.outline = outlineOf(first.line);
  Details& text = details(node);
  text.story = set.layout->story();
  text.layout = set.layout;
  // One opacity for the whole text, that of its first run.
  if (!first.fill.isNone()) text.transparency = transparencyOf(first.fill.opacity);
}

void DrawingBuilder::Parts::setWaitingTexts() {
  // A thread begins with memory and breaking rules of its own, which takes as long as a hundred
  // texts.
  const auto threads =
      unsigned(std::min<std::size_t>(waitingTexts.size() / 500 + 1, workerCount()));
  std::mutex mutex;
  const auto set = [&](std::size_t i) {
    const auto& [node, runs] = waitingTexts[i];
    const SetText set = setText(runs);
    dress(*node, runs, set);
    if (set.replacedFonts.empty()) return;
    // Only the list of fonts is shared between the threads; each index has a node of its own.
    const std::lock_guard lock(mutex);
    replacedFonts.insert(set.replacedFonts.begin(), set.replacedFonts.end());
  };
  parallelFor(waitingTexts.size(), set, threads);
  waitingTexts.clear();
}

// To be asked after finish(), since the fonts of waiting texts are known only then.
std::vector<std::string> DrawingBuilder::losses() const {
  std::vector<std::string> sentences;
  for (const foreign::Loss loss : losses_) {
    // The number of the loss is part of the name of its sentence, so a new order in foreign::Loss
    // needs the texts renamed as well.
    sentences.push_back(loadString("import.lost-" + std::to_string(static_cast<int>(loss))));
  }
  if (const std::size_t count = parts_->pages.size(); count > document::mostPages) {
    sentences.push_back(
        filled(loadString(texts::importLostPages),
               {std::to_string(count - document::mostPages), std::to_string(document::mostPages)}));
  }
  std::string fonts;
  for (const auto& [missing, used] : parts_->replacedFonts) {
    if (!fonts.empty()) fonts += ", ";
    fonts += filled(loadString(texts::importReplacedFont), {missing, used});
  }
  if (!fonts.empty()) sentences.push_back(filled(loadString(texts::importReplacedFonts), {fonts}));
  return sentences;
}

// The order matters: waiting texts need their content before placed() makes the drawing, and ties
// need the objects in it.
Outcome<document::Drawing> DrawingBuilder::finish() {
  Parts& p = *parts_;
  p.finishText();
  p.setWaitingTexts();
  auto made = p.placed();
  if (!made) return made;
  if (!p.curvedTexts.empty() || !p.dimensions.empty()) {
    document::Draft tying(made->version, made->lastId);
    for (const auto& [text, curve, fit] : p.curvedTexts) {
      // An object may not have come into the drawing, such as a curved text whose group became a
      // dimension.
      if (tying.find(text->id)) document::runAlong(tying, text->id, curve->id, fit);
    }
    for (const NodePtr& dimension : p.dimensions) {
      if (tying.find(dimension->id)) tieDimension(tying, dimension->id);
    }
    if (tying.settle()) made->version = tying.version();
  }
  for (const auto& [page, flow] : p.flows) {
    // Long texts bring pages of their own.
    const auto pages = made->version.pages();
    // Passes over flows whose page isn't in the drawing.
    if (page >= pages.size()) continue;
    std::vector<Table> tables = addFlow(*made, pages[page]->id, flow);
    // If several flows have tables, the last one is kept here, while the tables of all are
    // gathered.
    if (!tables.empty()) flowWithTables_ = std::make_shared<const foreign::Flow>(flow);
    std::ranges::move(tables, std::back_inserter(tables_));
  }
  return made;
}

}  // namespace filters

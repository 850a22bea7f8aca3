/*
 * Ties texts to the shapes that they run along or fill, and lets paragraph text flow around
 * objects that repel it. The tie is a control link from the text to the shape; the frame holds a
 * copy of the outline in the text's own coordinates, which therefore has to be renewed when either
 * of them changes. settleText() does that: settled() works out the frame and place that the
 * surroundings ask for, and only what differs is written to the draft. Functions that tie a text
 * anew set the link and the kind of frame first, because settled() goes by both.
 */
#include "document/TextShapes.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "document/Bends.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/FacingPages.h"
#include "document/Measure.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/Within.h"
#include "document/operations/shapes/Ties.h"
#include "document/preferences/WPrefsDoc.h"
#include "geometry/Areas.h"
#include "geometry/Bounds.h"
#include "geometry/Path.h"
#include "geometry/Shapes.h"
#include "geometry/Subpaths.h"
#include "text/Curve.h"
#include "text/Layout.h"

namespace document {

namespace {

/// A line that leans less than this away from the vertical one counts as upright.
constexpr double leaning = 0.01;

using text::Frame;
using PathPtr = std::shared_ptr<const geometry::Path>;

geometry::Path boxPath(const Rect& box) {
  return box.isEmpty() ? geometry::Path() : geometry::rectangle(box);
}

/// The outlines of all objects in a node, on the page; of texts the room that they take, and of
/// others without one their boxes.
geometry::Path outlineOnPage(const Version& version, const Node& node) {
  geometry::Path outline;
  if (node.treeNodeType == TreeNodeType::object) {
    // A bent text doesn't count by its room; it gives its path, or its box if it has none.
    const bool hasRoom = isText(node) && !node.details->bends;
    if (!node.path && !hasRoom) return boxPath(version.box(node));
    outline = hasRoom ? roomOf(node) : *node.path;
    outline.transform(node.transformation);
    return outline;
  }
  version.forEachChild(node,
                       [&](const Node& child) { outline.append(outlineOnPage(version, child)); });
  return outline;
}

PathPtr mapped(geometry::Path path, const Matrix& matrix) {
  path.transform(matrix);
  return std::make_shared<const geometry::Path>(std::move(path));
}

/// Whether a page shows an object, in whichever frame of an animation.
bool isSeenOn(const Version& version, const Node& page, const Node& object) {
  const Node* at = &object;
  // Goes up through groups and containers to the layer; one hidden node on the way hides the
  // object.
  for (; at && !isStructural(at->treeNodeType); at = version.parent(*at)) {
    if (!at->flags.isVisibleItself) return false;
  }
  // A layer of the master page may be shown on one page and hidden on another, so for other pages
  // it is the setting of that page that counts.
  const bool isOnAllPages = at && at->parent == masterPage && page.id != masterPage;
  const Node* const layer = isOnAllPages ? layerOnPage(version, page, at->id) : at;
  return layer && layer->flags.isVisibleItself;
}

/// Where words run along a shape, or fill it: on the top of the body that was pulled up from it.
geometry::Path outlineForWords(const Version& version, const Node& shape) {
  geometry::Path outline = outlineOnPage(version, shape);
  outline.transform(wayToSight(version, shape));
  return outline;
}

/// What a text sees of an object, with its body: containers cut off what lies beyond their edges.
geometry::Path outlineSeenFrom(const Version& version, const Node& text, const Node& object) {
  geometry::Path seen;
  for (const NodeId id : withBodies(version, {object.id}))
    seen.append(outlineOnPage(version, *version.find(id)));
  for (const Node* around = version.parent(object); around && !isStructural(around->treeNodeType);
       around = version.parent(*around)) {
    // Groups don't cut anything off, and a container that holds the text too is passed over.
    if (around->treeNodeType != TreeNodeType::object || version.isWithin(text, around->id))
      continue;
    seen = geometry::intersect(seen, outlineOnPage(version, *around));
  }
  return seen;
}

/// For a text that is about to come to a place, where it will be as large as `box`.
std::vector<text::Obstacle> obstaclesOf(const Version& version, const Node& text,
                                        const Matrix& place, const Rect& box) {
  // Without a page there is nothing to make way for, and a flattened place can't be inverted to
  // bring outlines into the frame.
  const Node* const page = version.pageOf(text);
  if (!page || !place.isInvertible()) return {};
  const Matrix toFrame = place.inverted();
  const Node* const shape = version.find(shapeOf(text));
  // Words don't flee from the group that they belong to. And two framed texts that others make way
  // for would drive out each other's.
  const auto isOwn = [&](const Node& around) {
    return version.isWithin(text, around.id) || (shape && version.isWithin(*shape, around.id)) ||
           (text.details->wrap && around.pathType == PathType::paragraphText);
  };
  std::vector<text::Obstacle> obstacles;
  // Looks on one page, whose origin lies `distance` to the right of that of the text's page. With
  // a distance of 2000, a text from 1900 to 2500 is looked for there from -100 to 500, and an
  // object found at 100 becomes an obstacle at 2100.
  const auto find = [&](const Node& shown, std::int32_t distance) {
    const Matrix toText = Matrix::translation(distance, 0);
    const Rect here = toText.inverted().mapBox(box);
    // An object may stand outside the box and still reach into it with its offset, so the search
    // goes as far as the widest one; isThere() then checks each with its own.
    const Rect around = here.grown(version.data().widestWrap);
    std::vector<const Node*> near = version.objectsIn(shown, around);
    if (shown.id != masterPage)
      std::ranges::copy(version.objectsIn(version.masterPage(), around), std::back_inserter(near));
    const auto isThere = [&](const Node& node) {
      const Rect area = repellingBox(version, node);
      // What is parked beside the paper reaches over to no other page.
      return area.grown(node.details->wrap->offset).touches(here) &&
             (shown.id == page->id || shown.details->page->area().touches(area));
    };
    std::vector<const Node*> repelled;
    for (const Node* object : near) {
      const Node* const node = repelling(version, *object);
      // Several objects of one group can lead to the same repelling node, which must become an
      // obstacle only once. isThere() comes after the check for null, as it reads the wrap that
      // repelling() has made sure of.
      if (node && !isOwn(*node) && std::ranges::find(repelled, node) == repelled.end() &&
          isSeenOn(version, shown, *node) && isThere(*node)) {
        repelled.push_back(node);
      }
    }
    for (const Node* node : repelled) {
      const CTxtRepelInfo& wrap = *node->details->wrap;
      geometry::Path outline = outlineSeenFrom(version, text, *node);
      if (outline.isEmpty()) continue;
      // From the page shown to the page of the text, and from there into the frame, since the
      // layout knows only its own coordinates.
      obstacles.push_back({mapped(std::move(outline), then(toText, toFrame)), wrap.style,
                           wrap.offset, version.preferences().GetMinCharsToBreak()});
    }
  };
  find(*page, 0);
  // A picture may reach over from the page beside it.
  if (const FacingPage other = facing(version, *page); other.page)
    find(*other.page, other.distance);
  return obstacles;
}

/// How far an outline has been moved; none where it has stayed, or changed otherwise.
std::optional<RealPoint> wayBetween(const geometry::Path& before, const geometry::Path& now) {
  constexpr double rounding = 2;
  // Points can be compared one by one only where both outlines are built alike.
  if (before.types != now.types || now.points.empty()) return std::nullopt;
  const auto wayOf = [&](std::size_t i) {
    return RealPoint(now.points[i]) - RealPoint(before.points[i]);
  };
  // The first point sets the way and the others may differ from it by 2 units. If all move by (50,
  // 0), that is the way; if one of them moves by (53, 0), the outline has changed its form and
  // there is none.
  const RealPoint way = wayOf(0);
  for (std::size_t i = 1; i < now.points.size(); ++i)
    if (length(wayOf(i) - way) > rounding) return std::nullopt;
  return length(way) > rounding ? std::optional(way) : std::nullopt;
}

/// A frame as its surroundings want it, and its place on the page.
struct Settled {
  Frame frame;
  Matrix transformation;
};

// Only works out the result and leaves the draft alone, so that settleText() can compare before it
// writes.
Settled settled(const Version& version, const Node& text) {
  Settled result{frameOf(text), text.transformation};
  Frame& frame = result.frame;
  Rect box = version.box(text);
  const Node* const shape = version.find(shapeOf(text));
  if (shape && frame.kind == Frame::Kind::curve && text.transformation.isInvertible()) {
    // What bends both at once bends the letters where they run along the outline from before.
    PathPtr path = mapped(outlineForWords(version, withoutBendsOf(text, *shape)),
                          text.transformation.inverted());
    // An envelope stays where its letters were bent: these go along with their line in it.
    const auto way =
        text.details->bends && frame.path ? wayBetween(*frame.path, *path) : std::nullopt;
    if (way)
      result.transformation = then(Matrix::translation(way->x, way->y), text.transformation);
    else
      frame.path = std::move(path);
  }
  if (shape && frame.kind == Frame::Kind::shape) {
    // The letters stay as they are, turned, enlarged or laid onto a plane; their frame begins at
    // the upper left corner of the shape.
    Matrix look = text.transformation;
    // Takes away the place and keeps turn, size and slant; c and f are the shift of the matrix.
    // The place is found anew from the shape.
    look.c = look.f = 0;
    if (!look.isInvertible()) look = {};
    geometry::Path path = outlineForWords(version, *shape);
    const Rect onPage = geometry::bounds(path);
    const Matrix toPage = then(look, Matrix::translation(onPage.left, onPage.top));
    path.transform(toPage.inverted());
    // The bounds are taken in the text's own directions, so a shape 200 wide and 100 high gives
    // text turned by a quarter a frame 100 wide and 200 high. An outline without extent leaves
    // frame and place as they were.
    const Rect upright = geometry::bounds(path);
    if (!upright.isEmpty()) {
      frame.path =
          mapped(std::move(path), Matrix::translation(-double(upright.left), -double(upright.top)));
      frame.width = std::int32_t(std::min<std::int64_t>(upright.width(), INT32_MAX));
      frame.height = std::int32_t(std::min<std::int64_t>(upright.height(), INT32_MAX));
      // Moving the path to the origin is made up for here, so that it stays over the shape. For
      // upright text in a shape whose upper left corner is at (300, 800), the path begins at (0,
      // 0) and the text stands at (300, 800).
      result.transformation = then(Matrix::translation(upright.left, upright.top), toPage);
      // The obstacles below have to be sought where the text will be, not where it still is.
      box = toPage.mapBox(upright);
    }
  }
  const bool makesWay = !version.data().keepsLines;
  if (makesWay && text.pathType == PathType::paragraphText && frame.kind != Frame::Kind::curve) {
    // Has to come after the place is known, as obstacles are kept in the coordinates of the frame.
    // Where lines are kept, the frame holds on to the obstacles that it had.
    frame.obstacles = obstaclesOf(version, text, result.transformation, box);
  }
  return result;
}

/// Whether words on a line run to the right, or upwards.
bool runForwardAlong(const Node& text) {
  const Frame& frame = frameOf(text);
  if (!frame.path) return false;
  const double width = widthOfWords(text);
  const text::Curve curve(*frame.path, frame.fit);
  return runsForward(then(curve.letter(curve.startOf(width), width, 0), text.transformation));
}

/// Connectors lead to wherever their objects are. Words on them run forward, and go on doing so
/// where they come onto another piece, unless somebody wants them on the other side.
void readOnAlong(Draft& draft, NodeId id) {
  const Node& text = *draft.find(id);
  if (!isOnConnector(draft.version(), text) || runForwardAlong(text)) return;
  const Node* const was = draft.before().find(id);
  Frame frame = frameOf(text);
  const bool wasThere = was && lineUnder(*was) == lineUnder(text);
  // The side differs from the one before this draft, or was chosen for a line that is new to the
  // text: somebody wants it so, and it stays.
  if (frame.fit.isOnOtherSide != (wasThere && frameOf(*was).fit.isOnOtherSide)) return;
  // Words that ran backwards on this line before the draft were left so on purpose, and are not
  // turned now.
  if (wasThere && !runForwardAlong(*was)) return;
  frame.fit = text::fitTurnedRound(frame.fit);
  setFrame(draft, id, std::move(frame));
}

void follow(Draft& draft, NodeId text, NodeId shape) {
  // Only the control link is replaced, links in other roles stay. With noNode the text ends up
  // tied to no shape.
  std::vector<Link> links = draft.find(text)->details->links.to;
  std::erase_if(links, [](const Link& link) { return link.role == LinkRole::control; });
  if (shape != noNode) links.push_back({LinkRole::control, shape});
  draft.link(text, std::move(links));
}

/// Words run along the first line of an outline. In one that was cut, that may have to be another.
bool runOnAlongAnyLine(Draft& draft, NodeId text, NodeId shape) {
  if (runOnAlong(draft, text, shape)) return true;
  const PathPtr whole = draft.find(shape)->path;
  const std::vector<geometry::Subpath> lines = subpathsOf(*whole);
  const auto beginWith = [&](std::size_t first) {
    geometry::Path path;
    // Keeps all lines and only changes which one comes first: of three, 0 1 2 becomes 1 2 0 and
    // then 2 0 1.
    for (std::size_t i = 0; i < lines.size(); ++i)
      path.append(extracted(*whole, lines[(first + i) % lines.size()]));
    draft.change(shape, [&](Node& node) {
      node.path = std::make_shared<const geometry::Path>(std::move(path));
    });
  };
  for (std::size_t i = 1; i < lines.size(); ++i) {
    beginWith(i);
    if (runOnAlong(draft, text, shape)) return true;
  }
  // No order has helped, so the shape gets back the very path that it had. Where one has helped,
  // the new order remains, because the words depend on it.
  if (lines.size() > 1) draft.change(shape, [&](Node& node) { node.path = whole; });
  return false;
}

}  // namespace

const Node* repelling(const Version& version, const Node& object) {
  // The innermost node with a wrap wins: an object with its own repels by itself, one without it
  // along with the group around it.
  for (const Node* node = &object; node && !isStructural(node->treeNodeType);
       node = version.parent(*node)) {
    const Node& shape = shapeMeantBy(version, *node);
    if (shape.details && shape.details->wrap) return &shape;
  }
  return nullptr;
}

Rect repellingBox(const Version& version, const Node& node) {
  Rect box;
  for (const NodeId id : withBodies(version, {node.id}))
    box.include(version.box(*version.find(id)));
  return box;
}

NodeId shapeOf(const Node& text) {
  return text.details ? text.details->links.find(LinkRole::control) : noNode;
}

NodeId shapeFilledBy(const Node& node) {
  return isText(node) && frameOf(node).kind == Frame::Kind::shape ? shapeOf(node) : noNode;
}

NodeId lineUnder(const Node& node) {
  return isText(node) && frameOf(node).kind == Frame::Kind::curve ? shapeOf(node) : noNode;
}

std::unordered_set<NodeId> wordsInOthers(const Version& version, const std::vector<NodeId>& all) {
  // If 1, 2 and 3 are given, text 2 fills shape 1 and text 3 fills shape 9, then filled is {1, 9},
  // meant is {1}, and only 2 is returned.
  std::unordered_set<NodeId> filled, meant, words;
  for (const NodeId id : all)
    if (const NodeId shape = shapeFilledBy(*version.find(id))) filled.insert(shape);
  if (filled.empty()) return words;
  for (const NodeId id : all)
    if (filled.contains(id)) meant.insert(id);
  for (const NodeId id : all)
    if (meant.contains(shapeFilledBy(*version.find(id)))) words.insert(id);
  return words;
}

void runAlong(Draft& draft, NodeId text, NodeId shape, const FITTEXTDATA& fit) {
  const Node& node = *draft.find(text);
  Frame frame = frameOf(node);
  frame.isEndless = node.pathType == PathType::artisticText;
  frame.kind = Frame::Kind::curve;
  // Text on a curve makes way for nothing, and settled() would not clear old obstacles for this
  // kind.
  frame.obstacles.clear();
  if (node.pathType == PathType::paragraphText) {
    // Paragraph text loses turn and size and keeps just its place; artistic text keeps its whole
    // transformation.
    const Matrix place = Matrix::translation(node.transformation.c, node.transformation.f);
    draft.change(text, [&](Node& changed) { changed.transformation = place; });
  }
  // Looks the text up again, because the fit depends on the transformation that may just have been
  // replaced.
  frame.fit = text::fitInText(fit, frame.fit, draft.find(text)->transformation);
  follow(draft, text, shape);
  setFrame(draft, text, std::move(frame));
  settleText(draft, text);
}

// Tries to keep the words where they are on the page while the outline beneath them is exchanged.
// It writes to the draft only on success, and sets the frame but not the link, which is up to the
// caller.
bool runOnAlong(Draft& draft, NodeId text, NodeId shape) {
  const Node& node = *draft.find(text);
  Frame frame = frameOf(node);
  const text::Layout& layout = *node.details->layout;
  const auto line = layout.caretLine({layout.shown(node.details->frame).begin});
  const std::vector<text::Line> lines = layout.lines(node.details->frame);
  if (!frame.path || !line || lines.empty() || !node.transformation.isInvertible()) return false;
  const text::Curve before(*frame.path, frame.fit);
  const double began = before.nearest(line->base);
  const PathPtr outline =
      mapped(outlineForWords(draft.version(), *draft.find(shape)), node.transformation.inverted());
  // An open outline that was closed, or the reverse: the old placement means nothing on it, and
  // the offset has to be found from a new one.
  const bool isOther = before.isClosed() != text::Curve(*outline, frame.fit).isClosed();
  // At the start of an open one, and on the upper side of a closed one.
  if (isOther) frame.fit.placement = 1;
  double width = before.nearest(lines.front().end) - began;
  // On a closed curve words may pass its beginning: from 900 to 100 on a length of 1000 gives
  // -800, and so a width of 200.
  if (width < 0) width += before.length();
  constexpr double rounding = 100, above = 10'000;
  const auto isAlike = [&](const text::Curve& now, double there, double was) {
    // Compares a point on the line and one 10,000 above it. The first shows that the place is the
    // same, the second that the direction is: a turn of 0.01, about half a degree, already moves
    // it by 100.
    return std::ranges::all_of(std::array{0.0, above}, [&](double rise) {
      return length(now.letter(there, 0, rise).map(RealPoint()) -
                    before.letter(was, 0, rise).map(RealPoint())) < rounding;
    });
  };
  // How far the words begin behind the point that the placement names: measured on the old curve,
  // or, where the placement is new, nothing at the start of an open one and half the width before
  // the middle on a closed one.
  const double fromPlacement = !isOther            ? began - before.startOf(0)
                               : before.isClosed() ? 0
                                                   : -width / 2;
  // Where the line has gone below the first letters, the last ones hold the words. An opened
  // outline may run the other way.
  for (const double part : {0.0, 0.0, width, width}) {
    const text::Curve now(*outline, frame.fit);
    const double there = now.nearest(before.letter(began + part, 0, 0).map(RealPoint()));
    if (isAlike(now, there, began + part)) {
      // startOf(0) includes the present offset, so this is only what has to be added. If 80 are
      // cut from the start of a line whose words began at 100 with an offset of 100, they are now
      // at 20, the way is -80 and the offset becomes 20.
      double way = there - part - now.startOf(0) - fromPlacement;
      // Takes the shorter way round: 900 forward on a length of 1000 becomes 100 back.
      if (now.isClosed()) way = std::remainder(way, now.length());
      frame.fit.offset = std::int32_t(std::lround(frame.fit.offset + way));
      if (isOther) frame.fit = text::fitFromNearestSide(frame.fit, *outline);
      frame.path = outline;
      setFrame(draft, text, std::move(frame));
      return true;
    }
    frame.fit.isOnOtherSide ^= true;
  }
  return false;
}

void fillShape(Draft& draft, NodeId text, NodeId shape) {
  Frame frame = frameOf(*draft.find(text));
  frame.kind = Frame::Kind::shape;
  frame.slant = 0;
  // Link and kind have to be there before settleText(), which takes outline, size and place from
  // them.
  follow(draft, text, shape);
  setFrame(draft, text, std::move(frame));
  settleText(draft, text);
}

void writeInShape(Draft& draft, NodeId text, NodeId shape) {
  const Version& version = draft.version();
  const Node& around = *version.parent(*draft.find(shape));
  // Words in a shape that belongs to a group join that group, so that both stay together.
  const bool isInGroup = around.treeNodeType == TreeNodeType::group && !isHolder(version, around);
  if (isInGroup && !version.isWithin(*draft.find(text), around.id))
    draft.move(text, Spot::frontOf(around.id));
  fillShape(draft, text, shape);
}

void keepWords(Draft& draft, NodeId shape, const std::vector<NodeId>& pieces) {
  // A copy, because follow() takes texts off this very list. The shape must still be in the draft
  // here, as its links are read.
  const std::vector<NodeId> followers = draft.find(shape)->details->links.followers;
  for (const NodeId text : followers) {
    if (!isText(*draft.find(text)) || shapeOf(*draft.find(text)) != shape) continue;
    const auto passes = [&](NodeId piece) { return runOnAlongAnyLine(draft, text, piece); };
    // Words on a line go to the first piece on which they can stay where they are. Failing that,
    // and for text that fills the shape, it is the piece nearest to the middle of the text.
    auto piece = lineUnder(*draft.find(text)) != noNode ? std::ranges::find_if(pieces, passes)
                                                        : pieces.end();
    const RealPoint middle = draft.version().box(*draft.find(text)).centre();
    follow(draft, text, piece != pieces.end() ? *piece : nearest(draft.version(), pieces, middle));
  }
}

void stayOnTop(Draft& draft, NodeId body) {
  const Version& version = draft.version();
  const NodeId shape = shapeMeantBy(version, *draft.find(body)).id;
  // Nothing to do where the body is itself the shape, or where the words are seen on the shape
  // without being moved.
  if (shape == body || wayToSight(version, *draft.find(shape)).isIdentity()) return;
  const NodeId top = lidOf(version, *draft.find(body))->id;
  const std::vector<NodeId> followers = draft.find(shape)->details->links.followers;
  for (const NodeId text : followers) {
    if (!isText(*draft.find(text)) || shapeOf(*draft.find(text)) != shape) continue;
    // Whether the words could keep their place makes no difference to the link: they go over to
    // the top in either case.
    if (frameOf(*draft.find(text)).kind == Frame::Kind::curve) (void)runOnAlong(draft, text, top);
    follow(draft, text, top);
  }
}

void standAlone(Draft& draft, NodeId text) {
  const Node& node = *draft.find(text);
  Frame frame = frameOf(node);
  if (frame.kind != Frame::Kind::curve && frame.kind != Frame::Kind::shape) return;
  const bool isFree = node.pathType == PathType::artisticText;
  if (frame.kind == Frame::Kind::curve && frame.path) {
    // It stands where the curve began to be written on.
    const Rect box = geometry::bounds(*frame.path);
    // With an outline from 100 on the left and from 300 up to 500, artistic text goes to (100,
    // 400), as it stands on its line, and paragraph text to (100, 500), as it hangs from its upper
    // edge. Text that filled a shape needs none of this: its frame already has the place and size.
    const Matrix place =
        then(Matrix::translation(box.left, isFree ? box.centre().y : box.top), node.transformation);
    draft.change(text, [&](Node& changed) { changed.transformation = place; });
    frame.width =
        std::max(frame.width, std::int32_t(std::min<std::int64_t>(box.width(), INT32_MAX)));
    frame.height =
        std::max(frame.height, std::int32_t(std::min<std::int64_t>(box.height(), INT32_MAX)));
  }
  frame.kind = isFree ? Frame::Kind::free : Frame::Kind::box;
  frame.path = {};
  frame.isEndless = false;
  follow(draft, text, noNode);
  setFrame(draft, text, std::move(frame));
}

void keepLines(Draft& draft) {
  // From now on settled() leaves the obstacles of frames as they are, so lines don't break anew
  // around objects.
  draft.data().keepsLines = true;
}

void settleText(Draft& draft, NodeId text) {
  const Node* const node = draft.find(text);
  if (!node || !isText(*node)) return;
  Settled now = settled(draft.version(), *node);
  // Writing only what differs spares the history and a new layout for text whose surroundings have
  // not changed.
  if (now.transformation != node->transformation) {
    draft.change(text, [&](Node& changed) { changed.transformation = now.transformation; });
  }
  // Compared with the node as it is now, since the change above may have replaced it.
  if (now.frame != frameOf(*draft.find(text))) setFrame(draft, text, std::move(now.frame));
  readOnAlong(draft, text);
}

bool isOnConnector(const Version& version, const Node& text) {
  const Node* const line = version.find(lineUnder(text));
  return line && line->pathType == PathType::connector;
}

double widthOfWords(const Node& text) {
  // The straight distance between the ends of the first line, in the text's own measures; 0 where
  // the frame shows none.
  const auto lines = text.details->layout->lines(text.details->frame);
  return lines.empty() ? 0 : length(lines[0].end - lines[0].start);
}

bool standsOnHead(const Matrix& letters) {
  // (a, d) is where a step along the line leads. With (-0.5, 0.8) the letters are on their head;
  // with (-0.005, 1) the line counts as upright and they are not.
  return letters.a < -leaning * std::abs(letters.d);
}

bool runsForward(const Matrix& letters) {
  // For an upright line, where left and right say nothing, upwards counts as forward: (-0.005, 1)
  // runs forward, (-0.005, -1) does not.
  return std::abs(letters.a) > leaning * std::abs(letters.d) ? letters.a > 0 : letters.d > 0;
}

Matrix readOn(const Matrix& mirrored, bool isForward) {
  // Either flip undoes the mirroring; this picks the one that leaves the wanted direction. Text
  // mirrored left to right runs backwards, so it is flipped along the line; text mirrored top to
  // bottom runs on, so only its letters are turned over.
  const bool runsOn = runsForward(mirrored) == isForward;
  return then(runsOn ? Matrix::scaling(1, -1) : Matrix::scaling(-1, 1), mirrored);
}

void readOn(Draft& draft, NodeId object) {
  // A copy, so that the walk goes through the state from before while the draft changes.
  const Version version = draft.version();
  forEachWithin(version, *version.find(object), [&](const Node& each) {
    const bool isLabel = shapeFilledBy(each) != noNode || isOnConnector(version, each);
    // A negative determinant means mirrored; text that was only turned is left alone. The flip is
    // about the text's own origin, and for a filled shape settled() finds the place anew.
    if (isLabel && each.transformation.determinant() < 0 &&
        isFree(version, each, {Bar::part, Bar::clone}))
      draft.change(each.id, [](Node& text) { text.transformation = readOn(text.transformation); });
  });
}

void collectTexts(const Version& version, const Node& page, const Rect& area,
                  std::vector<NodeId>& texts) {
  for (const Node* object : version.objectsIn(page, area)) {
    // Only paragraph text flows around objects. What is found is added to the list, and what it
    // held before stays.
    if (object->pathType == PathType::paragraphText) texts.push_back(object->id);
  }
}

bool hasMoved(const Node* before, const Node& text) {
  if (!before || !isText(*before)) return true;
  // These are the things that settled() depends on in the text itself: the parent decides which
  // groups it need not make way for, and the links name its shape.
  return before->parent != text.parent || before->transformation != text.transformation ||
         before->details->links.to != text.details->links.to ||
         before->details->bends != text.details->bends || frameOf(*before) != frameOf(text);
}

}  // namespace document

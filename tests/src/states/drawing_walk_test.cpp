// Somebody who draws from part to part with a hand that misses by up to two pixels: what he draws
// begins, turns and ends exactly where he means, is closed when he closes it, and changes nothing
// else.
#include <numbers>

#include "document/operations/Properties.h"
#include "document/operations/shapes/Shaping.h"
#include "fills/Alike.h"
#include "fills/Fill.h"
#include "geometry/Subpaths.h"
#include "harness/Seeds.h"
#include "names/commands.h"
#include "src/states/UnsteadyHand.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"

namespace {

using document::NodeId;
using document::PathType;
using geometry::Segment;
constexpr int mm = unitsPerMillimetre;

/// All places are millimetres on the plane on which the parts lie.
struct Part {
  // A copy taken once the part is made and filled. drawSomething() compares path and
  // transformation with it after each action, so a part that an intention alters must be put back
  // before that.
  document::Node drawn;
  // Corners in order around the part, with the last joined to the first. A disc has 72 points
  // here, and words have none, which is how they are told from the other parts.
  std::vector<RealPoint> outline;
  /// Its corners or quadrants come first, then the middles of its sides.
  std::vector<RealPoint> spots;
  // Set for discs and plates only. Brackets and wedges have none, and cut() knows a plate by
  // having a centre without being round.
  std::optional<RealPoint> centre{};
  bool isRound = false;
  /// Hides what lies behind it.
  bool isFilled = false;
};

// The constructor lays out six shapes and up to two words, and the test then runs one random
// intention after another through drawSomething(). An intention picks its places from the known
// spots, asks look() whether each can be told from everything around it, draws with a hand that
// misses, and compares the new object with the places meant. Places that could be mistaken are
// left out, not counted as failures. Whatever was drawn is undone before the next action, so the
// parts stay the same for the whole walk.
class DrawingWalk : public testing::TestWithParam<int> {
 protected:
  DrawingWalk() {
    hand.chooseProjection();
    EXPECT_TRUE(program.command(hand.oneOf(planes)));
    // The parts are tied to this plane for good. A later action may switch the plane in use, and
    // ground_ then differs from plane(), which is why places are converted between the two.
    ground_ = plane();
    // A frequency of 0.2 is a grid line every 5 mm, the same step that raster() and isBesideGrid()
    // count in.
    program.document().GetDocPrefs()->SetXGridFreq(0.2);
    program.document().GetDocPrefs()->SetYGridFreq(0.2);
    // These six must come first, because somePart() picks an index below six and so never gets
    // words, which have no outline or spots to aim at.
    for (int i = 0; i < 6; ++i) addPart();
    for (int i = 0; i < 2; ++i) addWords();
  }

  // Gives a multiple of 5 mm in each direction, below 5 times the argument: raster(6, 6) runs from
  // 0 to 25. The two draws are taken in a fixed order, so that a seed repeats the same walk.
  RealPoint raster(int across, int up) {
    const int right = hand.number(across), above = hand.number(up);
    return RealPoint{5.0 * right, 5.0 * above};
  }

  /// A plate, a disc, a bracket or a wedge.
  void addPart() {
    // Corners fall between -75 and 50 across and -50 and 35 up, and sides are 10 to 35 mm long.
    // Parts may therefore overlap, which isHidden() and isClear() have to deal with.
    const RealPoint at = raster(26, 18) - RealPoint{75, 50},
                    size = raster(6, 6) + RealPoint{10, 10};
    // Moves the shape to its corner within the plane before the plane is applied, so it lies
    // tilted along with the plane. The new object is read back from the selection, which creating
    // it is expected to leave on it.
    const auto shape = [&](PathType type, const document::Recipe& recipe, RealPoint corner) {
      const Matrix place = then(Matrix::translation(corner.x * mm, corner.y * mm), plane());
      EXPECT_TRUE(tools::create(program.view(), tools::shapeOf(type, recipe, place)));
      return program.document().selection().first();
    };
    const auto box = [&](RealPoint corner, RealPoint sides) {
      return shape(
          PathType::rectangle,
          document::Recipe(document::RectangleRecipe{int(sides.x) * mm, int(sides.y) * mm}),
          corner);
    };
    const auto on = [&](double x, double y) { return at + RealPoint{x * size.x, y * size.y}; };
    Part part;
    NodeId id = document::noNode;
    switch (hand.number(5)) {
      case 0:
        // Both diameters are size.x, so the disc is a circle on its plane and size.y goes unused.
        id = shape(PathType::ellipse,
                   document::Recipe(document::EllipseRecipe{int(size.x) * mm, int(size.x) * mm}),
                   at);
        part.isRound = true;
        part.centre = at + RealPoint{size.x, size.x} * 0.5;
        // One point every 5 degrees, and every 18th of them is a quadrant. The chords stay close
        // to the true circle: at the largest radius of 17.5 mm they are off by about 0.017 mm,
        // which the wider tolerance in drawToEdge() allows for.
        for (int i = 0; i < 72; ++i) {
          const double turn = i * std::numbers::pi / 36;
          part.outline.push_back(*part.centre +
                                 RealPoint{std::cos(turn), std::sin(turn)} * (size.x / 2));
          if (i % 18 == 0) part.spots.push_back(part.outline.back());
        }
        break;
      case 1: {
        // The cutter is as large as the plate but moved by 5 mm both ways, so trimming leaves an L
        // with arms 5 mm wide and six corners. The id is taken from the result, as the trimmed
        // shape need not keep the old one.
        id = box(at, size);
        const NodeId cutter = box(at + RealPoint{5, 5}, size);
        IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
        EXPECT_TRUE(LogWeld({program.document(), program.document().handles({id, cutter})}, data));
        id = data.result.GetStaticID();
        const RealPoint inner = at + RealPoint{5, 5};
        part.outline = {at,    {at.x + size.x, at.y},    {at.x + size.x, inner.y},
                        inner, {inner.x, at.y + size.y}, {at.x, at.y + size.y}};
        break;
      }
      case 2: {
        // A right-angled triangle. Its path is given in page coordinates, already mapped through
        // the plane, and ends with a point equal to the first, which nodesOf() leaves out again.
        part.outline = {on(0, 0), on(1, 0), on(0, 1)};
        geometry::Path path;
        path.moveTo(rounded(onPage(part.outline[0])));
        for (const int i : {1, 2}) path.lineTo(rounded(onPage(part.outline[i])));
        path.lineTo(path.points[0]);
        path.close();
        EXPECT_TRUE(tools::createCurve(program.view(), std::move(path)));
        id = program.document().selection().first();
        break;
      }
      default:
        id = box(at, size);
        part.outline = {on(0, 0), on(1, 0), on(1, 1), on(0, 1)};
        part.centre = on(0.5, 0.5);
    }
    // The middle of side i goes to spots[outline.size() + i]; cut() and bend() rely on that index.
    // A disc keeps just its four quadrants, as the middles of its 72 chords mean nothing to
    // somebody drawing.
    if (!part.isRound) {
      part.spots = part.outline;
      for (std::size_t i = 0; i < part.outline.size(); ++i)
        part.spots.push_back((part.outline[i] + part.outline[(i + 1) % part.outline.size()]) * 0.5);
    }
    part.isFilled = hand.number(2);
    if (part.isFilled)
      EXPECT_TRUE(LogLook({program.document(), {program.document().handle(node(id))}},
                          fills::alike(fills::Fill(colour::Colour::white()))));
    part.drawn = node(id);
    parts_.push_back(std::move(part));
  }

  /// Beside a corner of a part, or in its middle.
  void addWords() {
    const Part& part = somePart();
    // One millimetre off the spot both ways, so the words lie close to a place that is drawn to
    // later without starting on it.
    const Point place = rounded(onPage(hand.oneOf(part.spots) + RealPoint{1, 1}));
    // A click on others would go on with those.
    const auto hasWords = [&](const Part& each) {
      return each.outline.empty() &&
             program.document().version().box(each.drawn).grown(6 * mm).contains(place);
    };
    // Giving up here is harmless: there are then fewer words, and later checks count from
    // parts_.size() rather than from a fixed number.
    if (std::ranges::any_of(parts_, hasWords)) return;
    // The handles of what is selected take a click.
    tools::selectOnly(program.document(), {});
    ASSERT_TRUE(program.command(cmd::textTool));
    hand.click(place);
    test_input::type(program.view(), "M8");
    hand.key(VK_ESCAPE);
    ASSERT_TRUE(program.command(cmd::pickTool));
    ASSERT_EQ(hand.objects().size(), parts_.size() + 1);
    // Only the object is recorded. With no outline or spots, words never make a place unclear in
    // isClear(), yet they are still checked for being unchanged.
    parts_.push_back({.drawn = *hand.objects().back()});
  }

  Matrix plane() { return program.view().drawingPlane(); }
  RealPoint onPage(RealPoint place) { return ground_.map(place * mm); }
  /// From where the parts lie to the plane in use, and back.
  RealPoint inUse(RealPoint place) { return plane().inverted().map(onPage(place)) * (1.0 / mm); }
  RealPoint onGround(RealPoint place) {
    return ground_.inverted().map(plane().map(place * mm)) * (1.0 / mm);
  }
  const document::Node& node(NodeId id) { return *program.document().version().find(id); }

  /// Whether a part that was drawn after so many others covers a place.
  bool isHidden(RealPoint place, std::size_t behind) {
    // Parts are stacked in the order of parts_, so only those from index behind onwards can cover
    // the place. Unfilled ones hide nothing, and words are never marked as filled.
    return std::ranges::any_of(
        parts_.begin() + std::ptrdiff_t(behind), parts_.end(), [&](const Part& part) {
          if (!part.isFilled) return false;
          bool isInside = false;
          for (std::size_t i = 0; i < part.outline.size(); ++i) {
            const RealPoint a = part.outline[i], b = part.outline[(i + 1) % part.outline.size()];
            // A place on the rim of the covering part counts as seen. This also keeps the crossing
            // test below away from places on a side, where rounding would decide it.
            if (length(Segment::line(a, b).nearest(place).point - place) < 0.1) return false;
            // Counts the sides that a ray to the right crosses; an odd number means inside. The
            // first half makes sure that a and b lie on different sides of the ray, so the
            // division is never by zero.
            if ((a.y > place.y) != (b.y > place.y) &&
                place.x < a.x + (b.x - a.x) * (place.y - a.y) / (b.y - a.y))
              isInside = !isInside;
          }
          return isInside;
        });
  }
  /// Whether nobody could take another corner or edge for this place.
  bool isClear(RealPoint place) {
    const RealPoint here = onPage(place);
    // This must be false for the place itself, since the place is often one of the spots compared
    // here; otherwise no corner could ever be clear.
    const auto isBeside = [&](RealPoint other) { return !hand.tells(here, other); };
    bool isOnPart = false, isSeen = false;
    for (std::size_t i = 0; i < parts_.size(); ++i) {
      const Part& part = parts_[i];
      const auto isSeenBeside = [&](RealPoint other) {
        return isBeside(onPage(other)) && !isHidden(other, i + 1);
      };
      // Asks for i + 1, so a part is hidden only by those drawn after it, not by its own filling.
      if (std::ranges::any_of(part.spots, isSeenBeside)) return false;
      // The middle of a box is marked whatever that surrounds.
      const Rect box = part.spots.empty() ? Rect() : program.document().version().box(part.drawn);
      if (!box.isEmpty() && isBeside(RealPoint(box.centre()))) return false;
      if (part.centre && isSeenBeside(*part.centre)) return false;
      bool isHere = part.centre && length(*part.centre - place) < 0.01;
      for (std::size_t k = 0; k < part.outline.size(); ++k) {
        const Segment side =
            Segment::line(part.outline[k], part.outline[(k + 1) % part.outline.size()]);
        // With the grid on, the point where a line from the last node would meet this side at
        // right angles is one more place to be confused with, even if the side itself is not near.
        if (withGrid_ && !line_.empty() && isSeenBeside(footOn(side, line_.back()))) return false;
        const RealPoint nearest = side.nearest(place).point;
        // The place lies on this side, so the other points of the side are no rivals and are not
        // compared.
        if (length(onPage(nearest) - here) < 0.02 * mm) {
          isHere = true;
          continue;
        }
        if (isSeenBeside(nearest)) return false;
        // The nearest point may be covered while a stretch a little further along is in view and
        // still within reach. So 41 points along the side are tried, not just the nearest.
        for (int step = 0; step <= 40; ++step)
          if (isSeenBeside(side.at(step / 40.0))) return false;
      }
      isOnPart |= isHere;
      isSeen |= isHere && !isHidden(place, i + 1);
    }
    // A place that belongs only to covered parts cannot be aimed at. One that is on no part at
    // all, such as a grid crossing, passes.
    if (isOnPart && !isSeen) return false;
    // What has been drawn so far attracts the pointer as well: its nodes, and the straight lines
    // between them.
    for (std::size_t i = 0; i < line_.size(); ++i) {
      if (isBeside(onPage(line_[i]))) return false;
      if (i > 0 &&
          isBeside(Segment::line(onPage(line_[i - 1]), onPage(line_[i])).nearest(here).point))
        return false;
    }
    return !withGrid_ || !isBesideGrid(place, 8);
  }
  /// Where a line from there ends at right angles, on the plane in use.
  RealPoint footOn(const Segment& side, RealPoint from) {
    const RealPoint start = inUse(side.start), way = inUse(side.end) - start;
    // The share along the side is worked out on the plane in use, where the angle counts, and
    // applied to the side on the ground; the maps between them keep such shares. With both planes
    // alike, a side from (0, 0) to (10, 0) and a start at (4, 7) give 40 / 100, so (4, 0). The
    // share is not limited, so the foot may lie beyond either end.
    return side.at(dot(inUse(from) - start, way) / dot(way, way));
  }
  /// Nearer than so many pixels, but not on it.
  bool isBesideGrid(RealPoint place, double pixels) {
    const RealPoint there = inUse(place);
    const RealPoint crossing{std::round(there.x / 5) * 5, std::round(there.y / 5) * 5};
    // Rounding finds the nearest crossing on the plane, but on a tilted plane a neighbour can be
    // nearer on the page, so its four neighbours are measured too. For (7, 11) these are (5, 10),
    // (10, 10), (0, 10), (5, 15) and (5, 5).
    return std::ranges::any_of(
        std::array<RealPoint, 5>{{{0, 0}, {5, 0}, {-5, 0}, {0, 5}, {0, -5}}}, [&](RealPoint way) {
          const double distance = length(onPage(onGround(crossing + way)) - onPage(place));
          return distance >= 0.02 * mm && distance <= pixels * hand.pixel();
        });
  }
  /// The handles of what is selected take a press.
  bool isBesideHandles(RealPoint place) {
    const NodeId selected = program.document().selection().first();
    const auto part =
        std::ranges::find(parts_, selected, [](const Part& each) { return each.drawn.id; });
    if (part == parts_.end()) return false;
    // The selected part's own corners, quadrants and side middles may still be used. Other places
    // within 40 pixels of its box are refused.
    const bool isOwn = std::ranges::any_of(
        part->spots, [&](RealPoint spot) { return length(spot - place) < 0.01; });
    const int reach = int(40 * hand.pixel());
    return !isOwn && program.document()
                         .version()
                         .box(node(selected))
                         .grown(reach)
                         .contains(rounded(onPage(place)));
  }
  bool look(const std::vector<RealPoint>& places) {
    std::vector<RealPoint> there;
    for (const RealPoint place : places) there.push_back(onPage(place));
    // The test is passed as a function, not as a finished answer, because what is clear depends on
    // how large a pixel is in the view at that moment.
    return hand.look(there, [&] {
      return std::ranges::all_of(places, [&](RealPoint place) { return isClear(place); });
    });
  }

  const Part& somePart() { return parts_[std::size_t(hand.number(6))]; }
  RealPoint someSpot() {
    // Crossings belong to the grid of the plane in use, so the place is brought back to the
    // ground, where all other places are kept.
    if (withGrid_ && hand.number(2)) return onGround(raster(30, 20) - RealPoint{75, 50});
    const Part& part = somePart();
    // One more than there are spots: the extra number stands for the centre, or for the first spot
    // if the part has none.
    const std::size_t spot = std::size_t(hand.number(int(part.spots.size()) + 1));
    return spot < part.spots.size() ? part.spots[spot] : part.centre.value_or(part.spots[0]);
  }
  /// Apart from each other.
  std::vector<RealPoint> someSpots(std::size_t number) {
    std::vector<RealPoint> spots;
    while (spots.size() < number) {
      const RealPoint spot = someSpot();
      if (std::ranges::all_of(spots, [&](RealPoint other) { return length(spot - other) > 4; }))
        spots.push_back(spot);
    }
    return spots;
  }

  std::string textOf(const std::vector<RealPoint>& places) {
    std::string text;
    for (const RealPoint place : places)
      text += " (" + std::to_string(place.x) + " " + std::to_string(place.y) + ")";
    return text;
  }
  std::vector<RealPoint> nodesOf(const document::Node& object) {
    std::vector<RealPoint> nodes;
    const geometry::Path& path = *object.path;
    for (std::size_t i = 0; i < path.points.size(); ++i) {
      // A closed path repeats its first point at the end, and that must not count as another node.
      // The comparison is with points[0], so this is meant for paths of a single subpath. Control
      // points are left out by isNode().
      const bool closes = i > 0 && path.types[i].isClosed() && path.points[i] == path.points[0];
      if (!path.types[i].isNode() || closes) continue;
      const RealPoint there = object.transformation.map(RealPoint(path.points[i]));
      nodes.push_back(ground_.inverted().map(there) * (1.0 / mm));
    }
    return nodes;
  }
  std::vector<RealPoint> drawn() { return nodesOf(*hand.objects().back()); }
  void expectSame(const std::vector<RealPoint>& is, const std::vector<RealPoint>& meant) {
    const auto isThere = [](RealPoint a, RealPoint b) { return length(a - b) < 0.01; };
    // Neither the starting node nor the direction matters, but the number of nodes does: a doubled
    // or lost node fails even if every place is right.
    EXPECT_TRUE(std::ranges::is_permutation(is, meant, isThere))
        << "is" << textOf(is) << "\nnot" << textOf(meant);
  }
  void expectLine(const std::vector<RealPoint>& meant, bool isClosed) {
    // Exactly one new object. A line that fell apart into pieces, or a click that made something
    // extra, shows up here before the nodes are compared.
    ASSERT_EQ(hand.objects().size(), parts_.size() + 1);
    const std::vector<RealPoint> is = drawn();
    expectSame(is, meant);
    EXPECT_EQ(geometry::hasOpenSubpath(*hand.objects().back()->path), !isClosed);
  }

  bool clickOn(RealPoint place, test_input::Modifiers keys = {}) {
    // Handles matter only for the first press; once line_ has a node, the line under way takes the
    // clicks. Nothing is clicked if this returns false, and the caller gives up.
    if (!look({place}) || (line_.empty() && isBesideHandles(place))) return false;
    hand.click(hand.near(onPage(place)), keys);
    return true;
  }

  /// From corner to corner, and back to the first one or not. What is dragged becomes smooth.
  void drawCorners() {
    const bool isClosed = hand.number(2);
    const std::vector<RealPoint> corners = someSpots(std::size_t(3 + hand.number(3)));
    ASSERT_TRUE(program.command(cmd::bezierTool));
    for (const RealPoint corner : corners) {
      if (!look({corner}) || (line_.empty() && isBesideHandles(corner))) return leaveOut();
      const Point place = hand.near(onPage(corner));
      // About one corner in four is dragged instead of clicked. The drag shapes the curve there,
      // but the node must still be where the press was meant.
      if (hand.number(4))
        hand.click(place);
      else
        hand.drag(place, hand.beside(place, 25, 15));
      line_.push_back(corner);
    }
    if (isClosed && !clickOn(corners[0])) return leaveOut();
    if (!isClosed) hand.key(VK_RETURN);
    expectLine(corners, isClosed);
  }
  /// Each line goes on from the end of the last one.
  void drawLines() {
    const bool isClosed = hand.number(2);
    std::vector<RealPoint> corners = someSpots(std::size_t(3 + hand.number(2)));
    const std::size_t number = corners.size();
    if (isClosed) corners.push_back(corners[0]);
    ASSERT_TRUE(program.command(cmd::freehandTool));
    for (std::size_t i = 1; i < corners.size(); ++i) {
      // Each inner corner is clicked twice, once to end a line and once to begin the next. A
      // closed triangle A B C takes the clicks A, B, B, C, C, A and must still end up as one
      // object with three nodes.
      if (!clickOn(corners[i - 1])) return leaveOut();
      line_.push_back(corners[i - 1]);
      if (!clickOn(corners[i])) return leaveOut();
    }
    corners.resize(number);
    expectLine(corners, isClosed);
  }
  void drawBox() {
    const std::vector<RealPoint> ends = someSpots(2);
    const RealPoint start = inUse(ends[0]), high = inUse(ends[1]), way = high - start;
    // Sides shorter than 4 mm on the plane in use would bring the nodes too close together to tell
    // which one was hit.
    if (std::min(std::abs(way.x), std::abs(way.y)) < 4 || !look(ends) || isBesideHandles(ends[0]))
      return leaveOut();
    const bool isRound = hand.number(2), isCentred = hand.number(2);
    ASSERT_TRUE(program.command(isRound ? cmd::ellipseTool : cmd::rectangleTool));
    const Point from = hand.near(onPage(ends[0])), to = hand.near(onPage(ends[1]));
    hand.drag(from, to, {.shift = isCentred});
    // With Shift the start is the middle, so the opposite corner is mirrored through it. A drag
    // from (0, 0) to (10, 6) gives corners from (-10, -6) to (10, 6). This is done on the plane in
    // use, since the sides run along its axes.
    const RealPoint low = isCentred ? start - way : start, middle = (low + high) * 0.5;
    std::vector<RealPoint> nodes{low, {low.x, high.y}, high, {high.x, low.y}};
    if (isRound)
      nodes = {{low.x, middle.y}, {high.x, middle.y}, {middle.x, low.y}, {middle.x, high.y}};
    for (RealPoint& node : nodes) node = onGround(node);
    expectLine(nodes, true);
  }
  /// Along an axis, level with a corner or a centre that is pointed at.
  void drawLevel() {
    const RealPoint from = someSpot();
    const Part& part = somePart();
    // At a corner of sides that run aslant on the plane in use, these can be meant.
    if (plane() != ground_ || part.outline.size() == 3) return leaveOut();
    const RealPoint to =
        part.isRound || (part.centre && hand.number(2)) ? *part.centre : hand.oneOf(part.outline);
    const RealPoint start = inUse(from), level = inUse(to), way = level - start;
    const bool isUp = hand.number(2), usesKey = hand.number(3);
    const double along = std::abs(isUp ? way.y : way.x), beside = std::abs(isUp ? way.x : way.y);
    const int key = keyAlong(isUp);
    // With a key the axis is fixed, so the place may lie far to the side; on the flat plane there
    // is no such key. With Control the place has to be within a tenth of the axis: from (0, 0),
    // pointing at (40, 3) is accepted and the line must end at (40, 0).
    if (along < 4 || (usesKey ? !key : beside > along * 0.1)) return leaveOut();
    ASSERT_TRUE(program.command(hand.number(2) ? cmd::freehandTool : cmd::bezierTool));
    if (!clickOn(from) || !look({to})) return leaveOut();
    if (usesKey) test_input::hold(program.view(), key, true);
    hand.click(hand.near(onPage(to)), {.control = !usesKey});
    if (usesKey) test_input::hold(program.view(), key, false);
    hand.key(VK_RETURN);
    expectLine({from, onGround(isUp ? RealPoint{start.x, level.y} : RealPoint{level.x, start.y})},
               false);
  }
  /// That keeps to an axis of the plane; none for what is drawn flat.
  int keyAlong(bool isUp) {
    switch (program.view().activePlane()) {
      case EDrawingPlane::xy:
        return isUp ? 'Y' : 'X';
      case EDrawingPlane::zy:
        return isUp ? 'Y' : 'Z';
      case EDrawingPlane::xz:
        return isUp ? 'Z' : 'X';
      default:
        return 0;
    }
  }
  void drawTangent() {
    const Part& disc = somePart();
    const RealPoint from = someSpot();
    if (!disc.isRound) return leaveOut();
    const RealPoint way = from - *disc.centre;
    const double radius = length(disc.spots[0] - *disc.centre), distance = length(way);
    if (distance < radius + 4) return leaveOut();
    // The radius to the touching point and the line from outside form a right angle, so the angle
    // at the centre has the cosine radius / distance. With radius 5 and a start 10 to the right of
    // the centre this is 60 degrees, touching at (2.5, 4.33) or its mirror image. Touching
    // survives the mapping between planes, so no conversion is needed here, unlike in footOn().
    const double turn =
        std::atan2(way.y, way.x) + std::acos(radius / distance) * (hand.number(2) ? 1 : -1);
    const RealPoint to = *disc.centre + RealPoint{std::cos(turn), std::sin(turn)} * radius;
    drawTo(from, to, '5');
  }
  void drawPerpendicular() {
    const Part& part = somePart();
    const RealPoint from = someSpot();
    if (part.isRound) return leaveOut();
    const std::size_t side = std::size_t(hand.number(int(part.outline.size())));
    const RealPoint start = part.outline[side],
                    end = part.outline[(side + 1) % part.outline.size()];
    const RealPoint to = footOn(Segment::line(start, end), from);
    const double along = dot(to - start, end - start) / dot(end - start, end - start);
    // Feet beyond the side, or within a twentieth of its ends, are left out because the corner
    // there would compete.
    if (along < 0.05 || along > 0.95 || length(to - from) < 4) return leaveOut();
    drawTo(from, to, '8');
  }
  void drawTo(RealPoint from, RealPoint to, int key) {
    // The key is always held with the grid on, where crossings compete for the same place; without
    // the grid, half the lines must find it unaided.
    const bool holdsKey = withGrid_ || hand.number(2);
    ASSERT_TRUE(program.command(cmd::freehandTool));
    if (!clickOn(from) || !look({to})) return leaveOut();
    if (holdsKey) test_input::hold(program.view(), key, true);
    hand.clickNear(onPage(to));
    if (holdsKey) test_input::hold(program.view(), key, false);
    expectLine({from, to}, false);
  }
  void connect() {
    const auto end = [&] {
      const Part& part = somePart();
      return part.isRound || (part.centre && hand.number(2)) ? *part.centre : part.outline[0];
    };
    const RealPoint from = end(), to = end();
    if (length(to - from) < 4 || !look({from, to})) return leaveOut();
    ASSERT_TRUE(program.command(hand.number(2) ? cmd::connectorTool : cmd::angledConnectorTool));
    hand.dragNear(onPage(from), onPage(to));
    ASSERT_EQ(hand.objects().size(), parts_.size() + 1);
    const std::vector<RealPoint> is = drawn();
    // Here the order counts: the connector must run from the first place to the second. Nodes in
    // between are not checked, as an angled connector may have some.
    EXPECT_LT(length(is.front() - from), 0.01) << textOf({is.front(), from});
    EXPECT_LT(length(is.back() - to), 0.01) << textOf({is.back(), to});
  }
  /// By hand, from spot to spot.
  void drawByHand() {
    const std::vector<RealPoint> ends = someSpots(2);
    if (!look(ends) || isBesideHandles(ends[0])) return leaveOut();
    ASSERT_TRUE(program.command(cmd::freehandTool));
    const Point from = hand.near(onPage(ends[0])), to = hand.near(onPage(ends[1]));
    // A bow to one side, a fifth of the distance at its highest: a stroke 100 long swings out by
    // 20 halfway, where the sine is 1. It returns to nothing at both ends, so just the shape
    // between them is unsteady.
    const RealPoint way = RealPoint(to) - RealPoint(from), aside{-way.y * 0.2, way.x * 0.2};
    hand.move(from);
    hand.press(from);
    for (int i = 1; i < 20; ++i)
      hand.move(rounded(RealPoint(from) + way * (i / 20.0) +
                        aside * std::sin(i * std::numbers::pi / 20)));
    hand.move(to);
    hand.release(to);
    ASSERT_EQ(hand.objects().size(), parts_.size() + 1);
    const std::vector<RealPoint> is = drawn();
    EXPECT_LT(length(is.front() - ends[0]), 0.01) << textOf({is.front(), ends[0]});
    EXPECT_LT(length(is.back() - ends[1]), 0.01) << textOf({is.back(), ends[1]});
  }
  /// Anywhere on a side, where nothing else is.
  void drawToEdge() {
    const Part& part = somePart();
    const std::size_t side = std::size_t(hand.number(int(part.outline.size())));
    const RealPoint start = part.outline[side],
                    end = part.outline[(side + 1) % part.outline.size()];
    // Between a tenth and nine tenths of the side, so the corners themselves are never chosen.
    const RealPoint from = someSpot(), to = start + (end - start) * (0.1 * (1 + hand.number(9)));
    if (length(to - from) < 4 || !look({from, to}) || isBesideHandles(from)) return leaveOut();
    // A line counts as twice as far away as the grid.
    if (withGrid_ && isBesideGrid(to, 12)) return leaveOut();
    const bool isByHand = hand.number(2);
    ASSERT_TRUE(program.command(cmd::freehandTool));
    if (isByHand) {
      hand.dragNear(onPage(from), onPage(to));
    } else {
      hand.clickNear(onPage(from));
      hand.clickNear(onPage(to));
    }
    ASSERT_EQ(hand.objects().size(), parts_.size() + 1);
    const Segment edge = Segment::line(onPage(start), onPage(end));
    const RealPoint last = onPage(drawn().back());
    // Along the side the hand's error remains, so the end is not compared with one exact place. It
    // must lie on the side, and within some pixels of where it was meant.
    EXPECT_LT(length(edge.nearest(last).point - last), (part.isRound ? 0.05 : 0.01) * mm);
    EXPECT_LT(length(last - onPage(to)), (withGrid_ ? 14 : 8) * hand.pixel());
  }
  /// An open line is closed by its last node, which is dropped on the first.
  void joinEnds() {
    const std::vector<RealPoint> corners = someSpots(4);
    ASSERT_TRUE(program.command(cmd::bezierTool));
    for (const RealPoint corner : corners) {
      if (!clickOn(corner)) return leaveOut();
      line_.push_back(corner);
    }
    hand.key(VK_RETURN);
    ASSERT_TRUE(program.command(cmd::nodeTool));
    if (!look({corners[3], corners[0]})) return leaveOut();
    hand.dragNear(onPage(corners[3]), onPage(corners[0]));
    // The fourth corner merges into the first, so three nodes are left of the four that were
    // drawn.
    expectLine({corners[0], corners[1], corners[2]}, true);
  }

  /// From one side of a plate to another.
  void cut() {
    const Part& part = somePart();
    if (part.isRound || !part.centre) return leaveOut();
    const std::size_t sides = part.outline.size(), one = std::size_t(hand.number(int(sides)));
    // Adds one to three to the first side of the four, so the second side is always a different
    // one.
    const std::size_t other = (one + 1 + std::size_t(hand.number(int(sides) - 1))) % sides;
    const RealPoint from = part.spots[sides + one], to = part.spots[sides + other];
    const Rect box = program.document().version().box(part.drawn);
    // A neighbour touching the plate might be cut as well or attract the clicks, which would spoil
    // the count below.
    for (const Part& other : parts_)
      if (&other != &part && program.document().version().box(other.drawn).touches(box))
        return leaveOut();
    ASSERT_TRUE(program.command(cmd::knifeTool));
    if (!clickOn(from) || !clickOn(to)) return leaveOut();
    ASSERT_EQ(hand.objects().size(), parts_.size() + 1);
    std::vector<RealPoint> nodes, meant = part.outline;
    for (const document::Node* piece : hand.objects()) {
      const auto isPiece = [&](const Part& each) { return each.drawn.id == piece->id; };
      const auto known = std::ranges::find_if(parts_, isPiece);
      // Skips the other parts but keeps the plate's own id, since one of the two pieces may carry
      // it on.
      if (known != parts_.end() && &*known != &part) continue;
      EXPECT_FALSE(geometry::hasOpenSubpath(*piece->path));
      std::ranges::copy(nodesOf(*piece), std::back_inserter(nodes));
    }
    // Each cut place is a node of both pieces, so it is expected twice: four corners and four cut
    // ends make eight nodes.
    meant.insert(meant.end(), {from, from, to, to});
    expectSame(nodes, meant);
    // This cannot wait for the test's own undoing, because drawSomething() looks up every part and
    // compares it before that.
    ASSERT_TRUE(program.command(cmd::undo));
  }
  /// A new corner is pulled out of a side.
  void bend() {
    const Part& part = somePart();
    if (part.isRound) return leaveOut();
    const std::size_t sides = part.outline.size(), side = std::size_t(hand.number(int(sides)));
    const RealPoint from = part.spots[sides + side], to = someSpot();
    // Its own sides and its middle move.
    const auto isOwn = [&](RealPoint spot) { return length(spot - to) < 4; };
    if (std::ranges::any_of(part.spots, isOwn) || isOwn(part.centre.value_or(from)) ||
        !look({from, to}))
      return leaveOut();
    tools::selectOnly(program.document(), {part.drawn.id});
    (void)program.command(cmd::convertToCurves);
    ASSERT_TRUE(program.command(cmd::nodeTool));
    // The double click adds the node without any miss, at the exact middle of the side; only the
    // drag that follows is unsteady.
    hand.doubleClick(rounded(onPage(from)));
    hand.dragNear(onPage(from), onPage(to));
    std::vector<RealPoint> meant = part.outline;
    meant.push_back(to);
    expectSame(nodesOf(node(part.drawn.id)), meant);
    tools::selectOnly(program.document(), {});
    while (hand.steps() > steps_) ASSERT_TRUE(program.command(cmd::undo));
  }

  void leaveOut() { isLeftOut_ = true; }

  void drawSomething(int action) {
    const std::pair<const char*, void (DrawingWalk::*)()> intentions[] = {
        {"corners", &DrawingWalk::drawCorners},
        {"lines", &DrawingWalk::drawLines},
        {"box", &DrawingWalk::drawBox},
        {"level", &DrawingWalk::drawLevel},
        {"tangent", &DrawingWalk::drawTangent},
        {"perpendicular", &DrawingWalk::drawPerpendicular},
        {"connector", &DrawingWalk::connect},
        {"by hand", &DrawingWalk::drawByHand},
        {"join", &DrawingWalk::joinEnds},
        {"edge", &DrawingWalk::drawToEdge},
        {"cut", &DrawingWalk::cut},
        {"bend", &DrawingWalk::bend}};
    const auto& [name, intention] = intentions[hand.number(int(std::size(intentions)))];
    // Noted before anything changes the document, as the undoing goes back to exactly this number
    // of steps.
    steps_ = hand.steps();
    line_.clear();
    isLeftOut_ = false;
    withGrid_ = hand.number(3) == 0;
    // The plane changes in about a third of the actions and stays for those that follow, so
    // drawing often happens on another plane than the one the parts lie on.
    if (hand.number(3) == 0) ASSERT_TRUE(program.command(hand.oneOf(planes)));
    program.document().GetDocPrefs()->SetSnapToGrid(withGrid_);
    SCOPED_TRACE(std::to_string(action) + (withGrid_ ? " grid " : " ") + name);
    if (hand.number(2))
      tools::selectOnly(program.document(), {});
    else
      tools::selectOnly(program.document(), {somePart().drawn.id});
    (this->*intention)();
    // Ends a line that was left half drawn when the intention gave up.
    hand.key(VK_ESCAPE);
    ASSERT_TRUE(program.command(cmd::pickTool));
    for (const Part& part : parts_) {
      const document::Node& is = node(part.drawn.id);
      // Words may have no path, and then only their transformation is compared.
      EXPECT_TRUE((!is.path || *is.path == *part.drawn.path) &&
                  is.transformation == part.drawn.transformation);
    }
  }

  // The flat plane is listed twice, so it comes up in two choices out of five.
  static inline const std::vector<UINT> planes{cmd::flatPlane, cmd::flatPlane, cmd::planeXY,
                                               cmd::planeZY, cmd::planeXZ};
  // Must stand before hand, which is built from it; members are constructed in the order they are
  // declared.
  RunningProgram program;
  UnsteadyHand hand{program, GetParam()};
  Matrix ground_;
  std::vector<Part> parts_;
  /// What is being drawn has been here.
  std::vector<RealPoint> line_;
  std::size_t steps_ = 0;
  bool withGrid_ = false;
  bool isLeftOut_ = false;
};

}  // namespace

TEST_P(DrawingWalk, DrawsWhatIsMeant) {
  for (int action = 0; action < 100; ++action) {
    // Each action has to begin with nothing but the parts, since the checks expect just one object
    // more than those. The loop goes back over however many steps the action took, including none.
    drawSomething(action);
    while (hand.steps() > steps_) ASSERT_TRUE(program.command(cmd::undo));
  }
}

// Each seed is a walk of its own, with its own parts, projection and hundred actions.
INSTANTIATE_TEST_SUITE_P(Seeds, DrawingWalk, seeds(3));

// A hand that knows where things belong, and misses that by up to two pixels: they come to lie
// there exactly, and all else stays as it was.
#include "document/EffectGroups.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/Guidelines.h"
#include "document/operations/Properties.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "fills/Fill.h"
#include "geometry/Segment.h"
#include "geometry/Shapes.h"
#include "harness/Seeds.h"
#include "harness/Unlogged.h"
#include "names/commands.h"
#include "raster/Builder.h"
#include "src/states/UnsteadyHand.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"
#include "tools/extrude/ExtrudeTool.h"

namespace {

using document::NodeId;
using document::PathType;
using Places = std::vector<RealPoint>;
// Sizes and places are given in whole millimetres and multiplied by this only where a matrix, a
// recipe or a tolerance needs document units.
constexpr int mm = unitsPerMillimetre;

// Takes its list by value, so that the caller's record of the old spots stays as it was.
Places moved(Places places, RealPoint way) {
  for (RealPoint& place : places) place = place + way;
  return places;
}

/// Plates, bars, holes, brackets and assemblies on a plane, some of which touch. All lie on a grid
/// of 5 mm.
class Draughtsman : public testing::TestWithParam<int> {
 protected:
  // The plane has to be in use before the first part is added, since add() puts each shape through
  // plane().
  Draughtsman() {
    hand.apart = 10;
    hand.chooseProjection(3);
    EXPECT_TRUE(program.command(
        hand.oneOf(std::vector{cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ})));
    // All come out as multiples of 5: a width between 30 and 50 mm, a height between 20 and 40, a
    // hole of 10 or 15.
    const int width = steps(6, 10), height = steps(4, 8), hole = steps(2, 3);
    addPlate({0, 0, width, height});
    // Begins where the first plate ends, so the two share part of an upright side.
    addPlate({width, steps(0, 3), steps(4, 6), steps(4, 6)});
    // Stands on the upper edge of the first plate. With a height of 2, 3 or 12 mm its own upper
    // edge and centre are off the 5 mm grid, which isLaidOnGrid() has to reckon with.
    addPlate({steps(0, 3), height, steps(3, 6), hand.oneOf(std::vector{2, 3, 5, 12})});
    addHole({10, 10, hole, hole});
    addPlate({-60, -10, steps(4, 6), steps(4, 6)});
    addHole({-60, 40, steps(4, 6), steps(4, 6)});
    // One with round corners, and one that is turned.
    const int radius = 4 * hand.number(2), turn = 15 * hand.number(7);
    addPlate({20, -45, steps(4, 6), steps(4, 6)}, radius);
    addPlate({-25, -50, steps(4, 6), steps(3, 4)}, 0, turn);
    addBracket({-75, -60, steps(4, 6), steps(4, 6)});
    addAssembly({60, -60, steps(8, 10), steps(5, 6)});
    if (program.view().activePlane() == EDrawingPlane::flat) {
      addText({-60, 75, steps(6, 8), steps(2, 3)});
      addPicture({0, 75, steps(4, 8), steps(2, 3)});
    }
  }
  int steps(int least, int most) { return 5 * hand.between(least, most); }

  /// In millimetres on the plane.
  struct Box {
    int x, y, width, height;
  };
  // The radius is in millimetres and the same at all four corners; the turn is in degrees.
  void addPlate(Box box, int radius = 0, int turn = 0) {
    const int round = radius * mm;
    const document::RectangleRecipe recipe{
        box.width * mm, box.height * mm, {round, round, round, round}};
    add(PathType::rectangle, recipe, box, turn);
  }
  void addHole(Box box) {
    add(PathType::ellipse, document::EllipseRecipe{box.width * mm, box.height * mm}, box);
  }
  /// As drawn from corner to corner: 10 mm wide below, and to the right.
  void addBracket(Box box) {
    document::Node bracket;
    bracket.pathType = PathType::curve;
    geometry::Path outline;
    const int width = box.width, height = box.height;
    // A box of 20 by 30 mm gives 0,0 then 20,0 then 20,30 then 10,30 then 10,10 then 0,10. The box
    // has to be wider and higher than 10 mm, or the outline would fold over itself; the
    // constructor asks for at least 20.
    outline.moveTo(at(0, 0));
    for (const Point corner :
         {at(width, 0), at(width, height), at(width - 10, height), at(width - 10, 10), at(0, 10)})
      outline.lineTo(corner);
    outline.close();
    bracket.path = std::make_shared<geometry::Path>(std::move(outline));
    add(std::move(bracket), box);
  }
  /// A plate with a hole and a bar, as a group or a symbol.
  void addAssembly(Box box) {
    // The members are added like any other parts, and so end up in parts_ from this index on. That
    // range is then selected and made into one.
    const std::size_t first = parts_.size();
    addPlate(box);
    addHole({box.x + 5, box.y + 5, 10, 10});
    // Even the smallest box, 40 by 25 mm, has room for both: the hole reaches from 5 to 15 mm
    // across, the bar from 20 to 35.
    addPlate({box.x + 20, box.y + 5, 15, 5});
    tools::selectOnly(program.document(), {parts_.begin() + std::ptrdiff_t(first), parts_.end()});
    if (hand.number(2))
      EXPECT_TRUE(program.command(cmd::groupObjects));
    else
      EXPECT_TRUE(LogSymbolCreate(program.document(), ""));
    // The members give way to the whole, which the command has left selected. Were they kept, an
    // action could pick a member as a part of its own.
    parts_.resize(first);
    parts_.push_back(program.document().selection().first());
  }
  template <class Recipe>
  void add(PathType type, Recipe recipe, Box box, int turn = 0) {
    add(tools::shapeOf(type, document::Recipe(recipe), {}), box, turn);
  }
  void add(document::Node shape, Box box, int turn = 0) {
    // Turned about the origin first and moved afterwards; the other way round, the turn would
    // carry the shape away from its box.
    const Matrix place =
        then(Matrix::rotation(turn, RealPoint()), Matrix::translation(box.x * mm, box.y * mm));
    // The plane comes last, so that box and turn are reckoned on the plane and only the result is
    // projected.
    shape.transformation = then(then(shape.transformation, place), plane());
    EXPECT_TRUE(tools::create(program.view(), std::move(shape)));
    // What gets no white fill here tends to be an outline only. Both kinds are wanted, since
    // isCovered() and layUnselected() go by the fill.
    if (hand.number(2))
      EXPECT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::white()))));
    parts_.push_back(program.document().selection().first());
  }

  void addText(Box box) {
    const WNodeHandle text = createFramedText(program.document(), rectOf(box));
    setWords(text, "Oil it");
    parts_.push_back(text.GetStaticID());
  }
  // Neither this nor addText() puts its box through plane(), so both belong on the flat plane,
  // which the constructor sees to.
  void addPicture(Box box) {
    auto details = std::make_shared<document::Details>();
    details->image = raster::Builder::make(raster::Kind::rgb, {300, 150})->finish();
    details->imageBox = rectOf(box);
    document::Node picture;
    picture.pathType = PathType::bitmap;
    // The outline is the image box itself, so spotsOf() finds the corners and the centre of a
    // picture as it does those of a plate.
    picture.path = std::make_shared<geometry::Path>(geometry::rectangle(details->imageBox));
    picture.details = details;
    EXPECT_TRUE(tools::create(program.view(), std::move(picture)));
    parts_.push_back(program.document().selection().first());
  }
  static Rect rectOf(Box box) {
    return Rect::between(at(box.x, box.y), at(box.x + box.width, box.y + box.height));
  }

  Matrix plane() { return program.view().drawingPlane(); }
  // From the document back onto the plane, still in document units. Boxes, grid and axes are
  // reckoned there, where a projection doesn't skew them.
  RealPoint flat(RealPoint place) { return plane().inverted().map(place); }
  // What find() gives is dereferenced unchecked: the id has to be that of a node in the current
  // version.
  const document::Node& node(NodeId id) { return *program.document().version().find(id); }

  /// One of what is seen of a part.
  struct Seen {
    // In the path's own coordinates; only mapped by the place does it lie where it is seen.
    geometry::Path path;
    Matrix place;
    // Stays false for texts, which therefore cover nothing unless outlines count, too.
    bool isFilled = false;
  };
  /// The members of an assembly, the hindmost first.
  std::vector<Seen> seenOf(NodeId part) {
    std::vector<Seen> all;
    // Calls itself for the children, hence a std::function. A node with a path ends the descent, a
    // text stands for its frame, and all else is looked into. Each member is taken with its own
    // transformation alone; nothing of the group's is added.
    const std::function<void(const document::Node&)> look = [&](const document::Node& each) {
      if (each.path) {
        all.push_back({*each.path, each.transformation, each.fill && !each.fill->isNone()});
      } else if (document::isText(each)) {
        const text::Frame frame = *frameOfText(program.document().handle(each));
        // The frame hangs down from the origin of the text, hence the negative height.
        all.push_back({geometry::rectangle(Rect::between({0, 0}, {frame.width, -frame.height})),
                       each.transformation});
      } else {
        program.document().version().forEachChild(each, look);
      }
    };
    look(node(part));
    return all;
  }
  // True of plates and holes. A picture has details but no recipe, and an assembly is judged by
  // its own node, not by its members.
  bool isShape(NodeId part) { return node(part).details && node(part).details->recipe; }
  /// Where one takes hold of a part, and what others are laid on: its nodes, the middles of its
  /// sides and its centre.
  Places spotsOf(NodeId part) {
    // The order is relied on: the centre of the hindmost member comes first, so front() is what
    // others take for the middle, and the same index means the same spot before and after a move.
    // A rectangle of four straight sides gives nine: its centre, then an end and a middle for each
    // side.
    Places spots;
    for (const Seen& seen : seenOf(part)) {
      const auto add = [&](RealPoint spot) { spots.push_back(seen.place.map(spot)); };
      add(RealPoint(seen.path.pointBox().centre()));
      for (const geometry::SegmentPlace side : segmentsOf(seen.path)) {
        // Only the end, since the start of a side is the end of the one before it.
        add(side.segment().end);
        if (side.isLine()) add(side.segment().at(0.5));
      }
    }
    return spots;
  }

  /// One of these that no part in front covers.
  RealPoint spotOf(NodeId part) {
    Places spots = spotsOf(part);
    std::erase_if(spots, [&](RealPoint spot) { return isCovered(part, spot); });
    // If all are covered, the centre is given nevertheless, so a caller for whom that matters has
    // to ask isCovered() itself.
    return spots.empty() ? spotsOf(part).front() : hand.oneOf(spots);
  }
  /// Empty shapes are hit, too, a little beyond their edge.
  bool isCovered(NodeId part, RealPoint spot, bool alsoByOutlines = false) {
    // By default the box in front is taken one unit smaller, so that a spot on a shared edge
    // doesn't count as covered. With outlines it is 1 mm larger all round, and unfilled parts
    // count as well.
    const double edge = alsoByOutlines ? mm : -1;
    // Parts were added from back to front, so only those after this one can cover it. The part has
    // to be in parts_, or the search would start beyond the end.
    return std::any_of(std::ranges::find(parts_, part) + 1, parts_.end(), [&](NodeId front) {
      const auto [middle, half] = boxOf(front);
      const RealPoint from = flat(spot) - middle;
      return (alsoByOutlines || std::ranges::any_of(seenOf(front), &Seen::isFilled)) &&
             std::abs(from.x) < half.x + edge && std::abs(from.y) < half.y + edge;
    });
  }

  /// Answers whether the hand can tell both places from all others that are seen.
  bool look(RealPoint from, RealPoint to, bool withGrid) {
    // The grid is set anew at each call, as an earlier action may have left it on or at another
    // width. A gesture therefore has to come after look(). A grid of 10 mm is a frequency of 0.1.
    WPrefsDoc& preferences = *program.document().GetDocPrefs();
    preferences.SetXGridFreq(1.0 / grid_);
    preferences.SetYGridFreq(1.0 / grid_);
    preferences.SetSnapToGrid(withGrid);
    // Kept for the message if a later expectation fails.
    led_ = "from " + told(from) + " to " + told(to);
    if (withGrid) led_ += " on a grid of " + std::to_string(grid_);
    // Ways of 4 mm or less are refused outright. A refusal isn't a failure: the action ends there
    // without having moved anything.
    return length(to - from) > 4 * mm && hand.look({from, to}, [&] {
      return isClear(from) && isClear(to) && (!withGrid || (seesGrid() && isClearOfGrid(to)));
    });
  }
  bool seesGrid() {
    // A step has to show as more than 16 pixels both to the right and up. It is measured after the
    // projection, which may shorten one of the two.
    return std::ranges::all_of(Places{{1, 0}, {0, 1}}, [&](RealPoint way) {
      return length(plane().mapVector(way * double(grid_ * mm))) > 16 * hand.pixel();
    });
  }
  bool isClearOfGrid(RealPoint place) {
    // The target is held against the grid point nearest to it on the plane, so that the grid can't
    // draw the hand away from the spot that is meant.
    return hand.tells(place, plane().map(onGrid(flat(place))));
  }
  bool isClear(RealPoint place) {
    // Generic, as it is asked about points and about lines. A place that is itself a spot of some
    // part meets itself in the list, so tells() has to let equal places pass.
    const auto tells = [&](const auto& other) { return hand.tells(place, other); };
    return std::ranges::all_of(parts_, [&](NodeId part) {
      // A part that was extruded brings a body along, whose spots can catch the hand just as its
      // own do.
      const NodeId body = effectFor(program.document().version(), node(part), PathType::extrude);
      return std::ranges::all_of(spotsOf(part), tells) &&
             (body == document::noNode || std::ranges::all_of(spotsOf(body), tells)) &&
             std::ranges::all_of(seenOf(part), [&](const Seen& seen) {
               return std::ranges::all_of(linesOf(seen.path, seen.place, false),
                                          [&](const SeenLine& line) {
                                            return tells(line) && tells(line.front().at(0.5));
                                          });
             });
    });
  }
  void expectAt(RealPoint is, RealPoint meant) { expectAt(Places{is}, Places{meant}); }
  // Spots are compared one by one in the order of spotsOf(), and only the one farthest off is
  // reported, so that a part gone astray gives one message instead of nine. Neither list may be
  // empty.
  void expectAt(const Places& are, const Places& meant) {
    ASSERT_EQ(are.size(), meant.size());
    std::size_t worst = 0;
    const auto missed = [&](std::size_t i) { return length(are[i] - meant[i]); };
    for (std::size_t i = 0; i < are.size(); ++i)
      if (missed(i) > missed(worst)) worst = i;
    // A hundredth of a millimetre allows for places being rounded to whole units, but not for the
    // hand's own miss.
    EXPECT_LT(missed(worst), 0.01 * mm) << "spot " << worst << " is at " << told(are[worst])
                                        << " for " << told(meant[worst]) << ", led " << led_;
  }
  // In millimetres on the plane, so that the numbers in a message can be compared with those in
  // the constructor.
  std::string told(RealPoint place) {
    return std::to_string(flat(place).x / mm) + ", " + std::to_string(flat(place).y / mm);
  }

  /// Whether nothing but that part lies there.
  bool isAlone(NodeId part, RealPoint place) {
    const document::Version& version = program.document().version();
    return std::ranges::none_of(parts_, [&](NodeId id) {
      // Goes by the upright box in the document, widened by 8 pixels. For what is turned or
      // projected that is more than the shape takes up, so the answer errs towards no.
      const Rect box = version.box(node(id)).grown(8 * hand.pixel());
      return id != part && box.contains(rounded(place));
    });
  }
  /// There it needn't be selected first.
  void maybeUnselect(NodeId part, RealPoint held) {
    const bool isAmid = std::ranges::any_of(seenOf(part), [&](const Seen& seen) {
      // Comparing exactly works because spotsOf() reckons its centres in the same way. Held by
      // such a centre, the part stays selected.
      return held == seen.place.map(RealPoint(seen.path.pointBox().centre()));
    });
    if (hand.number(2) && !isAmid && isAlone(part, held)) tools::selectOnly(program.document(), {});
  }
  /// A filled part is taken in its middle while another one is selected.
  void layUnselected(NodeId part, NodeId other) {
    const Places before = spotsOf(part);
    const RealPoint from = before.front(), to = spotOf(other);
    if (!isShape(part) || !seenOf(part).front().isFilled || isCovered(part, from, true) ||
        !look(from, to, false))
      return;
    tools::selectOnly(program.document(), {hand.oneOf(parts_)});
    // Measures the box around the selection just made, so it can't be set up any earlier.
    tools::SelectionBox box(program.view(), tools::SelectionBox::Use::measuring);
    // A handle within reach would be taken instead of the part, and the selected one stretched.
    if (box.current().handleAt(hand.pixelOf(rounded(from)), 8) != tools::Handle::none) return;
    hand.dragNear(from, to);
    expectAt(spotsOf(part), moved(before, to - from));
  }

  /// Any spot of a part is laid on any other.
  void lay(NodeId part, NodeId other) {
    const Places before = spotsOf(part);
    const RealPoint from = spotOf(part), to = spotOf(other);
    // One time in four the grid is on as well. The expected move is the same, so the spot has to
    // win over the grid.
    if (!look(from, to, hand.number(4) == 0)) return;
    maybeUnselect(part, from);
    hand.dragNear(from, to);
    expectAt(spotsOf(part), moved(before, to - from));
  }
  // One or two steps to the right and up to two up or down: on a grid of 5 mm that is 5 or 10
  // across and -10 to 10 upright. The second part isn't needed, but all actions share one
  // signature.
  void moveBySteps(NodeId part, NodeId) {
    const int right = grid_ * (hand.number(2) + 1), up = grid_ * (hand.number(5) - 2);
    const RealPoint way = plane().mapVector({double(right * mm), double(up * mm)});
    const Places before = spotsOf(part);
    const RealPoint from = spotOf(part);
    // What snaps to the grid by its own corners ends on a grid point instead of moving by whole
    // steps, so the expectation below wouldn't hold for it.
    if (isLaidOnGrid(part, from) || !look(from, from + way, true)) return;
    maybeUnselect(part, from);
    // The end is reckoned from where the hand really took hold, not from the spot, so the miss at
    // the start isn't added to that at the end.
    const Point start = hand.near(from), end = hand.near(start + way);
    hand.drag(start, end);
    expectAt(spotsOf(part), moved(before, way));
  }
  /// Corners, the centres of circles and all points of texts come to lie on the grid wherever they
  /// were, and so does any point of what has no corner there.
  bool isLaidOnGrid(NodeId part, RealPoint held) {
    // From a point that is on the grid already, whole steps lead to another grid point, and both
    // ways of snapping agree.
    if (isOnGrid(flat(held))) return false;
    const auto [middle, half] = boxOf(part);
    const Places corners{middle, middle - half, middle + half, middle + RealPoint{half.x, -half.y},
                         middle + RealPoint{-half.x, half.y}};
    if (grid_ > 5 && std::ranges::none_of(corners, [&](RealPoint at) { return isOnGrid(at); }))
      return true;
    if (node(part).pathType == PathType::ellipse) return held == spotsOf(part).front();
    if (document::isText(node(part)) || node(part).pathType == PathType::bitmap) return true;
    for (const Seen& seen : seenOf(part)) {
      // Outlines with more points than the bracket's six corners call for are taken as rounded,
      // and their nodes aren't looked at as corners.
      const bool isRounded = seen.path.points.size() > 7;
      for (const Point corner : seen.path.points)
        if (!isRounded && length(seen.place.map(RealPoint(corner)) - held) < 2) return true;
    }
    return false;
  }
  bool isOnGrid(RealPoint place) const { return length(onGrid(place) - place) < 2; }
  RealPoint onGrid(RealPoint place) const {
    const double step = grid_ * mm;
    // On a grid of 5 mm, a place at 12, 8 gives round(2.4) and round(1.6), both 2, and so 10, 10.
    // Halfway places go away from zero: 2.5 becomes 5 and -2.5 becomes -5.
    return RealPoint{std::round(place.x / step), std::round(place.y / step)} * step;
  }

  /// Some parts, maybe as a group, by a spot of one of them.
  void laySeveral(NodeId part, NodeId other) {
    // act() has put the part itself into moved_ already, as the first. Each other one joins with a
    // chance of one in three, except the one that is the target and has to stay.
    for (const NodeId with : parts_)
      if (with != part && with != other && hand.number(3) == 0) moved_.push_back(with);
    std::vector<Places> before;
    for (const NodeId each : moved_) before.push_back(spotsOf(each));
    const RealPoint from = spotOf(part), to = spotOf(other);
    // The marks of several parts don't show their centres.
    if (from == before.front().front() || !look(from, to, false)) return;
    tools::selectOnly(program.document(), moved_);
    // Spots are looked up by the members' own ids afterwards, so they are compared alike whether
    // the parts were grouped or not.
    if (moved_.size() > 1 && hand.number(2)) ASSERT_TRUE(program.command(cmd::groupObjects));
    hand.dragNear(from, to);
    for (std::size_t i = 0; i < moved_.size(); ++i)
      expectAt(spotsOf(moved_[i]), moved(before[i], to - from));
  }
  /// The other half is a mirrored copy, and laid against the first with the spot that they share.
  void layHalf(NodeId part, NodeId) {
    if (document::isText(node(part))) return;
    ASSERT_TRUE(program.command(cmd::duplicate));
    const NodeId half = program.document().selection().first();
    const bool isAcross = hand.number(2);
    const RealPoint middle = boxOf(half)[0];
    Places before = spotsOf(half);
    // Where each spot has to be after mirroring is reckoned beforehand, by turning round one
    // coordinate of its way from the middle of the box on the plane.
    for (RealPoint& place : before) {
      const RealPoint way = flat(place) - middle;
      place =
          plane().map(middle + (isAcross ? RealPoint{-way.x, way.y} : RealPoint{way.x, -way.y}));
    }
    ASSERT_TRUE(program.command(isAcross ? cmd::mirrorLeftToRight : cmd::mirrorTopToBottom));
    led_ = "to the other half";
    expectAt(spotsOf(half), before);
    // Added for the time of the drag, so that isClear() and isCovered() know of the half, which
    // lies in front. Replacing moved_ makes act() check that the first half stayed.
    parts_.push_back(half);
    moved_ = {half};
    // The same index is the same spot of both halves. For a plate 20 mm wide, the left corner of
    // the original is the right one of a half mirrored across; laying that on the original's left
    // corner puts the half flush beside it.
    const std::size_t shared = std::size_t(hand.number(int(before.size())));
    const RealPoint from = before[shared], to = spotsOf(part)[shared];
    if (!isCovered(part, to) && look(from, to, false)) {
      hand.dragNear(from, to);
      expectAt(spotsOf(half), moved(before, to - from));
    }
    parts_.pop_back();
  }
  /// A side onto one that runs alike, held anywhere along it. Nobody sees those of texts.
  void laySide(NodeId part, NodeId other) {
    if (document::isText(node(part)) || document::isText(node(other))) return;
    const Places before = spotsOf(part);
    // The first side may run any way, as no way is given; the second has to run along the first. A
    // way of no length means that there was none.
    const auto from = placeOnSide(part, {}), to = placeOnSide(other, from.second);
    if (length(from.second) == 0 || length(to.second) == 0 || !look(from.first, to.first, false))
      return;
    if (isCovered(part, from.first) || isCornerOfOther(part, from.first)) return;
    // A corner beside the hand is what the part is held by.
    constexpr double beside = 12;
    if (std::ranges::any_of(before, [&](RealPoint spot) {
          return length(spot - from.first) < beside * hand.pixel();
        }))
      return;
    hand.dragNear(from.first, to.first);
    // Sliding along the side is allowed, so the way is read off the result. The first check is
    // only that the part moved as a whole; whether it reached the side is checked next.
    const RealPoint way = spotsOf(part).front() - before.front();
    expectAt(spotsOf(part), moved(before, way));
    // The distance across the side, whatever it is along it. For a side that runs 10, 0 and a miss
    // of 3, 2 the cross product is 20, and divided by the length of 10 leaves 2.
    const double missed = cross(to.second, from.first + way - to.first) / length(to.second);
    EXPECT_LT(std::abs(missed), 0.01 * mm) << "led " << led_;
  }
  /// What touches a side with a corner is taken by that.
  bool isCornerOfOther(NodeId part, RealPoint place) {
    return std::ranges::any_of(parts_, [&](NodeId other) {
      return other != part && std::ranges::any_of(spotsOf(other), [&](RealPoint spot) {
               return length(spot - place) < 0.02 * mm;
             });
    });
  }
  /// With the way that the side runs, which is the wanted one if there is such a side.
  std::pair<RealPoint, RealPoint> placeOnSide(NodeId part, RealPoint wanted) {
    std::vector<geometry::Segment> sides;
    for (const Seen& seen : seenOf(part)) {
      for (const geometry::SegmentPlace each : segmentsOf(seen.path)) {
        const geometry::Segment side = each.segment().mapped(seen.place);
        const RealPoint way = side.end - side.start;
        // The cross product over both lengths is the sine of the angle between them, so sides up
        // to 0.0001 off count as parallel, and so do those that run the opposite way. With nothing
        // wanted both hands of the comparison are 0 and all straight sides pass.
        if (each.isLine() && std::abs(cross(way, wanted)) <= 1e-4 * length(way) * length(wanted))
          sides.push_back(side);
      }
    }
    if (sides.empty()) return {};
    const geometry::Segment side = hand.oneOf(sides);
    // None of these is the middle or an end, which are spots already and would catch the hand by
    // themselves.
    return {side.at(hand.oneOf(std::vector{0.2, 0.3, 0.7, 0.85})), side.end - side.start};
  }
  /// With the body that was made of it, by a spot of its face.
  void layBody(NodeId part, NodeId other) {
    if (!isShape(part)) return;
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = rounded(axes()[2].way * (10.0 * mm))};
    // Made before the spots are chosen, so that isClear() takes the body into account as well.
    // What is compared afterwards is the face alone.
    ASSERT_TRUE(LogExtrude({program.document(), {program.document().handle(part)}},
                           Each<effects::Extrusion>::alike(body)));
    const Places before = spotsOf(part);
    const RealPoint from = spotOf(part), to = spotOf(other);
    if (from == before.front() || !look(from, to, false)) return;
    hand.dragNear(from, to);
    expectAt(spotsOf(part), moved(before, to - from));
  }
  /// The right button is clicked on the way.
  void layCopy(NodeId part, NodeId other) {
    const Places before = spotsOf(part);
    const RealPoint from = spotOf(part), to = spotOf(other);
    if (!look(from, to, false)) return;
    // The button stays down from the start until the release, and the right click falls in
    // between, at the very place where the left one is let go.
    const Point start = hand.near(from), end = hand.near(to);
    hand.hold(start, end);
    test_input::click(program.view(), hand.pixelOf(end), test_input::Button::right);
    hand.release(end);
    // Checked here because the part is in moved_, which act() leaves out.
    expectAt(spotsOf(part), before);
    expectAt(spotsOf(program.document().selection().first()), moved(before, to - from));
  }

  /// Along an axis, until level with a spot of another part.
  void lead(NodeId part, NodeId other) {
    const Places before = spotsOf(part);
    const RealPoint from = spotOf(part), to = spotOf(other);
    // Only the longer half of the way is kept. From 0, 0 to 40, 5 mm the hand goes to the spot
    // itself, but the part is to end at 40, 0, level with it.
    const RealPoint way = flat(to) - flat(from);
    const bool isAcross = std::abs(way.x) > std::abs(way.y);
    const RealPoint along = plane().mapVector(isAcross ? RealPoint{way.x, 0} : RealPoint{0, way.y});
    const bool isFlat = program.view().activePlane() == EDrawingPlane::flat;
    const bool isByCtrl = isFlat || hand.number(2);
    // The sine of the angle between an axis and the way to go, as seen in the document: 0 along
    // it, 1 across. For 40, 5 against the horizontal it is about 0.12, below the limit of 0.25. An
    // axis of no length gives no number, but the test for 10 mm below refuses that.
    const auto leaves = [&](RealPoint axis) {
      return std::abs(cross(axis, to - from)) / length(axis) / length(to - from);
    };
    // Who only holds Ctrl leads it more or less where it is to go, and not along another axis.
    const bool isToldApart =
        leaves(along) < 0.25 && (isFlat || leaves(axes()[2].way) > leaves(along) + 0.1);
    if (length(along) < 10 * mm || (isByCtrl && !isToldApart) || !look(from, to, false) ||
        !isClear(from + along))
      return;
    // Ctrl takes the members of an assembly, unless that is selected.
    if (!isByCtrl || seenOf(part).size() == 1) maybeUnselect(part, from);
    const Point start = hand.near(from), end = hand.near(to);
    // Ctrl is held during the whole drag, whereas the key of an axis is pressed only on the way.
    isByCtrl ? hand.drag(start, end, {.control = true})
             : dragAlong(axes()[isAcross ? 0 : 1].letter, start, end);
    expectAt(spotsOf(part), moved(before, along));
  }
  /// Out of the plane, by whole steps of the grid.
  void lift(NodeId part, NodeId) {
    if (program.view().activePlane() == EDrawingPlane::flat) return;
    const auto [letter, axis] = axes()[2];
    // The axis is the image of one unit, so the projection's foreshortening is already in it. On a
    // grid of 10 mm the part goes up to 50 mm out.
    const RealPoint way = axis * double(grid_ * hand.between(1, 5) * mm);
    const Places before = spotsOf(part);
    const RealPoint from = spotOf(part);
    if (!look(from, from + way, true)) return;
    maybeUnselect(part, from);
    const Point start = hand.near(from), end = hand.near(start + way);
    dragAlong(letter, start, end);
    expectAt(spotsOf(part), moved(before, way));
  }
  struct Axis {
    int letter;
    RealPoint way;
  };
  /// To the right and up on the plane in use, and out of that.
  std::array<Axis, 3> axes() {
    // The order is what matters to callers: index 0 runs to the right on the plane, 1 up, and 2
    // out of it. X and Y are read from the front plane, and Z from the first direction of the side
    // plane.
    const CDrawingProfile& profile = program.document().version().data().drawingProfile;
    const Matrix front = profile.matrixOf(EDrawingPlane::xy);
    const Axis x{'X', front.mapVector({1, 0})}, y{'Y', front.mapVector({0, 1})},
        z{'Z', profile.matrixOf(EDrawingPlane::zy).mapVector({1, 0})};
    switch (program.view().activePlane()) {
      case EDrawingPlane::zy:
        return {z, y, x};
      case EDrawingPlane::xz:
        return {x, z, y};
      default:
        return {x, y, z};
    }
  }
  void dragAlong(int letter, Point from, Point to) {
    // The key goes down only when the drag is halfway, and comes up after the button, so it still
    // counts when the part is put down.
    hand.hold(from, rounded((RealPoint(from) + to) * 0.5));
    test_input::hold(program.view(), letter, true);
    hand.move(to);
    hand.release(to);
    test_input::hold(program.view(), letter, false);
  }

  /// By a handle, until the side or corner lies on a spot of another part, or some steps on.
  void stretch(NodeId part, NodeId other) {
    using tools::Handle;
    // From the lower left corner, counter-clockwise.
    constexpr RealPoint sides[] = {{-1, -1}, {0, -1}, {1, -1}, {1, 0},
                                   {1, 1},   {0, 1},  {-1, 1}, {-1, 0}};
    // One number picks both the handle and its row in the table, so the table has to keep to the
    // order of the handles.
    const int number = hand.number(8);
    const auto handle = Handle(int(Handle::bottomLeft) + number);
    const RealPoint side = sides[number];
    const bool fromMiddle = hand.number(4) == 0, bySteps = hand.number(3) == 0;
    const auto [middle, half] = boxOf(part);
    const RealPoint corner = middle + RealPoint{side.x * half.x, side.y * half.y};
    // From 2 steps back to 4 steps on, counted from the grid point nearest to the corner.
    const int right = hand.number(7) - 2, up = hand.number(7) - 2;
    const RealPoint to =
        bySteps ? onGrid(corner) + RealPoint{double(right), double(up)} * double(grid_ * mm)
                : flat(spotOf(other));
    // How much farther each side goes.
    const RealPoint grown{side.x * (to.x - corner.x), side.y * (to.y - corner.y)};
    // For a half size of 20, 10 about 0, 0, the right handle led from 20, 0 to 30, 7 grows the box
    // by 10, 0, as that handle ignores the height. The half size becomes 25, 10 and the middle 5,
    // 0. From the middle both sides grow: the half size is 30, 10 and the middle stays.
    const RealPoint fixed = fromMiddle ? RealPoint() : side;
    const RealPoint halfNow = half + grown * (fromMiddle ? 1 : 0.5);
    // Also refuses what would shrink below 4 mm or turn inside out, where half the size would be
    // negative.
    if (length(grown) < 4 * mm || std::min(halfNow.x, halfNow.y) < 2 * mm) return;
    const RealPoint middleNow = middle + RealPoint{fixed.x * grown.x, fixed.y * grown.y} * 0.5;

    const RealPoint place = plane().map(corner), target = plane().map(to);
    if (!look(place, target, bySteps)) return;
    tools::SelectionBox box(program.view(), tools::SelectionBox::Use::measuring);
    const RealPoint seen = box.current().shownAt(handle);
    // The handle lies beside the corner: either of them is led there, the other one to nothing
    // else.
    if (!isClear(target + seen - place) || !isClear(target + place - seen)) return;
    const Point start = hand.near(seen);
    // Either the hand itself goes to the target, or it keeps the distance that it had from the
    // corner. By steps it is always the latter.
    const RealPoint end = !bySteps && hand.number(2) ? target : start + target - place;
    // Alt goes with the corners, as the size expected above lets width and height grow each by its
    // own amount.
    hand.drag(start, hand.near(end), {.shift = fromMiddle, .alt = isCorner(handle)});
    const auto now = boxOf(part);
    expectAt(Places{plane().map(now[0]), plane().mapVector(now[1])},
             {plane().map(middleNow), plane().mapVector(halfNow)});
  }
  /// Its middle on the plane, and half its size.
  std::array<RealPoint, 2> boxOf(NodeId part) {
    // Starts inside out, so that the first spot sets all four limits. A curve that bulges beyond
    // its nodes isn't followed there.
    RealPoint low{HUGE_VAL, HUGE_VAL}, high{-HUGE_VAL, -HUGE_VAL};
    for (const RealPoint spot : spotsOf(part)) {
      const RealPoint place = flat(spot);
      low = {std::min(low.x, place.x), std::min(low.y, place.y)};
      high = {std::max(high.x, place.x), std::max(high.y, place.y)};
    }
    return {(low + high) * 0.5, (high - low) * 0.5};
  }

  /// About one of its spots, by steps of 15 degrees.
  void turn(NodeId part, NodeId) {
    const Places before = spotsOf(part);
    const RealPoint middle = before.front(), centre = spotOf(part), aside = at(50, 0);
    // A turn has no target to look at, so two places 50 mm to either side of the centre stand in
    // for one.
    if (!look(centre - aside, centre + aside, false) || !isClear(centre)) return;
    // The part is selected already, and a click on its middle switches the box from stretching to
    // turning, which is asserted below.
    hand.clickNear(middle);
    if (centre != middle) hand.dragNear(middle, centre);
    tools::SelectionBox box(program.view(), tools::SelectionBox::Use::measuring);
    ASSERT_EQ(box.mode(), tools::SelectionBox::Mode::turn);
    // Every second handle from the lower left one is a corner, as in the table of stretch().
    const auto handle = tools::Handle(int(tools::Handle::bottomLeft) + 2 * hand.number(4));
    const RealPoint seen = box.current().shownAt(handle);
    // The nearer the handle, the more a miss turns the part. At 60 pixels, two of them make about
    // 2 degrees, well below half a step of 15.
    if (length(seen - centre) < 60 * hand.pixel()) return;
    const double degrees = 15 * (hand.number(22) + 1);
    // Turned on the plane and projected again, since a turn on a slanting plane isn't a plain
    // rotation in the document. The angle is 15 to 330 degrees.
    const Matrix turned =
        then(then(plane().inverted(), Matrix::rotation(degrees, flat(centre))), plane());
    const Point start = hand.near(seen), end = hand.near(turned.map(RealPoint(start)));
    hand.drag(start, end, {.control = true});
    Places meant = before;
    for (RealPoint& place : meant) place = turned.map(place);
    expectAt(spotsOf(part), meant);
  }

  /// Its depth is shown from a spot of the face to one of another part.
  void extrude(NodeId part, NodeId other) {
    const Rect face = program.document().version().box(node(part));
    const RealPoint from = spotOf(part), to = spotOf(other);
    if (!isShape(part) || !look(from, to, false)) return;
    // What lies there would be extruded.
    if (!isAlone(part, from)) return;
    ASSERT_TRUE(program.command(cmd::extrudeTool));
    // These are the settings for the next body, so they have to be there before the drag begins.
    tools::newExtrusion() = {.type = effects::Extrusion::Type::parallelBack};
    hand.dragNear(from, to);
    const document::Version& version = program.document().version();
    const NodeId body = effectFor(version, node(part), PathType::extrude);
    ASSERT_NE(body, document::noNode);
    Rect meant = face;
    const Point way = rounded(to - from);
    // The body should fill the box of the face together with that of its far end. A face of 20 by
    // 10 led by 5, 5 gives 25 by 15.
    meant.include(Matrix::translation(way.x, way.y).mapBox(face));
    Rect box = version.box(*version.find(body));
    box.include(face);
    expectAt(Places{Point(box.left, box.top), Point(box.right, box.bottom)},
             {Point(meant.left, meant.top), Point(meant.right, meant.bottom)});
  }

  /// A part is laid on a guideline, or that on a part.
  void layOnGuideline(NodeId part, NodeId) {
    const Places before = spotsOf(part);
    const RealPoint spot = spotOf(part);
    const int right = hand.number(61) - 30, up = hand.number(61) - 30;
    const RealPoint to = spot + at(right, up);
    const bool isUpright = hand.number(2), laysPart = hand.number(2);
    // Only the distance across the guideline counts, and has to be 5 mm or more; along it there is
    // nothing to reach.
    if (std::abs(isUpright ? right : up) < 5 || !look(spot, to, false)) return;
    NodeId guideline = document::noNode;
    ASSERT_TRUE(Unlogged::edit(program.document(), [&](document::Draft& draft) {
      guideline = document::addGuideline(
          draft, {.angle = toAngle(isUpright ? 90 : 0), .through = rounded(to)});
      return Result();
    }));
    if (!laysPart) tools::selectOnly(program.document(), {});
    laysPart ? hand.dragNear(spot, to) : hand.dragNear(to, spot);
    if (!laysPart) expectAt(spotsOf(part), before);
    // The spot was taken from the same list, so it is found exactly, and its index leads to it
    // again after the move.
    const std::size_t held = std::size_t(std::ranges::find(before, spot) - before.begin());
    // The guideline is read after the drag, as it may be what was moved. One coordinate is enough,
    // the one across it.
    const RealPoint missed = spotsOf(part)[held] - node(guideline).path->points[0];
    EXPECT_LT(std::abs(isUpright ? missed.x : missed.y), 0.01 * mm);
  }

  void draw(NodeId part, NodeId other) {
    const RealPoint from = spotOf(part), to = spotOf(other);
    if (!look(from, to, false)) return;
    const RealPoint way = flat(to) - flat(from);
    // A way that is nearly level or upright would make too thin a rectangle, so a line is drawn
    // then.
    const bool isFlat = std::min(std::abs(way.x), std::abs(way.y)) < 10 * mm;
    const bool isLine = isFlat || hand.number(2);
    tools::selectOnly(program.document(), {});
    ASSERT_TRUE(program.command(isLine ? cmd::freehandTool : cmd::rectangleTool));
    if (isLine) {
      hand.clickNear(from);
      hand.clickNear(to);
    } else {
      hand.dragNear(from, to);
    }
    // What was drawn last is the last object. Its nodes may come in any order, so each end is
    // compared with the node nearest to it.
    const std::vector<Point> drawn = hand.nodesOf(hand.objects().size() - 1);
    for (const RealPoint end : {from, to})
      expectAt(*std::ranges::min_element(drawn, {},
                                         [&](Point each) { return length(RealPoint(each) - end); }),
               end);
  }
  void moveNode(NodeId part, NodeId other) {
    if (!isShape(part)) return;
    // Taken before the shape is converted; the check at the end relies on the part keeping its id
    // and on the same node still being the first.
    const RealPoint from(node(part).transformation.map(node(part).path->points.front()));
    const RealPoint to = spotOf(other);
    if (!look(from, to, false)) return;
    ASSERT_TRUE(program.command(cmd::convertToCurves));
    ASSERT_TRUE(program.command(cmd::nodeTool));
    hand.dragNear(from, to);
    expectAt(node(part).transformation.map(RealPoint(node(part).path->points.front())), to);
  }

  void act() {
    using Intention = std::pair<const char*, void (Draughtsman::*)(NodeId, NodeId)>;
    static constexpr Intention intentions[] = {
        {"lay", &Draughtsman::lay},
        {"lay what isn't selected", &Draughtsman::layUnselected},
        {"move by steps", &Draughtsman::moveBySteps},
        {"lay several", &Draughtsman::laySeveral},
        {"lay a copy", &Draughtsman::layCopy},
        {"lay a half", &Draughtsman::layHalf},
        {"lay a side", &Draughtsman::laySide},
        {"lay a body", &Draughtsman::layBody},
        {"lead", &Draughtsman::lead},
        {"lift", &Draughtsman::lift},
        {"stretch", &Draughtsman::stretch},
        {"turn", &Draughtsman::turn},
        {"extrude", &Draughtsman::extrude},
        {"lay on a guideline", &Draughtsman::layOnGuideline},
        {"draw", &Draughtsman::draw},
        {"move a node", &Draughtsman::moveNode}};
    const auto& [name, act] = intentions[hand.number(int(std::size(intentions)))];
    const std::size_t count = parts_.size(), part = std::size_t(hand.number(int(count)));
    // Never the part itself, as what is added lies between 1 and count - 1. Of 10 parts, part 8
    // and a draw of 3 give 12 and so part 2.
    const std::size_t other = (part + 1 + std::size_t(hand.number(int(count) - 1))) % count;
    SCOPED_TRACE(std::string(name) + ", part " + std::to_string(part) + " and " +
                 std::to_string(other));
    std::vector<Places> before;
    for (const NodeId each : parts_) before.push_back(spotsOf(each));
    moved_ = {parts_[part]};
    grid_ = hand.oneOf(std::vector{1, 5, 5, 10});
    // Counted before the action, so that exactly its own steps are undone at the end and the next
    // one finds the same drawing. If an assertion ends the action early, only that method returns,
    // and the checks and the undoing below still take place.
    const std::size_t steps = hand.steps();
    ASSERT_TRUE(program.command(cmd::pickTool));
    program.document().SetDistortMode(EDistortMode::stretch);
    tools::selectOnly(program.document(), moved_);
    (this->*act)(parts_[part], parts_[other]);
    // Has to come before the undoing, which would hide any part that was moved by mistake. Which
    // parts were allowed to move is up to the action, by way of moved_.
    for (std::size_t i = 0; i < count; ++i)
      if (!std::ranges::count(moved_, parts_[i])) expectAt(spotsOf(parts_[i]), before[i]);
    while (hand.steps() > steps) ASSERT_TRUE(program.command(cmd::undo));
  }

  RunningProgram program;
  // Needs the program, and so has to be declared after it. The parameter is the seed that all
  // choices are drawn from.
  UnsteadyHand hand{program, GetParam()};
  // From the hindmost to the foremost, which isCovered() relies on.
  std::vector<NodeId> parts_;
  /// All others are to stay.
  std::vector<NodeId> moved_;
  // Written by look() and layHalf(), and read only for messages.
  std::string led_;
  /// In millimetres.
  int grid_ = 5;
};

}  // namespace

TEST_P(Draughtsman, LaysThingsWhereTheyBelong) {
  // All actions share one drawing, which act() restores each time, while the hand goes on with its
  // row of numbers. The number of the action together with the seed therefore leads back to a
  // failure.
  for (int action = 0; action < 100; ++action) {
    SCOPED_TRACE("action " + std::to_string(action));
    act();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, Draughtsman, seeds(3));
INSTANTIATE_TEST_SUITE_P(AllProjections, Draughtsman, testing::Values(1001));

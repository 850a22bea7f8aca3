// Machines of blocks and discs are turned, mirrored and scaled where they stand. Everything stays
// in its place on them, as high as it was, and what measures them stays true.
#include "module/frame/DockerEvents.h"
#include "names/dialogs/ExactTransformation.h"
#include "src/macros/Written.h"
#include "src/technical/BuildingHand.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"
#include "windows/controls/CComboBox.h"

namespace {

using document::NodeId;
using framework::NumberField;
using tools::Handle;
namespace ui = dialogs::ExactTransformation;

// Keeps its own account of a machine as boxes in space, beside the drawing itself. Each walk
// changes the selection by the bar, the panel, a macro or the mouse, makes the same change to that
// account, and compares where corners, dimensions and callouts are with where they ought to be. In
// the end it undoes everything and compares once more, so the next walk starts from the same
// machine.
class TurnedWalk : public BuildingHand {
 protected:
  /// Pulled up from its feet, sunk from its tops, or extruded back from its fronts.
  enum class Drawn { byFeet, byTops, byFronts };

  struct Part {
    // Opposite corners, with low no greater than high along each axis; know sorts them again after
    // a turn or mirror.
    Place low, high;
    bool isRound;
    // The outline that was extruded, by which all faces of the body are found again.
    NodeId shape;
  };
  /// A dimension, or a callout to a corner.
  struct Note {
    NodeId drawn;
    // 0 means a callout, and expectTrue tells the two apart by it.
    double size;
    Place tip;
  };

  /// That along which its parts are deep. All is changed across it.
  std::size_t depth() const { return drawn_ == Drawn::byFronts ? 1 : 2; }
  // The axes are 0, 1 and 2, and 0 always runs to the right. What remains is 2 for a depth of 1,
  // and 1 for a depth of 2.
  std::size_t up() const { return 3 - depth(); }
  Matrix plane() {
    return planeOf(drawn_ == Drawn::byFronts ? EDrawingPlane::xy : EDrawingPlane::xz).GetMatrix();
  }
  // Goes from the account to the page and then through picture_, which holds what was done to the
  // page alone.
  RealPoint seenAt(Place place) { return picture_.map(onPage(place)); }
  // The middle of the drawn outline, not of the body: in depth it takes the end from which the
  // body was extruded, which is the high one for tops.
  RealPoint middleOfShape(const Part& part) {
    Place middle;
    for (std::size_t i = 0; i < 3; ++i) middle[i] = (part.low[i] + part.high[i]) / 2;
    middle[depth()] = (drawn_ == Drawn::byTops ? part.high : part.low)[depth()];
    return seenAt(middle);
  }

  // Draws the outline at one end and extrudes it to the other. A box from height 0 to 10 drawn by
  // its top starts at 10 and goes -10; by its feet it starts at 0 and goes 10.
  void add(Place low, Place high, bool isRound = false) {
    Place corner = low, way{};
    if (drawn_ == Drawn::byTops) corner[2] = high[2];
    way[depth()] = (high[depth()] - low[depth()]) * (drawn_ == Drawn::byTops ? -1 : 1);
    const Point there = rounded(onPage(corner));
    const Matrix place = then(plane(), Matrix::translation(there.x, there.y));
    const std::int32_t width = toUnit((high[0] - low[0]) * mm),
                       height = toUnit((high[up()] - low[up()]) * mm);
    const document::Recipe recipe =
        isRound ? document::Recipe(document::EllipseRecipe{width, height})
                : document::Recipe(document::RectangleRecipe{width, height});
    using enum document::PathType;
    document::Node shape = tools::shapeOf(isRound ? ellipse : rectangle, recipe, place);
    shape.fill = std::make_shared<const fills::Fill>(colour::Colour::white());
    EXPECT_TRUE(tools::create(program->view(), std::move(shape)));
    // Noted while the new outline is the selection, which LogExtrude then works on.
    machine_.push_back({low, high, isRound, drawing().selection().first()});
    using enum effects::Extrusion::Type;
    const effects::Extrusion body{.type = drawn_ == Drawn::byFeet ? parallelFront : parallelBack,
                                  .point = rounded(onPage(way))};
    EXPECT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
  }

  /// A housing, maybe with a lid, a motor with its shaft, or boxes side by side. Answers where it
  /// ends.
  double addUnit(Place low) {
    const double width = hand.between(16, 30);
    Place high = low;
    // The width replaces the first of these below; the other two stay between 14 and 30.
    for (double& each : high) each += hand.between(14, 30);
    high[0] = low[0] + width;
    const int kind = hand.number(4);
    if (kind < 2) {
      add(low, high);
      // A lid juts out by 2 at most. Units stand at least 4 apart, so two lids side by side can't
      // overlap.
      const double over = hand.number(3), thickness = hand.between(2, 4);
      if (kind == 1)
        add({low[0] - over, low[1] - over, high[2]},
            {high[0] + over, high[1] + over, high[2] + thickness});
    } else if (kind == 2) {
      // Makes the outline a circle, as cornersOf takes one radius from the width for both
      // directions.
      high[up()] = low[up()] + width;
      add(low, high, true);
      // The shaft is smaller by this on every side and so stays in the motor's middle. At the
      // least width of 16 and the most of 6 it is still 4 thick.
      const double in = hand.between(4, 6), length = hand.between(3, 9);
      const bool isUpright = depth() == 2;
      Place from = low, to = high;
      for (const std::size_t axis : {std::size_t(0), up()}) from[axis] += in, to[axis] -= in;
      // On top of an upright motor, or before the front of a lying one, where the lower numbers
      // are nearer.
      from[depth()] = isUpright ? high[2] : low[1] - length;
      to[depth()] = isUpright ? high[2] + length : low[1];
      add(from, to, true);
    } else {
      add(low, high);
      // The second box begins exactly where the first ends, so the two share a wall.
      low[0] = high[0];
      high[0] += hand.between(8, 16);
      high[2] = low[2] + hand.between(8, 30);
      add(low, high);
    }
    return high[0];
  }

  void build() {
    machine_.clear();
    notes_.clear();
    // Has to be set before choosePlane, since dimensions are taken on the plane of the parts
    // whatever the last walk drew on.
    isFlat_ = false;
    hand.chooseProjection(3);
    drawn_ = Drawn(hand.number(3));
    const double length = hand.between(80, 120), thickness = hand.between(4, 10);
    // The base comes first, and change relies on it being machine_[0]. Front units begin at 6 and
    // are at most 30 deep, so they end by 36; a shaft of 9 before the rear row at 46 reaches to
    // 37. The rear row ends by 76, within the 80.
    add({0, 0, 0}, {length, 80, thickness});
    // No shaft of those behind reaches into the others.
    for (const double front : {46., 6.})
      for (double left = hand.between(4, 10); left < length - 45; left += hand.between(4, 12))
        left = addUnit({left, front, thickness});
    for (const document::Node* const piece : hand.objects())
      if (piece->path) see(*piece);
    choosePlane();
    for (int i = 0; i < 6; ++i) annotate();
  }
  void choosePlane() {
    EXPECT_TRUE(program->command(isFlat_                     ? cmd::flatPlane
                                 : drawn_ == Drawn::byFronts ? cmd::planeXY
                                                             : cmd::planeXZ));
  }

  // Leaves without a note when the part is round, a corner is hidden or the tip can't be seen
  // clearly. So six tries may give fewer notes, or none.
  void annotate() {
    const Part& part = hand.oneOf(machine_);
    // Bit 1 picks right over left, bit 2 the far side over the near one. In depth it takes the
    // side that is seen: the front, or else the top.
    const auto corner = [&](int number) {
      Place place = drawn_ == Drawn::byFronts ? part.low : part.high;
      place[0] = (number & 1 ? part.high : part.low)[0];
      place[up()] = (number & 2 ? part.high : part.low)[up()];
      return place;
    };
    const int number = hand.number(4);
    const bool isAcross = hand.number(2), isCallout = hand.number(3) == 0;
    // Flipping one bit gives the neighbouring corner: from 1, across leads to 0 and the other way
    // to 3.
    const Place start = corner(number), end = corner(number ^ (isAcross ? 1 : 2));
    if (part.isRound || isHidden(part.shape, start) || isHidden(part.shape, end)) return;
    const RealPoint tip = onPage(start), bend = tip + RealPoint{15, 15} * mm;
    if (isCallout) {
      // The view has to hold the tip and a place 30 beyond it, twice as far as the bend, so that
      // there is room for the words.
      if (!hand.look({tip, bend * 2 - tip}, [&] { return isClear(tip); })) return;
      EXPECT_TRUE(program->command(cmd::calloutTool));
      hand.clickNear(tip);
      for (const double right : {0., 10.}) hand.click(rounded(bend + RealPoint{right, 0} * mm));
      test_input::type(program->view(), "Lid");
      EXPECT_TRUE(program->command(cmd::pickTool));
      notes_.push_back({drawing().selection().first(), 0, start});
    } else {
      Place beside = start;
      // Moves the figure 10 aside, at right angles to what is measured.
      beside[isAcross ? up() : 0] -= 10;
      const NodeId dimension =
          measure(isAcross ? cmd::horizontalDimensionTool : cmd::verticalDimensionTool,
                  {tip, onPage(end)}, onPage(beside));
      const std::size_t way = isAcross ? 0 : up();
      // Without a dimension there is nothing to check later, so none is noted.
      if (dimension) notes_.push_back({dimension, std::abs(start[way] - end[way]), start});
    }
  }

  // ---- What he does with it

  enum class By { bar, panel, macro, mouse };
  /// On the plane of the parts.
  struct Change {
    // Has no shift in it. About which place it happens is settled in change.
    Matrix flat;
    /// 0 for one that mirrors or scales.
    int angle = 0;
    /// Of all lengths.
    double growth = 1;
  };

  Change anyChange(By by) {
    const int kind = hand.number(3), way = hand.number(3);
    // With Ctrl he pulls to whole multiples.
    const double growth = by == By::mouse ? 2 : way == 0 ? 0.8 : 1.25;
    // A turn by 90, 180 or 270 degrees.
    if (kind == 0) return {.flat = Matrix::rotation(90 * (way + 1)), .angle = 90 * (way + 1)};
    // Mirrors keep a growth of 1 and an angle of 0, and the tools below know them by just that.
    if (kind == 1) return {.flat = way == 0 ? Matrix::scaling(1, -1) : Matrix::scaling(-1, 1)};
    return {.flat = Matrix::scaling(growth, growth), .growth = growth};
  }
  // Serves both as the macro's call, to which runMacro adds the last argument, and as the words in
  // a failure. So it has to stay something that a macro can run.
  static std::string told(const Change& change) {
    return change.angle ? "Rotate " + std::to_string(change.angle)
                        : "Stretch " + std::to_string(change.flat.a) + ", " +
                              std::to_string(change.flat.e) + ", False";
  }

  NumberField fieldOf(UINT command, std::size_t number = 0) {
    return std::get<NumberField>(frame().fieldsOf(command)[number]);
  }
  // These fields show a total, so the change is put on top of it: a shown angle of 90 and a turn
  // by 90 make 180, and a shown scale is multiplied.
  void useBar(const Change& change) {
    const NumberField angle = fieldOf(cmd::rotationAngle), scale = fieldOf(cmd::objectScale);
    if (change.angle)
      angle.change(angle.value().value_or(0) + change.angle);
    else if (change.growth != 1)
      scale.change(scale.value().value_or(1) * change.growth);
    else
      EXPECT_TRUE(
          program->command(change.flat.a < 0 ? cmd::mirrorLeftToRight : cmd::mirrorTopToBottom));
  }
  void usePanel(const Change& change) {
    const UINT page = change.angle         ? cmd::rotateByValue
                      : change.growth != 1 ? cmd::scaleByValue
                                           : cmd::flip;
    EXPECT_TRUE(program->command(page));
    // The panel has to be there before it is looked up; the cast to a reference throws if it isn't
    // a dialog.
    program->settle();
    auto& panel = dynamic_cast<CDialog&>(*frame().dockerWindow(dockerIds::transformations));
    if (change.angle)
      enter(panel, ui::angle, std::to_string(change.angle));
    else if (change.growth != 1)
      enter(panel, ui::horizontal, std::to_string(change.growth * 100));
    else
      choose<CComboBox>(panel, ui::flipWay, change.flat.a < 0 ? 0 : 1, CBN_SELENDOK);
    panel.SendMessage(WM_COMMAND, IDOK);
    // Closes it.
    EXPECT_TRUE(program->command(page));
  }
  void runMacro(const Change& change) {
    write(forAllDrawings(),
          {{.name = "Make",
            .text = "Sub Main()\nActiveSelection." + told(change) + ", True\nEnd Sub\n"}});
    program->settle();
    EXPECT_FALSE(host().run(forAllDrawings(), "Make", "Main").fault);
  }
  /// Not where something else lies on the handle.
  bool pull(const Change& change) {
    // A mirror changes one of the two and is pulled at the right or the top. Scales change both,
    // and so do turns, whose cosine is 0 or -1; they take the corner.
    const bool isAcross = change.flat.a != 1, isUp = change.flat.e != 1;
    const Handle pulled = !isUp ? Handle::right : isAcross ? Handle::topRight : Handle::top;
    // Set before the box is made, and set back below even when nothing was pulled.
    drawing().SetDistortMode(change.angle ? EDistortMode::turn : EDistortMode::stretch);
    tools::SelectionBox box(program->view(), tools::SelectionBox::Use::measuring);
    const Matrix onPage = box.current().plane();
    // A turn goes about the middle, a stretch about the corner opposite the handles that are
    // pulled here.
    const RealPoint fixed =
        change.angle ? onPage.inverted().map(box.centre()) : box.flatPlaceOf(Handle::bottomLeft);
    // He turns it from farther out, which is more exact.
    const auto led = [&](RealPoint place) {
      // The change is reckoned on the box's own plane and then led back to the page, as a plane
      // seen aslant doesn't turn like the page does.
      const RealPoint way = onPage.inverted().map(place) - fixed;
      return onPage.map(fixed + change.flat.mapVector(way) * (change.angle ? 1.6 : 1));
    };
    const RealPoint from = box.placeOf(pulled), to = led(from);
    (void)hand.look({from, to}, [] { return true; });
    // That lies a little outside the box.
    const RealPoint handle = box.shownAt(pulled);
    const bool isFree = box.handleAt(hand.pixelOf(rounded(handle))) == pulled;
    // A turn depends only on the direction, so the handle itself is led round. A stretch has to
    // keep the gap between handle and box, or that gap would count as growth.
    const RealPoint end = change.angle ? led(handle) : to + handle - from;
    if (isFree) hand.drag(rounded(handle), hand.near(end), {.control = true});
    drawing().SetDistortMode(EDistortMode::stretch);
    return isFree;
  }

  void select() {
    EXPECT_TRUE(program->command(cmd::pickTool));
    std::vector<NodeId> parts;
    for (const Part& part : machine_) parts.push_back(part.shape);
    tools::selectOnly(drawing(), parts);
    // 0 takes the parts alone, 1 the notes as well, 2 makes a group of them all.
    const int how = hand.number(3);
    if (how > 0) EXPECT_TRUE(program->command(cmd::selectAllObjects));
    isGrouped_ = how > 1;
    if (isGrouped_) EXPECT_TRUE(program->command(cmd::groupObjects));
    // Whether more than bare parts is selected. Selecting all is no more than that when no note
    // came about.
    isPicture_ = isGrouped_ || (how == 1 && !notes_.empty());
    told_ += how == 0 ? "; parts" : how == 1 ? "; all" : "; group";
  }

  /// Answers whether he can go on with it.
  bool change() {
    select();
    const By by = By(hand.number(4));
    const Change change = anyChange(by);
    // Macros, mirrors and scales know the middle of all.
    const bool hasPivot = change.angle && by != By::macro && hand.number(2);
    // The left front corner on top of the base, used as the fixed place in both the drawing and
    // the account.
    const Place corner{machine_[0].low[0], machine_[0].low[1], machine_[0].high[2]};
    if (hasPivot) {
      const RealPoint pivot = seenAt(corner);
      // The fields take places on the page, so the corner goes through seenAt first.
      fieldOf(cmd::centreOfRotation).change(pivot.x);
      fieldOf(cmd::centreOfRotation, 1).change(pivot.y);
    }
    // Another thing lay on the handle and nothing was changed, so the walk ends here and work
    // undoes the selecting.
    if (by == By::mouse && !pull(change)) return false;
    if (by == By::bar) useBar(change);
    if (by == By::panel) usePanel(change);
    if (by == By::macro) runMacro(change);
    static constexpr const char* ways[] = {"", " in the panel", " by a macro", " by hand"};
    told_ += " " + told(change) + ways[int(by)] + (hasPivot ? " about a corner" : "");

    // Who draws flat changes pictures on the page, and only parts by themselves on their plane.
    const bool isPlate = by == By::bar && change.angle && !isPicture_ && !plane().isIdentity();
    // Even growth looks the same on the page as in space, so scales always go into the account.
    const bool isOnPage = isFlat_ && by != By::macro && change.growth == 1 && !isPlate;
    if (isOnPage) {
      const RealPoint fixed = seenAt(corner);
      // Brings the corner to the origin, makes the change there and leads it back, after
      // everything that already befell the page.
      picture_ = then(picture_, then(then(Matrix::translation(-fixed.x, -fixed.y), change.flat),
                                     Matrix::translation(fixed.x, fixed.y)));
    } else {
      know(change, corner);
    }
    // Without a pivot the account was changed about the corner, while the drawing took a middle of
    // its own. The two then differ by one shift, which is read off the base and added for
    // everything. A part that strays from the others is still found.
    if (!hasPivot) {
      const RealPoint way =
          drawing().version().box(node(machine_[0].shape)).centre() - middleOfShape(machine_[0]);
      picture_ = then(picture_, Matrix::translation(way.x, way.y));
    }
    // Compared while the group still stands, since ungrouping is a change of its own.
    const bool isTrue = expectTrue();
    if (isGrouped_) EXPECT_TRUE(program->command(cmd::ungroup));
    // What stands on fronts that were turned over nobody knows, nor what a turned picture shows.
    const bool isTurnedOver = drawn_ == Drawn::byFronts && change.flat.e < 0.5;
    return isTrue && !isOnPage && !isTurnedOver;
  }
  void know(const Change& change, Place about) {
    const auto lead = [&](Place& place) {
      const RealPoint way{place[0] - about[0], place[up()] - about[up()]};
      const RealPoint now = change.flat.mapVector(way);
      place[0] = about[0] + now.x;
      place[up()] = about[up()] + now.y;
      // Depth takes part in growth only: about 10, a place at 30 goes to 35 with 1.25, and stays
      // with 1.
      place[depth()] = std::lerp(about[depth()], place[depth()], change.growth);
    };
    for (Part& part : machine_) {
      lead(part.low), lead(part.high);
      // A turn by 90 leads a corner at (10, 20) to (-20, 10), which is left of the one at (0, 0).
      // Exchanging them axis by axis makes low the lesser again.
      for (std::size_t i = 0; i < 3; ++i)
        if (part.low[i] > part.high[i]) std::swap(part.low[i], part.high[i]);
    }
    for (Note& each : notes_) {
      lead(each.tip);
      // Turns and mirrors leave a length as it is, and the 0 of a callout stays 0.
      each.size *= change.growth;
    }
  }

  void work() {
    const std::size_t steps = hand.steps();
    // Copies to go back to, as undo restores the drawing but not the account.
    const auto machine = machine_;
    const auto notes = notes_;
    static constexpr const char* ways[] = {" by feet", " by tops", " by fronts"};
    isFlat_ = hand.number(4) == 0;
    told_ = profile().GetName() + ways[int(drawn_)] + (isFlat_ ? ", flat" : "");
    choosePlane();
    // Three changes at most, and none after one that the account can't follow.
    for (int i = 0; i < 3 && change(); ++i) {
    }
    while (hand.steps() > steps) ASSERT_TRUE(program->command(cmd::undo));
    machine_ = machine;
    notes_ = notes;
    // No change to the page outlasts a walk. The comparison below then tells whether undo brought
    // everything back.
    picture_ = {};
    told_ += "; undone";
    (void)expectTrue();
  }

  // ---- What is true

  /// Those that its own body doesn't hide. Of a disc only those where it is seen to end.
  std::vector<Place> cornersOf(const Part& part) {
    std::vector<Place> corners;
    // Bits 1, 2 and 4 pick the right, the back and the top, so 2 alone is the left back corner at
    // the bottom.
    constexpr int hidden = 2;
    for (int i = 0; i < 8 && !part.isRound; ++i)
      if (i != hidden)
        corners.push_back({(i & 1 ? part.high : part.low)[0], (i & 2 ? part.high : part.low)[1],
                           (i & 4 ? part.high : part.low)[2]});
    if (!part.isRound) return corners;
    Place deep{}, right{}, above{};
    deep[depth()] = right[0] = above[up()] = 1;
    // A disc is seen to end where its rim lies farthest from the line of depth. That distance goes
    // with cos(angle) * cross(right, deep) + sin(angle) * cross(above, deep), which is greatest at
    // this angle and least opposite it.
    const double angle =
        std::atan2(cross(onPage(above), onPage(deep)), cross(onPage(right), onPage(deep)));
    const double radius = (part.high[0] - part.low[0]) / 2;
    // Two sides at two ends make four places, reckoned from the middle of the disc.
    for (const double side : {radius, -radius})
      for (Place corner : {part.low, part.high}) {
        corner[0] = part.low[0] + radius + side * std::cos(angle);
        corner[up()] = part.low[up()] + radius + side * std::sin(angle);
        corners.push_back(corner);
      }
    return corners;
  }
  double awayFrom(Place corner, const Part& part) {
    // Stays endless when no piece belongs to the part, so a body that vanished fails too.
    double least = HUGE_VAL;
    for (const document::Node* const piece : hand.objects())
      if (piece->path && document::shapeOfBody(drawing().version(), piece->id) == part.shape)
        for (const Point node : piece->path->points)
          least = std::min(
              least, length(piece->transformation.map(RealPoint(node)) - seenAt(corner)) / mm);
    return least;
  }

  bool expectTrue() {
    constexpr double rounding = 0.05;
    bool isTrue = true;
    // Reports like EXPECT_NEAR and also remembers the outcome, so that change can stop a walk at
    // the first thing that is wrong instead of failing again with every step.
    const auto expectNear = [&](double is, double wanted, const std::string& what) {
      EXPECT_NEAR(is, wanted, rounding) << what << " " << told_;
      isTrue &= std::abs(is - wanted) <= rounding;
    };
    for (const Part& part : machine_) {
      // One figure for each part, that of its worst corner.
      double farthest = 0;
      for (const Place& corner : cornersOf(part))
        farthest = std::max(farthest, awayFrom(corner, part));
      // The place in machine_ names the part; 0 is the base.
      expectNear(farthest, 0, "part " + std::to_string(&part - machine_.data()));
    }
    for (const Note& each : notes_) {
      if (each.size > 0) {
        expectNear(figureOf(each.drawn), each.size, "dimension");
      } else {
        const RealPoint tip(tools::dimensionOf(node(each.drawn))->start);
        expectNear(length(tip - seenAt(each.tip)) / mm, 0, "callout");
      }
    }
    return isTrue;
  }

  // In the order they were added.
  std::vector<Part> machine_;
  std::vector<Note> notes_;
  Drawn drawn_ = Drawn::byFeet;
  bool isFlat_ = false, isGrouped_ = false, isPicture_ = false;
  /// What became of it on the page besides.
  Matrix picture_;
  // Begun anew by each walk, and added to every failure, so that the steps can be done again by
  // hand.
  std::string told_;
};

}  // namespace

TEST_P(TurnedWalk, KeepsMachinesTogether) {
  program->app().GetAppPrefs().SetRelativity(1);
  program->app().GetAppPrefs().SetProportional(true);
  // Each machine is walked eight times, which works because every walk leaves it as it was built.
  for (int round = 0; round < 3; ++round) {
    SCOPED_TRACE(round);
    build();
    for (int i = 0; i < 8; ++i) work();
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, TurnedWalk, seeds(1));

// Whatever is done to a part, in whatever order, its dimensions tell how long it is.
#include <random>

#include "document/DocumentData.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/Projection.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "document/snapping/ObjectPoints.h"
#include "harness/Seeds.h"
#include "harness/Unlogged.h"
#include "src/frame/Shapes.h"
#include "tools/dimension/Dimension.h"
#include "tools/dimension/DimensionPlane.h"

namespace {

using document::DimensionRecipe;
using document::LinkRole;
using document::NodeId;
using Kind = DimensionRecipe::Kind;

// Builds one or two boxes, ties dimensions to them, then changes them at random and compares what
// each dimension says with a length kept beside it. begin() sets up a round, step() makes one
// change, and the test checks the dimensions before each step. The expected length follows the
// change: stretching multiplies it, clearing puts back the length of its own, and treating parts
// singly can have it taken anew. parts_, measured_ and lies_ must agree with the drawing after a
// change, since the next one picks its objects and plane from them.
class DimensionWalk : public WithShapes, public testing::WithParamInterface<int> {
 protected:
  struct Measured {
    NodeId dimension;
    /// Now, and once all transformations are cleared.
    double length;
    // Only read in rounds with one part, as step() leaves two parts uncleared. A side of 40 that
    // has grown by 1.5 is expected to say 60, and 40 again once cleared.
    double own;
  };

  // From 0 to below - 1, so below must be positive: number(14) gives 0 to 13. The remainder is
  // taken directly because the standard fixes what mt19937 yields, but not what its distributions
  // make of it.
  int number(int below) { return int(random_() % unsigned(below)); }
  CDrawingPlane planeOf(EDrawingPlane plane) {
    return drawing().version().data().drawingProfile.planeOf(plane);
  }
  // Draws a random number at each call. In one case of three the dimensions are changed along with
  // the parts they are tied to, and their figures must come out the same as when they merely
  // follow.
  document::Subject all() {
    std::vector<NodeId> chosen = parts_;
    if (number(3) == 0) {
      steps_ += " with all";
      for (const Measured& each : measured_) chosen.push_back(each.dimension);
    }
    return {drawing(), drawing().handles(chosen)};
  }
  double figureOf(NodeId dimension) {
    // std::stod throws if the words don't begin with a number.
    return std::stod(tools::wordsOf(drawing().version(), node(dimension)));
  }

  void addPart(const document::Recipe& recipe, document::PathType type, Point at) {
    EXPECT_TRUE(tools::create(program->view(),
                              tools::shapeOf(type, recipe, Matrix::translation(at.x, at.y))));
    // The new part is known only by being the single selected object, so its id has to be read
    // before anything else is selected.
    parts_.push_back(drawing().GetSelectionInfo().single()->id);
  }

  void begin() {
    parts_.clear();
    measured_.clear();
    steps_.clear();
    // Has to come before onto(), which does nothing unless the parts lie flat. The new boxes do,
    // whatever the last round ended on.
    lies_ = EDrawingPlane::flat;
    const document::RectangleRecipe box{40 * mm, 20 * mm};
    addPart(document::Recipe(box), document::PathType::rectangle, {});
    if (number(3) == 0) addPart(document::Recipe(box), document::PathType::rectangle, {60 * mm, 0});
    if (number(2)) toCurves();
    if (number(2)) onto();
    // measure() may give up, so a round has three dimensions at most.
    for (int i = 0; i < 3; ++i) measure();
  }

  /// From one part to itself or the other, along a side or across.
  void measure() {
    const document::Version& version = drawing().version();
    // With one part both are the same, and the dimension runs from that part to itself.
    const NodeId one = parts_.front(), other = parts_.back();
    static constexpr int points[] = {0,  1,  2,  3,   -2,  -3,  -4,  -5, -6,
                                     -7, -8, -9, -10, -11, -12, -13, -14};
    const int from = points[number(std::size(points))], to = points[number(std::size(points))];
    const auto start = objectPoint(version, node(one), from);
    const auto end = objectPoint(version, node(other), to);
    // Some points don't exist on a part, and two picks may meet. Ends less than a millimetre apart
    // are left out.
    if (!start || !end || length(*start - *end) < mm) return;
    DimensionRecipe recipe;
    recipe.start = rounded(*start);
    recipe.end = recipe.vertex = rounded(*end);
    const int aside = number(160), up = number(160);
    recipe.text = {recipe.start.x + (aside - 80) * mm, recipe.start.y + (up - 80) * mm};
    recipe.showsUnits = false;
    if (number(2)) recipe.plane = planeOf(lies_).GetMatrix();
    std::vector<document::Link> ties{{LinkRole::start, one, from}, {LinkRole::end, other, to}};
    // Taken back from the plane, this is the way between the ends as it would be on flat parts.
    // Their true length comes from it, not from the distance on the page.
    const RealPoint flat = planeOf(lies_).GetInverseMatrix().mapVector(*end - *start);
    // An axis is only asked for where the ends hardly differ across it, so that the full length
    // may stand for the length along the axis.
    if (number(2) && std::abs(flat.x) < 5) recipe.kind = Kind::vertical;
    if (number(2) && std::abs(flat.y) < 5) recipe.kind = Kind::horizontal;
    tools::choosePlane(version, ties, recipe);
    if (recipe.kind != Kind::slanted) {
      // Judged after choosePlane, on the plane the recipe has by then: the longer component
      // decides which axis the dimension follows.
      const RealPoint way = recipe.plane.inverted().mapVector(*end - *start);
      recipe.kind = std::abs(way.x) > std::abs(way.y) ? Kind::horizontal : Kind::vertical;
    }
    NodeId made = document::noNode;
    EXPECT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
      made = tools::addDimension(draft, recipe, "1", std::move(ties),
                                 document::Spot::frontOf(draft.version().data().activeLayer));
      return Result();
    }));
    EXPECT_TRUE(LogDimensionCreate({drawing(), {drawing().handle(made)}}));
    // For opposite corners of the 40 by 20 box this is the root of 2000, about 44.72. Nothing has
    // been stretched yet, so it serves as both lengths.
    const double size = length(flat) / mm;
    measured_.push_back({made, size, size});
    steps_ += "\n  measured " + std::to_string(from) + " to " + std::to_string(to) + " kind " +
              std::to_string(int(recipe.kind)) + (one == other ? "" : " of two");
  }

  void toCurves() {
    steps_ += "\n  curves";
    (void)LogConvertToCurves({drawing(), drawing().handles(parts_)});
  }
  void onto() {
    if (lies_ != EDrawingPlane::flat) return;
    // One of the three planes that follow flat, which is 0 here.
    lies_ = EDrawingPlane(1 + number(3));
    steps_ += "\n  onto " + std::to_string(int(lies_));
    EXPECT_TRUE(LogDistortProject(all(), planeOf(lies_), {}));
  }

  // Leaves own alone, since clearing takes the growth away again.
  void grow(double factor) {
    for (Measured& each : measured_) each.length *= factor;
  }

  void step() {
    const document::MeasuringGround ground(planeOf(lies_));
    // Turning and changing the plane have two numbers each and so come up twice as often as the
    // others; the default is 13 alone. A case that returns early still uses up a step.
    switch (number(14)) {
      case 0:
        steps_ += "\n  moved";
        EXPECT_TRUE(LogDistortMove(all(), {number(50) * mm, -7 * mm}));
        break;
      case 1:
      case 2: {
        constexpr int angles[] = {10, 30, 45, 90, 180, 270};
        const int angle = angles[number(6)];
        steps_ += "\n  turned " + std::to_string(angle);
        EXPECT_TRUE(LogDistortProjectedRotate(all(), ground, angle * angleUnitsPerDegree, {}));
        break;
      }
      case 3:
        steps_ += "\n  mirrored";
        // Factors of 1 and -1 turn directions round but keep lengths, so nothing is adjusted.
        EXPECT_TRUE(LogDistortProjectedStretch(all(), ground, number(2) ? -1 : 1, -1, 0));
        break;
      case 4:
        steps_ += "\n  grown";
        EXPECT_TRUE(LogDistortProjectedStretch(all(), ground, 1.5, 1.5, 0));
        grow(1.5);
        break;
      case 5:
      case 6:
        if (lies_ == EDrawingPlane::flat) return onto();
        steps_ += "\n  off";
        EXPECT_TRUE(LogDistortUnproject(all(), planeOf(lies_), {}));
        lies_ = EDrawingPlane::flat;
        break;
      case 7:
        // Parts on their own would come apart.
        if (parts_.size() > 1) return;
        steps_ += "\n  cleared";
        (void)LogDistortResetTransfo(all());
        for (Measured& each : measured_) each.length = each.own;
        // Turned by 45 degrees it lies on some planes as if it had been stretched on the page.
        if (!planeUnder(node(parts_.front()), drawing().version().data().drawingProfile))
          lies_ = EDrawingPlane::flat;
        break;
      case 8:
        return toCurves();
      case 9:
        return oneByOne();
      case 10: {
        CTransactionMgr& history = *drawing().GetTransactionMgr();
        const int steps = 1 + number(2);
        steps_ += "\n  there and back";
        // As many steps forward as back, so the expected lengths, the ids and lies_ are left as
        // they were.
        for (int i = 0; i < steps; ++i) (void)history.Undo();
        for (int i = 0; i < steps; ++i) (void)history.Redo();
        break;
      }
      case 11: {
        const auto group = LogGroup(all());
        steps_ += "\n  grouped";
        if (!group) return;
        // The group is turned as one object and then dissolved, and the walk goes on with the ids
        // its members had before.
        const document::Subject whole(drawing(), {*group});
        EXPECT_TRUE(LogDistortProjectedRotate(whole, ground, 20 * angleUnitsPerDegree, {}));
        EXPECT_TRUE(LogUngroup(whole));
        break;
      }
      case 12:
        return copy();
      default:
        return trim();
    }
  }

  /// What is between them is true again when all have followed.
  void oneByOne() {
    const int way = number(2);
    steps_ += way ? "\n  turned one by one" : "\n  laid one by one";
    const EDrawingPlane next =
        lies_ == EDrawingPlane::flat ? EDrawingPlane(1 + number(3)) : EDrawingPlane::flat;
    const document::MeasuringGround ground(planeOf(lies_));
    std::vector<NodeId> each = parts_;
    // Either of two parts may go first, so dimensions between them are stretched from either end
    // in the meantime.
    if (number(2)) std::ranges::reverse(each);
    for (const NodeId id : each) {
      const document::Subject part(drawing(), {drawing().handle(id)});
      if (way) {
        EXPECT_TRUE(LogDistortProjectedRotate(part, ground, 30 * angleUnitsPerDegree, {}));
      } else if (next == EDrawingPlane::flat) {
        EXPECT_TRUE(LogDistortUnproject(part, planeOf(lies_), {}));
      } else {
        EXPECT_TRUE(LogDistortProject(part, planeOf(next), {}));
      }
    }
    // Not before the loop is over: each part is taken off the plane that lies_ still names. Not
    // later either, as betweenEnds() measures on the new one.
    if (!way) lies_ = next;
    // Corners of the box around a part that was turned alone are other ones.
    if (parts_.size() == 1) return;
    for (Measured& each : measured_) {
      const document::Node& dimension = node(each.dimension);
      const bool isOnBox =
          std::ranges::any_of(dimension.details->links.to, [](const document::Link& tie) {
            return tie.point <= document::snapIndex::firstCorner &&
                   tie.point > document::snapIndex::firstMidpoint;
          });
      // Turning one part after the other changes how they stand to each other, so the old length
      // no longer holds. After laying, an axis dimension that isn't tied to a corner of the box
      // keeps its length.
      if (way || isOnBox || tools::dimensionOf(dimension)->kind == Kind::slanted)
        each.own = each.length = betweenEnds(each.dimension);
    }
  }

  /// Of those that follow an axis it is what they say.
  double betweenEnds(NodeId dimension) {
    const document::Node& node = this->node(dimension);
    // The figure shown now becomes the length that later steps are held to.
    if (tools::dimensionOf(node)->kind != Kind::slanted) return figureOf(dimension);
    const auto placeOf = [&](LinkRole role) {
      for (const document::Link& tie : node.details->links.to)
        if (tie.role == role) {
          const auto place = objectPoint(drawing().version(), this->node(tie.node), tie.point);
          if (place) return *place;
        }
      // Without a tie for that end, or with one whose point can't be found, the place stored in
      // the recipe is used.
      const DimensionRecipe& recipe = *tools::dimensionOf(node);
      return RealPoint(role == LinkRole::start ? recipe.start : recipe.end);
    };
    return length(planeOf(lies_).GetInverseMatrix().mapVector(placeOf(LinkRole::end) -
                                                              placeOf(LinkRole::start))) /
           mm;
  }

  /// The copies go on, and the originals stay behind.
  void copy() {
    steps_ += "\n  copied";
    std::vector<NodeId> both = parts_;
    for (const Measured& each : measured_) both.push_back(each.dimension);
    const auto copies = LogObjectDuplicate({drawing(), drawing().handles(both)}, {90 * mm, mm});
    ASSERT_TRUE(copies);
    // Copies are matched to originals by position, so the counts must agree before made is
    // indexed. With two parts, the first dimension is at index 2 in both lists.
    ASSERT_EQ(copies->size(), both.size());
    const auto placed = [&](NodeId id) {
      return std::size_t(std::ranges::find(both, id) - both.begin());
    };
    std::vector<NodeId> made;
    for (const WNodeHandle& each : *copies) made.push_back(each.GetStaticID());
    // The search runs in both, which keeps the old ids while parts_ and measured_ are being
    // overwritten.
    for (NodeId& part : parts_) part = made[placed(part)];
    for (Measured& each : measured_) each.dimension = made[placed(each.dimension)];
  }

  /// What lies in the middle is cut out: the rest stays where it is.
  void trim() {
    steps_ += "\n  trimmed";
    const NodeId part = parts_.front();
    const RealPoint middle = drawing().version().box(node(part)).centre();
    const document::RectangleRecipe hole{mm, mm};
    // Leaves trim() on failure, since the selection read next would not be the cutter.
    ASSERT_TRUE(tools::create(program->view(),
                              tools::shapeOf(document::PathType::rectangle, document::Recipe(hole),
                                             Matrix::translation(middle.x, middle.y))));
    const NodeId cutter = drawing().GetSelectionInfo().single()->id;
    IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
    EXPECT_TRUE(LogWeld({drawing(), drawing().handles({part, cutter})}, data));
    // Later steps and dimensions between parts go on with the result in place of the old part.
    parts_.front() = data.result.GetStaticID();
  }

  // Seeded once and carried on through all rounds, so a later round can only be repeated by
  // running those before it.
  std::mt19937 random_{unsigned(GetParam())};
  std::vector<NodeId> parts_;
  std::vector<Measured> measured_;
  // The plane the parts lie on at the moment. Expected lengths are worked out through it, so it
  // changes together with the drawing.
  EDrawingPlane lies_ = EDrawingPlane::flat;
  std::string steps_;
};

}  // namespace

TEST_P(DimensionWalk, TellsTrueLengths) {
  int wrong = 0;
  for (int round = 0; round < 100; ++round) {
    begin();
    bool isWrong = false;
    for (int i = 0; i < 6 && !isWrong; ++i) {
      for (const Measured& each : measured_) {
        const double figure = figureOf(each.dimension);
        // For an expected 40, a figure of 40.01 passes and 40.02 fails.
        if (std::abs(figure - each.length) < 0.015) continue;
        ADD_FAILURE() << figure << " for " << each.length << " in round " << round << steps_;
        // Ends the round, as further steps would only report the same error again.
        isWrong = true;
        break;
      }
      if (!isWrong) step();
    }
    // Counts rounds and not dimensions, since a round stops at its first wrong figure.
    wrong += isWrong;
    // begin() empties only the lists, so the drawing itself has to be emptied here.
    ASSERT_TRUE(program->command(cmd::selectAllObjects));
    EXPECT_TRUE(LogObjectDelete(drawing()));
  }
  EXPECT_EQ(wrong, 0);
}

INSTANTIATE_TEST_SUITE_P(Seeds, DimensionWalk, seeds(2));

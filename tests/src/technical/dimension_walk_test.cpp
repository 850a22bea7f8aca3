// Whatever is done to a part, in whatever order, its dimensions tell how long it is; and whatever
// touches it, the part that was measured is meant.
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
#include "effects/extrusion/Extrusion.h"
#include "harness/Seeds.h"
#include "harness/Unlogged.h"
#include "src/frame/Shapes.h"
#include "src/states/Hand.h"
#include "tools/dimension/Dimension.h"

namespace {

using document::DimensionRecipe;
using document::LinkRole;
using document::NodeId;
using Kind = DimensionRecipe::Kind;

class DimensionWalk : public WithShapes, public testing::WithParamInterface<int> {
 protected:
  struct Measured {
    NodeId dimension;
    /// Now, and once all transformations are cleared.
    double length;
    double own;
  };

  int number(int below) { return int(random_() % unsigned(below)); }
  CDrawingPlane planeOf(EDrawingPlane plane) {
    return drawing().version().data().drawingProfile.planeOf(plane);
  }
  document::Subject all() {
    std::vector<NodeId> chosen = parts_;
    if (number(3) == 0) {
      steps_ += " with all";
      for (const Measured& each : measured_) chosen.push_back(each.dimension);
    }
    return {drawing(), drawing().handles(chosen)};
  }
  double figureOf(NodeId dimension) {
    return std::stod(tools::wordsOf(drawing().version(), node(dimension)));
  }

  void addPart(const document::Recipe& recipe, document::PathType type, Point at) {
    EXPECT_TRUE(tools::create(program->view(),
                              tools::shapeOf(type, recipe, Matrix::translation(at.x, at.y))));
    parts_.push_back(drawing().GetSelectionInfo().single()->id);
  }

  void begin() {
    parts_.clear();
    measured_.clear();
    steps_.clear();
    lies_ = EDrawingPlane::flat;
    const document::RectangleRecipe box{40 * mm, 20 * mm};
    addPart(document::Recipe(box), document::PathType::rectangle, {});
    if (number(3) == 0) addPart(document::Recipe(box), document::PathType::rectangle, {60 * mm, 0});
    if (number(2)) toCurves();
    if (number(2)) onto();
    for (int i = 0; i < 3; ++i) measure();
  }

  /// From one part to itself or the other, along a side or across.
  void measure() {
    const document::Version& version = drawing().version();
    const NodeId one = parts_.front(), other = parts_.back();
    static constexpr int points[] = {0,  1,  2,  3,   -2,  -3,  -4,  -5, -6,
                                     -7, -8, -9, -10, -11, -12, -13, -14};
    const int from = points[number(std::size(points))], to = points[number(std::size(points))];
    const auto start = objectPoint(version, node(one), from);
    const auto end = objectPoint(version, node(other), to);
    if (!start || !end || length(*start - *end) < mm) return;
    DimensionRecipe recipe;
    recipe.start = rounded(*start);
    recipe.end = recipe.vertex = rounded(*end);
    const int aside = number(160), up = number(160);
    recipe.text = {recipe.start.x + (aside - 80) * mm, recipe.start.y + (up - 80) * mm};
    recipe.showsUnits = false;
    if (number(2)) recipe.plane = planeOf(lies_).GetMatrix();
    std::vector<document::Link> ties{{LinkRole::start, one, from}, {LinkRole::end, other, to}};
    const RealPoint flat = planeOf(lies_).GetInverseMatrix().mapVector(*end - *start);
    if (number(2) && std::abs(flat.x) < 5) recipe.kind = Kind::vertical;
    if (number(2) && std::abs(flat.y) < 5) recipe.kind = Kind::horizontal;
    tools::choosePlane(version, ties, recipe);
    if (recipe.kind != Kind::slanted) {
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
    lies_ = EDrawingPlane(1 + number(3));
    steps_ += "\n  onto " + std::to_string(int(lies_));
    EXPECT_TRUE(LogDistortProject(all(), planeOf(lies_), {}));
  }

  void grow(double factor) {
    for (Measured& each : measured_) each.length *= factor;
  }

  void step() {
    const document::MeasuringGround ground(planeOf(lies_));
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
        for (int i = 0; i < steps; ++i) (void)history.Undo();
        for (int i = 0; i < steps; ++i) (void)history.Redo();
        break;
      }
      case 11: {
        const auto group = LogGroup(all());
        steps_ += "\n  grouped";
        if (!group) return;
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
      if (way || isOnBox || tools::dimensionOf(dimension)->kind == Kind::slanted)
        each.own = each.length = betweenEnds(each.dimension);
    }
  }

  /// Of those that follow an axis it is what they say.
  double betweenEnds(NodeId dimension) {
    const document::Node& node = this->node(dimension);
    if (tools::dimensionOf(node)->kind != Kind::slanted) return figureOf(dimension);
    const auto placeOf = [&](LinkRole role) {
      for (const document::Link& tie : node.details->links.to)
        if (tie.role == role) {
          const auto place = objectPoint(drawing().version(), this->node(tie.node), tie.point);
          if (place) return *place;
        }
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
    ASSERT_EQ(copies->size(), both.size());
    const auto placed = [&](NodeId id) {
      return std::size_t(std::ranges::find(both, id) - both.begin());
    };
    std::vector<NodeId> made;
    for (const WNodeHandle& each : *copies) made.push_back(each.GetStaticID());
    for (NodeId& part : parts_) part = made[placed(part)];
    for (Measured& each : measured_) each.dimension = made[placed(each.dimension)];
  }

  /// What lies in the middle is cut out: the rest stays where it is.
  void trim() {
    steps_ += "\n  trimmed";
    const NodeId part = parts_.front();
    const RealPoint middle = drawing().version().box(node(part)).centre();
    const document::RectangleRecipe hole{mm, mm};
    ASSERT_TRUE(tools::create(program->view(),
                              tools::shapeOf(document::PathType::rectangle, document::Recipe(hole),
                                             Matrix::translation(middle.x, middle.y))));
    const NodeId cutter = drawing().GetSelectionInfo().single()->id;
    IDrawShapingData data{.kind = IDrawShapingData::Kind::trim};
    EXPECT_TRUE(LogWeld({drawing(), drawing().handles({part, cutter})}, data));
    parts_.front() = data.result.GetStaticID();
  }

  std::mt19937 random_{unsigned(GetParam())};
  std::vector<NodeId> parts_;
  std::vector<Measured> measured_;
  EDrawingPlane lies_ = EDrawingPlane::flat;
  std::string steps_;
};

/// Blocks beside and on one another, measured with the mouse by a hand that misses a little.
class BlockWalk : public WithShapes, public testing::WithParamInterface<int> {
 protected:
  struct Block {
    WNodeHandle top;
    /// On the front plane.
    Rect face;
    Point corner(int number) const {
      return {number % 2 ? face.right : face.left, number / 2 ? face.top : face.bottom};
    }
    bool has(Point place) const {
      return (place.x == face.left || place.x == face.right) &&
             (place.y == face.bottom || place.y == face.top);
    }
  };

  int between(int least, int most) { return least + int(random_() % unsigned(most - least + 1)); }

  void build() {
    blocks_.clear();
    add({0, 0});
    while (blocks_.size() < 4) {
      const Rect& other = blocks_[std::size_t(between(0, int(blocks_.size()) - 1))].face;
      add(between(0, 1) ? Point{other.right, other.bottom} : Point{other.left, other.top});
    }
  }

  /// Unless another one is in its way.
  void add(Point corner) {
    const std::int32_t width = between(2, 6) * 8 * mm, height = between(2, 6) * 8 * mm;
    const Rect face = Rect::between(corner, {corner.x + width, corner.y + height});
    const auto isInWay = [&](const Block& each) {
      return face.left < each.face.right && face.right > each.face.left &&
             face.bottom < each.face.top && face.top > each.face.bottom;
    };
    if (std::ranges::any_of(blocks_, isInWay)) return;
    const std::int32_t radius = between(0, 1) * 3 * mm;
    const document::Recipe recipe(
        document::RectangleRecipe{width, 30 * mm, {radius, radius, radius, radius}});
    const Point place = front_.map(Point{face.left, face.top});
    EXPECT_TRUE(tools::create(program->view(),
                              tools::shapeOf(document::PathType::rectangle, recipe,
                                             then(top_, Matrix::translation(place.x, place.y)))));
    const WNodeHandle top = drawing().TreeMgr()->FirstSelected();
    const effects::Extrusion body{
        .type = effects::Extrusion::Type::parallelBack,
        .point = rounded(front_.mapVector(RealPoint{0, -double(height)}))};
    EXPECT_TRUE(LogExtrude({drawing(), {top}}, Each<effects::Extrusion>::alike(body)));
    blocks_.push_back({top, face});
  }

  /// From corner to corner of its face.
  void measure(const Block& block) {
    const int first = between(0, 3), turn = between(1, 3);
    const Point from = block.corner(first), to = block.corner(first ^ turn);
    // Another one may be as large there.
    if (std::ranges::count_if(
            blocks_, [&](const Block& each) { return each.has(from) && each.has(to); }) > 1)
      return;
    const bool isWidth = from.y == to.y || (from.x != to.x && between(0, 1));
    EXPECT_TRUE(
        program->command(isWidth ? cmd::horizontalDimensionTool : cmd::verticalDimensionTool));
    for (const Point place : {from, to}) {
      const int right = between(-1, 1), up = between(-1, 1);
      hand_->click(hand_->beside(front_.map(place), right, up));
    }
    hand_->click(front_.map(Point{-12 * mm, -12 * mm}));
    const document::NodeId dimension = drawing().selection().first();
    const std::string size =
        std::to_string((isWidth ? block.face.width() : block.face.height()) / mm);
    const auto figure = [&] { return tools::wordsOf(drawing().version(), node(dimension)); };
    EXPECT_EQ(figure(), size);
    for (const Block& each : blocks_) {
      EXPECT_TRUE(LogDistortMove({drawing(), {each.top}}, front_.map(Point{7 * mm, 5 * mm})));
      EXPECT_EQ(figure(), size) << "when " << &each - &blocks_[0] << " was moved, of "
                                << &block - &blocks_[0];
      (void)drawing().GetTransactionMgr()->Undo();
    }
  }

  std::mt19937 random_{unsigned(GetParam())};
  std::optional<Hand> hand_;
  Matrix front_, top_;
  std::vector<Block> blocks_;
};

}  // namespace

TEST_P(BlockWalk, TellsHowLargeEachBlockIs) {
  hand_.emplace(*program);
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program->command(cmd::planeXY));
  front_ = program->view().drawingPlane();
  top_ = drawing().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  program->view().ZoomMgr()->ZoomToRect(Rect::between(at(-30, -100), at(170, 180)));
  for (int round = 0; round < 20; ++round) {
    SCOPED_TRACE(round);
    build();
    for (const Block& each : blocks_) measure(each);
    ASSERT_TRUE(program->command(cmd::pickTool));
    ASSERT_TRUE(program->command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(drawing()));
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, BlockWalk, seeds(2));

TEST_P(DimensionWalk, TellsTrueLengths) {
  int wrong = 0;
  for (int round = 0; round < 100; ++round) {
    begin();
    bool isWrong = false;
    for (int i = 0; i < 6 && !isWrong; ++i) {
      for (const Measured& each : measured_) {
        const double figure = figureOf(each.dimension);
        if (std::abs(figure - each.length) < 0.015) continue;
        ADD_FAILURE() << figure << " for " << each.length << " in round " << round << steps_;
        isWrong = true;
        break;
      }
      if (!isWrong) step();
    }
    wrong += isWrong;
    ASSERT_TRUE(program->command(cmd::selectAllObjects));
    EXPECT_TRUE(LogObjectDelete(drawing()));
  }
  EXPECT_EQ(wrong, 0);
}

INSTANTIATE_TEST_SUITE_P(Seeds, DimensionWalk, seeds(2));

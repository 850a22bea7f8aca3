// Whatever touches a block, the one that was measured is meant.
#include "document/DocumentData.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "effects/extrusion/Extrusion.h"
#include "src/technical/MeasuringHand.h"

namespace {

/// Blocks beside and on one another, measured with the mouse by a hand that misses a little.
class BlockWalk : public MeasuringHand {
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

  int between(int least, int most) { return least + hand.number(most - least + 1); }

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
  void measureFace(const Block& block) {
    const int first = between(0, 3), turn = between(1, 3);
    const Point from = block.corner(first), to = block.corner(first ^ turn);
    // Another one may be as large there.
    if (std::ranges::count_if(
            blocks_, [&](const Block& each) { return each.has(from) && each.has(to); }) > 1)
      return;
    const bool isWidth = from.y == to.y || (from.x != to.x && between(0, 1));
    const document::NodeId dimension =
        measure(isWidth ? cmd::horizontalDimensionTool : cmd::verticalDimensionTool,
                {RealPoint(front_.map(from)), RealPoint(front_.map(to))},
                RealPoint(front_.map(Point{-12 * mm, -12 * mm})));
    const std::string size =
        std::to_string((isWidth ? block.face.width() : block.face.height()) / mm);
    EXPECT_EQ(figureOf(dimension), size);
    for (const Block& each : blocks_) {
      EXPECT_TRUE(LogDistortMove({drawing(), {each.top}}, front_.map(Point{7 * mm, 5 * mm})));
      EXPECT_EQ(figureOf(dimension), size)
          << "when " << &each - &blocks_[0] << " was moved, of " << &block - &blocks_[0];
      (void)drawing().GetTransactionMgr()->Undo();
    }
  }

  Matrix front_, top_;
  std::vector<Block> blocks_;
};

}  // namespace

TEST_P(BlockWalk, TellsHowLargeEachBlockIs) {
  hand.misses = 1;
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  ASSERT_TRUE(program->command(cmd::planeXY));
  front_ = program->view().drawingPlane();
  top_ = drawing().version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  program->view().ZoomMgr()->ZoomToRect(Rect::between(at(-30, -100), at(170, 180)));
  for (int round = 0; round < 20; ++round) {
    SCOPED_TRACE(round);
    build();
    for (const Block& each : blocks_) measureFace(each);
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, BlockWalk, seeds(2));

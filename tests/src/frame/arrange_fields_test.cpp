// The fields for place, size and rotation of what is selected.

#include <gtest/gtest.h>

#include "Shapes.h"
#include "document/Paper.h"
#include "document/operations/Effects.h"
#include "document/operations/Guidelines.h"
#include "document/operations/TimeLines.h"
#include "effects/blend/Blend.h"
#include "harness/Unlogged.h"
#include "module/app/WVGApp.h"
#include "module/docview/SelectionTests.h"
#include "module/selection/SelectionRecords.h"

namespace {

// Works the number and choice fields for place, size and rotation as a user does, and compares
// them with the boxes of the objects in the drawing. Fields are fetched anew on each call, because
// they follow the selection, the frame and the chosen reference point. value() and set() speak in
// millimetres, so tests of angles take that factor out again.
struct ArrangeFields : WithShapes {
  // Place 0 is the horizontal field and 1 the vertical one. The field must have a value; one that
  // is empty is asked directly.
  double value(UINT command, std::size_t place = 0) {
    return std::get<framework::NumberField>(frame().fieldsOf(command)[place]).value().value() / mm;
  }
  void set(UINT command, double millimetres, std::size_t place = 0) {
    std::get<framework::NumberField>(frame().fieldsOf(command)[place]).change(millimetres * mm);
    program->settle();
  }
  // 0 is the centre of rotation that the user has set himself, 1 the upper left corner and 9 the
  // lower right one.
  void anchorAt(std::size_t place) {
    std::get<framework::ChoiceField>(frame().fieldsOf(cmd::referencePoint)[0]).choose(place);
  }
  Rect box(document::NodeId id) { return drawing().version().box(node(id)); }
  // Counts what lies directly in the active layer, so a group would be one object.
  std::size_t objects() {
    const auto& data = drawing().version().data();
    return drawing().version().find(data.activeLayer)->children.size();
  }
};

}  // namespace

TEST_F(ArrangeFields, CountFromTheOriginOrFromTheMiddleOfTheObjects) {
  setZero(*drawing().GetDocPrefs(), drawing().version(), {});
  const auto shape = draw({10 * mm, 10 * mm});
  // The shape is 40 mm wide and begins at 10, so its middle is at 10 + 20 = 30.
  EXPECT_EQ(value(cmd::objectPosition), 30);
  anchorAt(1);  // the upper left corner
  EXPECT_EQ(value(cmd::objectPosition), 10);
  EXPECT_EQ(value(cmd::objectPosition, 1), 30);

  ASSERT_TRUE(program->command(cmd::measureFromObjectCentre));
  EXPECT_TRUE(state(cmd::measureFromObjectCentre).check());
  // The upper left corner lies half the width, 20 mm, to the left of the middle.
  EXPECT_EQ(value(cmd::objectPosition), -20);
  set(cmd::objectPosition, -15);
  // From -20 to -15 is a move of 5 mm, from 10 to 15. The field then shows -20 again, as the
  // middle has moved along.
  EXPECT_EQ(box(shape).left, 15 * mm);
  EXPECT_EQ(value(cmd::objectPosition), -20);
}

TEST_F(ArrangeFields, MeasureWhatIsSeenOfTheSelection) {
  setZero(*drawing().GetDocPrefs(), drawing().version(), {});
  const auto shape = draw(), later = draw({100 * mm, 0});
  ASSERT_TRUE(LogObjectTimeLine(drawing().handle(later), {5, 9}));
  drawing().SetActiveFrame(5);
  select({shape, later});
  // From the left edge at 0 to the right edge at 100 + 40.
  EXPECT_EQ(value(cmd::objectSize), 140);
  drawing().SetActiveFrame(2);
  anchorAt(1);
  // In frame 2 the later object is not seen: it neither counts in the size nor changes below,
  // although it is still selected.
  EXPECT_EQ(value(cmd::objectSize), 40);
  set(cmd::objectSize, 80);
  EXPECT_EQ(box(shape), (Rect{0, 20 * mm, 80 * mm, 0}));
  set(cmd::objectPosition, 10);
  EXPECT_EQ(box(shape).left, 10 * mm);
  EXPECT_EQ(box(later).left, 100 * mm);
}

TEST_F(ArrangeFields, ARowThatABlendHasMadeIsAsLongAsItIsSeen) {
  setZero(*drawing().GetDocPrefs(), drawing().version(), {});
  const auto first = draw(), last = draw({160 * mm, 0});
  const auto row = LogBlend({drawing(), {}}, {.each = Each<effects::Blend>::alike({.steps = 3}),
                                              .start = drawing().handle(first),
                                              .end = drawing().handle(last)});
  ASSERT_TRUE(row);
  select({row->GetStaticID()});
  // The first object begins at 0 and the last ends at 160 + 40. Halving the row about its left
  // edge brings that end to 100.
  EXPECT_EQ(value(cmd::objectSize), 200);
  anchorAt(1);
  set(cmd::objectSize, 100);
  EXPECT_EQ(box(first).left, 0);
  EXPECT_EQ(box(last).right, 100 * mm);
}

TEST_F(ArrangeFields, AGuideHasNoPlaceAlongItself) {
  // A level guide has no horizontal place and an upright one no vertical place; the other field
  // must still have a value.
  for (const auto& [angle, along] : {std::pair(0, 0u), std::pair(-90, 1u)}) {
    document::NodeId guide = 0;
    ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
      guide = document::addGuideline(draft, {.angle = angle * angleUnitsPerDegree});
      return Result();
    }));
    selection::choose(drawing(), {drawing().handle(guide)});
    program->settle();
    const auto& fields = frame().fieldsOf(cmd::objectPosition);
    EXPECT_FALSE(std::get<framework::NumberField>(fields[along]).value());
    EXPECT_TRUE(std::get<framework::NumberField>(fields[1 - along]).value());
  }
}

TEST_F(ArrangeFields, MirrorAndTurnAboutTheChosenPointOnACopyIfWanted) {
  setZero(*drawing().GetDocPrefs(), drawing().version(), {});
  const auto shape = draw();
  anchorAt(9);  // the lower right corner
  ASSERT_TRUE(program->command(cmd::mirrorLeftToRight));
  // Mirrored about its right edge at 40, the shape goes from 0 to 40 over to 40 to 80. Its lower
  // right corner is then at 80, which the centre field shows.
  EXPECT_EQ(box(shape), (Rect{40 * mm, 20 * mm, 80 * mm, 0}));
  EXPECT_EQ(value(cmd::centreOfRotation), 80);
  EXPECT_EQ(value(cmd::rotationAngle), 0) << "it only faces the other way";

  ASSERT_TRUE(program->command(cmd::transformCopy));
  ASSERT_TRUE(program->command(cmd::mirrorLeftToRight));
  // The copy is what gets mirrored, so the first shape stays at 40.
  EXPECT_EQ(objects(), 2u);
  EXPECT_EQ(box(shape).left, 40 * mm);

  set(cmd::centreOfRotation, 7);
  EXPECT_EQ(value(cmd::centreOfRotation), 7);
  EXPECT_EQ(g_pVGApp->GetAppPrefs().GetAnchor(), 0) << "the centre is a place of its own now";
  anchorAt(9);
  EXPECT_NE(value(cmd::centreOfRotation), 7);
  anchorAt(0);
  EXPECT_EQ(value(cmd::centreOfRotation), 7) << "it is still there to be chosen";
  // Copying is a setting of the user and outlives the program.
  restart();
  EXPECT_TRUE(state(cmd::transformCopy).check());
}

TEST_F(ArrangeFields, AGroupStandsUprightOnEveryPlane) {
  select({draw(), draw({60 * mm, 0})});
  ASSERT_TRUE(program->command(cmd::groupObjects));
  for (const UINT plane : {cmd::planeXY, cmd::planeZY, cmd::planeXZ}) {
    ASSERT_TRUE(program->command(plane));
    EXPECT_NEAR(value(cmd::rotationAngle), 0, 1e-6) << plane;
    set(cmd::rotationAngle, 30.0 / mm);
    EXPECT_NEAR(value(cmd::rotationAngle) * mm, 30, 0.01) << plane;
    // Takes back the turn, so that the next plane does not start with a tilted group.
    ASSERT_TRUE(program->command(cmd::undo));
  }
}

TEST_F(ArrangeFields, SeveralObjectsTurnAboutTheCentreThatTheUserGaveThem) {
  setZero(*drawing().GetDocPrefs(), drawing().version(), {});
  const auto a = draw(), b = draw({60 * mm, 0});
  select({a, b});
  set(cmd::centreOfRotation, 0);
  set(cmd::centreOfRotation, 0, 1);
  EXPECT_EQ(drawing().GetSelectionInfo().GetSelectionCentre(), Point());
  // Changed directly, without the factor for millimetres. A quarter turn takes a point (x, y) to
  // (-y, x), so a box 40 wide and 20 high comes to lie from -20 to 0 and from 0 to 40.
  std::get<framework::NumberField>(frame().fieldsOf(cmd::rotationAngle)[0]).change(90);
  EXPECT_EQ(box(a), (Rect{-20 * mm, 40 * mm, 0, 0}));
}

TEST_F(ArrangeFields, SeveralChangesOfARecordAreOneStep) {
  const auto shape = draw();
  WPropCommon record = drawing().GetSelectionInfo().GetPropCommon();
  record.box = {10 * mm, 40 * mm, 90 * mm, 0};
  record.rotation = toAngle(180);
  // The size is applied first and the turn after it, about the new centre. The box from 10 to 90
  // turned by 180 degrees about 10 reaches from -70 to 10, and its height of 40 points down.
  record.changed = WPropCommon::bounds | WPropCommon::turn | WPropCommon::centreOfRotation;
  record.centre = {10 * mm, 0};
  const std::size_t steps = drawing().GetTransactionMgr()->GetNumUndos();
  ASSERT_TRUE(changeSelection(drawing(), record));
  EXPECT_EQ(box(shape), (Rect{-70 * mm, 0, 10 * mm, -40 * mm}));
  EXPECT_EQ(drawing().GetTransactionMgr()->GetNumUndos(), steps + 1);

  // Changed is a set of bits, one for each corner: 2 means the second alone, so the 100 for the
  // first is ignored.
  ASSERT_TRUE(changeRectangle(drawing(), {.changed = 2, .roundness = {100, 50, 0, 0}}));
  const auto& corners = node(shape).details->recipe->as<document::RectangleRecipe>()->corners;
  EXPECT_EQ(corners[0], 0);
  EXPECT_GT(corners[1], 0);
}

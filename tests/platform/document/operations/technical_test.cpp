// Operations that technical drawings live by: on planes, around regions, along outlines.
#include <gtest/gtest.h>

#include "base/Files.h"
#include "document/DrawingProfilePreset.h"
#include "document/OneStep.h"
#include "document/ShownAxes.h"
#include "document/TUSR.h"
#include "document/operations/Arranging.h"
#include "document/operations/Projection.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Boundary.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Division.h"
#include "geometry/Bounds.h"
#include "geometry/Subpaths.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"

using document::Node;

namespace {

// Exercises what drawing operations do to outlines: laying objects onto the planes of a drawing
// profile, turning and stretching them there, repeating turns, enclosing regions and dividing
// outlines into stretches. A test draws shapes, runs an operation on handles or on the selection,
// and reads the outline back from the current version in page coordinates. Where lengths on a
// plane matter, the plane's inverse matrix takes the outline back to flat measures first. Mapped
// points are rounded to whole units, so they are compared with small tolerances. The profile tests
// at the end need no document and deal with axes, scales and preset files.
constexpr std::int32_t mm = unitsPerMillimetre;

class Technical : public testing::Test {
 protected:
  // Rects are given as left, top, right, bottom, with y growing upwards. The path starts at the
  // bottom left corner and runs through bottom right, top right and top left, so points[0] is the
  // corner that tests use as the fixed origin. Closing brings the path to five points, which lets
  // a test read points[i + 1] for all four sides.
  WNodeHandle rectangle(Rect r) {
    geometry::Path path;
    path.moveTo({r.left, r.bottom});
    path.lineTo({r.right, r.bottom});
    path.lineTo({r.right, r.top});
    path.lineTo({r.left, r.top});
    path.close();
    Node node;
    node.pathType = document::PathType::curve;
    node.path = std::make_shared<const geometry::Path>(std::move(path));
    const WNodeHandle made = document.handle(drawing::add(document, {node}).front());
    document.GetTransactionMgr()->Init();
    return made;
  }
  // Looks the node up anew and transforms a copy of its path, so the result is a snapshot in page
  // coordinates and must be fetched again after an operation. The node has to exist and have a
  // path, as neither is checked.
  geometry::Path outline(const WNodeHandle& node) {
    const Node& state = *document.version().find(node.GetStaticID());
    geometry::Path path = *state.path;
    path.transform(state.transformation);
    return path;
  }
  // Clears first, so that the selection holds just these nodes. Operations that are given the bare
  // document work on it.
  void select(std::initializer_list<WNodeHandle> nodes) {
    document.TreeMgr()->ClearSel();
    for (const WNodeHandle& node : nodes) document.TreeMgr()->SelectNode(node);
  }

  ZAdadTransDoc document;
  const CDrawingProfile profile;
};

}  // namespace

TEST_F(Technical, ObjectsAreLaidOntoPlanesAndTakenOff) {
  // 100 mm wide and high, with its first corner on the origin that the projection below keeps
  // fixed.
  const WNodeHandle square = rectangle({0, 100 * mm, 100 * mm, 0});
  const geometry::Path flat = outline(square);
  const CDrawingPlane top = profile.GetPlaneXZ();
  ASSERT_TRUE(LogDistortProject({document, {square}}, top, {0, 0}));
  const geometry::Path laid = outline(square);
  EXPECT_EQ(laid.points[0], Point(0, 0));
  // Both axes of the plane are shortened by the isometric scale 0.8165, so each side of 100 mm is
  // seen 81.65 mm long.
  for (std::size_t i = 0; i < 4; ++i)
    EXPECT_NEAR(length(RealPoint(laid.points[i + 1]) - laid.points[i]), 81.65 * mm, 2);

  // A quarter turn on the plane puts it onto itself, and twice its width there is twice as much.
  const Rect box = bounds(laid);
  ASSERT_TRUE(
      LogDistortProjectedRotate({document, {square}}, top, toAngle(90), rounded(box.centre())));
  // One unit of slack on each side absorbs the rounding of the turned corners.
  EXPECT_EQ(bounds(outline(square)).grown(1).contains(box), true);
  // Turned back, so that the stretch below starts from the corner at the origin again.
  ASSERT_TRUE(
      LogDistortProjectedRotate({document, {square}}, top, toAngle(-90), rounded(box.centre())));
  constexpr int bottomLeft = 5;
  // The bottom left corner stays where it is. Measured on the plane, the square of 100 by 100 mm
  // therefore comes to cover 0 to 200 mm across and 0 to 100 mm up.
  ASSERT_TRUE(LogDistortProjectedStretch({document, {square}}, top, 2, 1, bottomLeft));
  EXPECT_EQ(boxOnPlane({document, {square}}, top)
                .grown(2)
                .contains(Rect::between({0, 0}, {200 * mm, 100 * mm})),
            true);
  // Half of twice the width is the first width again, which the comparison with the flat square
  // below relies on.
  ASSERT_TRUE(LogDistortProjectedStretch({document, {square}}, top, 0.5, 1, bottomLeft));

  // Taking the square off needs the same plane and the same origin as laying it on. With another
  // origin it would come back displaced.
  ASSERT_TRUE(LogDistortUnproject({document, {square}}, top, {0, 0}));
  for (std::size_t i = 0; i < 4; ++i)
    EXPECT_LE(length(RealPoint(outline(square).points[i]) - flat.points[i]), 2);
  // Both axes of this plane have the angle 0, so it has no area and nothing can be laid onto it.
  EXPECT_FALSE(LogDistortProject({document, {square}}, CDrawingPlane(0, 0, 1, 1), {0, 0}));
}

TEST_F(Technical, WhatLiesOnAPlaneIsRoundedAndTurnedBackThere) {
  const WNodeHandle flat = rectangle({0, 60 * mm, 100 * mm, 0});
  // The same rectangle twice: one stays flat and serves as the measure for the one that is laid
  // onto the plane.
  const WNodeHandle laid = rectangle({0, 60 * mm, 100 * mm, 0});
  const CDrawingPlane top = profile.GetPlaneXZ();
  ASSERT_TRUE(LogDistortProject({document, {laid}}, top, {0, 0}));
  const geometry::Path before = outline(laid);
  ASSERT_TRUE(LogDistortProjectedRotate({document, {laid}}, top, toAngle(30),
                                        rounded(bounds(before).centre())));
  // Resetting takes away the turn by 30 degrees but not the projection, so the points must return
  // to where they were on the plane, not to the flat rectangle.
  ASSERT_TRUE(LogDistortResetTransfo({document, {laid}}));
  for (std::size_t i = 0; i < before.points.size(); ++i)
    EXPECT_LE(length(RealPoint(outline(laid).points[i]) - before.points[i]), 3);

  // Both calls name the flat plane, so the corners of the laid rectangle can only be rounded on
  // its own plane if the operation finds that plane from the object.
  for (const WNodeHandle& each : {flat, laid})
    ASSERT_TRUE(LogFillet({document, {each}}, 10 * mm, false, true, EDrawingPlane::flat));
  // Taken back through the inverse matrix, the corners rounded on the plane must match those of
  // the flat rectangle point by point. Corners rounded on the page would come out distorted here.
  geometry::Path seenFlat = outline(laid);
  seenFlat.transform(top.GetInverseMatrix());
  ASSERT_EQ(seenFlat.points.size(), outline(flat).points.size());
  for (std::size_t i = 0; i < seenFlat.points.size(); ++i)
    EXPECT_LE(length(RealPoint(seenFlat.points[i]) - outline(flat).points[i]), 6);
}

TEST_F(Technical, WhatWasTurnedOnAPlaneIsClearedThereInGroupsAndAtAnyAngle) {
  const CDrawingPlane top = profile.GetPlaneXZ();
  document.GetDocPrefs()->SetDrawingPlane(int(EDrawingPlane::xz));
  for (const bool isGroup : {false, true}) {
    for (const int degrees : {30, 45}) {
      const WNodeHandle part = rectangle({0, 60 * mm, 100 * mm, 0});
      const WNodeHandle other = rectangle({200 * mm, 60 * mm, 230 * mm, 0});
      // The operations act on the group or on the part alone, while the box is read from the part
      // in both cases. So the group rounds also prove that the reset reaches the members.
      const document::Subject whole(document,
                                    {isGroup ? *LogGroup({document, {part, other}}) : part});
      ASSERT_TRUE(LogDistortProject(whole, top, {0, 0}));
      const Rect before = document.version().box(*document.version().find(part.GetStaticID()));
      // The turn is about the origin and not about the middle of the object, so only sizes are
      // compared afterwards and not places.
      ASSERT_TRUE(LogDistortProjectedRotate(whole, top, toAngle(degrees), {}));
      ASSERT_TRUE(LogDistortResetTransfo(whole));
      const Rect after = document.version().box(*document.version().find(part.GetStaticID()));
      EXPECT_NEAR(double(after.width()), double(before.width()), 5) << isGroup << degrees;
      EXPECT_NEAR(double(after.height()), double(before.height()), 5) << isGroup << degrees;
    }
  }
}

TEST_F(Technical, ATurnThatIsRepeatedIsAboutTheNextObjectsMiddle) {
  const WNodeHandle first = rectangle({0, 10 * mm, 20 * mm, 0});
  const WNodeHandle second = rectangle({90 * mm, 10 * mm, 110 * mm, 0});
  select({first});
  // The centre given is the middle of the first rectangle, (10, 5) mm, which is what the repeated
  // turn has to carry over as a relation rather than as a point.
  ASSERT_TRUE(LogDistortRotate(document, toAngle(90), {10 * mm, 5 * mm}));
  select({second});
  ASSERT_TRUE(document.GetTransactionMgr()->Repeat());
  // The second middle is (100, 5) mm, and 20 by 10 mm turned becomes 10 by 20 mm: 95 to 105 across
  // and -5 to 15 up. A turn about the first middle would have put it around (10, 95) mm.
  EXPECT_EQ(second.GetObjectBBox(), (Rect{95 * mm, 15 * mm, 105 * mm, -5 * mm}));
}

TEST_F(Technical, AllCopiesOfATurnAreMadeAgain) {
  const WNodeHandle first = rectangle({0, 10 * mm, 20 * mm, 0});
  const WNodeHandle second = rectangle({0, 40 * mm, 20 * mm, 30 * mm});
  const WNodeHandle third = rectangle({0, 70 * mm, 20 * mm, 60 * mm});
  // Counts nodes instead of looking at the selection, so that every copy counts, whichever of them
  // is selected afterwards.
  const auto copiesAfter = [&](const std::function<Result()>& make) {
    const std::size_t before = document.version().nodeCount();
    EXPECT_TRUE(make());
    return document.version().nodeCount() - before;
  };
  select({first, third});
  // Two selected objects times three turns make six copies. The three turns run as one bundle, and
  // it is this bundle that Repeat has to run again as a whole.
  EXPECT_EQ(copiesAfter([&] {
              return document::allOrNothing(document, [&] {
                Result done;
                for (int i = 0; done && i < 3; ++i)
                  done = LogDistortRotate(document, toAngle(90), {}, true);
                return done;
              });
            }),
            6u);
  // With one object selected the bundle gives three copies, and again three the second time, so a
  // repeat does not add to what the next one repeats.
  for (int i = 0; i < 2; ++i) {
    select({second});
    EXPECT_EQ(copiesAfter([&] { return document.GetTransactionMgr()->Repeat(); }), 3u);
  }
  // Undoing a repeat must leave the bundle of three turns as what is repeated next.
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  select({second});
  EXPECT_EQ(copiesAfter([&] { return document.GetTransactionMgr()->Repeat(); }), 3u);
}

TEST_F(Technical, ARegionBetweenCrossingLinesGetsAnOutline) {
  const WNodeHandle wide = rectangle({0, 30 * mm, 90 * mm, 0});
  const WNodeHandle high = rectangle({30 * mm, 90 * mm, 60 * mm, -30 * mm});
  select({wide, high});
  // The point lies in the wide rectangle, left of the high one. The region reaches from 0 to 30 mm
  // both ways, bounded by three sides of the first and one side of the second.
  const auto made = LogBoundary(document, {10 * mm, 10 * mm});
  ASSERT_TRUE(made) << made.reason();
  EXPECT_EQ(bounds(outline(*made)), (Rect{0, 30 * mm, 30 * mm, 0}));
  EXPECT_EQ(outline(*made).points.size(), 5u);
  EXPECT_EQ(document.TreeMgr()->NumSelected(), 2) << "the selection stays";
  EXPECT_EQ(made->GetPrev(), wide) << "behind the lines";

  // Outside both rectangles nothing closes the region, so there is no outline to make.
  EXPECT_FALSE(LogBoundary(document, {-10 * mm, 10 * mm}));
  // With both switches on, the lines that bound the region are deleted and the new outline is
  // selected instead.
  const auto only = LogBoundary(document, {40 * mm, 10 * mm}, true, true);
  ASSERT_TRUE(only);
  EXPECT_FALSE(wide || high);
  EXPECT_EQ(document.TreeMgr()->FirstSelected(), *only);

  // It does not go with a group of which a member was chosen, too.
  const WNodeHandle member = rectangle({0, 30 * mm, 90 * mm, 0});
  const auto group = LogGroup({document, {member, *only}});
  const auto beside = LogBoundary({document, {member, *group}}, {80 * mm, 10 * mm}, true, true);
  ASSERT_TRUE(beside);
  EXPECT_TRUE(*beside);
}

TEST_F(Technical, OnlyLinesThatAreSeenBoundARegionAndGoWithIt) {
  const WNodeHandle wide = rectangle({0, 30 * mm, 90 * mm, 0});
  const WNodeHandle hidden = rectangle({30 * mm, 90 * mm, 60 * mm, -30 * mm});
  const WNodeHandle words = createArtisticText(document, {10 * mm, 10 * mm}, "M8");
  const auto group = LogGroup({document, {wide, hidden, words}});
  ASSERT_TRUE(group);
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    // Hidden by its own flag while its group stays visible, so the search has to look at each
    // member and not just at the group.
    draft.change(hidden.GetStaticID(), [](Node& node) { node.flags.isVisibleItself = false; });
    return Result();
  }));
  const auto made = LogBoundary({document, {*group}}, {10 * mm, 10 * mm}, true, true);
  ASSERT_TRUE(made) << made.reason();
  // The hidden rectangle would cut the region at 30 mm. As it does not count, the region spans the
  // full 90 mm, and only the line that bounded it is deleted.
  EXPECT_EQ(bounds(outline(*made)).width(), 90 * mm);
  EXPECT_FALSE(wide);
  EXPECT_TRUE(hidden && words);
}

TEST_F(Technical, PartsOfAMachineHideWhatBoundsARegionAndFlatShapesDoNot) {
  const WNodeHandle wide = rectangle({0, 30 * mm, 90 * mm, 0});
  const WNodeHandle high = rectangle({30 * mm, 90 * mm, 60 * mm, -30 * mm});
  // Stands on the top edge of the high rectangle and makes the part below a group of two.
  const WNodeHandle cap = rectangle({30 * mm, 100 * mm, 60 * mm, 90 * mm});
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    draft.change(high.GetStaticID(), [](Node& node) {
      node.fill = std::make_shared<fills::Fill>(colour::Colour::rgb(1, 2, 3));
    });
    return Result();
  }));
  // Returns 0 when no region is found, which no expected height equals. The lines stay, so it can
  // be called again on the same shapes.
  const auto heightAround = [&](const std::vector<WNodeHandle>& all) {
    const auto made = LogBoundary({document, all}, {40 * mm, 10 * mm});
    return made ? bounds(outline(*made)).height() : 0;
  };
  // As loose shapes, the edges of the wide rectangle still bound the region in spite of the fill
  // above them, from 0 to 30 mm.
  EXPECT_EQ(heightAround({wide, high, cap}), 30 * mm);
  const auto part = LogGroup({document, {high, cap}});
  const auto machine = LogGroup({document, {wide, *part}});
  ASSERT_TRUE(machine);
  // Within the machine, the filled part covers the edges of the wide rectangle. Only the outline
  // of the high one is left, from -30 to 90 mm, which is 120 mm.
  EXPECT_EQ(heightAround({*machine}), 120 * mm);
}

TEST_F(Technical, ShapesAreDividedIntoStretches) {
  const WNodeHandle shape = rectangle({0, 10 * mm, 10 * mm, 0});
  select({shape});
  // The outline is 40 mm long and ten gaps of 4 mm would use up all of it, so nothing would be
  // left for the stretches. Four gaps of 2 mm leave four stretches of 8 mm each.
  ASSERT_FALSE(LogDivideIntoSegments(document, {.count = 10, .gap = 4 * mm}));
  ASSERT_TRUE(LogDivideIntoSegments(
      document, {.count = 4, .gap = 2 * mm, .combines = false, .groups = true}));
  EXPECT_FALSE(shape);
  const WNodeHandle group = document.TreeMgr()->FirstSelected();
  EXPECT_EQ(document.version().find(group.GetStaticID())->children.size(), 4u);
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  select({shape});
  // Without further options the stretches become one object, so they are counted as subpaths and
  // not as children.
  const Result divided = LogDivideIntoSegments(document, {.count = 4, .gap = 2 * mm}).result();
  ASSERT_TRUE(divided) << divided.reason();
  EXPECT_EQ(subpathsOf(outline(document.TreeMgr()->FirstSelected())).size(), 4u);

  // The frame of a rollover is no shape that anybody sees.
  ASSERT_TRUE(LogROCreate(document));
  EXPECT_FALSE(LogDivideIntoSegments(document, {.count = 4, .gap = 2 * mm}));
}

TEST_F(Technical, GapsInFreeLinesAreAsWideAsTypedOnThePlaneInUse) {
  const CDrawingPlane top = profile.GetPlaneXZ();
  geometry::Path line;
  line.moveTo({0, 0});
  line.lineTo(rounded(top.GetMatrix().map(RealPoint{100.0 * mm, 0})));
  Node node;
  node.pathType = document::PathType::curve;
  node.path = std::make_shared<const geometry::Path>(std::move(line));
  select({document.handle(drawing::add(document, {node}).front())});
  // A free line does not tell which plane it lies on, so the plane in use decides how the gap is
  // measured.
  ASSERT_TRUE(LogDivideIntoSegments(document,
                                    {.count = 2, .gap = 10 * mm, .planeInUse = EDrawingPlane::xz}));
  geometry::Path halves = outline(document.TreeMgr()->FirstSelected());
  halves.transform(top.GetInverseMatrix());
  ASSERT_EQ(halves.points.size(), 4u);
  // Points 1 and 2 are the ends on either side of the gap. A gap of 10 mm measured on the page
  // would read about 12.2 mm here, since 10 / 0.8165 is 12.2.
  EXPECT_NEAR(length(RealPoint(halves.points[2]) - halves.points[1]), 10 * mm, 5);
}

TEST_F(Technical, StretchesAreEqualOnThePlaneOnWhichAShapeLies) {
  const WNodeHandle shape = rectangle({0, 100 * mm, 60 * mm, 0});
  // Its depth is shown at half its length.
  const CDrawingPlane top(0, toAngle(45), 1, 0.5);
  // The z axis points to 225 degrees, along the same line as the 45 degrees of the plane above and
  // with the same scale of a half. The document needs this profile to recognise the plane on which
  // the shape lies.
  CDrawingProfile cabinet(
      {.xAxis = 0, .zAxis = toAngle(225), .xScale = 1, .yScale = 1, .zScale = 0.5});
  ASSERT_TRUE(LogDrawingProfile(document, cabinet));
  ASSERT_TRUE(LogDistortProject({document, {shape}}, top, {0, 0}));
  select({shape});
  // The true outline is 2 * (60 + 100) = 320 mm, which makes eight stretches of 40 mm. Measured on
  // the page it would be only 220 mm, and the stretches would differ in true length.
  ASSERT_TRUE(LogDivideIntoSegments(document, {.count = 8, .gap = 0, .combines = false}));
  EXPECT_EQ(document.selection().size(), 8u);
  for (const document::NodeId id : document.selection().ids()) {
    geometry::Path stretch = outline(document.handle(*document.version().find(id)));
    stretch.transform(top.GetInverseMatrix());
    // Summed over the segments, because a stretch can go round a corner: the one from 40 to 80 mm
    // turns at 60 mm.
    double size = 0;
    for (const geometry::SegmentPlace place : segmentsOf(stretch)) size += place.segment().length();
    EXPECT_NEAR(size, 40 * mm, 10);
  }
}

TEST(DrawingProfiles, AreKeptInFiles) {
  const auto folder = TemporaryFile::createFolder();
  DrawingProfileParams dimetric;
  dimetric.xAxis = toAngle(-7);
  dimetric.zScale = 0.5;
  const auto path = folder->path() / "Seven.pst";
  ASSERT_TRUE(SaveDrawingProfilePreset(path, dimetric));
  const auto read = LoadDrawingProfilePreset(path);
  ASSERT_TRUE(read) << read.reason();
  // The name is set only after saving, so the name that is read must come from that of the file.
  dimetric.name = "Seven";
  EXPECT_EQ(*read, dimetric);

  const auto bytes = readFile(path, 1000);
  EXPECT_EQ(bytes->size(), 83u);
  // Cut short, shifted by one byte and empty: each must be refused rather than read in part.
  for (const std::string& damaged : {bytes->substr(0, 70), "x" + *bytes, std::string()}) {
    ASSERT_TRUE(replaceFile(path, damaged));
    EXPECT_FALSE(LoadDrawingProfilePreset(path));
  }
}

TEST(DrawingProfiles, RefuseAxesThatMakeNoPlanes) {
  CDrawingProfile profile;
  DrawingProfileParams flat;
  flat.name = "Flat";
  flat.zAxis = flat.xAxis;
  EXPECT_FALSE(AssignProfileParams(profile, flat));
  // A refusal leaves the whole profile as it was, including its name.
  EXPECT_EQ(profile, CDrawingProfile());
  flat.zAxis = toAngle(-120);
  EXPECT_TRUE(AssignProfileParams(profile, flat));
  EXPECT_EQ(profile.GetName(), "Flat");
}

TEST(DrawingProfiles, FindTheTrueScalesOfTheirAngles) {
  const auto isometric = ComputeTrueScales(ShownAxes::of(CDrawingProfile()));
  ASSERT_TRUE(isometric);
  // The square root of 2/3 is 0.816497. The exact comparison holds because scales are rounded to
  // four digits.
  EXPECT_EQ(isometric->x, 0.8165);
  EXPECT_EQ(isometric->y, 0.8165);
  EXPECT_EQ(isometric->z, 0.8165);
  EXPECT_FALSE(ComputeTrueScales({30, 90, 60})) << "a line would be all that is seen of one face";
  DrawingProfileParams turned;
  // Shown angles are measured up from the horizontal on either side: 7 for x is stored as 360 - 7
  // = 353 degrees, and 42 for z as 180 + 42 = 222.
  ShownAxes{7, 90, 42}.applyTo(turned);
  EXPECT_EQ(turned.xAxis, 353 * angleUnitsPerDegree);
  EXPECT_EQ(turned.zAxis, 222 * angleUnitsPerDegree);
}

// A body that was pulled up from its footprint hides that. Its top shows all that the shape does.
#include "document/operations/Containers.h"
#include "document/operations/Effects.h"
#include "document/operations/Objects.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "effects/contour/Contour.h"
#include "effects/lens/Lens.h"
#include "geometry/Shapes.h"
#include "names/commands.h"
#include "raster/Builder.h"
#include "src/technical/TechnicalDrawing.h"
#include "tools/base/Pointing.h"

using document::NodeId;
using effects::Extrusion;

// Draws plates with bores, gives them depth and judges them by the colour of single pixels, or by
// what a dimension or callout tells. The helpers work through the selection: plate and bore leave
// what they drew selected, paint and the effects change whatever is selected, and colourAt leaves
// nothing selected. So a test has to choose again after reading a colour, before it changes or
// deletes anything.
class TopOfBody : public Technical {
 protected:
  void SetUp() override { lookWithoutGrid(at(-20, -60), at(140, 70)); }

  const document::Version& version() { return program.document().version(); }
  NodeId selected() { return program.document().selection().first(); }
  void choose(std::initializer_list<NodeId> ids) { tools::selectOnly(program.document(), ids); }
  // A failed assertion in here ends only paint; the test that called it goes on.
  void paint(int red, int green, int blue) {
    const fills::Fill fill(colour::Colour::rgb(red, green, blue));
    ASSERT_TRUE(LogLook(program.document(), fills::alike(fill)));
  }
  // Its blue is 90 and that of a bore is 220, so the lowest byte of a colour is enough to tell
  // them apart.
  NodeId plate(double x, double up) {
    drawFace(cmd::planeXZ, {x, 0, up}, at(40, 40));
    paint(220, 180, 90);
    return selected();
  }
  NodeId bore(Point middle) {
    disc(EDrawingPlane::xz, middle, 8);
    paint(90, 120, 220);
    return selected();
  }
  // Clears the selection before it looks, so that no handles lie over the pixel, and finishes the
  // picture so that nothing half drawn is read. It answers a value and therefore expects rather
  // than asserts, as ASSERT_TRUE needs a void function.
  unsigned colourAt(Point place) {
    EXPECT_TRUE(program.command(cmd::pickTool));
    program.document().TreeMgr()->ClearSel();
    program.settle();
    program.view().finishPicture();
    return test_input::colourAt(program.view(), hand.pixelOf(place));
  }
};

TEST_F(TopOfBody, ShowsWhatLiesInItsShape) {
  const Point middle = inSpace(20, 20, 15), beside = inSpace(5, 20, 15);
  // The bore is drawn at height 0, on the flat plate, and goes up with it when the whole is
  // pulled. It has to be seen at 15, where nobody drew it.
  const auto group = [&](bool isSymbol) {
    const NodeId face = plate(0, 0);
    // The bore is drawn while the list is being made and is then selected alone; choose afterwards
    // takes both.
    choose({face, bore(inSpace(20, 20, 0))});
    if (isSymbol) {
      ASSERT_TRUE(LogSymbolCreate(program.document(), "Plate"));
    } else {
      ASSERT_TRUE(program.command(cmd::groupObjects));
    }
    pullUp(inSpace(0, 0, 15));
  };
  // Here the plate is a body before anything comes into it. With centres, the bore is drawn at x
  // 100, off the plate, and has to be brought to the middle; without, it already lies there at the
  // height of the top.
  const auto place = [&](bool centres) {
    const NodeId face = plate(0, 0);
    pullUp(inSpace(0, 0, 15));
    const WNodeHandle container = program.document().handle(face);
    // One that isn't centred stays where it is seen.
    choose({bore(centres ? inSpace(100, 20, 0) : middle)});
    ASSERT_TRUE(LogInsetraPlaceInside(program.document(), container, centres));
  };
  // A map goes by its keys, so the containers come first and the symbol last. Each way starts on
  // an empty page, because the loop deletes everything at its end.
  for (const auto& [name, draw] : std::map<std::string, std::function<void()>>{
           {"group", [&] { group(false); }},
           {"symbol", [&] { group(true); }},
           {"container", [&] { place(true); }},
           {"container where it lies", [&] { place(false); }}}) {
    draw();
    const unsigned inBore = colourAt(middle);
    EXPECT_NE(inBore, colourAt(beside)) << name;
    // The lowest byte is blue: 220 is the bore's own, unshaded, where the plate would give 90.
    EXPECT_EQ(inBore & 255, 220) << name;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(TopOfBody, LetsWhatLiesInItsShapeBeColouredThere) {
  const NodeId face = plate(0, 0);
  choose({face, bore(inSpace(20, 20, 0))});
  ASSERT_TRUE(program.command(cmd::groupObjects));
  pullUp(inSpace(0, 0, 15));
  // This also leaves nothing selected, so the fill tool below has to find the bore by where the
  // drag begins.
  const unsigned beside = colourAt(inSpace(5, 20, 15));
  ASSERT_TRUE(program.command(cmd::fillTool));
  hand.drag(inSpace(14, 20, 15), inSpace(26, 20, 15));
  // The drag runs from x 14 to 26, so 15 is near its dark start and 25 near its light end. The
  // plate at x 5 has to keep its colour, or the gradient went to the whole group.
  EXPECT_LT(colourAt(inSpace(15, 20, 15)), colourAt(inSpace(25, 20, 15)));
  EXPECT_EQ(colourAt(inSpace(5, 20, 15)), beside);
}

TEST_F(TopOfBody, StandsOnWallsWhateverItsShapeIsMadeOf) {
  // Beside the hidden foot.
  const Point onWall = inSpace(3, 0, 10), onTop = inSpace(20, 20, 15);
  // A red floor under everything. Its colour at onWall is read before there is a plate, and is
  // what would still be seen there if a body had no wall.
  drawFace(cmd::planeXZ, {-20, -20, 0}, at(90, 90));
  paint(200, 0, 0);
  const unsigned red = colourAt(onWall);
  using enum fills::FillKind;
  for (const fills::FillKind kind : {texture, printerTexture, imagePattern, drawingPattern}) {
    plate(0, 0);
    // Replaces the plain colour that plate gave, before the body is made, so the walls have to get
    // along with a fill that isn't one colour.
    ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::defaultFill(kind))));
    pullUp(inSpace(0, 0, 15));
    EXPECT_NE(colourAt(onWall), red) << int(kind);
    ASSERT_TRUE(program.command(cmd::undo) && program.command(cmd::undo));
  }

  // An image of 4 by 4 pixels, all of one blue, so that it doesn't matter which of them a wall or
  // the top takes.
  auto blue = *raster::Builder::make(raster::Kind::rgb, {4, 4});
  blue.fill({0, 0, 4, 4}, colour::Colour::rgb(0, 0, 200), *colour::Conversion::plain());
  auto details = std::make_shared<document::Details>();
  details->image = blue.finish();
  details->imageBox = {0, 40 * mm, 40 * mm, 0};
  document::Node photograph;
  photograph.pathType = document::PathType::bitmap;
  // The outline is the image's own box, so the picture fills the shape to its edges.
  photograph.path = std::make_shared<const geometry::Path>(geometry::rectangle(details->imageBox));
  photograph.details = details;
  // Lays it on the same plane as the plates; pullUp then treats it like one of them.
  photograph.transformation = version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  ASSERT_TRUE(tools::create(program.view(), photograph));
  pullUp(inSpace(0, 0, 15));
  // The mask drops the opacity, and 200 is the blue alone. Wall and top both have to show it
  // exactly, without red, green or shading.
  for (const Point place : {onWall, onTop}) EXPECT_EQ(colourAt(place) & 0xFFFFFF, 200u);
}

// The top stays the same part, whatever comes into its shape and goes again.
TEST_F(TopOfBody, KeepsItsDimensionsWhileItsShapeGetsContents) {
  const NodeId face = plate(0, 0);
  pullUp(inSpace(0, 0, 15));
  const WNodeHandle container = program.document().handle(face);
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // Measures the far edge of the top, from x 0 to 40 at height 15. The third place is where the
  // figure goes.
  EXPECT_EQ(measured(cmd::slantedDimensionTool, {},
                     {inSpace(0, 40, 15), inSpace(40, 40, 15), inSpace(20, 60, 15)}),
            "40");
  const NodeId dimension = selected();
  choose({bore(inSpace(20, 20, 15))});
  ASSERT_TRUE(LogInsetraPlaceInside(program.document(), container, false));
  // Stretches along the first direction of the plane only. The face is chosen anew each time,
  // since other things were selected in between.
  const auto widen = [&](double factor) {
    choose({face});
    ASSERT_TRUE(LogDistortProjectedStretch(
        program.document(), {version().data().drawingProfile, EDrawingPlane::xz}, factor, 1));
  };
  // The edge of 40 becomes 60 with the bore inside. After that is taken out, half of 60 gives 30,
  // so the dimension has to follow the same edge through both changes.
  widen(1.5);
  EXPECT_EQ(tools::wordsOf(version(), *version().find(dimension)), "60");
  ASSERT_TRUE(LogInsetraExtract(program.document(), container));
  widen(0.5);
  EXPECT_EQ(tools::wordsOf(version(), *version().find(dimension)), "30");
}

TEST_F(TopOfBody, KeepsWhatTellsAboutAHoleWhereThatIsSeen) {
  const document::Subject document(program.document());
  program.app().GetAppPrefs().SetCalloutBalloon(true);
  // Clicks at the place itself, then 15 aside and 15 up, then 25 aside and 20 up, where std::min
  // stops the rise. The first is the tip. The new callout is still selected when the pick tool is
  // back, and so can be answered.
  const auto callOut = [&](Point place) {
    EXPECT_TRUE(program.command(cmd::calloutTool));
    for (const double aside : {0, 15, 25})
      hand.click(rounded(place + RealPoint{aside, std::min(aside, 20.0)} * mm));
    EXPECT_TRUE(program.command(cmd::pickTool));
    return selected();
  };
  // Settles first, so that whatever follows a change has done so, and then allows the tip a tenth
  // of a millimetre.
  const auto expectAt = [&](NodeId callout, Point place, const char* when) {
    program.settle();
    const RealPoint tip(tools::dimensionOf(*version().find(callout))->start);
    EXPECT_LT(length(tip - place), 0.1 * mm) << when;
  };
  const Point below = inSpace(20, 20, 0), above = inSpace(20, 20, 15), up = inSpace(0, 0, 15);
  // These are made from left to right, so the hole is there when the callout is put on it.
  const NodeId face = plate(0, 0), hole = bore(below), callout = callOut(below);
  choose({face, hole});
  ASSERT_TRUE(program.command(cmd::groupObjects));
  pullUp(up);
  expectAt(callout, above, "pulled up");
  // Led down from height 0, the body has its top where the flat plate lay, so the tip belongs at
  // the foot's old height again.
  const Extrusion down{.type = Extrusion::Type::parallelBack, .point = inSpace(0, 0, -15)};
  ASSERT_TRUE(LogExtrude(document, Each<Extrusion>::alike(down)));
  expectAt(callout, below, "led down");
  // Up once more, so that clearing the effect has a height to bring the tip back from.
  pullUp(up);
  ASSERT_TRUE(LogEffectClear(document, document::PathType::extrude));
  expectAt(callout, below, "flat again");
  ASSERT_TRUE(LogObjectDelete(document));

  const NodeId housing = plate(0, 0);
  pullUp(up);
  // The sign is drawn off the middle, at 10 and 10. Being centred moves it to 20 and 20, and its
  // callout has to go along though it isn't selected.
  const NodeId sign = bore(inSpace(10, 10, 15)), words = callOut(inSpace(10, 10, 15));
  const WNodeHandle container = program.document().handle(housing);
  choose({sign});
  ASSERT_TRUE(LogInsetraPlaceInside(document, container, true));
  expectAt(words, above, "in the middle of the top");
  // Taking it out leaves it where it was seen, not where it was first drawn. The move by 5 then
  // starts from 20 and ends at 25.
  ASSERT_TRUE(LogInsetraExtract(document, container));
  expectAt(words, above, "taken out");
  choose({sign});
  ASSERT_TRUE(LogDistortMove(document, inSpace(5, 0, 0)));
  expectAt(words, inSpace(25, 20, 15), "moved");
}

// One looks through one wall of it, and not also through its hidden foot.
TEST_F(TopOfBody, IsAsClearAsItsShape) {
  std::vector<unsigned> seen;
  for (const auto part : {fills::Transparency::Part::all, fills::Transparency::Part::fill}) {
    for (const bool isByFoot : {true, false}) {
      const int x = isByFoot ? 0 : 70;
      (void)block(at(x + 10, 10), 0, at(20, 20), 15);
      paint(200, 40, 40);
      // The same housing of 40 by 40 by 30 twice, drawn once from its foot and once from its
      // front, so the face that is the drawn shape is a different one each time.
      choose({isByFoot ? block(at(x, 0), 0, at(40, 40), 30)
                       : blockByFront({double(x), 0, 0}, at(40, 30), 40)});
      paint(120, 160, 220);
      const fills::Transparency half{.start = 50, .part = part};
      ASSERT_TRUE(LogTransparency(program.document(), Each<fills::Transparency>::alike(half)));
      // On the top of the block inside, and through the front of the housing alone.
      seen.push_back(colourAt(inSpace(x + 24, 18, 15)));
      seen.push_back(colourAt(inSpace(x + 4, 0, 5)));
      // The single faces have to give the same colour as the body did. Reading it clears the
      // selection, hence the second selecting before the deletion.
      ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::breakApart));
      EXPECT_EQ(colourAt(inSpace(x + 20, 0, 5)), seen.back()) << "taken apart";
      ASSERT_TRUE(program.command(cmd::selectAllObjects));
      ASSERT_TRUE(LogObjectDelete(program.document()));
    }
  }
  // Half of the housing's colour, and half of the block's or the paper's.
  for (std::size_t i = 0; i < seen.size(); ++i)
    EXPECT_EQ(seen[i], i % 2 == 0 ? 0xffa06482 : 0xffbbcfed) << i;
}

TEST_F(TopOfBody, CarriesTheContoursAndSlantedEdgesOfItsShape) {
  // The comma operator draws, pulls and then reads, in that order. This plate stays as the
  // measure, and the others are drawn 60 to its right and read at the same 2 from their edge.
  const unsigned plain = (plate(0, 0), pullUp(inSpace(0, 0, 15)), colourAt(inSpace(2, 20, 15)));
  const effects::Contour rim{.direction = effects::Contour::Direction::inside,
                             .offset = 1 * mm,
                             .fillColour = colour::Colour::rgb(0, 0, 0)};
  const Each<effects::Contour> contour = Each<effects::Contour>::alike(rim);
  // The bevel is 4 deep, so a place 2 from the edge lies on its slant.
  const Extrusion bevelled{.type = Extrusion::Type::parallelFront,
                           .point = inSpace(0, 0, 15),
                           .hasBevel = true,
                           .bevelDepth = 4 * mm};
  for (const auto& [name, draw] : std::map<std::string, std::function<void()>>{
           {"contour after the body",
            [&] {
              pullUp(inSpace(0, 0, 15));
              ASSERT_TRUE(LogContour(program.document(), contour));
            }},
           {"contour before it",
            [&] {
              ASSERT_TRUE(LogContour(program.document(), contour));
              pullUp(inSpace(0, 0, 15));
            }},
           {"bevel", [&] {
              ASSERT_TRUE(LogExtrude(program.document(), Each<Extrusion>::alike(bevelled)));
            }}}) {
    const NodeId face = plate(60, 0);
    draw();
    EXPECT_NE(colourAt(inSpace(62, 20, 15)), plain) << name;
    choose({face});
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(TopOfBody, TakesGradientsWhereTheyAreDragged) {
  std::vector<unsigned> onPlate;
  // First a flat plate at height 30, then a body from 0 to 30. Both have their top in the same
  // place, so the same drag has to give the same greys.
  for (const int height : {0, 30}) {
    const NodeId part = block(at(0, 0), 30 - height, at(40, 40), height);
    paint(0, 0, 0);
    // What isn't selected yet is meant by its top, too.
    (void)colourAt({});
    ASSERT_TRUE(program.command(cmd::meshFillTool));
    // Nothing is selected here, so the click on the top has to find the body by itself.
    hand.click(inSpace(20, 20, 30));
    EXPECT_EQ(selected(), part);
    (void)colourAt({});
    ASSERT_TRUE(program.command(cmd::fillTool));
    hand.drag(inSpace(5, 20, 30), inSpace(35, 20, 30));
    std::vector<unsigned> greys;
    // Reads at x 6, 14, 22 and 30, all within the drag from 5 to 35.
    for (int x = 6; x < 36; x += 8) greys.push_back(colourAt(inSpace(x, 20, 30)) & 255);
    // The plate comes first and sets the measure, so the comparison below tells something only for
    // the body.
    if (height == 0) onPlate = greys;
    EXPECT_EQ(greys, onPlate) << height;
    EXPECT_LT(greys.front(), greys.back());
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

TEST_F(TopOfBody, MeasuresToOtherPartsWhenAGroupWasExtruded) {
  for (const bool isPulledUp : {true, false}) {
    // Pulled up from 0 or led down from 15, the top is at 15 either way, though the drawn shapes
    // lie at different ends.
    const double foot = isPulledUp ? 0 : 15;
    const NodeId face = plate(0, foot);
    choose({face, bore(inSpace(20, 20, foot))});
    ASSERT_TRUE(program.command(cmd::groupObjects));
    if (isPulledUp) {
      pullUp(inSpace(0, 0, 15));
    } else {
      const Extrusion body{.type = Extrusion::Type::parallelBack, .point = inSpace(0, 0, -15)};
      ASSERT_TRUE(LogExtrude(program.document(), Each<Extrusion>::alike(body)));
    }
    (void)block(at(80, -20), 0, at(20, 20), 5);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // The other block begins at x 80: from the middle of the bore at 20 that makes 60, from the
    // corner at 40 it makes 40.
    for (const auto& [from, figure] :
         {std::pair(inSpace(20, 20, 15), "60"), {inSpace(40, 0, 15), "40"}})
      EXPECT_EQ(measured(cmd::horizontalDimensionTool, {},
                         {from, inSpace(80, -20, 5), inSpace(50, -40, 5)}),
                figure)
          << isPulledUp;
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(program.document()));
  }
}

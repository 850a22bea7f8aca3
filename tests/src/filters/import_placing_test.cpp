/*
 * Checks how files handed to placeByHand get into a drawing: where they land, how large they
 * become and what happens while they wait. Most tests write their files into the home folder of a
 * running program, call placeByHand and then act as the user through hand, whose clicks, drags and
 * keys place one waiting file after another. The outcome is read back from the document as boxes,
 * pens, pages or undo steps, and isPlacingByHand tells whether a file still waits. Program and
 * hand are shared by the steps of one test, so the order of those steps matters throughout.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/operations/Layers.h"
#include "document/operations/Pages.h"
#include "document/operations/Properties.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "fills/Relaying.h"
#include "fonts/CFM.h"
#include "geometry/Bounds.h"
#include "harness/User.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/filters/ImportPlacing.h"
#include "names/commands.h"
#include "raster/Builder.h"
#include "raster/Files.h"
#include "src/states/Hand.h"
#include "tools/base/Creation.h"
#include "windows/CWaitCursor.h"

namespace {

constexpr std::int32_t mm = unitsPerMillimetre;

// GoogleTest builds this anew for each test, so every test starts with its own program and its own
// hand, and no waiting file carries over to the next.
class ImportPlacingTest : public testing::Test {
 protected:
  /// Each file is there when the next key is pressed.
  ImportPlacingTest() { program.app().GetAppPrefs().SetMultiThreading(false); }

  // The page is 100 mm wide and the viewBox 100 units, so one unit in a path is one millimetre:
  // h20v10 gives a shape of 20 by 10 mm. The stroke on the root is inherited by the content, which
  // therefore needs none of its own. A name used twice in a test replaces the earlier file.
  std::string file(const std::string& name, const std::string& content) {
    const std::string path = program.home() / name;
    EXPECT_TRUE(replaceFile(path,
                            "<svg xmlns='http://www.w3.org/2000/svg' width='100mm' height='100mm' "
                            "viewBox='0 0 100 100' stroke='black'>" +
                                content + "</svg>"));
    return path;
  }
  // Boxes come in the order of hand.objects(), and tests that use an index count on that being the
  // order of placing. They are copies, so a list taken earlier doesn't follow later changes.
  std::vector<Rect> boxes() const {
    std::vector<Rect> boxes;
    for (const document::Node* object : hand.objects()) {
      boxes.push_back(program.document().version().box(*object));
    }
    return boxes;
  }

  /// The hand points at whole pixels.
  void expectNear(const Rect& box, const Rect& expected) const {
    // The tolerance is one screen pixel turned into drawing units at the present zoom, so it grows
    // when the view is zoomed out.
    const double pixel = program.view().zoom().pixelsInDrawing(1);
    EXPECT_NEAR(box.left, expected.left, pixel);
    EXPECT_NEAR(box.top, expected.top, pixel);
    EXPECT_NEAR(box.right, expected.right, pixel);
    EXPECT_NEAR(box.bottom, expected.bottom, pixel);
  }

  // Mutable, so that the const helpers above can still reach the document and the view. It must
  // stay before hand, which is built from it and destroyed first.
  mutable RunningProgram program;
  Hand hand{program};
};

}  // namespace

TEST_F(ImportPlacingTest, AClickPutsAFileThereAndADragSizesTheNext) {
  const std::string plate = file("plate.svg", "<path d='M10 10h20v10h-20z'/>");
  const std::string line = file("line.svg", "<path d='M10 10h20'/>");
  placeByHand({plate, plate, plate, line, plate});

  // The click gives the upper left corner. The plate of 20 by 10 mm then reaches from 10 to 30 mm
  // across and, as y points up in the drawing, from 20 down to 10 mm.
  hand.click({10 * mm, 20 * mm});
  // The width would allow 40 / 20 = 2 and the height 50 / 10 = 5. The smaller factor wins and
  // gives 40 by 20 mm, which grows from the start of the drag towards the mouse, here left and up.
  hand.drag({0, 0}, {-40 * mm, 50 * mm});  // twice as large fits in
  // With Alt the proportions are given up and the plate fills the dragged box of 10 by 30 mm
  // exactly.
  hand.drag({0, 0}, {10 * mm, -30 * mm}, {.alt = true});
  // The line has no height, so only the width can give a factor: 40 / 20 = 2. A ratio of heights
  // would divide by zero.
  hand.drag({0, 0}, {40 * mm, 10 * mm});
  // Space needs no point: the last plate keeps its 20 by 10 mm and gets its middle on the origin.
  hand.key(VK_SPACE);
  const std::vector<Rect> placed = boxes();
  ASSERT_EQ(placed.size(), 5u);
  expectNear(placed[0], {10 * mm, 20 * mm, 30 * mm, 10 * mm});
  expectNear(placed[1], {-40 * mm, 20 * mm, 0, 0});
  expectNear(placed[2], {0, 0, 10 * mm, -30 * mm});
  expectNear(placed[3], {0, 0, 40 * mm, 0});
  expectNear(placed[4], {-10 * mm, 5 * mm, 10 * mm, -5 * mm});

  hand.click({50 * mm, 50 * mm});  // nothing is left
  EXPECT_EQ(boxes().size(), 5u);
  ASSERT_TRUE(program.command(cmd::undo));  // each is a step
  EXPECT_EQ(boxes().size(), 4u);
}

TEST_F(ImportPlacingTest, WhatIsDraggedToASizeLooksAsInItsFile) {
  placeByHand({file("logo.svg", "<path d='M10 10h20v10h-20z' stroke-width='4'/>")});
  // The factors are 10 / 20 = 0.5 and 30 / 10 = 3, so 0.5 counts. The pen must shrink with the
  // shape, from 4 to 2 mm.
  hand.drag({0, 0}, {10 * mm, -30 * mm});  // half as large
  const std::vector<const document::Node*> placed = hand.objects();
  ASSERT_EQ(placed.size(), 1u);
  EXPECT_NEAR(fills::penOnPage(placed[0]->outline, placed[0]->transformation)->width, 2 * mm,
              mm / 10);
}

TEST_F(ImportPlacingTest, SymbolsAndHatchingsBecomeAsMuchSmallerAsAllElse) {
  const auto drawing = [this]() -> WVGDoc& { return program.document(); };
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({0, 0}, {40 * mm, 40 * mm});
  // Taken before the stretch and the save, as the measure for the size after placing.
  const double width = boxes()[0].width();
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Outline(4 * mm))));
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::defaultFill(fills::FillKind::hatch))));
  ASSERT_TRUE(program.command(cmd::duplicate));
  ASSERT_TRUE(LogSymbolCreate(drawing(), "Socket"));
  ASSERT_TRUE(LogDistortStretch(drawing(), 0.5, 0.5));
  const std::string path = program.home() / "sockets.plx";
  ASSERT_TRUE(drawing().DoSave(path));

  ASSERT_TRUE(program.command(cmd::newDrawing));
  placeByHand({path});
  hand.drag({0, 0}, {10 * mm, 90 * mm});
  ASSERT_EQ(boxes().size(), 2u);
  // The factor is measured from the result rather than worked out from the drag, since the drag
  // only gives the space to fit into.
  const double size = boxes()[0].width() / width;
  for (const document::Node* const each : hand.objects()) {
    const Matrix& toPage = each->transformation;
    // Both objects are held to the same 4 mm times size, so the stretch by half before the save
    // must not show in the pen, nor in the hatching below. Only the placing may change them.
    EXPECT_NEAR(fills::widthOnPage(each->outline, toPage), 4 * mm * size, 5);
    const Matrix lines = hatchToPage(*each->fill, {geometry::bounds(*each->path), toPage});
    EXPECT_NEAR(lines.meanScale(), size, 0.001);
  }
}

TEST_F(ImportPlacingTest, AnAnimationBeginsInTheFrameInWhichItIsPlaced) {
  // A failing ASSERT leaves only this lambda, not the test, and needs it to return void.
  const auto draw = [this](int left) {
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(at(left, 0), at(left + 10, 10));
  };
  draw(0);
  program.document().SetActiveFrame(4);
  draw(20);
  const std::string path = program.home() / "step.plx";
  ASSERT_TRUE(program.document().DoSave(path));
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.document().SetActiveFrame(10);
  placeByHand({path});
  hand.click({});
  // The second rectangle was drawn in frame 4 and has to appear in 13, so all is moved by 9 frames
  // and frame 1 of the file falls on 10, the frame in use when it was placed. The first pair is
  // spelt out to give the braced ones their type.
  for (const auto& [frame, count] : {std::pair(9, 0u), {10, 1u}, {12, 1u}, {13, 2u}}) {
    program.document().SetActiveFrame(frame);
    EXPECT_EQ(boxes().size(), count) << frame;
  }
}

TEST_F(ImportPlacingTest, ADrawingInProjectionStaysAsItIsAndAFlatOneIsLaidOntoThePlaneInUse) {
  const CDrawingProfile profile = program.document().version().data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy),
               top = profile.matrixOf(EDrawingPlane::xz);
  // Draws one plate of 40 by 40 mm per plane in a new drawing and saves it. It returns a value, so
  // it uses EXPECT, as ASSERT can't leave such a function.
  const auto saved = [&](const char* name, std::initializer_list<Matrix> planes) {
    EXPECT_TRUE(program.command(cmd::newDrawing));
    for (const Matrix& plane : planes) {
      const document::Recipe plate(document::RectangleRecipe{40 * mm, 40 * mm});
      EXPECT_TRUE(tools::create(program.view(),
                                tools::shapeOf(document::PathType::rectangle, plate, plane)));
    }
    EXPECT_TRUE(program.document().DoSave(program.home() / name));
    return std::string(program.home() / name);
  };
  // The block has two faces in different planes and so is already in projection. The plate gets a
  // single default Matrix, which makes it the flat one.
  const std::string block = saved("block.plx", {front, top}), plate = saved("plate.plx", {{}});
  ASSERT_TRUE(program.command(cmd::newDrawing));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  const Rect square = Rect::between({}, {40 * mm, 40 * mm});
  // What a block left as it is must cover: both faces together, as mapped by their planes.
  Rect drawn = front.mapBox(square);
  drawn.include(top.mapBox(square));
  std::string outlines;
  for (const Matrix& plane : {front, top}) {
    // The same two faces as plain SVG paths, with nothing in the file that names a plane. The
    // corner at the origin comes first and opens each path, the others continue it. y changes its
    // sign because it points down in SVG.
    for (const Point corner : {at(0, 0), at(40, 0), at(40, 40), at(0, 40)}) {
      const RealPoint seen = plane.map(RealPoint(corner)) * (1.0 / mm);
      outlines += (corner == Point() ? "<path d='M" : "L") + std::to_string(seen.x) + " " +
                  std::to_string(-seen.y);
    }
    outlines += "z'/>";
  }
  // At 30 degrees, as the axes of the drawing.
  const std::string wall = "<path d='M0 0h40v40h-40z'/>",
                    lever = "<path d='M10 10l20.785 12l-3 5.196l-20.785 -12z'/>",
                    truss =
                        "<path d='M0 30h40'/><path d='M0 30l20 -11.547l20 11.547'/>"
                        "<path d='M20 30v-11.547'/>",
                    drum =
                        "<ellipse cx='30' cy='20' rx='20' ry='11.547'/>"
                        "<path d='M10 20v30a20 11.547 0 0 0 40 0v-30'/>";
  // The files are written here, before the loop runs, because within it the name file means the
  // path and hides the method.
  for (const auto& [file, expected] : {std::pair(block, drawn),
                                       {file("block.svg", outlines), drawn},
                                       {file("drum.svg", drum), Rect::between({}, at(40, 53.094))},
                                       {plate, top.mapBox(square)},
                                       {file("lever.svg", wall + lever), top.mapBox(square)},
                                       {file("truss.svg", wall + truss), top.mapBox(square)}}) {
    placeByHand({file});
    hand.click({});
    // All files land in the same drawing, so the selection is used to measure just the one placed
    // last. Only sizes are compared, not positions.
    const Rect& placed = program.document().GetSelectionInfo().GetSelectionBBox();
    EXPECT_NEAR(double(placed.width()), double(expected.width()), 20) << file;
    EXPECT_NEAR(double(placed.height()), double(expected.height()), 20) << file;
  }
}

TEST_F(ImportPlacingTest, EnterKeepsTheSizeOfAPictureThatIsLargerThanThePage) {
  auto image = raster::Builder::make(raster::Kind::grey, {100, 50});
  // 100 pixels at 5 per inch make 20 inches, or 508 mm. PNG stores whole pixels per metre, so 5
  // per inch becomes 197 and the width about 0.4 mm less, which the tolerance of 1 mm allows for.
  image->properties.horizontal = image->properties.vertical = Resolution::perInch(5);
  const std::string path = program.home() / "wall.png";
  ASSERT_TRUE(replaceFile(path, *raster::toBytes(*image->finish(), raster::FileFormat::png,
                                                 *colour::Conversion::plain())));
  placeByHand({path});
  hand.key(VK_RETURN);
  ASSERT_EQ(boxes().size(), 1u);
  EXPECT_NEAR(boxes()[0].width(), 20 * unitsPerInch, mm);
}

TEST_F(ImportPlacingTest, ATextComesAtOnceInItsOwnSize) {
  const std::string notes = program.home() / "notes.txt";
  ASSERT_TRUE(replaceFile(notes, "Tighten all bolts."));
  placeByHand({notes, file("plate.svg", "<path d='M10 10h20v10h-20z'/>")});
  // The text is there before any click, while the plate behind it still waits for one.
  ASSERT_EQ(boxes().size(), 1u);
  const std::string& font =
      hand.objects()[0]->details->story->paragraph(0).formatAt(0)->types.front().family;
  EXPECT_GE(installedFontNumber(font), 0) << font;
  EXPECT_TRUE(isPlacingByHand());
  hand.click({0, 0});
  EXPECT_EQ(boxes().size(), 2u);
  EXPECT_FALSE(isPlacingByHand());
}

TEST_F(ImportPlacingTest, ALongTextFlowsWithinThePagesOnALayerOfTheirOwn) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(LogPageSize(document, 297 * mm, 210 * mm));
  const document::Version& version = document.version();
  const WNodeHandle layer = document.handle(version.data().activeLayer);
  // The active layer is made one that shows on all pages. Text put there would repeat everywhere,
  // so the pages are checked for layers of their own that lack the master flag.
  ASSERT_TRUE(LogLayerOnAllPages(document, layer, true));
  const std::string notes = program.home() / "notes.txt";
  std::string words;
  // 150 short paragraphs are meant to overflow a landscape page more than once, as more than two
  // pages are required below.
  for (int i = 0; i < 150; ++i) words += "Tighten bolt " + std::to_string(i) + ".\n";
  ASSERT_TRUE(replaceFile(notes, words));
  placeByHand({notes});
  program.settle();
  ASSERT_GT(version.pages().size(), 2u);
  for (const document::Node* const page : version.pages()) {
    const document::Node* text = nullptr;
    version.forEachChild(*page, [&](const document::Node& each) {
      version.forEachChild(each, [&](const document::Node& node) {
        text = &node;
        EXPECT_EQ(each.pathType, document::PathType::none);
        EXPECT_FALSE(each.flags.master);
      });
    });
    ASSERT_TRUE(text);
    EXPECT_TRUE(page->details->page->area().contains(version.box(*text)));
    // Pages added for the text must be landscape too, like the 297 by 210 mm set above.
    EXPECT_GT(page->details->page->width, page->details->page->height);
  }
}

TEST_F(ImportPlacingTest, EscapeEndsItWithoutATrace) {
  placeByHand({file("plate.svg", "<path d='M10 10h20v10h-20z'/>")});
  hand.move({0, 0});
  hand.key(VK_ESCAPE);
  hand.click({0, 0});
  EXPECT_TRUE(boxes().empty());
  EXPECT_FALSE(program.command(cmd::undo));  // nothing to undo
}

TEST_F(ImportPlacingTest, FilesWaitWhateverTheUserDoesMeanwhile) {
  const std::string plate = file("plate.svg", "<path d='M10 10h20v10h-20z'/>");
  placeByHand({plate, plate});
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  // Though the rectangle tool was chosen, this click places the first plate. The second one still
  // waits.
  hand.click({0, 0});
  EXPECT_EQ(boxes().size(), 1u);
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::copy));

  ASSERT_TRUE(program.command(cmd::zoomTool));
  const double scale = program.view().zoom().GetCurrentZoomPercent();
  // With the zoom tool the click belongs to the tool: the view grows and the waiting plate is not
  // used up.
  hand.click({0, 0});
  EXPECT_GT(program.view().zoom().GetCurrentZoomPercent(), scale);
  EXPECT_EQ(boxes().size(), 1u);

  // Kept before the new drawing opens, because program.view() then means the new one.
  WVGView& own = program.view();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  own.GetParentFrame()->ActivateFrame(-1);
  program.settle();
  ASSERT_TRUE(program.command(cmd::pickTool));

  ASSERT_TRUE(program.command(cmd::layerEditable));
  User user(program.view());
  // The first layerEditable locks the layer. The click then brings a message that has to be
  // answered, and the file goes on waiting. The second layerEditable unlocks the layer, so that
  // the next click can place it.
  user.answers("locked", IDOK);
  hand.click({0, 0});
  EXPECT_TRUE(isPlacingByHand());
  ASSERT_TRUE(program.command(cmd::layerEditable));
  hand.click({0, 0});
  EXPECT_EQ(boxes().size(), 2u);
  EXPECT_FALSE(isPlacingByHand());
}

TEST_F(ImportPlacingTest, SixtyFilesWithLongNamesAllCome) {
  std::vector<std::string> paths;
  for (int i = 0; i < 60; ++i) {
    // The names have no extension, so the kind of file has to be found from its content. Together
    // they make more than 14,000 characters, too many for a short fixed buffer.
    paths.push_back(file(std::string(240, 'n') + std::to_string(i), "<path d='M0 0h9v9z'/>"));
  }
  placeByHand(paths);
  for (int i = 0; i < 60; ++i) hand.key(VK_RETURN);
  EXPECT_EQ(boxes().size(), 60u);
  EXPECT_FALSE(isPlacingByHand());
}

TEST_F(ImportPlacingTest, WhenNoFileBringsAnythingTheToolGoesOn) {
  const std::string empty = program.home() / "empty.txt";
  ASSERT_TRUE(replaceFile(empty, ""));
  // Files without any content must end the placing by themselves, with no click or key.
  placeByHand({empty, empty});
  EXPECT_FALSE(isPlacingByHand());

  User user(program.view());
  // The broken file and the one without shapes each bring a message, in this order. No answer is
  // prepared for the empty text between them.
  user.answers("cut.svg", IDOK).answers("blank.svg", IDOK);
  placeByHand({file("cut.svg", "<path d='M0 0"), empty, file("blank.svg", "")});
  EXPECT_FALSE(isPlacingByHand());
  EXPECT_EQ(hand.steps(), 0u);
  EXPECT_FALSE(CWaitCursor::isShown());

  // The mouse is heard again.
  placeByHand({file("plate.svg", "<path d='M10 10h20v10h-20z'/>")});
  hand.click({0, 0});
  EXPECT_EQ(boxes().size(), 1u);
}

TEST_F(ImportPlacingTest, ALargeFileWaitsForItsPlaceInItsOwnDrawing) {
  std::string lines;
  for (int i = 0; i < 120'000; ++i) lines += "<path d='M0 " + std::to_string(i % 100) + "h9v9z'/>";
  // Undoes the setting of the fixture, so that the import can still be running when the other
  // drawing comes to the front.
  program.app().GetAppPrefs().SetMultiThreading(true);
  WVGView& other = program.view();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  WVGView& own = program.view();
  placeByHand({file("large.svg", lines)});
  other.GetParentFrame()->ActivateFrame(-1);
  program.settle();
  // Placing belongs to the drawing that asked for it, so nothing waits while the other one is in
  // front, even once the import has ended. It is taken up again when its own drawing returns.
  EXPECT_FALSE(isPlacingByHand());
  while (own.GetDocument()->IsExclusiveOperationRunning()) program.settle();
  program.settle();

  own.GetParentFrame()->ActivateFrame(-1);
  program.settle();
  ASSERT_TRUE(isPlacingByHand());
  hand.click({0, 0});
  // However many paths the file has, they arrive as one selected object.
  EXPECT_EQ(program.document().TreeMgr()->NumSelected(), 1u);
  EXPECT_FALSE(isPlacingByHand());
}

TEST_F(ImportPlacingTest, FilesThatComeWhileTheDrawingIsBusyWaitForItsEnd) {
  std::atomic<bool> isOver = false;
  // The work has to run on another thread: if this call ran it to its end before returning, isOver
  // could never become true and the test would hang. The work refers to isOver on this stack, so
  // it must be waited for before the test ends.
  const auto work = program.document().operations().StartDocOperation(
      {.name = "Long work",
       .work =
           [&](Progress&) {
             while (!isOver) std::this_thread::sleep_for(std::chrono::milliseconds(1));
             return Result();
           },
       .isExclusive = true});
  // The drawing is held by the exclusive work, so the file can't come in yet. It must not be lost,
  // and the click after the end of the work places it.
  placeByHand({file("plate.svg", "<path d='M10 10h20v10h-20z'/>")});
  program.settle();
  isOver = true;
  work->wait();
  for (int i = 0; i < 2; ++i) program.settle();
  hand.click({0, 0});
  EXPECT_EQ(boxes().size(), 1u);
}

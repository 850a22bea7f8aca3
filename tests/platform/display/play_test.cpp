/*
 * Plays small drawings through display::play, into a display list or straight into a painting, and
 * compares the pixels with those of display::pictureOf or with colours worked out by hand. A test
 * builds its own document, edits it by logged operations or by Unlogged::edit, and takes the
 * version it draws after the edits. A list must be played into a painting's port before finish is
 * asked for the pixels. Other tests look at the boxes that display::frameOf gives for turned
 * groups and texts, at how bitmaps are coloured, cut off and smoothed, and at cancelling.
 */
#include "display/Play.h"

#include <gtest/gtest.h>

#include "display/DisplayList.h"
#include "display/PageBackground.h"
#include "display/Painting.h"
#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "document/ZAdadTransDoc.h"
#include "document/operations/Arranging.h"
#include "document/operations/Layers.h"
#include "document/operations/Pages.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "geometry/Shapes.h"
#include "harness/Unlogged.h"
#include "platform/display/Samples.h"
#include "platform/document/Drawing.h"
#include "raster/Builder.h"
#include "raster/Convert.h"

namespace {

/// A picture in black and white of 20 by 10 pixels, the left half black.
document::Node halfBlack() {
  auto halves = raster::Builder::make(raster::Kind::blackWhite, {20, 10});
  // White goes to columns 10 to 19, while the left half keeps what the builder began with.
  halves->fill({10, 0, 20, 10}, colour::Colour::white(), *colour::Conversion::plain());
  auto details = std::make_shared<document::Details>();
  details->image = halves->finish();
  // A thousand units to each pixel of the picture, with the top above the bottom because y grows
  // upwards in a document. The path is the same rectangle, so it cuts nothing off.
  details->imageBox = {0, 10'000, 20'000, 0};
  document::Node scan;
  scan.pathType = document::PathType::bitmap;
  scan.path = std::make_shared<geometry::Path>(geometry::rectangle(details->imageBox));
  scan.details = details;
  return scan;
}

}  // namespace

TEST(Play, ARecordedDrawingLooksLikeTheDrawing) {
  constexpr PixelSize size{320, 200};
  constexpr double scale = 2.0 / unitsPerMillimetre;
  constexpr Matrix toPixels{scale, 0, size.width / 2.0, 0, -scale, size.height / 2.0};
  const auto document = samples::looks();
  // Noted before another page is made, so that both pictures below are of the first page even if
  // the active page changes.
  const document::NodeId page = document->version().data().activePage;
  // What the page has of its own stays there when its layer is put on every page from another one.
  ASSERT_TRUE(LogPageCreate(*document, {}));
  const document::NodeId layer = document->version().data().activeLayer;
  ASSERT_TRUE(LogLayerOnAllPages(*document, document->handle(layer), true));
  const document::Version version = document->latest();

  display::DisplayList list;
  ASSERT_TRUE(display::play(version, {.pages = {page}}, list));
  display::Painting painting(size, toPixels);
  list.play(painting.port());
  // Compared exactly, with no allowance for rounding: recording and playing back must not cost any
  // precision.
  EXPECT_EQ(painting.finish(display::white).pixels,
            display::pictureOf({.version = version, .pages = {{page, {}}}}, toPixels, size).pixels);
}

TEST(Play, PagesBringTheirBackground) {
  constexpr PixelSize size{60, 40};
  constexpr double scale = 1.0 / unitsPerMillimetre;
  constexpr Matrix toPixels{scale, 0, size.width / 2.0, 0, -scale, size.height / 2.0};
  const auto document = std::make_unique<ZAdadTransDoc>();
  // Two columns, red and blue, each a centimetre wide, with a pixel for each of the page's.
  raster::Picture columns{20, 10, {}};
  // Pixel i lies in column i % 20, so columns 0 to 9 are red and 10 to 19 blue in each of the ten
  // rows.
  for (int i = 0; i < 200; ++i) columns.pixels.push_back(i % 20 < 10 ? 0xFFFF0000 : 0xFF0000FF);
  const auto image = raster::imageOf(columns);
  ASSERT_TRUE(image);
  const auto background = std::make_shared<document::PageBackground>(
      document::PageBackground{.kind = document::PageBackground::Kind::image,
                               .colour = {},
                               .image = *image,
                               .file = {},
                               .width = 20 * unitsPerMillimetre,
                               .height = 10 * unitsPerMillimetre});
  const document::NodeId page = document->version().data().activePage;
  ASSERT_TRUE(Unlogged::edit(*document, [&](document::Draft& draft) {
    draft.changeDetails(page, [&](document::Details& details) {
      details.page =
          std::make_shared<document::PageData>(document::PageData{.width = 60 * unitsPerMillimetre,
                                                                  .height = 40 * unitsPerMillimetre,
                                                                  .background = background});
    });
    return Result();
  }));

  const document::Version version = document->latest();
  // Here the background is added as a decoration by hand, while play below is given nothing but
  // the page and has to find the background in the page's data.
  display::Scene scene{.version = version, .pages = {{page, {}}}};
  scene.decorations.push_back(
      *display::paintedBackground(version, *version.find(page), {}, scene.look.colours));
  display::Painting played(size, toPixels);
  ASSERT_TRUE(display::play(version, {.pages = {page}}, played.port()));
  for (const raster::Picture& picture :
       {display::pictureOf(scene, toPixels, size), played.finish(display::white)}) {
    // The page is 60 by 40 millimetres and fills the view at one pixel to the millimetre, so the
    // image repeats every 20 pixels across. Column 45 is column 5 of the third repetition, thus
    // red again, and row 35 lies in the fourth one down.
    EXPECT_EQ(picture.row(5)[5], 0xFFFF0000);
    EXPECT_EQ(picture.row(5)[15], 0xFF0000FF);
    EXPECT_EQ(picture.row(35)[45], 0xFFFF0000);
  }
}

TEST(Play, TheLevelsOfAGroupLieAsTheyDidHoweverItIsTurned) {
  ZAdadTransDoc document;
  const auto ids = drawing::add(document, {drawing::curve({0, 0}), drawing::curve({90000, 30000})});
  const auto group = LogGroup({document, document.handles(ids)});
  ASSERT_TRUE(group);
  const auto frame = [&] {
    const document::Version& version = document.version();
    return display::frameOf(version, *version.find(group->GetStaticID()));
  };
  const Rect upright = frame().box;
  // The changes add up: the skewing is applied to the group that has been rotated already.
  for (const Matrix& change : {Matrix::rotation(30), Matrix::skewing(0, 20)}) {
    ASSERT_TRUE(LogDistortMatrix({document, {*group}}, change));
    const Rect now = frame().box;
    // Each box, grown by two units, must hold the other, so no edge may have moved by more than
    // two units. That leaves room for rounding when the change is undone to measure the group
    // upright.
    EXPECT_TRUE(upright.grown(2).contains(now) && now.grown(2).contains(upright));
  }
}

TEST(Play, GradientsLieOverTheLettersOfAFrameHoweverItIsTurnedAndWhateverItBecomes) {
  ZAdadTransDoc document;
  document::NodeId text = 0;
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    text = addText(draft, text::Story::of("SALE"),
                   {.kind = text::Frame::Kind::box, .width = 900'000, .height = 200'000}, {},
                   document::Spot::frontOf(draft.version().data().activeLayer));
    return Result();
  }));
  const document::Subject heading(document, {document.handle(text)});
  const auto widthOf = [&](document::NodeId object) {
    return display::frameOf(document.version(), *document.version().find(object)).box.width();
  };
  const auto upright = widthOf(text);
  ASSERT_TRUE(LogDistortRotate(heading, toAngle(2), {}));
  // Measured along the text and not along the page, the width has to stay the same to the unit.
  EXPECT_EQ(widthOf(text), upright);
  const auto curves = LogConvertToCurves(heading);
  ASSERT_TRUE(curves);
  // The curves are new objects with their own identifiers and no text frame around them, so their
  // width comes from the outlines of the letters and may differ slightly.
  EXPECT_NEAR(double(widthOf(curves->front().GetStaticID())), double(upright), 100);
}

TEST(Play, ABlackAndWhitePictureShowsTheColoursOfItsObject) {
  document::Node scan = halfBlack();
  const raster::ImagePtr image = scan.details->image;
  // The lambda holds the node by reference and builds a new document on each call, so it shows the
  // outline and fill that the node has by then. Columns 5 and 15 stand for the black and the white
  // half.
  const auto colours = [&] {
    ZAdadTransDoc document;
    drawing::add(document, {scan});
    display::DisplayList list;
    EXPECT_TRUE(display::play(document.latest(), {}, list));
    display::Painting painting({20, 10}, {0.001, 0, 0, 0, -0.001, 10});
    list.play(painting.port());
    const raster::Picture picture = painting.finish(display::white);
    return std::pair(picture.row(5)[5], picture.row(5)[15]);
  };
  EXPECT_EQ(colours(), std::pair(0xFF000000u, 0xFFFFFFFFu));
  fills::Outline pen;
  pen.colour = colour::Colour::rgb(255, 0, 0);
  scan.outline = std::make_shared<fills::Outline>(pen);
  // The outline's colour takes the place of black. White stays until there is a fill, whose colour
  // then takes its place.
  EXPECT_EQ(colours(), std::pair(0xFFFF0000u, 0xFFFFFFFFu));
  scan.fill = std::make_shared<fills::Fill>(colour::Colour::rgb(0, 0, 255));
  EXPECT_EQ(colours(), std::pair(0xFFFF0000u, 0xFF0000FFu));

  // The same exchange without a document: the first colour of the pair is for black pixels, the
  // second for white ones.
  const raster::ImagePtr whole = display::colouredImage(
      {.image = image, .colours = {{pen.colour, colour::Colour::rgb(0, 0, 255)}}},
      *colour::Conversion::plain());
  EXPECT_EQ(whole->colourAt({5, 5}), pen.colour);
  EXPECT_EQ(whole->colourAt({15, 5}), colour::Colour::rgb(0, 0, 255));
}

TEST(Play, NothingIsSeenOfABitmapBeyondItsPicture) {
  document::Node scan = halfBlack();
  // The path reaches 10'000 units further left than the picture's box, which stays as it was in
  // the details.
  scan.path = std::make_shared<geometry::Path>(geometry::rectangle({-10'000, 10'000, 20'000, 0}));
  ZAdadTransDoc document;
  drawing::add(document, {scan});
  const document::Version version = document.latest();
  const raster::Picture picture =
      display::pictureOf({.version = version, .pages = {{version.data().activePage, {}}}},
                         {0.001, 0, 10, 0, -0.001, 10}, {30, 10});
  // Column 5 is at (5 - 10) / 0.001 = -5000, inside the path but beside the picture, so the
  // background shows. Column 15 is at 5000, in the black half.
  EXPECT_EQ(picture.row(5)[5], display::white);
  EXPECT_EQ(picture.row(5)[15], display::pixel(0, 0, 0));
}

TEST(Play, BitmapsAreSmoothOnlyWhereThatIsWanted) {
  ZAdadTransDoc document;
  drawing::add(document, {halfBlack()});
  const document::Version version = document.latest();
  display::Scene scene{.version = version, .pages = {{version.data().activePage, {}}}};
  // One and a half pixels for each of the picture.
  constexpr PixelSize size{30, 15};
  // A row through the middle is sharp if it has no colour between black and white. Smoothing mixes
  // the two where the halves meet.
  const auto isSharp = [&] {
    const raster::Picture picture = display::pictureOf(scene, {0.0015, 0, 0, 0, -0.0015, 15}, size);
    return std::all_of(picture.row(7), picture.row(7) + size.width, [](display::Pixel pixel) {
      return pixel == display::white || pixel == display::pixel(0, 0, 0);
    });
  };
  EXPECT_FALSE(isSharp());
  scene.look.smoothsImages = false;
  EXPECT_TRUE(isSharp());
}

TEST(Play, StopsWhenItIsCancelled) {
  const auto document = samples::looks();
  display::DisplayList list;
  Progress progress;
  // Cancelled before the start, so that the result doesn't depend on how fast the drawing goes.
  progress.cancel();
  EXPECT_FALSE(display::play(document->latest(), {}, list, &progress));
}

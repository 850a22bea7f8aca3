/*
 * Checks the SVG reader and writer against each other and against small drawings written out by
 * hand. Most tests let readSvg draw into a Recorder and look at the shapes, texts, groups, layers
 * and losses it kept; others draw through a writer, search the file for what it must say and often
 * read it back. Positions in a Recorder are in fine units with y running up, those in the files in
 * pixels with y running down, so the helpers convert between them. Lengths given to a Port are
 * multiples of mm.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <random>
#include <regex>

#include "filters/foreign/Letters.h"
#include "filters/foreign/SvgReader.h"
#include "filters/foreign/SvgWriter.h"
#include "platform/filters/foreign/Recorder.h"
#include "platform/filters/foreign/Samples.h"
#include "raster/Profiles.h"

namespace foreign {

namespace {

std::string writtenSvg(const std::function<void(Port&)>& draw) {
  const auto writer = makeSvgWriter();
  draw(*writer);
  return fileOf(*writer);
}

/// On a page as large as 100 pixels, 26458.33 units each.
Recorder read(const std::string& content) {
  // Besides reading well, each drawing must end with nothing left open, so what the reader begins
  // it also has to end. The tests that use this helper need not check either again.
  Recorder recorder;
  const Result result = readSvg("<svg width='100' height='100'>" + content + "</svg>", recorder);
  EXPECT_TRUE(result.ok()) << result.reason();
  EXPECT_EQ(recorder.open, 0);
  return recorder;
}

// Turns units around the middle of the page, with y running up, back into the pixels of the file,
// which count from the upper left corner. A left side 40 pixels left of the middle becomes -40 +
// 50 = 10, a top 30 pixels above it 50 - 30 = 20. The 50 is half of the page that read() sets up,
// so the results fit the file's own numbers only there.
Rect pixelBox(const Shape& shape) {
  const Rect box = shape.path->pointBox();
  const auto pixel = [](double units) { return int(std::lround(units / (unitsPerInch / 96.0))); };
  return {pixel(box.left) + 50, 50 - pixel(box.top), pixel(box.right) + 50, 50 - pixel(box.bottom)};
}

}  // namespace

// The first file comes from the sample, the second from reading the first. Comparing the texts of
// both finds whatever gets lost or changed on the way, without a list of properties to check, but
// it also needs a writer that gives the same text for the same calls.
TEST(Svg, ADrawingThatComesBackIsTheSame) {
  const std::string once = writtenSvg(drawSample);
  const std::string twice = writtenSvg([&](Port& port) { ASSERT_TRUE(readSvg(once, port).ok()); });
  EXPECT_EQ(once, twice);
}

TEST(Svg, PicturesShowTheirPixelsWhereTheyAreMeantTo) {
  // At 20 mm the picture keeps the choice it was given. At 1 mm hard pixels are asked for and a
  // smooth picture is expected back, so the flag depends on the size at which the picture is
  // shown.
  const struct {
    bool isSmooth;
    double size;
    bool comesBackSmooth;
  } cases[] = {{false, 20 * mm, false}, {true, 20 * mm, true}, {false, mm, true}};
  for (const auto& [isSmooth, size, comesBackSmooth] : cases) {
    Recorder back;
    const std::string file = writtenSvg([&](Port& port) {
      // The sides are left, top, right and bottom, and top is the larger number because y runs up.
      port.beginPage({{0, 100 * mm, 100 * mm, 0}});
      port.picture({colouredSquares(false), {size, 0, 0, 0, size, 0}, isSmooth});
      port.endPage();
    });
    ASSERT_TRUE(readSvg(file, back).ok());
    ASSERT_EQ(back.pictures.size(), 1u);
    EXPECT_EQ(back.pictures[0].isSmooth, comesBackSmooth) << isSmooth << size;
  }
}

/// Browsers let nothing merge with what lies around a group that is cut out.
TEST(Svg, PicturesNeedNoProfileToLookRight) {
  const std::string svg = writtenSvg([](Port& port) {
    port.beginPage({{0, 9 * mm, 9 * mm, 0}});
    port.picture({raster::labelled(colouredSquares(false), colour::Profile::sRgb()),
                  {9.0 * mm, 0, 0, 0, 9.0 * mm, 0}});
    port.endPage();
  });
  Recorder back;
  ASSERT_TRUE(readSvg(svg, back).ok());
  ASSERT_EQ(back.pictures.size(), 1u);
  // The picture goes in labelled as sRGB and must come back without a profile.
  EXPECT_FALSE(back.pictures[0].image->properties().profile);
}

// Others refuse longer attributes, and several that follow close upon each other.
TEST(Svg, PhotographsLeaveAFileThatOtherProgramsOpen) {
  // The grain has random values from 100 to 227, 7 bits for each byte, which packing without loss
  // cannot shrink further. The smaller picture would need 1700 · 1700 · 3 · 7/8, about 7.6 million
  // bytes, and a third more in base64, about 10.1 million. That is above the limit checked below,
  // and yet the picture must come back with its 1700 pixels a side.
  const int sides[] = {1700, 3000};
  const std::string svg = writtenSvg([&](Port& port) {
    port.beginPage({{0, 9 * mm, 9 * mm, 0}});
    for (const int side : sides) {
      auto photograph = raster::Builder::make(raster::Kind::rgb, {side, side});
      std::minstd_rand grain;
      for (int y = 0; y < side; ++y)
        std::generate_n(photograph->row(y), 3 * side,
                        [&] { return std::uint8_t(100 + grain() % 128); });
      port.picture({photograph->finish(), {9.0 * mm, 0, 0, 0, 9.0 * mm, 0}});
    }
    port.endPage();
  });
  std::size_t begin = 0;
  // Walks from picture to picture: begin is the end of the one before, or the start of the file.
  // At least 4000 characters must lie in front of each picture, and each must end within ten
  // million characters.
  for ([[maybe_unused]] const int side : sides) {
    const std::size_t next = svg.find("<image", begin);
    EXPECT_GT(next - begin, 4000u);
    begin = svg.find("\"/>", next);
    EXPECT_LT(begin - next, 10'000'000u);
  }
  Recorder back;
  ASSERT_TRUE(readSvg(svg, back).ok());
  ASSERT_EQ(back.pictures.size(), 2u);
  EXPECT_EQ(back.pictures[0].image->size(), (PixelSize{1700, 1700}));
}

// In SVG a group with a clip path is blended by itself first, so a shape that multiplies inside it
// would no longer see what lies below the group. The clipped group therefore has to close before
// the merging one, which gets the same clip inside, and open again for the next shape.
TEST(Svg, WhatMergesWithinAShapeIsCutOutByItself) {
  const std::string written = writtenSvg([](Port& port) {
    port.beginPage({{0, 100 * mm, 100 * mm, 0}});
    port.beginLayer({"Parts"});
    port.beginGroup({.clip = box(0, 0, 50, 50)});
    port.beginGroup({.mergeMode = fills::MergeMode::multiply});
    Shape marker{.path = box(10, 10, 90, 20)};
    marker.fill.colour = colour::Colour::rgb(255, 255, 0);
    port.shape(marker);
    port.endGroup();
    port.shape(marker);
    port.endGroup();
    port.endLayer();
    port.endPage();
  });
  // The back reference \1 stands for the clip-path attribute found first, so all three groups must
  // name the same clip. The first of them is empty, as nothing was drawn before the merging group
  // began.
  const std::regex expected(
      "<g (clip-path=\"[^\"]*\")>\\s*</g>\\s*<g style=\"mix-blend-mode:multiply\">\\s*<g \\1>\\s*"
      "<path [^>]*>\\s*</g>\\s*</g>\\s*<g \\1>\\s*<path [^>]*>\\s*</g>\\s*</g>");
  EXPECT_TRUE(std::regex_search(written, expected)) << written;
}

// What is defined late stands behind what has been handed on.
TEST(Svg, LargeDrawingsAreHandedOnWhileTheyAreDrawn) {
  const auto draw = [](Port& port) {
    const auto gradient = std::make_shared<const Gradient>(
        Gradient{.stops = {{0, colour::Colour::black()}, {1, colour::Colour::white()}}});
    port.beginPage({{0, 100 * mm, 100 * mm, 0}});
    port.beginLayer({"Parts"});
    // The boxes run over a grid of 90 by 90 places and then begin again. Shapes 19,999, 39,999 and
    // 59,999 share one gradient, so it is first needed when much of the file has been written
    // already.
    for (int i = 0; i < 60'000; ++i) {
      Shape shape{.path = box(i % 90, i / 90 % 90, i % 90 + 5, i / 90 % 90 + 5)};
      shape.fill.colour = colour::Colour::black();
      if (i % 20'000 == 19'999) shape.fill.gradient = gradient;
      port.shape(shape);
    }
    port.endLayer();
    port.endPage();
  };
  std::string early;
  // The count is atomic because it is read while the writer may still be calling the sink from
  // elsewhere. The text itself is looked at only after finish().
  std::atomic<std::size_t> handedOn = 0;
  const auto writer = makeSvgWriter();
  const Sink sink = [&](std::string_view bytes) {
    early += bytes;
    handedOn += bytes.size();
    return Result();
  };
  writer->writeMeanwhile(sink);
  draw(*writer);
  // More than a mebibyte must have reached the sink before finish() is called, or the writer has
  // merely collected the drawing.
  EXPECT_GT(handedOn, 1u << 20);
  ASSERT_TRUE(writer->finish(sink).ok());
  const auto again = [](const std::string& file) {
    return writtenSvg([&](Port& port) { EXPECT_TRUE(readSvg(file, port).ok()); });
  };
  // The two files need not be equal letter by letter, since their definitions may stand in
  // different places, so both are read and written once more before they are compared. The plain
  // == keeps a failure from printing megabytes.
  EXPECT_TRUE(again(early) == again(writtenSvg(draw)));
}

// Path data may leave out what separates its numbers: 10-20 are two numbers, .5.5 are two as well,
// and 1040 after the third number of an arc is the flags 1 and 0 followed by 40. A relative move
// after z starts from the beginning of the closed part, here (10, -20), so m1 1 leads to (11, -19)
// and l2,2 to (13, -17), which gives the lower edge.
TEST(Svg, ShapesLieWhereTheFileSays) {
  // Transforms apply from right to left: turning (5, 5) by 90 degrees gives (-5, 5), and moving it
  // by (10, 5) then gives (5, 10). A viewBox of 2 by 1 in a square of 20 is enlarged tenfold to 20
  // by 10 and centred, which leaves 5 free above it. Percentages refer to the nearest svg element,
  // so 50% of a width of 20 is 10.
  const struct {
    const char* content;
    Rect box;
  } cases[] = {
      {"<rect x='10' y='20' width='30' height='40' rx='5'/>", {10, 20, 40, 60}},
      {"<circle cx='50%' cy='50' r='10'/>", {40, 40, 60, 60}},
      {"<path d='M10-20l.5.5h4.5v1zm1 1l2,2'/>", {10, -20, 15, -17}},
      {"<path d='M10 50A20 20 0 0 1 50 50'/>", {10, 30, 50, 50}},
      {"<path d='M10 50a20 20 0 1040 0'/>", {10, 50, 50, 70}},
      {"<g transform='translate(10) scale(2 -1)'><path d='M0 0L5 5'/></g>", {10, -5, 20, 0}},
      {"<style>path{transform:translate(10px,5px) rotate(90deg)}</style><path d='M0 0L5 5'/>",
       {5, 5, 10, 10}},
      {"<style>path{transform:translateX(10px) translateY(5px) rotate(.25turn)}</style>"
       "<path d='M0 0L5 5'/>",
       {5, 5, 10, 10}},
      {"<svg x='10' width='20' height='20' viewBox='0 0 2 1'><path d='M0 0L2 1'/></svg>",
       {10, 5, 30, 15}},
      {"<svg x='10' width='20' height='20'><rect width='50%' height='5'/></svg>", {10, 0, 20, 5}},
      {"<defs><path id='a' d='M0 0L5 5'/></defs><use href='#a' x='3'/>", {3, 0, 8, 5}},
      {"<symbol id='s' viewBox='0 0 1 1' width='20' height='20'><path d='M0 0L1 1'/></symbol>"
       "<use href='#s' x='3'/>",
       {3, 0, 23, 20}},
      {"<polygon points='1,2 3,4 5,2'/>", {1, 2, 5, 4}},
  };
  for (const auto& [content, box] : cases) {
    const Recorder drawing = read(content);
    ASSERT_FALSE(drawing.shapes.empty()) << content;
    EXPECT_EQ(pixelBox(drawing.shapes.front()), box) << content;
  }
}

TEST(Svg, IconsThatAreDrawingsLieInTheirPlace) {
  // <svg viewBox='0 0 2 2'><style>*{fill:red}</style><path d='M0 0h1v2z'/></svg>
  const Recorder drawing = read(
      "<image x='10' y='20' width='40' height='30' preserveAspectRatio='none' "
      "href='data:image/svg+xml;base64,PHN2ZyB2aWV3Qm94PScwIDAgMiAyJz48c3R5bGU+KntmaWxsOnJlZH08L3N0"
      "eWxlPjxwYXRoIGQ9J00wIDBoMXYyeicvPjwvc3ZnPg=='/>"
      "<image width='10' height='20' href='data:image/svg+xml,"
      "%3Csvg width=%222%22 height=%222%22%3E%3Crect width=%222%22 "
      "height=%222%22/%3E%3C/svg%3E'/>"
      "<image x='50' style='width:10px' href='data:image/svg+xml,%3Csvg width=%222%22 "
      "height=%224%22%3E%3Crect width=%222%22 height=%224%22/%3E%3C/svg%3E'/>");
  ASSERT_EQ(drawing.shapes.size(), 3u);
  // Without its proportions the first icon is stretched 20 times across and 15 times down, so a
  // path of 1 by 2 covers 20 by 30 from (10, 20).
  EXPECT_EQ(pixelBox(drawing.shapes[0]), Rect(10, 20, 30, 50));
  EXPECT_EQ(drawing.shapes[0].fill.colour, colour::Colour::rgb(255, 0, 0));
  // The second icon keeps its proportions: 2 by 2 in a frame of 10 by 20 grows to 10 by 10 and is
  // centred, with 5 free above.
  EXPECT_EQ(pixelBox(drawing.shapes[1]), Rect(0, 5, 10, 15));
  EXPECT_EQ(pixelBox(drawing.shapes[2]), Rect(50, 0, 60, 20)) << "one side tells the other";
}

TEST(Svg, WhatCutsOutMayBeCutOutItself) {
  const Recorder drawing = read(
      "<clipPath id='a'><rect width='20' height='50'/></clipPath>"
      "<clipPath id='b' clip-path='url(#a)'><rect width='50' height='30'/></clipPath>"
      "<rect width='99' height='99' clip-path='url(#b)'/>");
  // Each clip path becomes a group of its own, and the one that cuts the other comes first. As the
  // groups lie within each other, only what both cover remains, here 20 by 30.
  ASSERT_EQ(drawing.groups.size(), 2u);
  EXPECT_EQ(pixelBox({.path = drawing.groups[0].clip}), Rect(0, 0, 20, 50));
  EXPECT_EQ(pixelBox({.path = drawing.groups[1].clip}), Rect(0, 0, 50, 30));
}

// An empty clip path, a line without area and a rectangle without width all cover nothing. The
// group must still carry a clip, one of no width, because a group without any would show the whole
// rectangle.
TEST(Svg, WhatCoversNothingCutsAllOut) {
  for (const std::string covers : {"", "<path d='M0 0L50 50'/>", "<rect width='0' height='9'/>"}) {
    const Recorder drawing = read("<clipPath id='a'>" + covers +
                                  "</clipPath><rect width='99' height='99' clip-path='url(#a)'/>");
    ASSERT_EQ(drawing.groups.size(), 1u) << covers;
    ASSERT_TRUE(drawing.groups[0].clip) << covers;
    EXPECT_EQ(drawing.groups[0].clip->pointBox().width(), 0) << covers;
  }
}

TEST(Svg, TheBoxOfAShapeLeavesOutWhatPaintsIt) {
  const Recorder drawing = read(
      "<clipPath id='half' clipPathUnits='objectBoundingBox'><rect width='.5' height='1'/>"
      "</clipPath>"
      "<pattern id='lines' width='6' height='6' patternUnits='userSpaceOnUse' "
      "patternTransform='rotate(45)'><path d='M0 3h6' stroke='red'/></pattern>"
      "<rect width='40' height='40' fill='url(#lines)' clip-path='url(#half)'/>");
  ASSERT_FALSE(drawing.groups.empty());
  // The clip covers the left half of the shape's box. The box has to be the rectangle's own 40 by
  // 40, giving 20 by 40; if the turned lines of the pattern counted, which reach beyond the
  // rectangle, the clip would be larger.
  EXPECT_EQ(pixelBox({.path = drawing.groups[0].clip}), Rect(0, 0, 20, 40));
}

TEST(Svg, AHiddenLayerWithinAnotherStaysHidden) {
  const Recorder drawing = read(
      "<g inkscape:groupmode='layer' inkscape:label='Machine'><path d='M0 0h9'/>"
      "<g inkscape:groupmode='layer' inkscape:label='Cover' style='display:none'><path d='M0 0h9'/>"
      "</g><path d='M0 0h9'/></g>");
  ASSERT_EQ(drawing.layers.size(), 2u);
  EXPECT_EQ(drawing.layers[1].name, "Cover");
  EXPECT_FALSE(drawing.layers[1].isVisible);
  // What lies in the hidden layer is handed on as well, so hiding shows only in the layer's flag.
  // The third path belongs to the outer layer again.
  EXPECT_EQ(drawing.shapes.size(), 3u);
}

TEST(Svg, LayersStayLocked) {
  const std::string file = writtenSvg([](Port& port) {
    port.beginPage({Rect{0, 100, 100, 0}});
    for (const bool isLocked : {true, false}) {
      port.beginLayer({.name = "Frame", .isLocked = isLocked});
      port.endLayer();
    }
    port.endPage();
  });
  Recorder drawing;
  ASSERT_TRUE(readSvg(file, drawing));
  ASSERT_EQ(drawing.layers.size(), 2u);
  EXPECT_TRUE(drawing.layers[0].isLocked);
  EXPECT_FALSE(drawing.layers[1].isLocked);
}

TEST(Svg, OutermostGroupsWithNothingBesideThemAreLayers) {
  const std::string groups =
      "<style>.x{display:none}</style><g id='Front_x0020_view'><path d='M0 0h9'/></g>"
      "<g id='b' data-name='Grid lines' class='x'><path d='M0 0h9'/><path d='M0 0v9'/></g>";
  const Recorder drawing = read(groups);
  ASSERT_EQ(drawing.layers.size(), 2u);
  // The id carries its blank as _x0020_, the code of the character in hexadecimal. The second
  // group has both an id and a data-name, and the data-name wins.
  EXPECT_EQ(drawing.layers[0].name, "Front view");
  EXPECT_EQ(drawing.layers[1].name, "Grid lines");
  EXPECT_FALSE(drawing.layers[1].isVisible);
  EXPECT_TRUE(drawing.groups.empty());
  EXPECT_EQ(drawing.shapes.size(), 3u);
  // A single path beside the groups is enough to make them ordinary groups again, whereas the
  // style element in front of them does not count.
  EXPECT_TRUE(read(groups + "<path d='M0 0h9'/>").layers.empty());
  const Recorder chosen =
      read("<switch><foreignObject requiredExtensions='own'><pgfRef/></foreignObject><g>" + groups +
           "</g></switch><i:pgf>eJzs</i:pgf>");
  // The foreignObject asks for an extension that the reader does not have, so the switch takes its
  // next child. The group around the two layers must then leave no trace, neither as a group nor
  // as the only layer.
  EXPECT_EQ(chosen.layers.size(), 2u);
  EXPECT_TRUE(chosen.groups.empty());
  // An icon that comes into another drawing stays one thing.
  Recorder icon;
  ASSERT_TRUE(readSvg("<svg>" + groups + "</svg>", icon, true));
  EXPECT_TRUE(icon.layers.empty());
}

TEST(Svg, PagesSideBySideHaveTheirOwnObjects) {
  const Recorder drawing = read(
      "<namedview><page width='100' height='100'/><page x='110' width='50' height='80'/>"
      "</namedview><rect x='120' width='10' height='10'/><rect width='20' height='20'/>"
      "<rect y='-40' width='30' height='30'/>");
  ASSERT_EQ(drawing.pages.size(), 2u);
  ASSERT_EQ(drawing.shapes.size(), 3u);
  // Shapes come page by page and not in the order of the file, so the square written second is the
  // first. The rectangle above both pages goes to the first page rather than getting lost.
  EXPECT_EQ(pixelBox(drawing.shapes[0]), Rect(0, 0, 20, 20));
  EXPECT_EQ(pixelBox(drawing.shapes[1]), Rect(0, -40, 30, -10)) << "beside both";
  // The second page has its middle at (135, 40). The square from 120 to 130 lies 15 to 5 pixels
  // left of it and its upper edge 40 above it, so pixelBox, which adds 50, gives 35 to 45 across
  // and 10 to 20 down.
  EXPECT_EQ(pixelBox(drawing.shapes[2]), Rect(35, 10, 45, 20)) << "from the middle of its page";
}

TEST(Svg, EarlierPixelsAreAsLargeAsTheyWere) {
  // Pixels of this program version are a 90th of an inch: 744.09448 / 90 · 25.4 mm is 210 mm, and
  // 354.33071 pixels are 100 mm. The width of the rectangle has to hold as well when the sheet
  // tells its own size in millimetres.
  for (const char* const size :
       {"width='744.09448' height='1052.3622'", "width='210mm' height='297mm'",
        "width='744.09448' height='1052.3622' viewBox='0 0 744.09448 1052.3622'"}) {
    Recorder drawing;
    ASSERT_TRUE(readSvg("<svg version='1.1' inkscape:version='0.48.4 r9939' " + std::string(size) +
                            "><rect width='354.33071' height='9'/></svg>",
                        drawing));
    EXPECT_NEAR(double(drawing.pages.front().area.width()), 210 * mm, 10) << size;
    EXPECT_NEAR(double(drawing.shapes.front().path->pointBox().width()), 100 * mm, 10) << size;
  }
}

TEST(Svg, SheetsInPointsAreAsLargeAsTheirPaper) {
  // As points, a 72nd of an inch each, 841.89 make 297 mm and 283.465 make 100 mm; as pixels both
  // would come out a quarter smaller. The page may be off by 0.1 mm because the sizes are rounded
  // differently, 842 points being 297.04 mm.
  for (const char* const size : {"x='0px' width='841.89px' height='595.28px'",
                                 "viewBox='0 0 841.9 595.3'", "width='842' height='595'"}) {
    Recorder drawing;
    ASSERT_TRUE(readSvg("<svg " + std::string(size) + "><path d='M0 0h283.465'/></svg>", drawing));
    EXPECT_NEAR(double(drawing.pages.front().area.width()), 297 * mm, 0.1 * mm) << size;
    EXPECT_NEAR(double(drawing.shapes.front().path->pointBox().width()), 100 * mm, 10) << size;
  }
}

TEST(Svg, FilesMayBeWrittenInTheCodePageOfWindows) {
  Recorder drawing;
  ASSERT_TRUE(
      readSvg("<?xml version='1.0' encoding='Windows-1252'?>"
              "<svg><text>5 \x80 f\xFCr</text></svg>",
              drawing));
  // In this code page 0x80 is the euro sign and 0xFC the ü. Neither byte is valid UTF-8 by itself,
  // so the encoding in the first line has to be obeyed.
  EXPECT_EQ(drawing.texts.front().characters, "5 € für");
}

// They are kept from the parser, which must see all else as it is.
TEST(Svg, LongPathsAreReadWhateverStandsAroundThem) {
  // The data grows to at least 300 characters but keeps visiting the same two points, so its box
  // is 1, 2, 30, 40 whatever its length.
  std::string data = "M1 2";
  while (data.size() < 300) data += "L30 40L1 2";
  // Both kinds of quotes are tried, as the end of the data is known only by the quote that began
  // it.
  const std::string path = "<path d='" + data + "'/>", quoted = "<path d=\"" + data + "\"/>";
  const struct {
    std::string content;
    std::size_t shapes;
    std::string text = {};
  } cases[] = {
      {path + quoted, 2},
      {"<!-- it's d='" + path + " -->" + path, 1},
      {"<?hint d='?>" + path, 1},
      {"<g id=\"it's d='\">" + path + "</g>" + path, 2},
      {path + "<text>say d='" + data + "'</text>", 1, "say d='" + data + "'"},
      {path + "<text><![CDATA[" + path + "]]></text>", 1, path},
      {"<path d='" + data + "&#76;30 40'/>", 1},
      {"<path\n  d='" + data + "\nL30 40'/>", 1},
  };
  // A path inside a comment, an instruction, another attribute, a text or CDATA must not turn into
  // a shape, and texts must keep it letter by letter. The reference &#76; is an L, so data that
  // holds it is still one path.
  for (const auto& [content, shapes, text] : cases) {
    const Recorder drawing = read(content);
    ASSERT_EQ(drawing.shapes.size(), shapes) << content;
    for (const Shape& shape : drawing.shapes) EXPECT_EQ(pixelBox(shape), Rect(1, 2, 30, 40));
    std::string said;
    for (const Text& each : drawing.texts) said += each.characters;
    EXPECT_EQ(said, text);
  }
  Recorder recorder;
  // Broken off within the data, left without the closing tag, or ended inside a quoted value: each
  // of these must fail instead of giving half a drawing.
  for (const std::string& damaged :
       {"<svg>" + path.substr(0, 200), "<svg>" + path, std::string("<a\"")})
    EXPECT_FALSE(readSvg(damaged, recorder).ok()) << damaged;
}

// The seven paths go through the order of precedence step by step. The first has no fill of its
// own and takes the yellow of its group, while its line comes from the rule for paths without
// class b.
TEST(Svg, AttributesYieldToStyleSheetsAndThoseToStyles) {
  const Recorder drawing = read(
      "<style>/* a */ path.b{fill:lime} .b{fill:#00f;stroke:red} #c{fill:rgb(10%,20%,30%)}"
      ".d{fill:teal!important;stroke:none} path:not(.b){stroke:teal}"
      "[data-part^='1 2'] [d]:last-child{fill:aqua}</style>"
      "<g fill='yellow' style='stroke-width:2pt'>"
      "<path d='M0 0h9v9'/>"
      "<path d='M0 0h9v9' class='a b' fill='black'/>"
      "<path d='M0 0h9v9' class='b' id='c'/>"
      "<path d='M0 0h9v9' class='b' id='c' style='fill:url(#none) navy'/>"
      "<path d='M0 0h9v9' class='d b' id='c' style='fill:navy;stroke:lime'/></g>"
      "<g data-part='1 23'><path d='M0 0h9v9' fill='red'/><path d='M0 0h9v9' fill='red'/></g>");
  using colour::Colour;
  ASSERT_EQ(drawing.shapes.size(), 7u);
  EXPECT_EQ(drawing.shapes[0].fill.colour, Colour::rgb(255, 255, 0));
  EXPECT_EQ(drawing.shapes[0].line.colour, Colour::rgb(0, 128, 128));
  EXPECT_EQ(drawing.shapes[1].line.colour, Colour::rgb(255, 0, 0));
  // The selector path.b is more specific than .b, so lime wins although the rule with #00f comes
  // later. Both win over the black of the attribute.
  EXPECT_EQ(drawing.shapes[1].fill.colour, Colour::rgb(0, 255, 0));
  // The id outweighs the classes. The percentages give 25.5, 51 and 76.5, rounded to 26, 51 and
  // 77.
  EXPECT_EQ(drawing.shapes[2].fill.colour, Colour::rgb(26, 51, 77));
  // There is no paint server named none, so the colour behind the reference is used.
  EXPECT_EQ(drawing.shapes[3].fill.colour, Colour::rgb(0, 0, 128));
  EXPECT_EQ(drawing.shapes[4].fill.colour, Colour::rgb(0, 128, 128)) << "what is important";
  EXPECT_EQ(drawing.shapes[4].line.colour, Colour::rgb(0, 255, 0));
  EXPECT_EQ(drawing.shapes[5].fill.colour, Colour::rgb(255, 0, 0));
  EXPECT_EQ(drawing.shapes[6].fill.colour, Colour::rgb(0, 255, 255)) << "the last of its group";
  // Inherited from the style of the group: 2 points are 2/72 of an inch, which is 1/36.
  EXPECT_NEAR(drawing.shapes[1].line.pen.width, unitsPerInch / 36.0, 1);
}

// The path has class b and id c and is the only child of its group, so :nth-child(2) fails and its
// negation fits. Inside :not() a single fitting selector is enough to rule the path out.
TEST(Svg, StylesMayNameSeveralThingsOfWhichOneFits) {
  for (const auto& [selector, fits] : {std::pair(":is(.a, .b)", true),
                                       {"g>:where(#c)", true},
                                       {"path:not(.a, .d)", true},
                                       {":is(.a, :not(:nth-child(2)))", true},
                                       {":is(.a, rect)", false},
                                       {"path:not(.a, .b)", false},
                                       {".b:is(.a)", false}}) {
    const Recorder drawing =
        read("<style>" + std::string(selector) +
             "{fill:lime}</style><g><path id='c' class='b' d='M0 0h9v9'/></g>");
    ASSERT_EQ(drawing.shapes.size(), 1u);
    EXPECT_EQ(drawing.shapes[0].fill.colour == colour::Colour::rgb(0, 255, 0), fits) << selector;
  }
}

// Each case reaches the same box from 20, 10 to 30, 20 in another way. The circle has its middle
// at 25, 15 with radius 5, the rule for print is passed over, the path in the style replaces the
// attribute, and calc gives 2 · 12 - 4 = 20 and 30 / 3 = 10.
TEST(Svg, StylesTellShapesAndMayHoldForScreens) {
  for (const char* const shape :
       {"<style>.a{r:5px;cx:25px}</style><circle class='a' r='1' cy='15'/>",
        "<style>@media print{.a{x:0}} @media screen{.a{x:20px}}</style>"
        "<rect class='a' x='1' y='10' height='10' style='width:10px;rx:auto'/>",
        "<path style='d:path(\"M20 10h10v10\")' d='M0 0h1v1'/>",
        "<rect y='10' height='10' style='x:calc(2 * (3px + 9px) - 4px);width:calc(30px / 3)'/>"}) {
    const Recorder drawing = read(shape);
    ASSERT_EQ(drawing.shapes.size(), 1u) << shape;
    EXPECT_EQ(pixelBox(drawing.shapes[0]), Rect(20, 10, 30, 20)) << shape;
  }
}

TEST(Svg, PagesAreAsLargeAsStylesSay) {
  // With no window to measure, 50vw has to come out as 800 pixels, so the reader counts on one
  // that is 1600 wide.
  for (const auto& [style, width] :
       {std::pair("width:400px;height:200px", 400), {"width:50vw", 800}}) {
    Recorder drawing;
    ASSERT_TRUE(readSvg("<svg style='" + std::string(style) + "'></svg>", drawing));
    EXPECT_NEAR(double(drawing.pages.front().area.width()), width * unitsPerInch / 96.0, 1);
  }
}

TEST(Svg, PaperHasTheColourThatItWasGiven) {
  // Only a colour that can be seen on white paper becomes a shape, which then covers the whole
  // page. White and fully clear backgrounds add nothing to the drawing.
  for (const auto& [colour, shapes] :
       {std::pair("#123", 1u), {"white", 0u}, {"transparent", 0u}, {"rgba(0,0,0,0)", 0u}}) {
    Recorder drawing;
    ASSERT_TRUE(readSvg(
        "<svg width='100' height='100' style='background:" + std::string(colour) + "'></svg>",
        drawing));
    ASSERT_EQ(drawing.shapes.size(), shapes) << colour;
    if (shapes > 0) EXPECT_EQ(pixelBox(drawing.shapes[0]), Rect(0, 0, 100, 100));
  }
}

TEST(Svg, ColoursMayBeMixedAndHaveNames) {
  // The variable self refers to itself and so has no value, which leaves the yellow of the
  // attribute. Mixing red with 30% blue gives 0.7 · 255 = 178.5 and 0.3 · 255 = 76.5, rounded to
  // 179 and 77. Mixing with transparent lowers the opacity alone: 20% red stays pure red at 0.2.
  const struct {
    const char* told;
    colour::Colour colour;
    double opacity = 1;
  } cases[] = {
      {"rgb(var(--light) 0)", colour::Colour::rgb(10, 20, 0)},
      {"rgb(var(--self) 0)", colour::Colour::rgb(255, 255, 0)},
      {"color-mix(in srgb, red, var(--cool) 30%)", colour::Colour::rgb(179, 0, 77)},
      {"color-mix(in srgb, red 20%, transparent)", colour::Colour::rgb(255, 0, 0), 0.2},
      {"color-mix(in oklab, #ddcc99 60%, black)", colour::Colour::rgb(110, 101, 74)},
      {"oklch(62.3% 0.214 259.815)", colour::Colour::rgb(43, 127, 255)},
      {"lab(20 -20 10)", colour::Colour::rgb(14, 56, 33)},
      {"color(display-p3 0.5 0.25 0.1)", colour::Colour::rgb(137, 59, 9)},
      {"color(srgb 0.5 0.25 0.1 / 50%)", colour::Colour::rgb(128, 64, 26), 0.5},
  };
  for (const auto& [told, colour, opacity] : cases) {
    const Recorder drawing = read(
        "<style>:root{--light:10 20;--cool:blue;--self:rgb(var(--self))}</style>"
        "<path fill='yellow' style='fill:" +
        std::string(told) + "' d='M0 0h9v9'/>");
    ASSERT_EQ(drawing.shapes.size(), 1u);
    EXPECT_EQ(drawing.shapes[0].fill.colour, colour) << told;
    EXPECT_NEAR(drawing.shapes[0].fill.opacity, opacity, 0.01) << told;
  }
}

// Both opacities are multiplied, 0.5 · 0.5 = 0.25, and the order of the attributes must not
// matter, so neither may overwrite what the other has set.
TEST(Svg, StopsAreAsClearAsBothTheirColourAndTheySay) {
  for (const char* const stop : {"stop-color='rgba(0,0,0,0.5)' stop-opacity='0.5'",
                                 "stop-opacity='0.5' stop-color='rgba(0,0,0,0.5)'"}) {
    const Recorder drawing = read("<linearGradient id='g'><stop " + std::string(stop) +
                                  "/><stop offset='1'/></linearGradient>"
                                  "<path d='M0 0h9v9' fill='url(#g)'/>");
    EXPECT_NEAR(drawing.shapes.at(0).fill.gradient->stops.at(0).opacity, 0.25, 0.01) << stop;
  }
}

TEST(Svg, TextsKeepTheirLinesAndRuns) {
  const Recorder drawing = read(
      "<text x='10' y='20' text-anchor='middle' font-size='10px'>\n  M8 <tspan font-weight='bold' "
      "opacity='.5'>"
      "fine</tspan>\n <tspan x='10' dy='12'>next  line</tspan></text>");
  ASSERT_EQ(drawing.texts.size(), 3u);
  // Line breaks and blanks at the beginning are dropped, but the blank before the next run stays,
  // as it separates the words.
  EXPECT_EQ(drawing.texts[0].characters, "M8 ");
  EXPECT_EQ(drawing.texts[0].fill.opacity, 1);
  EXPECT_EQ(drawing.texts[1].fill.opacity, 0.5);
  EXPECT_EQ(drawing.texts[1].characters, "fine");
  EXPECT_TRUE(drawing.texts[1].continuesLine);
  EXPECT_EQ(drawing.texts[1].style.weight, 700);
  EXPECT_EQ(drawing.texts[2].characters, "next line");
  EXPECT_FALSE(drawing.texts[2].continuesLine);
  EXPECT_EQ(drawing.texts[2].anchor, Text::Anchor::middle);
  // The line starts 12 below the 20 of the text, at 32 pixels from the top, which is 50 - 32 = 18
  // above the middle. The anchor is inherited from the text element.
  EXPECT_NEAR(drawing.texts[2].matrix.f, (50 - 32) * unitsPerInch / 96.0, 1);
}

TEST(Svg, WordsLeadWhereTheyLed) {
  const Recorder drawing = read(
      "<text>See <a href='https://example.org'><tspan fill='blue'>more</tspan></a> or "
      "<a href='#below'>below</a></text>");
  ASSERT_EQ(drawing.texts.size(), 4u);
  EXPECT_EQ(drawing.texts[0].address, "");
  EXPECT_EQ(drawing.texts[1].address, "https://example.org");
  EXPECT_EQ(drawing.texts[2].address, "");
  // An address within the file itself leads nowhere once the drawing is taken over, so it is left
  // empty.
  EXPECT_EQ(drawing.texts[3].address, "");
}

// Diagrams from the web have their labels in them, with a shortened text for older programs.
TEST(Svg, StylesChangeTheCaseOfLettersAndWhereTheirLineBegins) {
  const Recorder drawing = read(
      "<text style='text-transform:uppercase'>gr\u00FCn</text><text direction='rtl'>\u05D0</text>");
  ASSERT_EQ(drawing.texts.size(), 2u);
  EXPECT_EQ(drawing.texts[0].characters, "GR\u00DCN");
  EXPECT_EQ(drawing.texts[0].anchor, Text::Anchor::start);
  // In SVG the anchor called start is the right edge when the text runs left. Text::Anchor tells
  // the side instead, so the same default becomes end here.
  EXPECT_EQ(drawing.texts[1].anchor, Text::Anchor::end);
}

TEST(Svg, FontsMayHaveTheNamesThatPrintersKnow) {
  // Names such as MyriadPro-SemiboldIt hold family, weight and slant in one word. They are taken
  // apart into a family with blanks, a weight and an italic flag, while endings such as MT and
  // PSMT vanish. Names that are plain families pass unchanged, and of a list the first is taken.
  const struct {
    const char* told;
    const char* family;
    fonts::Style style;
  } cases[] = {{"'Arial-BoldMT'", "Arial", {700, false}},
               {"MyriadPro-SemiboldIt", "Myriad Pro", {600, true}},
               {"TimesNewRomanPSMT, serif", "Times New Roman", {400, false}},
               {"Arial", "Arial", {400, false}},
               {"sans-serif", "sans-serif", {400, false}}};
  for (const auto& [told, family, style] : cases) {
    const Recorder drawing =
        read("<text style=\"font-family:" + std::string(told) + "\">M8</text>");
    ASSERT_EQ(drawing.texts.size(), 1u) << told;
    EXPECT_EQ(drawing.texts[0].family, family);
    EXPECT_EQ(drawing.texts[0].style, style) << told;
  }
}

TEST(Svg, WordsOfWebPagesAreTextsWhereTheyStand) {
  const Recorder drawing = read(
      "<switch><foreignObject width='100%' height='100%'><div style='align-items:unsafe center;"
      "width:60px;height:1px;padding-top:30px;margin-left:20px'>\n <div style='text-align:center'>"
      "<p style='color:red;font-size:10px'>Pump <b>P-101</b><br/>5 bar</p></div></div>"
      "</foreignObject><text>Pump P...</text></switch>");
  ASSERT_EQ(drawing.texts.size(), 3u);
  const Text& first = drawing.texts[0];
  EXPECT_EQ(first.characters, "Pump ");
  EXPECT_EQ(first.fill.colour, colour::Colour::rgb(255, 0, 0));
  EXPECT_EQ(first.anchor, Text::Anchor::middle);
  EXPECT_EQ(first.lift, 0.5);
  constexpr double pixel = unitsPerInch / 96.0;
  EXPECT_NEAR(first.wrapWidth, 60 * pixel, 1);
  // The box begins at 20 and is 60 wide, so centred text has its anchor at 20 + 30 = 50 pixels,
  // the middle of the page.
  EXPECT_NEAR(first.matrix.c, (50 - 50) * pixel, 1);
  EXPECT_NEAR(first.matrix.f, (50 - 34) * pixel, pixel);
  EXPECT_EQ(drawing.texts[1].characters, "P-101");
  EXPECT_EQ(drawing.texts[1].style.weight, 700);
  EXPECT_EQ(drawing.texts[2].characters, "5 bar");
  EXPECT_TRUE(drawing.texts[2].beginsNextLine);

  const Recorder other = read(
      "<switch><foreignObject><p>See <b><img src='a.png'/></b></p></foreignObject>"
      "<text>See the picture</text></switch>");
  // A picture in the label cannot become text, so the switch falls back to the text meant for
  // simpler programs.
  ASSERT_EQ(other.texts.size(), 1u);
  EXPECT_EQ(other.texts[0].characters, "See the picture");
}

TEST(Svg, SpacedLettersAreWrittenAsProgramsKnowThem) {
  // Those that stand apart make no ligatures.
  Text text = withLetters({.characters = "fluffy", .family = "Noto Sans", .size = 10.0 * mm},
                          fonts::Library::installed(), false);
  ASSERT_EQ(text.letters.size(), 6u);
  text.fill.colour = colour::Colour::black();
  // Each letter moves by 2 mm more than the one before it. Six letters have five gaps, hence the 5
  // in the width. All gaps grow alike, which is what lets the writer use one letter-spacing.
  for (std::size_t i = 0; i < text.letters.size(); ++i) text.letters[i].x += double(i) * 2 * mm;
  text.width += 5 * 2 * mm;
  const std::string file = writtenSvg([&](Port& port) {
    port.beginPage({{0, 100 * mm, 100 * mm, 0}});
    port.text(text);
    port.endPage();
  });
  EXPECT_NE(file.find("letter-spacing=\"2\""), std::string::npos) << file;
  Recorder recorder;
  ASSERT_TRUE(readSvg(file, recorder).ok());
  EXPECT_NEAR(recorder.texts.at(0).letterSpace, 2 * mm, 1);
}

// As on a curve.
TEST(Svg, LettersOfAWordAreJoinedWhereEachStandsByItself) {
  Text word{.characters = "محب", .size = 10.0 * mm};
  word.family = fonts::Library::installed().findFor(U'ح', "Noto Sans", {})->family();
  word = withLetters(word);
  word.fill.colour = colour::Colour::black();
  const std::string file = writtenSvg([&](Port& port) {
    port.beginPage({{0, 100 * mm, 100 * mm, 0}});
    // Each Arabic letter takes two bytes in UTF-8, so the letters begin at bytes 0, 2 and 4. Every
    // part keeps the glyph it had within the word, but its character is set to 0, as the text now
    // holds that letter alone.
    for (const std::uint32_t place : {0u, 2u, 4u}) {
      Text letter = word;
      letter.characters = word.characters.substr(place, 2);
      std::erase_if(letter.letters, [&](const Letter& each) { return each.character != place; });
      for (Letter& each : letter.letters) each.character = 0;
      port.text(letter);
    }
    port.endPage();
  });
  // U+200D, the joiner without width, makes a letter take its joined form without a neighbour. It
  // has to stand on each side where the word went on: behind the first letter, around the middle
  // one and before the last.
  for (const char* letter : {">م\u200D<", ">\u200Dح\u200D<", ">\u200Dب<"})
    EXPECT_NE(file.find(letter), std::string::npos) << letter << file;
}

// As full stops where text runs down.
TEST(Svg, LettersOfUnusualShapeAreCurves) {
  Text stop = withLetters({.characters = "\u20AC", .family = "Noto Sans", .size = 10.0 * mm});
  stop.fill.colour = colour::Colour::black();
  // The characters stay the euro sign both times and only the glyph changes. With the glyph the
  // font has for that sign, the file may hold text; with the glyph of x, the text would show
  // something else, so no text element may appear.
  for (const char32_t shape : {U'\u20AC', U'x'}) {
    stop.letters.front().glyph = stop.face->glyph(shape);
    const std::string file = writtenSvg([&](Port& port) {
      port.beginPage({{0, 100 * mm, 100 * mm, 0}});
      port.text(stop);
      port.endPage();
    });
    EXPECT_EQ(file.find("<text") != std::string::npos, shape == U'\u20AC') << file;
  }
}

TEST(Svg, StretchedLinesAreStretchedAsTheyWere) {
  for (const std::int32_t behindLetter : {0, 1}) {
    // The blank at the end is no part of the stretched line.
    Text text = withLetters({.characters = "One two ", .family = "Noto Sans", .size = 10.0 * mm});
    text.fill.colour = colour::Colour::black();
    // Letters 4 to 7 come after the blank between the words and move by 9 mm. With letter spacing
    // each also moves by 1 mm for every letter before it, at most 6, so nothing is added between
    // the last o and the blank that ends the line.
    for (std::size_t i = 0; i < text.letters.size(); ++i)
      text.letters[i].x +=
          std::min<double>(double(i), 6) * behindLetter * mm + (i > 3 ? 9 * mm : 0);
    text.width += (9 + 6 * behindLetter) * mm;
    const std::string file = writtenSvg([&](Port& port) {
      port.beginPage({{0, 100 * mm, 100 * mm, 0}});
      port.text(text);
      port.endPage();
    });
    EXPECT_NE(file.find("word-spacing=\"9\""), std::string::npos) << file;
    EXPECT_EQ(file.find("letter-spacing=\"1\"") != std::string::npos, behindLetter == 1) << file;
  }
}

TEST(Svg, StretchedLinesInBothDirectionsKeepTheirWords) {
  Text text = withLetters({.characters = "שלום", .family = "DejaVu Sans", .size = 10.0 * mm});
  text.fill.colour = colour::Colour::black();
  text.characters += " -";
  // The four Hebrew letters take eight bytes, so the blank is character 8 and the hyphen 9. The
  // hyphen follows in the text but stands far to the right, so no spacing could describe the line.
  text.letters.push_back({text.face->glyph(U' '), text.width, 8});
  text.letters.push_back({text.face->glyph(U'-'), text.width + 30 * mm, 9});
  text.width += 35 * mm;
  const std::string file = writtenSvg([&](Port& port) {
    port.beginPage({{0, 100 * mm, 100 * mm, 0}});
    port.text(text);
    port.endPage();
  });
  EXPECT_NE(file.find(">שלום<"), std::string::npos) << file;
  EXPECT_EQ(file.find("spacing"), std::string::npos) << file;
}

TEST(Svg, LinesBelowEachOtherAreWrittenAsOneText) {
  const std::string file = writtenSvg([](Port& port) {
    port.beginPage({{0, 100 * mm, 100 * mm, 0}});
    // The first three lines share their left edge and lie 6 and 8 mm apart. The last begins 4 mm
    // further right, so it comes back as a text of its own with distance 0, although
    // beginsNextLine was set for it.
    for (const auto& [words, x, y] :
         {std::tuple("Pump", 10, 90), {"Valve", 10, 84}, {"Seal", 10, 76}, {"aside", 14, 70}}) {
      Text text{.characters = words, .family = "Noto Sans", .size = 5.0 * mm};
      text.matrix = Matrix::translation(x * mm, y * mm);
      text.fill.colour = colour::Colour::black();
      text.beginsNextLine = y < 90;
      port.text(text);
    }
    port.endPage();
  });
  Recorder back;
  ASSERT_TRUE(readSvg(file, back).ok());
  ASSERT_EQ(back.texts.size(), 4u);
  const double steps[] = {0, 6, 8, 0};
  for (std::size_t i = 0; i < 4; ++i) {
    EXPECT_EQ(back.texts[i].beginsNextLine, steps[i] > 0) << i;
    EXPECT_NEAR(back.texts[i].lineDistance, steps[i] * mm, 20) << i;
  }
}

TEST(Svg, LettersMayBeMovedOneByOneAndLinesMayRunDown) {
  // Each dy adds to those before it: a is at 0, b and c are 3 lower, d and e are back at 0. That
  // makes three runs, and the rise is negative because it counts upwards.
  const Recorder moved = read("<text x='9' y='20' font-size='10' dy='0 3 0 -3'>abcde</text>");
  ASSERT_EQ(moved.texts.size(), 3u);
  EXPECT_EQ(moved.texts[1].characters, "bc");
  EXPECT_NEAR(moved.texts[1].rise, -3 * unitsPerInch / 96.0, 1);
  EXPECT_EQ(moved.texts[2].rise, 0);
  const Recorder upright = read("<text x='9' y='20' writing-mode='tb'>abc</text>");
  // The entry d is the change in y along the line, so nearly -1 means that the text runs straight
  // down.
  EXPECT_LT(upright.texts.at(0).matrix.d, -0.99);
  const Recorder turned = read("<text rotate='0 9'>abc</text>");
  ASSERT_EQ(turned.texts.size(), 3u);
  EXPECT_EQ(turned.texts[0].turn, 0);
  EXPECT_EQ(turned.texts[2].turn, -9) << "the last turn holds for the rest";
}

TEST(Svg, OnlyTheNamespaceOfXmlKeepsBlanksAndMasksTellWhatTheyLack) {
  EXPECT_EQ(read("<text space='preserve'>a  b</text>").texts.at(0).characters, "a b");
  EXPECT_EQ(read("<text xml:space='preserve'>a  b</text>").texts.at(0).characters, "a  b");
  const Recorder masked = read(
      "<mask id='m'><rect width='9' height='9' fill='#fff' filter='url(#blur)'/></mask>"
      "<rect width='9' height='9' mask='url(#m)'/>");
  EXPECT_EQ(masked.losses, std::vector<Loss>{Loss::filterEffect});
}

// Tiles of 5 by 10 fill the square of 20 in four columns and two rows. The eight copies come
// first, the last of them at 15, 10, and the red outline follows as the ninth shape. The clip
// keeps the tiles within the shape.
TEST(Svg, PatternsAreRepeatedWithinTheirShape) {
  const Recorder drawing = read(
      "<pattern id='p' width='5' height='10' patternUnits='userSpaceOnUse'><path d='M0 0h2v2z'/>"
      "</pattern><rect width='20' height='20' fill='url(#p)' stroke='red'/>");
  ASSERT_EQ(drawing.groups.size(), 1u);
  EXPECT_TRUE(drawing.groups.front().clip);
  ASSERT_EQ(drawing.shapes.size(), 9u);
  EXPECT_EQ(pixelBox(drawing.shapes[7]), (Rect{15, 10, 17, 12}));
  EXPECT_EQ(drawing.shapes[8].line.colour, colour::Colour::rgb(255, 0, 0));
}

TEST(Svg, AWordThatRunsLeftKeepsTheRoomOfTheBlankBehindIt) {
  const auto placeOf = [](const char* characters) {
    const std::string file = writtenSvg([&](Port& port) {
      port.beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
      port.text({.characters = characters,
                 .family = "Noto Sans Hebrew",
                 .size = 5. * mm,
                 .fill = {colour::Colour::black()}});
      port.endPage();
    });
    Recorder back;
    EXPECT_TRUE(readSvg(file, back).ok());
    EXPECT_EQ(back.texts.at(0).characters, "שלום");
    return back.texts.at(0).matrix.c;
  };
  // The blank itself is dropped, but as the text runs left it lay at the left end. The word must
  // therefore begin further right than one written without a blank, by more than half a
  // millimetre.
  EXPECT_GT(placeOf("שלום "), placeOf("שלום") + mm / 2);
}

TEST(Svg, HostileFilesEndWithoutHarm) {
  std::string deep;
  for (int i = 0; i < 100000; ++i) deep += "<g>";
  std::string bomb = "<!DOCTYPE svg [<!ENTITY a0 'aaaaaaaaaa'>";
  // Every entity holds the one before it ten times, and the first has ten letters, so a19 would
  // grow to 10^20 characters. Reading has to fail before it is spelled out.
  for (int i = 1; i < 20; ++i) {
    const std::string before = "&a" + std::to_string(i - 1) + ";";
    bomb += "<!ENTITY a" + std::to_string(i) + " '";
    for (int k = 0; k < 10; ++k) bomb += before;
    bomb += "'>";
  }
  const std::string sample = writtenSvg(drawSample);
  for (const std::string& file :
       {std::string(), std::string("no xml"), std::string("<html/>"), "<svg>" + deep,
        bomb + "]><svg><text>&a19;</text></svg>", sample.substr(0, sample.size() / 2)}) {
    Recorder recorder;
    EXPECT_FALSE(readSvg(file, recorder).ok()) << file.substr(0, 40);
  }

  // Group, use, clip path, gradient and marker each refer to themselves, and the path has
  // coordinates near the limit of a double. All this must still be read well, with nothing left
  // open.
  const Recorder circles = read(
      "<g id='a'><use href='#a'/></g><use id='u' href='#u'/>"
      "<clipPath id='c'><use href='#c'/></clipPath><linearGradient id='l' href='#l'/>"
      "<marker id='m'><path id='p' d='M0 0h9' marker-end='url(#m)' stroke='red'/></marker>"
      "<path d='M0 0h1e300v-1e308z' clip-path='url(#c)' fill='url(#l)' marker-end='url(#m)'/>"
      "<image href='file:///etc/passwd'/><image href='data:image/png;base64,iVBORw0KGgo'/>");
  // References in a circle are passed over without a word; only the two pictures are told as
  // losses, in the order of the file.
  EXPECT_EQ(circles.losses, (std::vector<Loss>{Loss::linkedFile, Loss::damagedPicture}));
}

}  // namespace foreign

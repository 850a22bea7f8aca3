/*
 * Publishes small drawings into a temporary folder and reads markup, pictures and maps back as a
 * browser or a server would get them. Usually a test draws something, takes a web::Publication
 * from the drawing, adjusts its settings and hands it to publish(), which returns the markup of
 * the first page. Tests of clicks write no files and ask the click areas directly. A publication
 * shows the drawing as it was when it was taken, so it is renewed after an edit. Where
 * web::publish is used, the work goes on in the background and FinishLastingTasks has to come
 * before reading.
 */
#include "module/web/Publishing.h"
#include "base/Files.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Rollovers.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "document/operations/text/TextLog.h"
#include "effects/blend/KeyFrames.h"
#include "effects/extrusion/Extrusion.h"
#include "fills/Fill.h"
#include "fills/Lens.h"
#include "filters/exchange/Feed.h"
#include "filters/foreign/Features.h"
#include "geometry/Shapes.h"
#include "harness/FtpSite.h"
#include "harness/Unlogged.h"
#include "module/app/Occasions.h"
#include "module/dockers/WebPage.h"
#include "module/docview/PageSetup.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/selection/text/TextAttributes.h"
#include "module/web/ApartObjects.h"
#include "module/web/ClickAreas.h"
#include "module/web/FormField.h"
#include "module/web/Markup.h"
#include "module/web/PageLinks.h"
#include "module/web/Preflight.h"
#include "module/web/WebExport.h"
#include "platform/colour/InkProfile.h"
#include "raster/Convert.h"
#include "raster/Files.h"
#include "src/docview/Editing.h"

namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::Not;

// Begins with an empty drawing. Several publications within one test go to the same folder, so
// later ones meet the files of earlier ones.
class Publishing : public Editing {
 protected:
  Publishing() : folder_(*TemporaryFile::createFolder()) {}

  /// What a browser gets.
  std::string publish(const web::Publication& publication) {
    auto output = web::OutputFolder::open(folder_.path());
    Progress progress;
    // Writing the pages only hands them to the output; finish() puts them in their places. Reading
    // has to wait until after that.
    const auto written = web::writePages(publication, *output, progress);
    EXPECT_TRUE(written) << written.reason();
    EXPECT_TRUE(output->finish());
    // The markup of the first page is returned; further pages and other files are read with
    // content().
    return content(publication.pages.front().fileName);
  }
  std::string content(const std::string& name) {
    const auto bytes = readFile(folder_.path() / name, 1 << 24);
    EXPECT_TRUE(bytes) << bytes.reason();
    // A file that cannot be read has already failed the test above. The empty text lets the
    // remaining checks run on.
    return bytes ? *bytes : std::string();
  }

  Result usePictureAsPaper(document::NodeId page) {
    return Unlogged::edit(drawing(), [&](document::Draft& draft) {
      draft.changeDetails(page, [](document::Details& details) {
        document::PageBackground paper{.kind = document::PageBackground::Kind::image};
        paper.image = *raster::imageOf({8, 8, std::vector<std::uint32_t>(64, 0xFFC0E0FF)});
        // Page data and background are shared between versions of the drawing, so a changed copy
        // takes their place and the old ones stay as they were.
        auto data = std::make_shared<document::PageData>(*details.page);
        data->background = std::make_shared<document::PageBackground>(std::move(paper));
        details.page = std::move(data);
      });
      return Result();
    });
  }

  const TemporaryFile folder_;
};

/// As browsers look for it: in the first area around the place.
std::string opened(const std::vector<web::ClickArea>& areas, RealPoint at) {
  for (const web::ClickArea& area : areas) {
    const auto& corners = area.corners;
    bool isInside = false;
    // Counts the edges that a ray to the right of the place crosses; an odd number means inside.
    // In a polygon from 0 to 20, the place (15, 10) has the edge at 20 to its right and the one at
    // 0 to its left: one crossing, so inside. Comparing with > on both ends counts a shared corner
    // once and passes over level edges, which would divide by zero.
    for (std::size_t i = 0; i < corners.size(); ++i) {
      const RealPoint a = corners[i], b = corners[(i + 1) % corners.size()];
      if ((a.y > at.y) != (b.y > at.y) && at.x < a.x + (b.x - a.x) * (at.y - a.y) / (b.y - a.y))
        isInside = !isInside;
    }
    // A rectangle has just two opposite corners, for which the count above means nothing. The
    // comparisons work whichever corner comes first.
    if (area.isRectangle())
      isInside = (corners[0].x < at.x) != (corners[1].x < at.x) &&
                 (corners[0].y < at.y) != (corners[1].y < at.y);
    // The first hit decides, so the order of the areas stands for what lies in front. An area
    // without an address ends the search too and gives the same empty text as no hit.
    if (isInside) return area.address;
  }
  return {};
}

// Counts the objects listed under the problem that texts become images, and gives 0 if that
// problem is not reported.
std::size_t textsInPictures(const web::Publication& publication) {
  constexpr int textsBecomeImages = 4;
  const auto problems = web::problemsOf(publication);
  const auto found = std::ranges::find(problems, textsBecomeImages, &web::Problem::number);
  return found == problems.end() ? 0 : found->where.size();
}

}  // namespace

TEST_F(Publishing, AClickOpensThePartThatIsSeenThere) {
  // Covers 12 to 22 mm both ways and so lies within the hole of the ring, which goes from 10 to
  // 30.
  const WNodeHandle bearing = draw(square(12, 12, 10));
  ASSERT_TRUE(
      LogUrlUpdate({drawing(), {bearing}}, Each<URLINFO>::alike({.address = "http://bearing/"})));
  // Combining the two squares makes one curve: the ring from 0 to 40 mm with the smaller square as
  // its hole.
  select({draw(square(0, 0, 40)), draw(square(10, 10, 20))});
  ASSERT_TRUE(program.command(cmd::combine));
  const WNodeHandle ring = drawing().TreeMgr()->FirstSelected();
  // What a click in the hole beside the bearing opens: the address of the ring where no region is
  // set, and nothing where the region is the shape.
  const std::pair<URLINFO::Region, const char*> besideBearing[] = {
      {URLINFO::Region::none, "http://ring/"}, {URLINFO::Region::shape, ""}};
  for (const auto& [region, address] : besideBearing) {
    ASSERT_TRUE(LogUrlUpdate({drawing(), {ring}},
                             Each<URLINFO>::alike({.address = "http://ring/", .region = region})));
    const web::Publication publication = web::publicationOf(drawing());
    const web::PageLinks links(publication);
    const auto areas =
        web::clickAreasOf(publication, *version().pages().front(), links, Matrix(), {});
    // The three places are on the ring, on the bearing, and at 26 mm, which is past the bearing's
    // end at 22 but still in the hole.
    EXPECT_EQ(opened(areas, RealPoint{5.0 * mm, 15.0 * mm}), "http://ring/");
    EXPECT_EQ(opened(areas, RealPoint{15.0 * mm, 15.0 * mm}), "http://bearing/");
    EXPECT_EQ(opened(areas, RealPoint{26.0 * mm, 26.0 * mm}), address);
  }
}

TEST_F(Publishing, AClickOnTheSideOfABodyOpensThatAndNotWhatLiesBehind) {
  const WNodeHandle plate = draw(square(0, 0, 60)), post = draw(square(10, 10, 10));
  // Draws the post, which covers 10 to 20 mm, 30 mm upwards. Its body then reaches up to 50 mm in
  // front of the plate.
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                .point = {0, 30 * mm}};
  ASSERT_TRUE(LogExtrude({drawing(), {post}}, Each<effects::Extrusion>::alike(body)));
  for (const auto& [part, address] : {std::pair{plate, "http://plate/"}, {post, "http://post/"}})
    ASSERT_TRUE(LogUrlUpdate({drawing(), {part}}, Each<URLINFO>::alike({.address = address})));
  const web::Publication publication = web::publicationOf(drawing());
  const web::PageLinks links(publication);
  const auto areas =
      web::clickAreasOf(publication, *version().pages().front(), links, Matrix(), {});
  // At a height of 35 mm this is the side of the body, well above the post itself. The next place
  // is as high but 15 mm to the right of the body, where the plate is seen.
  EXPECT_EQ(opened(areas, RealPoint{15.0 * mm, 35.0 * mm}), "http://post/");
  EXPECT_EQ(opened(areas, RealPoint{35.0 * mm, 35.0 * mm}), "http://plate/");
}

/// As in a 3D model: the rectangle of each covers the other one.
TEST_F(Publishing, AClickAmidTheLinesOfAPartOpensThat) {
  const Point start, end{40 * mm, 40 * mm};
  for (const auto& [corner, address] :
       {std::pair(Point{end.x, 0}, "http://lower/"), {{0, end.y}, "http://upper/"}}) {
    document::Nodes lines;
    // Three separate lines and no closed path form each triangle. The two share the diagonal, and
    // both have the rectangle from 0 to 40 mm around them, so rectangles could not tell them
    // apart.
    for (const auto& [from, to] : {std::pair(start, corner), {corner, end}, {end, start}}) {
      geometry::Path line;
      line.moveTo(from);
      line.lineTo(to);
      ASSERT_TRUE(tools::createCurve(program.view(), std::move(line)));
      // A new curve is selected when it is created, which is how its handle is found.
      lines.push_back(drawing().TreeMgr()->FirstSelected());
    }
    const auto part = LogGroup({drawing(), lines});
    ASSERT_TRUE(part);
    ASSERT_TRUE(LogUrlUpdate({drawing(), {*part}}, Each<URLINFO>::alike({.address = address})));
  }
  const web::Publication publication = web::publicationOf(drawing());
  const web::PageLinks links(publication);
  const auto areas =
      web::clickAreasOf(publication, *version().pages().front(), links, Matrix(), {});
  // With x greater than y the place is below the diagonal, in the triangle whose corner is at the
  // lower right; the next one is its mirror image.
  EXPECT_EQ(opened(areas, RealPoint{30.0 * mm, 10.0 * mm}), "http://lower/");
  EXPECT_EQ(opened(areas, RealPoint{10.0 * mm, 30.0 * mm}), "http://upper/");
}

TEST_F(Publishing, AClickOpensOnlyWhatAContainerShows) {
  // The window covers 0 to 20 mm across and the photo 10 to 50, so only the strip from 10 to 20
  // shows the photo.
  const WNodeHandle window = draw(square(0, 0, 20)), photo = draw(square(10, 0, 40));
  ASSERT_TRUE(
      LogUrlUpdate({drawing(), {photo}}, Each<URLINFO>::alike({.address = "http://photo/"})));
  ASSERT_TRUE(LogInsetraPlaceInside({drawing(), {photo}}, window, false));
  const web::Publication publication = web::publicationOf(drawing());
  const web::PageLinks links(publication);
  const auto areas =
      web::clickAreasOf(publication, *version().pages().front(), links, Matrix(), {});
  EXPECT_EQ(opened(areas, RealPoint{15.0 * mm, 10.0 * mm}), "http://photo/");
  // At 5 mm there is the window without the photo, at 25 mm the photo is cut off. Neither may open
  // anything.
  for (const double outside : {5.0, 25.0})
    EXPECT_EQ(opened(areas, RealPoint{outside * mm, 10.0 * mm}), "");
}

TEST_F(Publishing, ServersAreToldOfObjectsWithManyCurves) {
  document::Nodes circles;
  for (int i = 0; i < 12; ++i) {
    // Circles of 14 mm at steps of 15 mm leave 1 mm between neighbours, so that after combining
    // there are still twelve separate outlines in one object.
    const document::EllipseRecipe size{.width = 14 * mm, .height = 14 * mm};
    ASSERT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::ellipse, document::Recipe(size),
                                             Matrix::translation(-90 * mm + 15 * i * mm, 0))));
    circles.push_back(drawing().TreeMgr()->FirstSelected());
  }
  select(circles);
  ASSERT_TRUE(program.command(cmd::combine));
  const WNodeHandle holes = drawing().TreeMgr()->FirstSelected();
  ASSERT_TRUE(LogUrlUpdate(
      {drawing(), {holes}},
      Each<URLINFO>::alike({.address = "http://holes/", .region = URLINFO::Region::shape})));
  const WNodeHandle plate = draw(square(0, 20));
  ASSERT_TRUE(LogUrlUpdate(
      {drawing(), {plate}},
      Each<URLINFO>::alike({.address = "http://plate/", .region = URLINFO::Region::shape})));
  web::Publication publication = web::publicationOf(drawing());
  // Asks for map files that a server evaluates, in addition to the markup of the page.
  publication.settings.hasServerMaps = true;
  publish(publication);
  const fs::path page = publication.pages.front().fileName;
  // The map lies in the folder of the pictures, which bears the name of the page without its
  // ending.
  const std::string map = content(page.stem() / "hex1.map");
  // An outline with curves is written as a polygon, while the square is recognised as a rectangle
  // although its region is its shape, too.
  EXPECT_THAT(map, HasSubstr("poly http://holes/ "));
  EXPECT_THAT(map, HasSubstr("rect http://plate/ "));
}

TEST_F(Publishing, AFrameBesideThePageTellsOfItsFiles) {
  // The two addresses differ only in the capital letter of the host. Host names know no difference
  // of case, so the list must hold one link and not two.
  for (const char* const address : {"https://Example.org/?a&b", "https://example.org/?a&b"})
    ASSERT_TRUE(LogUrlUpdate({drawing(), {draw(square(0, 0))}},
                             Each<URLINFO>::alike({.address = address})));
  web::Publication publication = web::publicationOf(drawing());
  publication.settings.hasStatistics = true;
  publish(publication);
  const std::string& page = publication.pages.front().fileName;
  // With statistics the file to open first is no longer the page but the frameset, which shows the
  // list with the prefix I_ at 30% of the width beside it.
  EXPECT_EQ(web::firstFileOf(publication), "F_" + page);
  EXPECT_THAT(content("F_" + page), HasSubstr("<FRAMESET COLS=\"30%,70%\">\r\n\t<FRAME src=\"I_"));
  const std::string about = content("I_" + page);
  // The & of the address appears as one entity here: it is escaped for the attribute, and not
  // twice.
  for (const char* const words :
       {"Total Files:&nbsp;&nbsp; <I>2 files</I>", "Connection<BR>Speed",
        "<FONT SIZE=\"2\">56K</FONT>", "<A HREF=\"https://example.org/?a&amp;b\" TARGET=\"HP\">"}) {
    EXPECT_THAT(about, HasSubstr(words));
  }
  EXPECT_THAT(about, Not(HasSubstr("Example"))) << "it is the same link";
}

TEST_F(Publishing, PagesKeepTheirLinksInEveryLayout) {
  const WNodeHandle part = draw(square(0, 0));
  // Holds a quotation mark and brackets that would end the attribute and the tag if they were
  // written as they are. It also lacks a scheme, which the page has to add.
  ASSERT_TRUE(LogUrlUpdate({drawing(), {part}},
                           Each<URLINFO>::alike({.address = "example.org/?a=\"><b>"})));
  ASSERT_TRUE(LogUrlAltName({drawing(), {part}}, "Screw \"M4\""));
  const WNodeHandle other = draw(square(30, 0));
  // Names an anchor that does not exist yet; it comes with the object on the second page.
  // Publishing has to find out which file that is.
  ASSERT_TRUE(LogUrlUpdate({drawing(), {other}}, Each<URLINFO>::alike({.address = "#Top \"1\""})));
  // The new page becomes the active one, so the next square, which carries the anchor, is drawn
  // there.
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  const WNodeHandle target = draw(square(0, 0));
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {target}}, "Top \"1\""));

  web::Publication publication = web::publicationOf(drawing());
  ASSERT_EQ(publication.pages.size(), 2u);
  for (const auto layout : {web::Layout::table, web::Layout::styles, web::Layout::picture}) {
    publication.settings.layout = layout;
    const std::string page = publish(publication);
    EXPECT_THAT(page, HasSubstr("HREF=\"http://example.org/?a=&quot;&gt;&lt;b&gt;\""));
    EXPECT_THAT(page, HasSubstr("ALT=\"Screw &quot;M4&quot;\""));
    // In the link, the blank and the quotation marks of the anchor's name become %20 and %22. In
    // the anchor itself the name is escaped as an attribute, with entities.
    EXPECT_THAT(page,
                HasSubstr("HREF=\"" + encodedPath(publication.fileNames[1]) + "#Top%20%221%22\""));
    // In the table the anchor is an empty element at the end of its cell. For the other layouts
    // just the name is checked.
    const std::string inTable = layout == web::Layout::table ? "></A></TD>" : "";
    EXPECT_THAT(content(publication.fileNames[1]),
                HasSubstr("NAME=\"Top &quot;1&quot;\"" + inTable));
  }
}

TEST_F(Publishing, FramedTextStaysText) {
  const WNodeHandle text = createFramedText(drawing(), square(0, 0, 60));
  // Brings together what markup would swallow: brackets, an ampersand, a line break and two blanks
  // in a row.
  ASSERT_TRUE(setWords(text, "Bolts <& nuts>\nof  steel"));
  // The text gets its words first and is then entered into the drawing, as in the other tests with
  // framed text.
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  web::Publication publication = web::publicationOf(drawing());
  publication.settings.layout = web::Layout::styles;
  const std::string page = publish(publication);
  EXPECT_THAT(page, HasSubstr("Bolts &lt;&amp; nuts&gt;"));
  EXPECT_THAT(page, HasSubstr("@font-face"));
  EXPECT_TRUE(fs::exists(folder_.path() / "Drawing 1" / "Drawing 1-font1.woff2"));
  // Browsers show a run of blanks as one, so the first of the two is written as an entity.
  EXPECT_THAT(page, HasSubstr("of &nbsp;steel"));
  EXPECT_THAT(page, HasSubstr("\tSPAN.Defaultframedtext { font-family"));
  EXPECT_THAT(page, HasSubstr("<SPAN CLASS=\"Defaultframedtext\">Bolts"));
  // The picture of the page is empty then.
  EXPECT_THAT(page, Not(HasSubstr("<IMG")));
  EXPECT_EQ(textsInPictures(publication), 0u);

  publication.settings.layout = web::Layout::table;
  // In the table the same text is a picture, whose ALT holds the words in one line: the line break
  // has become a blank.
  EXPECT_THAT(publish(publication), HasSubstr("ALT=\"Bolts &lt;&amp; nuts&gt; of  steel\""));
  EXPECT_EQ(textsInPictures(publication), 1u);
  // Problems are looked for on the pages that are to be published, and without pages there are
  // none.
  publication.pages.clear();
  EXPECT_EQ(textsInPictures(publication), 0u);
}

TEST_F(Publishing, PicturesTellTheWordsThatAreSeenInThemAlone) {
  const WNodeHandle text = createFramedText(drawing(), square(0, 0, 60));
  ASSERT_TRUE(setWords(text, "Price"));
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  select({text, draw(square(0, 0))});
  const auto group = LogGroup(drawing());
  ASSERT_TRUE(group);
  // Takes a new publication each time, so that edits made in between count. An empty list means
  // the whole page; otherwise the page shows nothing but the listed objects.
  const auto words = [&](std::vector<document::NodeId> only) {
    web::Publication publication = web::publicationOf(drawing());
    publication.settings.layout = web::Layout::picture;
    if (!only.empty()) publication.showOnly(std::move(only));
    return publish(publication);
  };
  EXPECT_THAT(words({group->GetStaticID()}), HasSubstr("ALT=\"Price\""));
  ASSERT_TRUE(LogUrlAltName({drawing(), {*group}}, "Label"));
  // The name given to the group comes first, then the words seen in it.
  EXPECT_THAT(words({}), HasSubstr("ALT=\"Label Price\""));
  // Takes back the name, so that the checks after it find the words of the text alone.
  ASSERT_TRUE(program.command(cmd::undo));
  const WNodeHandle layer = drawing().handle(*version().layerOf(node(*group)));
  // A layer that is not printed is missing from the picture, and its words must be missing from
  // the ALT text, too.
  ASSERT_TRUE(LogLayerPrintable(drawing(), layer, false));
  EXPECT_THAT(words({}), Not(HasSubstr("Price")));

  ASSERT_TRUE(LogLayerPrintable(drawing(), layer, true));
  select({*group});
  ASSERT_TRUE(program.command(cmd::createRollover));
  EXPECT_THAT(publish(web::publicationOf(drawing())), HasSubstr("ALT=\"Price\"")) << "a button";
}

TEST_F(Publishing, ColoursLookAsInADrawingWithAProfileOfItsOwn) {
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    // The paper is part of what is exported only with this preference.
    draft.preferences().SetPrintAndExportPageBackground(true);
    draft.changeDetails(version().pages().front()->id, [](document::Details& details) {
      auto page = std::make_shared<document::PageData>(*details.page);
      page->background = std::make_shared<document::PageBackground>(
          document::PageBackground{.kind = document::PageBackground::Kind::colour,
                                   .colour = colour::Colour::rgb(200, 0, 0)});
      details.page = std::move(page);
    });
    return Result();
  }));
  web::Publication publication = web::publicationOf(drawing());
  // The profile swaps red and blue, so the paper with 200, 0, 0 has to come out as 0, 0, 200. As
  // 200 is C8 in hexadecimal, the page says 0000C8.
  publication.colours = *colour::Conversion::make({.rgb = colour::test::swappedProfile()});
  publication.settings.layout = web::Layout::picture;
  EXPECT_THAT(publish(publication), HasSubstr("BGCOLOR=\"#0000C8\""));
  const auto picture = raster::read(content("Drawing 1/Drawing 1.png"));
  ASSERT_TRUE(picture) << picture.reason();
  // The picture has to go through the same conversion as the markup, or its background would stand
  // out from that of the page. It is read with the plain conversion, so that the swap is not
  // undone.
  EXPECT_EQ(colour::Conversion::plain()->rgb((*picture)->colourAt({5, 5})),
            (colour::Rgb{0, 0, 200}));
}

TEST_F(Publishing, ASelectionLeavesOutWhatIsNeverPrinted) {
  const WNodeHandle part = draw(square(0, 0)), note = draw(square(60, 0));
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    // The flag is that of the object itself; its layer goes on being printed.
    draft.change(note.GetStaticID(),
                 [](document::Node& node) { node.flags.isPrintableItself = false; });
    return Result();
  }));
  select({part, note});
  // Both objects are selected, but the choice for the export lists just the one that is printed.
  EXPECT_EQ(web::exportOf(drawing()).selection, std::vector{part.GetStaticID()});
}

TEST_F(Publishing, TabStopsAndWhatTextFlowsAroundKeepTheirPlaces) {
  const WNodeHandle text = createFramedText(drawing(), square(0, 0, 60));
  ASSERT_TRUE(setWords(text, "Filter\t28.5 kg"));
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  select({text});
  TXT_SetAttributes stops;
  // The place of the stop is checked below in pixels: 30 / 25.4 * 96 = 113.39. The words hold no
  // row of dots, so the dots found in the page come from the stop, too.
  stops.paragraph.tabs.stops = {{30 * mm, text::TabAlignment::left, true}};
  stops.set = {text::Field::tabs};
  ASSERT_TRUE(ApplyTextAttributes(drawing(), stops));
  web::Publication publication = web::publicationOf(drawing());
  publication.settings.layout = web::Layout::styles;
  const std::string page = publish(publication);
  // 30 mm are that many pixels.
  EXPECT_THAT(page, HasSubstr("width: 113.39px\">"));
  EXPECT_THAT(page, HasSubstr("....."));
  // The gap has a width of its own and is not filled up with blanks, whose width would depend on
  // the font.
  EXPECT_THAT(page, Not(HasSubstr("&nbsp;&nbsp;")));
  // What is copied are columns and lines.
  EXPECT_THAT(page, HasSubstr("\t</SPAN>"));
  EXPECT_THAT(page, HasSubstr("\n</DIV>"));

  // Covers 5 to 15 mm across and 45 to 55 mm up, which is where the first line stands in a frame
  // that ends at 60.
  const WNodeHandle ball = draw(square(5, 45, 10));
  // Renews the publication of the surrounding test, so the last publish() below shows the drawing
  // with the text flowing around the ball.
  const auto picturesOf = [&] {
    publication = web::publicationOf(drawing());
    publication.settings.layout = web::Layout::styles;
    return textsInPictures(publication);
  };
  EXPECT_EQ(picturesOf(), 1u) << "it lies on the letters";
  ASSERT_TRUE(
      LogTextRepel({drawing(), {ball}}, Each<CTxtRepelInfo>::alike({text::Wrap::boxBoth, mm})));
  // Now that the words keep clear of the ball nothing lies on them, and they can be text again.
  EXPECT_EQ(picturesOf(), 0u);
  EXPECT_THAT(publish(publication), HasSubstr("28.5 kg"));
}

TEST_F(Publishing, ParagraphsBeginAndEndWhereTheyDoInTheDrawing) {
  const WNodeHandle text = createFramedText(drawing(), square(0, 0, 60));
  ASSERT_TRUE(setWords(text, "Bolts and nuts"));
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  select({text});
  text::ParagraphFormat indented, turned, filled, listed;
  indented.isRightToLeft = turned.isRightToLeft = true;
  // In text that runs from right to left, the indent at the beginning of a line is at the right
  // side. Hence margin-right, with 10 / 25.4 * 96 = 37.80 pixels.
  indented.indents = {.first = 10 * mm, .left = 10 * mm};
  // Right-to-left text begins at the right by itself, so the alignment to the left has to be
  // written out.
  turned.alignment = text::Alignment::left;
  // In CSS, justified text leaves the last line as it is; the forced alignment needs a rule for
  // that line as well.
  filled.alignment = text::Alignment::forced;
  listed.bullet.isOn = true;
  const std::pair<text::ParagraphFormat, const char*> cases[] = {
      {indented, " margin-right: 37.80px;"},
      {turned, " text-align: left;"},
      {filled, " text-align-last: justify;"},
      {listed, " text-indent: [1-9]"}};
  for (const auto& [format, rule] : cases) {
    TXT_SetAttributes change;
    change.paragraph = format;
    // The five fields are set in every case, also where the format holds their default. That
    // clears what the case before has left.
    change.set = {text::Field::direction, text::Field::alignment, text::Field::firstIndent,
                  text::Field::leftIndent, text::Field::bullet};
    ASSERT_TRUE(ApplyTextAttributes(drawing(), change));
    web::Publication publication = web::publicationOf(drawing());
    publication.settings.layout = web::Layout::styles;
    EXPECT_THAT(publish(publication), testing::ContainsRegex(rule));
  }
}

TEST_F(Publishing, LinesKeepTheirPlacesWhateverLettersTheyHold) {
  const WNodeHandle text = createFramedText(drawing(), square(0, 0, 60));
  ASSERT_TRUE(setWords(text, "Bolts and nuts"));
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  // The story as it was before any change. Each case starts from it again, so sizes, capitals and
  // initials do not add up from one case to the next.
  const auto plain = node(text).details->story;
  TXT_SetAttributes larger, raised, small, capped;
  larger.character.types[0].size = text::fromPoints(30);
  larger.set = {text::Field::size};
  raised.character.types[0].elevation = text::Elevation::superscript;
  raised.set = {text::Field::elevation};
  small.character.types[0].capitals = text::Capitals::small;
  small.set = {text::Field::capitals};
  capped.paragraph.dropCap.isOn = true;
  capped.set = {text::Field::dropCap};
  // Without a change the paragraph has a line height in pixels. The other cases expect
  // white-space: pre, with which a browser breaks no line by itself and keeps the blanks.
  const std::pair<TXT_SetAttributes, const char*> cases[] = {
      {{}, "; line-height: [0-9.]*px;\">"},
      {larger, "white-space: pre"},
      {raised, "white-space: pre"},
      {small, "white-space: pre.*B<SPAN STYLE=\"text-transform: uppercase; font-size: 80%"},
      {capped, "white-space: pre.*>B</SPAN>.*white-space: pre.*>olts"}};
  for (const auto& [change, markup] : cases) {
    // The range from 0 to 5 is the word Bolts, so every line that holds it mixes changed and
    // unchanged letters. With small capitals the B stays as it is and the rest is set at 80%; with
    // a drop cap the B stands apart from olts.
    ASSERT_TRUE(LogTextEdit(text, plain->apply({0, 5}, change).story));
    web::Publication publication = web::publicationOf(drawing());
    publication.settings.layout = web::Layout::styles;
    EXPECT_THAT(publish(publication), testing::ContainsRegex(markup));
  }
}

TEST_F(Publishing, WordsThatFitIntoNoLineArePartedAsInTheDrawing) {
  // The frame is 8 mm wide, too narrow for the word. A browser would let the word run over the
  // edge, so the page has to part it where the drawing does.
  const WNodeHandle text = createFramedText(drawing(), {0, 60 * mm, 8 * mm, 0});
  ASSERT_TRUE(setWords(text, "Transportation"));
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  web::Publication publication = web::publicationOf(drawing());
  publication.settings.layout = web::Layout::styles;
  const std::string page = publish(publication);
  EXPECT_THAT(page, HasSubstr(">Tr"));
  EXPECT_THAT(page, Not(HasSubstr(">Transportation")));
}

TEST_F(Publishing, LinesBeginWithWordsWhateverBlanksAreBeforeThem) {
  // At 20 mm the sentences are broken near the double blanks. A blank carried over to the new line
  // would push its first word to the right.
  const WNodeHandle text = createFramedText(drawing(), {0, 60 * mm, 20 * mm, 0});
  ASSERT_TRUE(setWords(text, "Drive it home.  Tighten it.  Check it."));
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  web::Publication publication = web::publicationOf(drawing());
  publication.settings.layout = web::Layout::styles;
  EXPECT_THAT(publish(publication), HasSubstr(">Tighten"));
}

TEST_F(Publishing, NothingLeavesTheFolderAndFailuresLeaveItAsItWas) {
  const auto page = drawing().version().data().activePage;
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    draft.changeDetails(page, [](document::Details& details) {
      // The property holds a path that leads out of the folder. The name of the page's file may
      // not take over its slashes.
      details.properties[17016] = std::string("../../elsewhere.htm");
    });
    return Result();
  }));
  EXPECT_EQ(web::fileNamesOf(drawing()).front().find('/'), std::string::npos);

  ASSERT_TRUE(replaceFile(folder_.path() / "index.htm", "old"));
  // A folder now has the name of a file that is to be written, which makes finish() fail.
  fs::create_directory(folder_.path() / "taken.htm");
  auto output = web::OutputFolder::open(folder_.path());
  // Paths that climb out of the folder and absolute paths are refused at once, when they are
  // added.
  EXPECT_FALSE(output->add("../outside.htm", "x"));
  EXPECT_FALSE(output->add("/tmp/outside.htm", "x"));
  EXPECT_TRUE(output->add("index.htm", "new"));
  // Adding succeeds here because the conflict shows only when the files are put in their places.
  EXPECT_TRUE(output->add("taken.htm", "new"));
  EXPECT_FALSE(output->finish());
  // The new content of this file was ready and nothing stood in its way. As another file failed,
  // it still has to have its old content: either all files arrive or none.
  EXPECT_EQ(content("index.htm"), "old");
}

TEST_F(Publishing, PagesThatAreStillBeingWrittenArriveBesideOthers) {
  // A square of one metre on a page of 1.5 m makes the picture of the first page large, so that
  // publishing it takes time.
  draw({0, 1000 * mm, 1000 * mm, 0});
  IDrawPageSetupData large = pageSetupOf(drawing());
  large.width = large.height = 1500 * mm;
  ASSERT_TRUE(LogPageSetup(drawing(), large));
  ASSERT_TRUE(LogPageCreate(drawing(), {}));
  web::WebExport choice = web::exportOf(drawing());
  choice.folder = folder_.path();
  choice.range = web::WebExport::Range::some;
  // The second run starts while the first may still be at work. Each writes one page, and neither
  // may remove or miss that of the other.
  for (const std::string page : {"1", "2"}) {
    choice.numbers = page;
    web::publish(drawing(), choice);
  }
  FinishLastingTasks();
  for (const web::PageToPublish& page : choice.all.pages)
    EXPECT_TRUE(fs::exists(folder_.path() / page.fileName)) << page.fileName;

  // The first one takes longer, and has an older second page.
  choice.numbers = "1-2";
  web::publish(drawing(), choice);
  choice.numbers = "2";
  // The title changes after the first run has started, so that run still has the old one. Though
  // it may end last, its second page must not replace the newer one.
  choice.all.pages.back().title = "Newer";
  web::publish(drawing(), choice);
  FinishLastingTasks();
  EXPECT_THAT(content(choice.all.pages.back().fileName), HasSubstr("Newer"));
}

TEST_F(Publishing, TheNewerOfTwoUploadsStaysOnTheServer) {
  const TemporaryFile onServer = *TemporaryFile::createFolder();
  // This server holds transfers until goOn() is called, which lets the second upload start in the
  // middle of the first.
  const FtpSite site(onServer.path(), FtpSite::Kind::pausing);
  draw(square(0, 0));
  // Forty more pages keep the first upload busy after the page that matters.
  ASSERT_TRUE(LogPageCreate(drawing(), {.count = 40}));
  const auto publish = [&](web::WebExport::Range range) {
    web::WebExport choice = web::exportOf(drawing());
    choice.range = range;
    choice.folder = folder_.path();
    choice.uploads = true;
    choice.server = {
        .name = site.address, .user = "anna", .password = "secret", .mayBePlain = true};
    web::publish(drawing(), choice);
  };
  // Searches the subfolders as well and gives the first path with that ending, or an empty path if
  // there is none.
  const auto find = [&](const fs::path& folder, std::string_view ending) {
    for (const auto& each : fs::recursive_directory_iterator(folder))
      if (each.path().string().ends_with(ending)) return each.path();
    return fs::path();
  };
  // The square is on the first page. Making that page active lets the next square be drawn there,
  // too, and makes it the page that Range::current means.
  ASSERT_TRUE(drawing().SetActivePage(drawing().handle(*version().pages().front())));
  // A file ending in .part on the server shows that the transfer has begun. The loop below waits
  // for it before the drawing is changed.
  publish(web::WebExport::Range::all);
  while (find(onServer.path(), ".part").empty()) program.settle();
  // It is on its way with an older picture, and many pages follow.
  draw(square(20, 0));
  publish(web::WebExport::Range::current);
  // Both uploads can go on now. The next loop waits until no unfinished file is left on the
  // server.
  site.goOn();
  while (!find(onServer.path(), ".part").empty()) program.settle();
  FinishLastingTasks();
  // The second run has put the newer picture into the local folder, so equal bytes mean that the
  // server did not end up with the older one.
  EXPECT_EQ(*readFile(find(onServer.path(), "hex1.png"), 1 << 20),
            *readFile(find(folder_.path(), "hex1.png"), 1 << 20));
}

TEST_F(Publishing, WhoHearsOfItCanStillChangeThePages) {
  // Listeners stay as long as the tests run.
  static std::function<void()> change;
  // The listener outlives this test and must not hold on to anything of it, hence the static
  // function. It is emptied before it is called, so it acts once and does nothing for later
  // exports.
  onOccasion([](const Announcement& told) {
    if (told.occasion == Occasion::exporting && change) std::exchange(change, {})();
    return true;
  });
  draw(square(0, 0));
  web::WebExport choice = web::exportOf(drawing());
  choice.folder = folder_.path();
  // Runs while the export is being announced, after choice was taken. The new text can reach the
  // page only if the drawing is read after the listeners have had their turn.
  change = [this] {
    const WNodeHandle text = createFramedText(drawing(), square(0, 30, 60));
    ASSERT_TRUE(setWords(text, "Issue 7"));
    ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  };
  web::publish(drawing(), choice);
  FinishLastingTasks();
  EXPECT_THAT(content(choice.all.pages.front().fileName), HasSubstr("Issue 7"));
}

TEST_F(Publishing, RolloversChangeUnderThePointer) {
  draw(square(0, 0));
  // Turns the selected square into a rollover, which is then the selected object and gets the
  // address.
  ASSERT_TRUE(LogROCreate(drawing()));
  const WNodeHandle rollover = drawing().TreeMgr()->FirstSelected();
  ASSERT_TRUE(LogUrlUpdate({drawing(), {rollover}},
                           Each<URLINFO>::alike({.address = "https://example.org"})));
  // Emptied, the state under the pointer looks different from the normal one, so there is
  // something to change to.
  ASSERT_TRUE(LogROClear(drawing(), document::MouseState::over));
  web::Publication publication = web::publicationOf(drawing());
  for (const auto layout : {web::Layout::table, web::Layout::styles}) {
    publication.settings.layout = layout;
    const std::string page = publish(publication);
    EXPECT_THAT(page, HasSubstr("<A HREF=\"https://example.org\"><IMG"));
    // The handler takes the address of the other picture from a data attribute of the same image.
    // Without scripts, as checked at the end, no handler is written.
    EXPECT_THAT(page, HasSubstr("ONMOUSEOVER=\"this.src=this.dataset.over\""));
  }
  publication.settings.hasScripts = false;
  EXPECT_THAT(publish(publication), Not(HasSubstr("ONMOUSE")));
}

TEST_F(Publishing, ARolloverLeadsWhereItsPartsDo) {
  const WNodeHandle picture = draw(square(0, 0)), words = draw(square(20, 0));
  // Just one part of the later group has an address; neither the group nor the rollover is given
  // one. The picture of the whole rollover has to lead there.
  ASSERT_TRUE(
      LogUrlUpdate({drawing(), {words}}, Each<URLINFO>::alike({.address = "https://example.org"})));
  const auto group = LogGroup({drawing(), {picture, words}});
  ASSERT_TRUE(group);
  ASSERT_TRUE(LogROCreate({drawing(), {*group}}));
  EXPECT_THAT(publish(web::publicationOf(drawing())),
              HasSubstr("<A HREF=\"https://example.org\"><IMG"));
}

TEST_F(Publishing, LinksLeadToThePartsOfARollover) {
  const WNodeHandle part = draw(square(0, 0));
  // The name is given before the part goes into the rollover. Publishing has to look inside the
  // rollover to find it.
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {part}}, "Valve"));
  ASSERT_TRUE(LogROCreate({drawing(), {part}}));
  web::Publication publication = web::publicationOf(drawing());
  for (const auto layout : {web::Layout::table, web::Layout::styles}) {
    publication.settings.layout = layout;
    EXPECT_THAT(publish(publication), HasSubstr("<A NAME=\"Valve\""));
  }
}

TEST_F(Publishing, APartThatFliesLeadsAndIsFoundInEveryFrame) {
  const WNodeHandle part = draw(square(0, 0));
  ASSERT_TRUE(LogKeyFrameInsert({drawing(), {part}}, 9));
  ASSERT_TRUE(
      LogUrlUpdate({drawing(), {part}}, Each<URLINFO>::alike({.address = "https://example.org"})));
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {part}}, "Valve"));
  // Frame 9 has the inserted key frame, while 5 lies on the way there, where the part is seen at a
  // place in between. The publication is taken within the loop because it shows the active frame.
  for (const int frame : {1, 5, 9}) {
    drawing().SetActiveFrame(frame);
    const std::string page = publish(web::publicationOf(drawing()));
    EXPECT_THAT(page, HasSubstr("HREF=\"https://example.org\"")) << frame;
    EXPECT_THAT(page, HasSubstr("<A NAME=\"Valve\"")) << frame;
  }
}

// On web pages and in documents, of which the reader sees what lies below that.
TEST_F(Publishing, LinksLeadToTheTopOfABody) {
  struct Places : foreign::Survey {
    // Called for the named places while the drawing is fed to a filter; keeps the upper edge of
    // the one looked for.
    void place(const Rect& room, const std::string& name) override {
      if (name == "Valve") top = room.top;
    }
    std::int32_t top = 0;
  };
  const WNodeHandle foot = draw(square(0, 0));
  ASSERT_TRUE(LogAnchorNameUpdate({drawing(), {foot}}, "Valve"));
  // The body rises 30 mm above the square that carries the name.
  const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                .point = {0, 30 * mm}};
  ASSERT_TRUE(LogExtrude({drawing(), {foot}}, Each<effects::Extrusion>::alike(body)));
  const web::Publication publication = web::publicationOf(drawing());
  const document::Node& page = *version().pages().front();
  const web::PagePixels pixels = web::pixelsOf(publication, page);
  const auto anchors = web::objectsOn(publication, page, pixels.toPixels, pixels.size).anchors;
  // The upper edge of the body as it is seen, not that of the square from which it is drawn.
  const double top = square(0, 0).top + 30 * mm;
  ASSERT_EQ(anchors.size(), 1u);
  // For the web page the place is compared in pixels, with two to spare for rounding.
  EXPECT_NEAR(anchors[0].top, pixels.toPixels.map(RealPoint{0, top}).y, 2);
  Places places;
  // Documents get their places by another way than web pages, through the feed for filters, so the
  // same edge is checked there again, within 1 mm.
  ASSERT_TRUE(filters::feed(publication.seen, places, {}));
  EXPECT_NEAR(places.top, top, mm);
}

TEST_F(Publishing, WhatLiesInFrontOfARolloverCanBeClicked) {
  const auto drawLinked = [this](const std::string& address) {
    ASSERT_TRUE(LogUrlUpdate({drawing(), {draw(square(10, 10))}},
                             Each<URLINFO>::alike({.address = address})));
  };
  // The order of drawing is the order of stacking: a linked square, the rollover that covers it,
  // and another linked square in front.
  drawLinked("https://example.org/behind");
  draw(square(0, 0, 30));
  ASSERT_TRUE(LogROCreate(drawing()));
  drawLinked("https://example.org/front");
  web::Publication publication = web::publicationOf(drawing());
  for (const auto layout : {web::Layout::table, web::Layout::styles}) {
    publication.settings.layout = layout;
    const std::string page = publish(publication);
    // This attribute occurs in the image of the rollover, so the text from here to the next
    // bracket belongs to that tag. The map has to be there, as the image would otherwise catch the
    // clicks meant for the square in front.
    const std::size_t rollover = page.find("DATA-NORMAL");
    EXPECT_THAT(page.substr(rollover, page.find('>', rollover) - rollover), HasSubstr("USEMAP"));
    EXPECT_THAT(page, HasSubstr("HREF=\"https://example.org/front\""));
  }
}

TEST_F(Publishing, ARolloverHasOneFormatAndPagesShineThroughGifs) {
  draw(square(0, 0));
  ASSERT_TRUE(LogROCreate(drawing()));
  draw(square(60, 0));
  web::Publication publication = web::publicationOf(drawing());
  // Gives the report of the first page, with its pictures and files, and leaves out finish(), as
  // no file is read here.
  const auto written = [&] {
    auto output = web::OutputFolder::open(folder_.path());
    Progress progress;
    return web::writePages(publication, *output, progress)->front();
  };
  const web::PageReport usual = written();
  // The page's own picture, and the rollover with its three.
  ASSERT_EQ(usual.pictures.size(), 2u);
  // The page itself is the fifth file: 1 page + 1 picture + 3 states of the rollover.
  EXPECT_EQ(usual.files.size(), 5u);
  // The last picture in the report is the rollover. A format chosen for it holds for its three
  // states, while the picture of the page stays a PNG.
  publication.ownPictures[usual.pictures.back().id].choice = {.format = web::PictureFormat::gif};
  const auto count = [](const web::PageReport& report, const char* ending) {
    return std::ranges::count_if(report.files,
                                 [&](const auto& file) { return file.name.ends_with(ending); });
  };
  EXPECT_EQ(count(written(), ".gif"), 3);
  EXPECT_EQ(count(written(), ".png"), 1);
  EXPECT_FALSE(written().pictures.front().image->alpha());
  publication.settings.pictures.format = web::PictureFormat::gif;
  // As a GIF the picture of the page has transparent places, through which the background shows;
  // as a PNG above it had none.
  EXPECT_TRUE(written().pictures.front().image->alpha());
}

TEST_F(Publishing, ButtonsThatTouchAllChangeAndAGroupLeadsWhereItSays) {
  // The three buttons stand at 0, 10 and 20 mm and touch, so rounding to whole pixels could make
  // neighbours overlap and cost one of them its cell.
  for (const int left : {0, 10, 20}) {
    draw(square(left, 0));
    ASSERT_TRUE(LogROCreate(drawing()));
  }
  const auto published = [&](web::Layout layout) {
    web::Publication publication = web::publicationOf(drawing());
    publication.settings.layout = layout;
    return publish(publication);
  };
  const auto count = [](const std::string& text, std::string_view part) {
    int found = 0;
    for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1))
      ++found;
    return found;
  };
  for (const auto layout : {web::Layout::table, web::Layout::styles})
    EXPECT_EQ(count(published(layout), "ONMOUSEOVER"), 3);
  document::Nodes buttons;
  // The rollovers are the only objects on the layer so far, so its children are the three buttons.
  version().forEachChild(node(activeLayer()), [&](const document::Node& button) {
    buttons.push_back(drawing().handle(button));
  });
  const auto group = LogGroup({drawing(), buttons});
  ASSERT_TRUE(group);
  ASSERT_TRUE(LogUrlUpdate({drawing(), {*group}},
                           Each<URLINFO>::alike({.address = "https://example.org"})));
  EXPECT_EQ(count(published(web::Layout::table), "<A HREF=\"https://example.org\"><IMG"), 3);
  // No more pictures than buttons: the group adds a link to each of them but nothing that is seen.
  EXPECT_EQ(count(published(web::Layout::table), "<IMG"), 3);

  // Two that share a corner: what has no room in its cell is seen beside it.
  for (const int left : {0, 30}) {
    // The two squares cover 0 to 32 by -90 to -58 mm and 30 to 62 by -60 to -28 mm, so they
    // overlap by 2 mm at one corner.
    draw(square(left, -90 + left, 32));
    ASSERT_TRUE(LogROCreate(drawing()));
  }
  // The three buttons from before and these two. There are more images than that, since a part
  // without room in its own cell gets a further one.
  EXPECT_EQ(count(published(web::Layout::table), "ONMOUSEOVER"), 5);
  EXPECT_GT(count(published(web::Layout::table), "<IMG"), 5);
}

TEST_F(Publishing, WordsWithoutAFrameStayText) {
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    const document::NodeId text = document::addText(
        draft, text::Story::of("Name of the part"), {}, Matrix::translation(20 * mm, 20 * mm),
        document::Spot::frontOf(version().data().activeLayer));
    draft.change(text, [](document::Node& node) {
      // The text gets its fill by hand, as it is added to the draft directly and not through the
      // commands that users call.
      node.fill = std::make_shared<const fills::Fill>(colour::Colour::black());
    });
    return Result();
  }));
  for (const auto layout : {web::Layout::table, web::Layout::styles}) {
    web::Publication publication = web::publicationOf(drawing());
    publication.settings.layout = layout;
    const std::string page = publish(publication);
    EXPECT_THAT(page, HasSubstr(">Name of the part"));
    EXPECT_THAT(page, Not(HasSubstr("<IMG")));
    EXPECT_EQ(textsInPictures(publication), 0u);
  }
  // The room that a text may take reaches beyond its lines.
  const WNodeHandle below = createFramedText(drawing(), {0, 18 * mm, 60 * mm, 0});
  // The frame ends at 18 mm, just below the text that stands at 20. If the rooms of the two were
  // compared instead of their lines, they would count as overlapping and the text would become a
  // picture.
  ASSERT_TRUE(setWords(below, "Bolts"));
  ASSERT_TRUE(LogObjectCreate({drawing(), {below}}));
  EXPECT_THAT(publish(web::publicationOf(drawing())), HasSubstr(">Name of the part"));
}

TEST_F(Publishing, WordsStayTextOnAPanelAndLeaveTheClickToAButton) {
  const WNodeHandle panel = draw(square(0, 0, 60));
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    draft.change(panel.GetStaticID(), [](document::Node& node) {
      // One flat colour, which a table cell can show behind its words.
      node.fill = std::make_shared<fills::Fill>(colour::Colour::rgb(200, 220, 180));
    });
    return Result();
  }));
  const WNodeHandle text = createFramedText(drawing(), square(10, 10, 40));
  ASSERT_TRUE(setWords(text, "Order"));
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  // The text goes to a layer for the web, in front of the panel that stays on its own layer.
  ASSERT_TRUE(LogLayerCreateHtml(drawing(), "Web", {}));
  ASSERT_TRUE(LogMoveOnHtml({drawing(), {text}}));
  const auto published = [&](web::Layout layout) {
    web::Publication publication = web::publicationOf(drawing());
    publication.settings.layout = layout;
    const std::string page = publish(publication);
    // The list of problems has to agree with the page: one text is reported when its words are
    // missing from the markup, and none when they are there.
    EXPECT_EQ(textsInPictures(publication), page.find(">Order") == std::string::npos ? 1u : 0u);
    return page;
  };
  EXPECT_THAT(published(web::Layout::table), HasSubstr(">Order"));
  EXPECT_THAT(published(web::Layout::styles), Not(HasSubstr("pointer-events")));
  ASSERT_TRUE(
      LogUrlUpdate({drawing(), {panel}}, Each<URLINFO>::alike({.address = "https://example.org"})));
  // A cell cannot show words and let a click through to the panel's link, so the table turns them
  // into a picture. With styles the words stay and pass the click on.
  EXPECT_THAT(published(web::Layout::table), Not(HasSubstr(">Order")));
  EXPECT_THAT(published(web::Layout::styles), HasSubstr("pointer-events: none"));
  ASSERT_TRUE(LogUrlUpdate({drawing(), {text}},
                           Each<URLINFO>::alike({.address = "https://example.org/order"})));
  // With an address of its own the text has to take the clicks itself.
  EXPECT_THAT(published(web::Layout::styles), Not(HasSubstr("pointer-events")));
}

TEST_F(Publishing, TextThatBrowsersCannotShowBecomesAPicture) {
  const WNodeHandle text = createFramedText(drawing(), square(0, 0, 60));
  ASSERT_TRUE(setWords(text, "Manual"));
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  const auto isText = [&] {
    web::Publication publication = web::publicationOf(drawing());
    publication.settings.layout = web::Layout::styles;
    return publish(publication).find(">Manual") != std::string::npos;
  };
  // First without any obstacle, and then in a group, which alone must not make a difference.
  EXPECT_TRUE(isText());
  const auto group = LogGroup({drawing(), {text, draw(square(100, 0))}});
  ASSERT_TRUE(group);
  EXPECT_TRUE(isText());
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    draft.changeDetails(group->GetStaticID(), [](document::Details& details) {
      details.transparency =
          std::make_shared<const fills::Transparency>(fills::Transparency{.start = 50});
    });
    return Result();
  }));
  // The text is unchanged; the transparency of the group around it is enough to make it a picture.
  EXPECT_FALSE(isText()) << "with its group";
  // The case that follows is about a moved letter and needs a text outside the transparent group.
  ASSERT_TRUE(program.command(undo));
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    const auto story = draft.find(text.GetStaticID())->details->story;
    setStory(draft, text.GetStaticID(),
             story
                 ->reformat({0, 1},
                            [](text::CharacterFormat& letters) { letters.verticalShift = 200'000; })
                 .story);
    return Result();
  }));
  EXPECT_FALSE(isText()) << "with a letter that was moved";
}

TEST_F(Publishing, ATextLeadsWhereItsObjectDoes) {
  const WNodeHandle text = createFramedText(drawing(), square(0, 0, 60));
  ASSERT_TRUE(setWords(text, "Manual"));
  ASSERT_TRUE(LogObjectCreate({drawing(), {text}}));
  // This address is a file beside the page and is written as it stands.
  ASSERT_TRUE(LogUrlUpdate({drawing(), {text}}, Each<URLINFO>::alike({.address = "manual.pdf"})));
  web::Publication publication = web::publicationOf(drawing());
  publication.settings.layout = web::Layout::styles;
  EXPECT_THAT(publish(publication), HasSubstr("<A HREF=\"manual.pdf\""));

  // Its letters lead elsewhere, in the window that is told for all of them.
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    // The first three letters get a link of their own, which goes before that of the object.
    const auto change = [](text::CharacterFormat& letters) { letters.link = "part7.htm"; };
    setStory(draft, text.GetStaticID(), node(text).details->story->reformat({0, 3}, change).story);
    return Result();
  }));
  // The window is set for the object but has to hold for the link of the letters as well, so the
  // pattern wants both attributes in one tag.
  ASSERT_TRUE(LogTargetFrameUpdate({drawing(), {text}}, {.frame = "_blank", .comment = "More"}));
  for (const auto layout : {web::Layout::styles, web::Layout::picture}) {
    publication = web::publicationOf(drawing());
    publication.settings.layout = layout;
    EXPECT_THAT(publish(publication),
                testing::ContainsRegex("HREF=\"part7.htm\"[^>]* TARGET=\"_blank\""));
  }
  // The last layout of the loop was the picture. There the area over the three letters is
  // described by those letters and not by the whole word.
  EXPECT_THAT(publish(publication), HasSubstr("ALT=\"Man\"")) << "for those who hear the page";
}

TEST_F(Publishing, AddressesWithoutASchemeLeadToServersOrToFilesBesideThePage) {
  // Something that looks like a host gets a scheme, and ftp at its beginning decides which one.
  // What has a scheme already, a path, or the name of a document stays as it is. The first case
  // and manual.pdf are built alike, a word, a dot and an ending, and still have to be told apart.
  const std::pair<const char*, const char*> cases[] = {
      {"example.org", "http://example.org"},
      {"example.org/a?b", "http://example.org/a?b"},
      {"localhost:8080/form", "http://localhost:8080/form"},
      {"ftp.example.org", "ftp://ftp.example.org"},
      {"https://example.org", "https://example.org"},
      {"mailto:a@example.org", "mailto:a@example.org"},
      {"manual.pdf", "manual.pdf"},
      {"../index.html#top", "../index.html#top"},
      {"/shop/part7", "/shop/part7"},
      {"cgi-bin/send", "cgi-bin/send"}};
  for (const auto& [typed, expected] : cases) EXPECT_EQ(document::addressBeside(typed), expected);
}

TEST_F(Publishing, FieldsOnAPanelStayFieldsAndSendWhereTheFormSays) {
  // The panel covers the place of the button at 20 by 40 mm. The button must not become part of
  // the panel's picture, where nothing could be pressed.
  draw(square(0, 0, 80));
  drawing().TreeMgr()->ClearSel();
  ASSERT_TRUE(web::placeFormField(drawing(), web::newFormField(web::FormKind::submitButton),
                                  {20 * mm, 40 * mm}));
  const WNodeHandle page = drawing().handle(version().data().activePage);
  // Only the address is given. It gets its scheme as links do, and the method is POST unless
  // something else is chosen.
  ASSERT_TRUE(web::setFormTarget(drawing(), page, {.action = "localhost:8080/order"}));
  const std::string written = publish(web::publicationOf(drawing()));
  EXPECT_THAT(written, HasSubstr("<FORM ACTION=\"http://localhost:8080/order\" METHOD=\"POST\""));
  EXPECT_THAT(written, HasSubstr("TYPE=\"submit\""));
}

TEST_F(Publishing, PicturesHaveTheirOwnNamesAlsoInAFolderThatOthersUse) {
  draw(square(0, 0));
  draw(square(60, 0));
  web::Publication publication = web::publicationOf(drawing());
  // The pages share one folder for their pictures, so the names of one page can meet those of
  // another.
  publication.settings.hasFolderForEachPage = false;
  publication.settings.pictureFolder = "images";
  const document::NodeId page = publication.pages.front().page;
  // By their places, whatever else the page gets.
  const auto idAt = [&](int left) {
    const web::PagePixels pixels = web::pixelsOf(publication, node(drawing().handle(page)));
    auto output = web::OutputFolder::open(folder_.path());
    Progress progress;
    const auto reports = web::writePages(publication, *output, progress);
    for (const auto& picture : reports->front().pictures) {
      if (std::get<1>(picture.id) <= pixels.toPixels.map(Point{left * mm + 5 * mm, 0}).x &&
          std::get<3>(picture.id) >= pixels.toPixels.map(Point{left * mm + 5 * mm, 0}).x)
        return picture.id;
    }
    return web::PictureId();
  };
  publication.ownPictures[idAt(0)].name = "left";
  // This is also the kind of name that pictures get by themselves. Given on purpose it has to stay
  // exactly like that.
  publication.ownPictures[idAt(60)].name = "hex1";
  const std::string first = publish(publication);
  EXPECT_THAT(first, HasSubstr("images/left.png"));
  EXPECT_THAT(first, HasSubstr("images/hex1.png"));
  // The files from the first time are recognised as the page's own and are replaced, so no numbers
  // are added to their names.
  EXPECT_EQ(publish(publication), first) << "the same names again";
  // With other content the file no longer counts as this page's own. It has to be left alone, and
  // the picture moves on to the next free name.
  ASSERT_TRUE(replaceFile(folder_.path() / "images/left.png", "of another page"));
  const std::string second = publish(publication);
  EXPECT_THAT(second, HasSubstr("images/left-2.png"));
  EXPECT_THAT(second, HasSubstr("images/hex1.png"));
  EXPECT_EQ(content("images/left.png"), "of another page");
  // That of the paper, too, to which no element leads.
  ASSERT_TRUE(usePictureAsPaper(page));
  // Renews only what is seen of the drawing; the chosen names and the settings of the publication
  // stay.
  publication.seen = web::publicationOf(drawing()).seen;
  const std::string third = publish(publication);
  EXPECT_THAT(third, HasSubstr("background: url"));
  EXPECT_EQ(publish(publication), third);
}

TEST_F(Publishing, PagesShowWhatReachesOverTheirEdge) {
  const auto widthOf = [this] {
    return web::pixelsOf(web::publicationOf(drawing()), *version().pages().front()).size.width;
  };
  const int paper = widthOf();
  const Rect area = version().pages().front()->details->page->area();
  // Reaches one inch over the right edge, which is 96 pixels more for the page.
  draw({area.right - 10 * mm, 10 * mm, area.right + unitsPerInch, 0});
  EXPECT_NEAR(widthOf(), paper + 96, 2);
  // Lies 500 mm away from the paper and does not touch it, so the page must not grow to include
  // it.
  draw({area.right + 500 * mm, 10 * mm, area.right + 600 * mm, 0});
  EXPECT_NEAR(widthOf(), paper + 96, 2) << "it lies beside the paper";

  // In a book it is seen on the next page.
  ASSERT_TRUE(LogPageCreate(drawing(), {}));
  EXPECT_TRUE(drawing().GetDocPrefs()->SetFacingPages(true));
  // The first page is now a left one and the second lies to its right. What reaches over the edge
  // between them falls on the second page, and the first has the width of its paper again.
  EXPECT_TRUE(drawing().GetDocPrefs()->SetLeftPageFirst(true));
  EXPECT_EQ(widthOf(), paper);
  const web::Publication publication = web::publicationOf(drawing());
  publish(publication);
  // Nothing was drawn on the second page, so an image there can only show the part that reaches
  // over from the first.
  EXPECT_THAT(content(publication.pages.back().fileName), HasSubstr("<IMG"));
}

TEST_F(Publishing, PhotographsBecomeSmallerFilesThanDrawings) {
  raster::Picture photograph{200, 200, std::vector<std::uint32_t>(200 * 200)};
  // A fixed start gives the same noise in every run.
  std::uint32_t noise = 1;
  for (std::uint32_t& pixel : photograph.pixels) {
    noise = noise * 1664525 + 1013904223;
    // The upper four bits give 0 to 15, added alike to the three colours, so the pixels are opaque
    // greys from 80 to 8F. The first step gives 1 * 1664525 + 1013904223 = 1015568748, whose upper
    // bits are 3: FF838383.
    pixel = 0xFF808080 + (noise >> 28) * 0x010101;
  }
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    auto details = std::make_shared<document::Details>();
    details->image = *raster::imageOf(photograph);
    details->imageBox = {0, 40 * mm, 40 * mm, 0};
    document::Node node;
    node.pathType = document::PathType::bitmap;
    node.path = std::make_shared<geometry::Path>(geometry::rectangle(details->imageBox));
    node.details = std::move(details);
    draft.add(std::move(node), document::Spot::frontOf(version().data().activeLayer));
    return Result();
  }));
  draw(square(60, 0));
  web::Publication publication = web::publicationOf(drawing());
  const std::string page = publish(publication);
  EXPECT_THAT(page, HasSubstr(".jpg"));
  EXPECT_THAT(page, HasSubstr(".png"));
  // Without a format of their own photographs get that of the other pictures.
  publication.settings.photographs.reset();
  EXPECT_THAT(publish(publication), Not(HasSubstr(".jpg")));
  // With something drawn on it, too, unless the paper is seen beside that.
  const WNodeHandle mark = draw(square(35, 5));
  EXPECT_THAT(publish(web::publicationOf(drawing())), HasSubstr(".jpg"));
  // The empty part now has to let the image of the paper through. JPEG knows no transparency, so
  // another format is needed.
  ASSERT_TRUE(usePictureAsPaper(version().data().activePage));
  EXPECT_THAT(publish(web::publicationOf(drawing())), Not(HasSubstr(".jpg")));
  ASSERT_TRUE(LogObjectDelete({drawing(), {mark}}));

  // On a button it leaves the click to that.
  const WNodeHandle button = draw(square(-5, -5, 50));
  ASSERT_TRUE(LogArrangeToBack({drawing(), {button}}));
  ASSERT_TRUE(LogUrlUpdate({drawing(), {button}},
                           Each<URLINFO>::alike({.address = "https://example.org"})));
  publication = web::publicationOf(drawing());
  // The table solves this with a map on the image; with styles the image lets the pointer through
  // to what lies behind.
  EXPECT_THAT(publish(publication), HasSubstr(" USEMAP="));
  publication.settings.layout = web::Layout::styles;
  EXPECT_THAT(publish(publication), HasSubstr("pointer-events: none\"><IMG"));
}

TEST_F(Publishing, FilesOfOneNameKeepApart) {
  auto output = web::OutputFolder::open(folder_.path());
  // This file was there before the export and is not its own, so its name is taken.
  ASSERT_TRUE(replaceFile(folder_.path() / "photo.png", "the user's"));
  // The first free name after the user's file is number 2. A picture of the same name from another
  // folder gets 3, and the first source asked for again gets the name it already has.
  EXPECT_EQ(*output->addCopy("", "/a/photo.png", "a"), "photo-2.png");
  EXPECT_EQ(*output->addCopy("", "/b/photo.png", "b"), "photo-3.png");
  EXPECT_EQ(*output->addCopy("", "/a/photo.png", "a"), "photo-2.png");
  ASSERT_TRUE(output->finish());
  EXPECT_EQ(content("photo.png"), "the user's");
  // The next time it has its place already.
  auto again = web::OutputFolder::open(folder_.path());
  // The source now has the name and the content of the file that is in the folder already. It
  // keeps that name instead of getting another number.
  EXPECT_EQ(*again->addCopy("", "/b/photo-3.png", "b"), "photo-3.png");
}

TEST_F(Publishing, AManualLeadsWhereItLedWhateverBecomesOfItsPages) {
  const std::vector<std::string> titles{"Overview", "Parts", "Order", "Assembly"};
  // With the page that every drawing begins with, three more make the four titles.
  ASSERT_TRUE(LogPageCreate(drawing(), {.count = 3}));
  // Looks the page up by its place, counted from 0, in the present version. After moving or
  // deleting pages the same place can mean another page.
  const auto pageAt = [this](std::size_t place) {
    return drawing().handle(*version().pages()[place]);
  };
  for (std::size_t page = 0; page < titles.size(); ++page) {
    ASSERT_TRUE(setWebPage(drawing(), pageAt(page), {.title = titles[page]}));
    ASSERT_TRUE(LogPageCleanupDesktop(drawing(), pageAt(page)));
    // A menu of buttons that touch.
    for (std::size_t to = 0; to < titles.size(); ++to) {
      // Each button is 12 mm high and begins where the one before ends: 100 to 88 mm, then 88 to
      // 76, and so on.
      draw({-80 * mm, (100 - 12 * int(to)) * mm, -40 * mm, (88 - 12 * int(to)) * mm});
      ASSERT_TRUE(LogROCreate(drawing()));
      const WNodeHandle button = drawing().TreeMgr()->FirstSelected();
      ASSERT_TRUE(
          LogUrlUpdate({drawing(), {button}},
                       Each<URLINFO>::alike({.address = document::pageAddress(int(to) + 1)})));
      ASSERT_TRUE(LogUrlAltName({drawing(), {button}}, titles[to]));
    }
  }
  ASSERT_TRUE(LogPageCleanupDesktop(drawing(), pageAt(2)));
  ASSERT_TRUE(web::placeFormField(drawing(), web::newFormField(web::FormKind::submitButton),
                                  {20 * mm, 40 * mm}));
  ASSERT_TRUE(web::setFormTarget(drawing(), pageAt(2), {.action = "cgi-bin/order"}));

  // Three come in between, and one of them changes places with a page; then they go.
  const auto added = LogPageCreate(drawing(), {.count = 3, .page = 1});
  ASSERT_TRUE(added);
  ASSERT_TRUE(LogPageMove(drawing(), added->back(), pageAt(0), true));
  ASSERT_TRUE(LogPageMove(drawing(), pageAt(6), added->front(), true));
  for (const WNodeHandle& page : *added) {
    const auto pages = version().pages();
    // The place is searched for again before each deletion, because the moves and the deletions
    // shift the numbers. Places count from 0 and page numbers from 1.
    const auto place = std::ranges::find(pages, page.GetStaticID(), &document::Node::id);
    ASSERT_TRUE(LogPageDelete(drawing(), int(place - pages.begin()) + 1));
  }

  const web::Publication publication = web::publicationOf(drawing());
  // The added pages are gone, and the four with titles are left.
  ASSERT_EQ(publication.pages.size(), titles.size());
  publish(publication);
  for (const web::PageToPublish& page : publication.pages) {
    const std::string written = content(page.fileName);
    // Every page is checked against every page, 4 * 4 links in total. The ALT text says which
    // button it is and the address which file it opens, so a link that stuck to a number instead
    // of its page is found.
    for (const web::PageToPublish& to : publication.pages) {
      EXPECT_THAT(written, testing::ContainsRegex("HREF=\"" + encodedPath(to.fileName) +
                                                  "\"[^>]*><IMG[^>]*ALT=\"" + to.title + '"'))
          << page.title;
    }
    // The form belongs to one page and has to be there, and on no other page, after all the
    // moving.
    EXPECT_EQ(written.find("<FORM ACTION=\"cgi-bin/order\"") != std::string::npos,
              page.title == "Order");
  }
}

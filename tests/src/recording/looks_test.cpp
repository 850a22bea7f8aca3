// Fills, outlines and pictures of objects that were turned, stretched, grouped or linked: the macro
// gives them the same look.

#include <fstream>

#include "base/Files.h"
#include "document/ChosenLetters.h"
#include "document/PictureLinks.h"
#include "document/TUSR.h"
#include "document/operations/Arranging.h"
#include "document/operations/BitmapMaking.h"
#include "document/operations/Bitmaps.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "effects/contour/Contour.h"
#include "effects/extrusion/Extrusion.h"
#include "effects/lens/Lens.h"
#include "effects/shadow/Shadow.h"
#include "geometry/Shapes.h"
#include "harness/Unlogged.h"
#include "module/automation/FillSource.h"
#include "module/finding/FoundObjects.h"
#include "module/finding/Replacement.h"
#include "module/frame/TileSources.h"
#include "src/recording/Comparison.h"
#include "src/recording/Recording.h"
#include "src/states/Hand.h"
#include "text/AlikeLetters.h"

namespace {

class RecordedLooks : public Recording {
 protected:
  WNodeHandle write(const std::string& words) {
    const WNodeHandle text = createArtisticText(drawing(), {0, 60 * mm}, words);
    EXPECT_TRUE(LogObjectCreate({drawing(), {text}}));
    return text;
  }
  document::Subject only(const WNodeHandle& object) { return {drawing(), {object}}; }

  /// The macro is run on the drawing as it was. Answers its text.
  std::string repeat() {
    std::string text;
    for (const std::string& line : recorded()) text += line + "\n";
    EXPECT_EQ(replay(), "") << text;
    return text;
  }
};

/// From black to white, along its angle or an arrow.
fills::Fill fountain(bool hasArrow) {
  fills::Fill fill = fills::defaultFill(fills::FillKind::fountain);
  auto& content = *fill.as<fills::Fountain>();
  content.angle = 20 * angleUnitsPerDegree;
  if (hasArrow) content.span = fills::FountainSpan{{0.1, 0.2}, {0.7, 0.9}};
  return fill;
}

}  // namespace

TEST_F(RecordedLooks, FountainsRunAsOnTheObjectsThatTheUserHasFilled) {
  const document::Nodes objects{draw(square(0, 0)), draw(square(20, 0, 15)), draw(square(40, 0)),
                                write("Plate")};
  ASSERT_TRUE(LogDistortRotate(only(objects[1]), 90 * angleUnitsPerDegree, at(0, 0)));
  ASSERT_TRUE(LogDistortStretch(only(objects[2]), 1, -1));
  ASSERT_TRUE(LogDistortRotate(only(objects[3]), 70 * angleUnitsPerDegree, at(0, 0)));
  select({objects[0], objects[1]});
  const auto group = LogGroup(drawing());
  ASSERT_TRUE(group);
  for (const bool hasArrow : {false, true}) {
    const auto spans = [&] {
      std::vector<RealPoint> ends;
      const auto add = [&](const fills::Fill& fill, const fills::Frame& frame) {
        const fills::FountainSpan arrow = fills::arrowOf(*fill.as<fills::Fountain>(), frame);
        ends.insert(ends.end(), {arrow.start, arrow.end});
      };
      for (const WNodeHandle& each : objects)
        add(*node(each).fill, frameOfFill(node(each)));
      for (const WNodeHandle& each : {*group, objects[2], objects[3]})
        add(*node(each).details->transparency->levels, {version().box(node(each)), {}});
      return ends;
    };
    record();
    select({*group, objects[2], objects[3]});
    ASSERT_TRUE(LogLook(drawing(), fills::alike(fountain(hasArrow))));
    fills::Transparency clear;
    clear.levels = std::make_shared<fills::Fill>(fountain(hasArrow));
    for (const WNodeHandle& each : selected())
      ASSERT_TRUE(LogTransparency(only(each), Each<fills::Transparency>::alike(clear)));
    const std::vector<RealPoint> wanted = spans();
    const std::string macro = repeat();
    const std::vector<RealPoint> now = spans();
    for (std::size_t i = 0; i < wanted.size(); ++i)
      EXPECT_LT(length(now[i] - wanted[i]), 50) << i / 2 << "\n" << macro;
  }
}

TEST_F(RecordedLooks, LinesThatScaleWithTheirObjectsAreAsWideAsTheUsers) {
  const document::Nodes squares{draw(square(0, 0)), draw(square(20, 0)), draw(square(60, 0))};
  select(squares);
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Outline(mm / 2))));
  ASSERT_TRUE(LogDistortStretch(only(squares[1]), 3, 3));
  ASSERT_TRUE(LogDistortStretch(only(squares[2]), 2, 2));
  record();
  fills::Outline scaling;
  scaling.scalesWithObject = true;
  ASSERT_TRUE(LogLook(drawing(), fills::alike(scaling, WOutlineFlags::scaleWithObject)));
  select({squares[0], squares[1]});
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Outline(mm), WOutlineFlags::width)));
  select({squares[2]});
  ASSERT_TRUE(LogPen(drawing(), 3));
  finding::OutlineReplacement pens;
  pens.from.width = {{{mm, true}}};
  pens.to.width = {{{4 * mm, true}}};
  const document::Version before = drawing().latest();
  const auto found = finding::GatherFoundObjects(before, finding::changes(pens, before));
  ASSERT_EQ(found.objects.size(), 2u);
  ASSERT_TRUE(ApplyReplacement(drawing(), pens, found.objects));
  const document::Version wanted = drawing().latest();
  const std::string macro = repeat();
  EXPECT_EQ(difference(wanted, version()), "") << macro;
}

TEST_F(RecordedLooks, BodiesContoursAndShadowsGetTheColoursThatWereReplaced) {
  using colour::Colour;
  const Colour red = Colour::rgb(200, 0, 0);
  const WNodeHandle object = draw(square(0, 0));
  ASSERT_TRUE(LogExtrude(only(object),
                         Each<effects::Extrusion>::alike(
                             {.shading = effects::Extrusion::Shading::solid, .colour = red})));
  ASSERT_TRUE(LogContour(only(object), Each<effects::Contour>::alike({.fillColour = red})));
  ASSERT_TRUE(LogDropShadowSet(only(object), Each<effects::Shadow>::alike({.colour = red})));
  record();
  ASSERT_TRUE(ApplyReplacement(drawing(), finding::ModelReplacement{.to = colour::Model::cmyk},
                               {object.GetStaticID()}));
  const document::Version wanted = drawing().latest();
  const std::string macro = repeat();
  EXPECT_EQ(difference(wanted, version()), "") << macro;
}

TEST_F(RecordedLooks, LettersOfAnEnlargedTextAreAsLargeAsTheUsers) {
  const WNodeHandle text = write("Plate M8");
  select({text});
  ASSERT_TRUE(LogDistortStretch(only(text), 3, 3));
  record();
  ASSERT_TRUE(program.command(cmd::nextLargerFontSize));
  const document::Version wanted = drawing().latest();
  const std::string macro = repeat();
  EXPECT_EQ(difference(wanted, version()), "") << macro;
}

TEST_F(RecordedLooks, PatternsComeFromTheirFiles) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  const std::string file = folder.path() / "tile.svg";
  std::ofstream(file) << "<svg xmlns='http://www.w3.org/2000/svg' width='90' height='90'>"
                         "<rect width='50' height='50'/></svg>";
  panels::TileSource source = *tileOfFile(file);
  source.name = file;
  const document::Nodes squares{draw(square(0, 0)), draw(square(30, 0))};
  record();
  for (const auto& [object, kind] : {std::pair(squares[0], panels::TileKind::drawing),
                                     std::pair(squares[1], panels::TileKind::picture)}) {
    fills::Fill fill = *panels::patternOf(source, {}, kind);
    fill.tiling()->shift = 20;
    ASSERT_TRUE(LogLook(only(object), fills::alike(fill)));
  }
  const document::Version wanted = drawing().latest();
  const std::string macro = repeat();
  EXPECT_EQ(macro.find("not supported"), macro.npos) << macro;
  EXPECT_EQ(difference(wanted, version()), "") << macro;
  for (const WNodeHandle& each : squares) {
    const fills::Tiling &here = *node(each).fill->tiling(),
                        &there = *wanted.find(each.GetStaticID())->fill->tiling();
    EXPECT_EQ(here.shift, there.shift);
    EXPECT_NEAR(here.width, there.width, 10);
  }
}

TEST_F(RecordedLooks, LettersThatWereChosenGetTheirLookAlone) {
  using colour::Colour;
  const WNodeHandle text = write("Plate");
  const auto look = [&] {
    std::string all;
    for (const auto& [range, format] : alikeLettersOf(*node(text).details->story, {0, 5})) {
      const auto fill = format->fill ? format->fill : node(text).fill;
      const auto outline = format->outline ? format->outline : node(text).outline;
      const bool isLine = outline && !outline->isNone();
      const std::string one = std::to_string((*fill->colours()[0])[0]) + "/" +
                              std::to_string(isLine ? outline->width : 0) + " ";
      for (int i = range.begin; i < range.end; ++i) all += one;
    }
    return all;
  };
  const auto letters = [&](std::vector<text::Range> chosen) {
    ChosenLetters::choose(text, std::move(chosen));
  };
  record();
  select({text});
  letters({{0, 2}});
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(Colour::rgb(255, 0, 0)))));
  ASSERT_TRUE(LogOutline(drawing(), Colour::rgb(0, 0, 255)));
  letters({{1, 4}});
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Outline(mm), WOutlineFlags::width)));
  letters({});
  const std::string wanted = look();
  const std::string macro = repeat();
  EXPECT_EQ(look(), wanted) << macro;
  EXPECT_EQ(macro.find("not supported"), macro.npos) << macro;

  // The macro does not know the words.
  record();
  recorder().TogglePauseRecording();
  ASSERT_TRUE(LogTextChangeCase(only(text), text::Case::upper));
  recorder().TogglePauseRecording();
  select({text});
  letters({{3, 5}});
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(Colour::rgb(0, 128, 0)))));
  letters({});
  EXPECT_EQ(repeat().find("Range("), std::string::npos);
}

TEST_F(RecordedLooks, AMarkedWordIsColouredAlone) {
  const WNodeHandle text = write("Plate M8");
  Hand hand(program);
  record();
  ASSERT_TRUE(program.command(cmd::textTool));
  hand.click(rounded(version().box(node(text)).centre()));
  hand.key(VK_HOME);
  for (int i = 0; i < 5; ++i) hand.key(VK_RIGHT, {.shift = true});
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::rgb(255, 0, 0)))));
  ASSERT_TRUE(program.command(cmd::pickTool));
  const document::Version wanted = drawing().latest();
  EXPECT_THAT(repeat(), testing::HasSubstr(".Text.Range(0, 5).Fill.UniformColor"));
  EXPECT_EQ(difference(wanted, version()), "");
}

TEST_F(RecordedLooks, ATextInTwoColoursKeepsThemBesideOtherObjects) {
  using colour::Colour;
  const WNodeHandle text = write("Plate"), plate = draw(square(0, 0));
  ASSERT_TRUE(LogLook(only(plate), fills::alike(fills::Fill(Colour::rgb(200, 100, 0)))));
  ASSERT_TRUE(LogLook(only(text), fills::alike(fills::Fill(Colour::rgb(0, 0, 200)))));
  select({text});
  ChosenLetters::choose(text, {{0, 2}});
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(Colour::rgb(0, 200, 0)))));
  ChosenLetters::choose(text, {});
  const auto colours = [&] {
    std::string all;
    const auto add = [&](const fills::FillPtr& fill) {
      for (int part = 0; part < 3; ++part)
        all += std::to_string((*fill->colours()[0])[std::size_t(part)]) + " ";
    };
    add(node(plate).fill);
    for (const auto& [range, format] : alikeLettersOf(*node(text).details->story, {0, 5}))
      add(format->fill ? format->fill : node(text).fill);
    return all;
  };
  select({text, plate});
  record();
  const auto darken = [](fills::Fill& own) {
    Colour& colour = *own.colour(0);
    colour = Colour::rgb(colour[0] / 2, colour[1] / 2, colour[2] / 2);
  };
  ASSERT_TRUE(LogLook(drawing(), Each<fills::Fill>(darken)));
  ASSERT_EQ(colours(), "100 50 0 0 100 0 0 0 100 ");
  const std::string macro = repeat();
  EXPECT_EQ(colours(), "100 50 0 0 100 0 0 0 100 ") << macro;
}

TEST_F(RecordedLooks, ASymbolAmongTheObjectsDoesNotStopTheMacro) {
  const WNodeHandle plate = draw(square(0, 0));
  draw(square(20, 0));
  const auto bolt = LogSymbolCreate(drawing(), "Bolt");
  ASSERT_TRUE(bolt);
  for (const document::Nodes& chosen : {document::Nodes{plate, *bolt}, {*bolt, plate}}) {
    select(chosen);
    record();
    ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::defaultFill(fills::FillKind::texture))));
    const document::Version wanted = drawing().latest();
    const std::string macro = repeat();
    EXPECT_EQ(difference(wanted, version()), "") << macro;
  }
}

TEST_F(RecordedLooks, WhatIsReplacedInSymbolsTooIsReplacedBesideThem) {
  using colour::Colour;
  const finding::ColourReplacement what{.from = Colour::rgb(200, 0, 0),
                                        .to = Colour::rgb(0, 0, 200)};
  const WNodeHandle bolt = draw(square(0, 0)), plate = draw(square(20, 0));
  for (const WNodeHandle& each : {bolt, plate})
    ASSERT_TRUE(LogLook(only(each), fills::alike(fills::Fill(what.from))));
  select({bolt});
  ASSERT_TRUE(LogSymbolCreate(drawing(), "Bolt"));
  const auto found = finding::GatherFoundObjects(version(), finding::changes(what, version()));
  ASSERT_EQ(found.objects.size(), 2u);
  record();
  ASSERT_TRUE(ApplyReplacement(drawing(), what, found.objects));
  const std::string macro = repeat();
  EXPECT_EQ(*node(plate).fill, fills::Fill(what.to)) << macro;
  EXPECT_NE(macro.find("'"), macro.npos) << "it says what it leaves out";
}

TEST_F(RecordedLooks, PicturesThatStayInTheirFilesAreNotCropped) {
  const document::Nodes squares{draw(square(0, 0)), draw(square(20, 0))};
  for (const WNodeHandle& each : squares) {
    select({each});
    ASSERT_TRUE(LogConvertToBitmap(drawing(), {.dotsPerInch = 72}));
  }
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  const document::Nodes pictures = selected();
  ASSERT_EQ(pictures.size(), 2u);
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    for (const WNodeHandle& each : pictures) {
      draft.change(each.GetStaticID(), [](document::Node& picture) {
        Rect half = picture.path->pointBox();
        half.right = half.left + half.width() / 2;
        picture.path = std::make_shared<const geometry::Path>(geometry::rectangle(half));
      });
    }
    draft.changeDetails(pictures.back().GetStaticID(), [](document::Details& picture) {
      document::setPictureLink(picture, document::PictureLink{.file = "/plate.png"});
    });
    return Result();
  }));
  ASSERT_TRUE(LogGroup(drawing()));
  record();
  ASSERT_TRUE(LogBitmapCrop(drawing()));
  const document::Version wanted = drawing().latest();
  const std::string macro = repeat();
  EXPECT_EQ(difference(wanted, version()), "") << macro;
}

TEST_F(RecordedLooks, WhatChangesInASymbolChangesInItAgain) {
  draw(square(0, 0));
  const auto bolt = LogSymbolCreate(drawing(), "Bolt");
  ASSERT_TRUE(bolt);
  const WNodeHandle definition = SymbolHelper::GetDefinitions(drawing()).front();
  const auto second = LogSymbolPlace(drawing(), definition, at(50, 50));
  ASSERT_TRUE(second);
  for (const WNodeHandle& edited : {*bolt, *second}) {
    record();
    select({edited});
    ASSERT_TRUE(program.command(cmd::editSymbol));
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::rgb(255, 0, 0)))));
    draw(square(5, 5));
    ASSERT_TRUE(program.command(cmd::finishSymbol));
    draw(square(-40, 0));
    const document::Version wanted = drawing().latest();
    const std::string macro = repeat();
    // Macros can open only one of them. What lies in no symbol is there in any case.
    if (macro.find("'") == macro.npos) EXPECT_EQ(difference(wanted, version()), "") << macro;
    EXPECT_EQ(boxes().back().left, -40 * mm);
    EXPECT_EQ(macro.find("'") == macro.npos, edited == *bolt) << macro;
  }
}

/*
 * Checks the PDF writer and reader, and the EPS writer beside them. What is written is opened with
 * QPDF, searched as bytes or read back into a Recorder; the reader also gets pages that are built
 * by hand with QPDF, saved by bytesWith and shaped by the helpers written, withPicture and
 * patterned. Smaller parts are tried alone: the lexer, the unpacking, the mixing of colours, and
 * the composing of letters into texts. Lengths are compared in points, of which 72 make an inch of
 * 25.4 mm, and bytes given to QPDF have to outlive the QPDF object, which does not copy them.
 */
#include <gtest/gtest.h>
#include <zlib.h>

#include <cmath>
#include <fstream>
#include <numbers>
#include <qpdf/Pl_Buffer.hh>
#include <qpdf/QPDF.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>
#include <qpdf/QPDFWriter.hh>
#include <random>

#include "filters/foreign/Composer.h"
#include "filters/foreign/EpsWriter.h"
#include "filters/foreign/Letters.h"
#include "filters/foreign/PdfReader.h"
#include "filters/foreign/PdfWriter.h"
#include "filters/foreign/ReadingOrder.h"
#include "filters/foreign/Unpack.h"
#include "filters/foreign/pdf/Colours.h"
#include "filters/foreign/pdf/Lexer.h"
#include "fonts/Library.h"
#include "platform/filters/foreign/Recorder.h"
#include "platform/filters/foreign/Samples.h"
#include "raster/Builder.h"
#include "raster/ColourMode.h"
#include "raster/Convert.h"
#include "raster/Duotone.h"
#include "raster/Files.h"

namespace foreign {

TEST(Pdf, FilesAreWholeAndCarryTheirFontsAndLayers) {
  // The umlaut and the sharp s need more than ASCII, and a backslash and a lone bracket have to be
  // escaped in a string of a PDF.
  const auto writer = makePdfWriter({.title = "Flansch, groß", .author = "A\\B (C"});
  drawSample(*writer);
  // The same drawing twice makes two pages, but the fonts and layers counted below have to be
  // shared by both.
  drawSample(*writer);
  const std::string bytes = fileOf(*writer);

  QPDF file;
  // Only keeps the warnings from being printed. They are still gathered, and the last check wants
  // none.
  file.setSuppressWarnings(true);
  file.processMemoryFile("sample", bytes.data(), bytes.size());
  EXPECT_EQ(QPDFPageDocumentHelper(file).getAllPages().size(), 2u);
  int fonts = 0;
  for (QPDFObjectHandle object : file.getAllObjects()) {
    // Reads every stream to its end.
    if (object.isStream()) object.getStreamData(qpdf_dl_all);
    // A dictionary with this key describes a TrueType font that lies in the file.
    if (object.isDictionary() && object.hasKey("/FontFile2")) ++fonts;
  }
  EXPECT_EQ(fonts, 2);
  EXPECT_EQ(file.getRoot().getKey("/OCProperties").getKey("/OCGs").getArrayNItems(), 3);
  QPDFObjectHandle about = file.getTrailer().getKey("/Info");
  EXPECT_EQ(about.getKey("/Title").getUTF8Value(), "Flansch, groß");
  EXPECT_EQ(about.getKey("/Author").getUTF8Value(), "A\\B (C");
  EXPECT_TRUE(file.getWarnings().empty());
}

TEST(Pdf, AClickOnAnObjectLeadsToItsPage) {
  const auto writer = makePdfWriter({});
  writer->beginPage({{0, 100 * mm, 100 * mm, 0}});
  writer->link({0, 20 * mm, 10 * mm, 0}, "https://example.org/(a)?größe=a%20b");
  writer->shape({.path = box(0, 0, 10, 20), .fill = {.colour = colour::Colour::black()}});
  writer->endPage();
  const std::string bytes = fileOf(*writer);
  QPDF file;
  file.processMemoryFile("links", bytes.data(), bytes.size());
  QPDFObjectHandle page = file.getAllPages().at(0);
  QPDFObjectHandle link = page.getKey("/Annots").getArrayItem(0);
  // Letters beyond ASCII become their UTF-8 bytes in hex, as ö becomes C3 B6. The %20 that was
  // there must not be encoded a second time, and the brackets come back as they were.
  EXPECT_EQ(link.getKey("/A").getKey("/URI").getStringValue(),
            "https://example.org/(a)?gr%C3%B6%C3%9Fe=a%20b");
  // 20 mm are 56.7 points.
  EXPECT_NEAR(link.getKey("/Rect").getArrayAsRectangle().ury, 20 * 72 / 25.4, 0.1);
}

TEST(Pdf, WordsLeadWhereTheFileSays) {
  const auto writer = makePdfWriter({});
  writer->beginPage({{0, 100 * mm, 100 * mm, 0}});
  for (const double x : {10., 30.}) {
    Text word = withLetters({.characters = "pump", .family = "DejaVu Sans", .size = 5. * mm});
    word.fill.colour = colour::Colour::black();
    word.matrix = Matrix::translation(x * mm, 10 * mm);
    writer->text(word);
  }
  // The words start at 10 and 30 mm on a baseline of 10 mm, so only the second one lies within
  // this area.
  writer->link({30 * mm, 16 * mm, 50 * mm, 8 * mm}, "https://example.org/pump");
  writer->endPage();
  Recorder drawing;
  ASSERT_TRUE(readPdf(fileOf(*writer), drawing).ok());
  ASSERT_EQ(drawing.texts.size(), 2u);
  EXPECT_EQ(drawing.texts[0].address, "");
  EXPECT_EQ(drawing.texts[1].address, "https://example.org/pump");
}

TEST(Pdf, FontsStandInTheOrderOfTheirUseWhereverTheyLieInMemory) {
  // Returns the 20 characters from each mark on, in the order of the file. They reach beyond the
  // mark and so tell one font from another.
  const auto markedIn = [](std::unique_ptr<Writer> writer, std::string_view mark,
                           std::initializer_list<const char*> families) {
    writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
    for (const char* const family : families) {
      Text text{.characters = "order", .family = family, .size = 5. * mm};
      text.fill.colour = colour::Colour::black();
      writer->text(text);
    }
    writer->endPage();
    const std::string file = fileOf(*writer);
    std::vector<std::string> fonts;
    // The step by one leads past the mark just found; without it the same place would be found for
    // ever.
    for (std::size_t i = 0; (i = file.find(mark, i)) != file.npos; ++i)
      fonts.push_back(file.substr(i, 20));
    return fonts;
  };
  constexpr auto *sans = "DejaVu Sans", *serif = "DejaVu Serif";
  for (const bool isPdf : {true, false}) {
    const std::string_view mark = isPdf ? "/Length1 " : "/FontName /";
    const auto writer = [isPdf] { return isPdf ? makePdfWriter() : makeEpsWriter(); };
    const auto fonts = markedIn(writer(), mark, {sans, serif});
    ASSERT_EQ(fonts.size(), 2u);
    // If both fonts looked alike here, the exchanged order below would prove nothing.
    EXPECT_NE(fonts[0], fonts[1]);
    // A writer that sorted its fonts by their addresses would give the same order both times. Here
    // it has to turn round with the texts.
    EXPECT_EQ(markedIn(writer(), mark, {serif, sans}), (std::vector{fonts[1], fonts[0]}));
  }
}

TEST(Eps, EndsWhereWhatIsSeenOnThePaperEnds) {
  const auto writer = makeEpsWriter();
  writer->beginPage({{0, 254 * mm, 254 * mm, 0}});
  Shape shape{.path = box(50, 50, 100, 100)};
  shape.line = {.pen = {.width = 2 * mm}, .colour = colour::Colour::black()};
  writer->shape(shape);
  // The second shape begins 100 mm to the left of the paper, but this clip lets it be seen only
  // from 0 to 60 mm across and from 60 to 70 mm up. It thus moves the left edge to 0 and nothing
  // else.
  writer->beginGroup({.clip = box(0, 60, 60, 70)});
  shape.path = box(-100, 0, 200, 200);
  writer->shape(shape);
  writer->endGroup();
  writer->endPage();
  // From the edge of the paper to the outer side of the line: 101 x 52 mm.
  EXPECT_NE(fileOf(*writer).find("BoundingBox: 0 0 287 148 "), std::string::npos);
}

TEST(Pdf, PhotographsInInksOfTheirOwnArePrintedWithThem) {
  auto grey = raster::Builder::make(raster::Kind::grey, {1, 1});
  // Zero is the darkest grey, so the only pixel asks for as much ink as the curves give.
  grey->row(0)[0] = 0;
  raster::Duotone duotone{.inkCount = 2};
  duotone.inks[0].colour = colour::Colour::cmyk(0, 0, 0, 100);
  duotone.inks[1].colour = colour::Colour::ofInk("Signal", colour::Colour::rgb(250, 80, 0));
  // The curve ends at 51 of 255, a fifth, which is the 0x33 that is looked for in the palette.
  duotone.inks[1].curve = {{0, 0}, {255, 51}};
  const auto image = raster::inMode(*grey->finish(), duotone, *colour::Conversion::plain());
  ASSERT_TRUE(image);
  for (const bool isForPress : {false, true}) {
    PdfOptions options;
    if (isForPress) options.model = colour::Model::cmyk;
    const auto writer = makePdfWriter(options);
    writer->beginPage({{0, 100 * mm, 100 * mm, 0}});
    writer->picture({*image, {10 * mm, 0, 0, 0, 10 * mm, 0}, false});
    writer->endPage();
    const std::string bytes = fileOf(*writer);
    QPDF file;
    file.processMemoryFile("inks", bytes.data(), bytes.size());
    QPDFObjectHandle page = file.getAllPages().at(0);
    // The colour space is an array of four: its kind, the space of the inks, the highest index and
    // the palette. Item 1 is again an array, whose item 1 names the inks.
    QPDFObjectHandle space = page.getKey("/Resources")
                                 .getKey("/XObject")
                                 .getDictAsMap()
                                 .begin()
                                 ->second.getDict()
                                 .getKey("/ColorSpace");
    EXPECT_EQ(space.getArrayItem(1).getArrayItem(1).unparse(), "[ /Black /Signal ]");
    // Full black, and a fifth of the other ink.
    EXPECT_EQ(space.getArrayItem(3).getStringValue().substr(0, 2), "\xFF\x33");
  }
  // Black stays black alone beside a process ink, too.
  duotone.inks[1].colour = colour::Colour::cmyk(0, 0, 80, 0);
  const auto ofProcess = raster::inMode(**image, duotone, *colour::Conversion::plain());
  ASSERT_TRUE(ofProcess);
  // EPS writes the ink's own name in hex digits, 53 for S, 69 for i and so on, and cvn makes a
  // name of them. Of the two process inks yellow is named first, though black is the first ink of
  // the duotone.
  for (const auto& [photograph, inks] :
       {std::pair(*image, "/Black<5369676E616C>cvn"), std::pair(*ofProcess, "/Yellow/Black")}) {
    const auto writer = makeEpsWriter();
    writer->beginPage({{0, 100 * mm, 100 * mm, 0}});
    writer->picture({photograph, {10 * mm, 0, 0, 0, 10 * mm, 0}, false});
    writer->endPage();
    EXPECT_NE(fileOf(*writer).find("[/Indexed[/DeviceN[" + std::string(inks) + "]"),
              std::string::npos);
  }
}

TEST(Pdf, APressMixesLightAsTheScreenDoes) {
  using enum fills::MergeMode;
  // Only screen needs a page that mixes in RGB. For multiply the page must name no space at all,
  // and a key that is not there is told as null.
  for (const auto& [mode, space] : {std::pair(screen, "/DeviceRGB"), std::pair(multiply, "null")}) {
    const auto writer = makePdfWriter();
    writer->beginPage({{0, 100 * mm, 100 * mm, 0}});
    writer->beginGroup({.mergeMode = mode});
    writer->shape({.path = box(10, 10, 20, 20), .fill = {.colour = colour::Colour::grey(128)}});
    writer->endGroup();
    writer->endPage();
    const std::string bytes = fileOf(*writer);
    QPDF file;
    file.processMemoryFile("light", bytes.data(), bytes.size());
    QPDFObjectHandle page = file.getAllPages().at(0);
    EXPECT_EQ(page.getKey("/Group").getKeyIfDict("/CS").unparse(), space);
  }
}

TEST(Pdf, WhatIsColouredDecidesHowAGradientIsMixed) {
  using colour::Colour;
  const Colour blue = Colour::rgb(0, 84, 159), red = Colour::cmyk(0, 90, 80, 0);
  const PdfOptions options;
  // Returns the name of the space in which the two colours are mixed. It ends at the next slash,
  // so it counts on another name following without a blank.
  const auto spaceOf = [&options](const Colour& from, const Colour& to) {
    const std::string text = pdf::Colours(options).shading({.stops = {{0, from}, {1, to}}});
    const std::size_t start = text.find("/Device");
    return text.substr(start, text.find('/', start + 1) - start);
  };
  // White, black and grey fit into either space, so the coloured end decides, whether it comes
  // first or last. Only where both ends are neutral does grey remain.
  for (const Colour& neutral : {Colour::white(), Colour::black(), Colour::grey(90)}) {
    EXPECT_EQ(spaceOf(blue, neutral), "/DeviceRGB");
    EXPECT_EQ(spaceOf(neutral, red), "/DeviceCMYK");
  }
  EXPECT_EQ(spaceOf(Colour::grey(0), Colour::white()), "/DeviceGray");
}

TEST(Pdf, InksRunAlikeWhereLightIsTold) {
  using colour::Colour;
  const Colour red = Colour::cmyk(0, 100, 100, 0), black = Colour::black();
  const PdfOptions options{.model = colour::Model::rgb};
  const std::string text = pdf::Colours(options).shading({.stops = {{0, red}, {1, black}}});
  // Half of the paper lies under black, and half of the rest under red.
  EXPECT_NE(text.find("0.502 0.251 0.251"), text.npos) << text;
}

TEST(Pdf, AWordIsFoundWithItsDropCap) {
  const auto writer = makePdfWriter({});
  writer->beginPage({{0, 100 * mm, 100 * mm, 0}});
  const auto write = [&](const char* words, double size, bool isDropCap) {
    Text text = withLetters({.characters = words, .family = "Noto Sans", .size = size});
    text.fill.colour = colour::Colour::black();
    text.isDropCap = isDropCap;
    writer->text(text);
  };
  // The cap is told as nothing and the first letter after it as "Th", so that a search for the
  // word finds it in one piece. The plain word at the end needs no such help.
  write("T", 20 * mm, true);
  write("his", 5 * mm, false);
  write("This", 5 * mm, false);
  writer->endPage();
  const std::string bytes = fileOf(*writer);
  QPDF file;
  file.processMemoryFile("words", bytes.data(), bytes.size());
  // Collects the content of the page after its filters are undone, as the words could not be found
  // in the compressed bytes.
  Pl_Buffer contents("contents");
  QPDFPageDocumentHelper(file).getAllPages().at(0).pipeContents(&contents);
  const auto buffer = contents.getBufferSharedPointer();
  const std::string all(reinterpret_cast<const char*>(buffer->getBuffer()), buffer->getSize());
  const std::size_t cap = all.find("/ActualText()"), first = all.find("/ActualText(Th)");
  // A missing cap gives npos, which is less than nothing and fails here. A missing first would
  // pass, so it has a check of its own.
  EXPECT_LT(cap, first) << all;
  EXPECT_NE(first, std::string::npos);
  EXPECT_EQ(all.find("/ActualText", first + 1), std::string::npos) << "only there";
}

TEST(Pdf, ALinkLeadsToAPlaceOnAnotherPage) {
  const auto writer = makePdfWriter({});
  for (const int page : {1, 2}) {
    writer->beginPage({{0, 100 * mm, 100 * mm, 0}});
    // The sign # makes this a link to a place in the file. The place comes only on the next page,
    // when this one is already finished.
    if (page == 1) writer->link({0, 20 * mm, 10 * mm, 0}, "#valve (Ø 8)");
    if (page == 2) writer->place({0, 50 * mm, 10 * mm, 0}, "valve (Ø 8)");
    writer->place({0, 100 * mm, 100 * mm, 0}, "nobody leads here");
    writer->endPage();
  }
  const std::string bytes = fileOf(*writer);
  QPDF file;
  file.processMemoryFile("places", bytes.data(), bytes.size());
  std::vector<QPDFObjectHandle> pages = file.getAllPages();
  const std::string name =
      pages.at(0).getKey("/Annots").getArrayItem(0).getKey("/Dest").getStringValue();
  QPDFObjectHandle names = file.getRoot().getKey("/Names").getKey("/Dests").getKey("/Names");
  // The array holds names and places by turns, so two items are one place. The other name, which
  // is given on both pages, is left out as no link leads to it.
  ASSERT_EQ(names.getArrayNItems(), 2);
  EXPECT_EQ(names.getArrayItem(0).getStringValue(), name);
  QPDFObjectHandle place = names.getArrayItem(1);
  EXPECT_EQ(place.getArrayItem(0).getObjGen(), pages.at(1).getObjGen());
  // The place is an array of the page, a kind, the left and the top. The top is the upper edge of
  // the area, 50 mm or 141.7 points.
  EXPECT_NEAR(place.getArrayItem(3).getNumericValue(), 50 * 72 / 25.4, 0.1);
}

TEST(Pdf, OnASheetLinksLieWhereTheirPageIsSeen) {
  const PrintSheet sheet{
      .width = 100 * mm,
      .height = 100 * mm,
      .places = {{.toSheet = then(Matrix::scaling(0.5, 0.5), Matrix::translation(50 * mm, 0)),
                  .window = {50 * mm, 50 * mm, 100 * mm, 0}}}};
  const auto writer = makePdfWriter({.sheets = {sheet}});
  writer->beginPage({{0, 100 * mm, 100 * mm, 0}});
  writer->link({0, 20 * mm, 10 * mm, 0}, "https://example.org");
  // On the sheet this would lie from 60 to 70 mm up, above the window that ends at 50 mm, so it
  // has to be left out.
  writer->link({0, 140 * mm, 10 * mm, 120 * mm}, "https://example.org/beside");
  writer->endPage();
  const std::string bytes = fileOf(*writer);
  QPDF file;
  file.processMemoryFile("sheet", bytes.data(), bytes.size());
  QPDFObjectHandle page = file.getAllPages().at(0);
  QPDFObjectHandle links = page.getKey("/Annots");
  ASSERT_EQ(links.getArrayNItems(), 1);
  const auto room = links.getArrayItem(0).getKey("/Rect").getArrayAsRectangle();
  EXPECT_NEAR(room.llx, 50 * 72 / 25.4, 0.1);
  EXPECT_NEAR(room.urx, 55 * 72 / 25.4, 0.1);
  EXPECT_NEAR(room.ury, 10 * 72 / 25.4, 0.1);
}

TEST(Pdf, ANameOfAnInkWithBreaksStaysInTheLineThatTellsOfIt) {
  // A break that got into the file as it is would put "7 0 obj" at the start of a line, where it
  // looks like the start of an object.
  const PrintSheet::Plate plate{.ink = "Gold\r\n7 0 obj"};
  const auto writer = makePdfWriter({.sheets = {{.width = mm, .height = mm, .plate = plate}}});
  const TemporaryFile file = *TemporaryFile::create();
  const std::string bytes = fileOf(*writer);
  // The stream has no name and is closed at the end of this statement, so the file is complete
  // before it is read.
  std::ofstream(file.path(), std::ios::binary) << bytes;
  EXPECT_EQ(inkOfPlates(file.path()), "Gold7 0 obj");
  // The first and the last find are the same place if there is at most one such line, that of the
  // real object 7.
  EXPECT_EQ(bytes.find("\n7 0 obj"), bytes.rfind("\n7 0 obj"));
}

TEST(Pdf, ADrawingComesBackAsItWas) {
  const auto writer = makePdfWriter();
  drawSample(*writer);
  Recorder back;
  const Result read = readPdf(fileOf(*writer), back);
  ASSERT_TRUE(read.ok()) << read.reason();
  Recorder sample;
  // The Recorder takes drawings like any other writer, so the sample that goes straight into it is
  // the measure for what went through the file.
  drawSample(sample);

  EXPECT_EQ(back.open, 0);
  EXPECT_EQ(back.pages.front().area, sample.pages.front().area);
  ASSERT_EQ(back.layers.size(), 3u);
  EXPECT_EQ(back.layers.front().name, "Maße");
  ASSERT_EQ(back.shapes.size(), sample.shapes.size());
  for (std::size_t i = 0; i < sample.shapes.size(); ++i) {
    const Shape& before = sample.shapes[i];
    const Shape& after = back.shapes[i];
    EXPECT_EQ(after.path->points, before.path->points) << i;
    // With a gradient the plain colour means nothing, so it is compared with itself and passes.
    EXPECT_EQ(after.fill.colour, before.fill.gradient ? after.fill.colour : before.fill.colour)
        << i;
    EXPECT_EQ(after.fill.opacity, before.fill.opacity) << i;
    EXPECT_EQ(after.line.colour, before.line.colour) << i;
    EXPECT_NEAR(after.line.pen.width, before.line.pen.width, 1) << i;
    EXPECT_EQ(after.line.pen.dashes.size(), before.line.pen.dashes.size()) << i;
    // This has to stop the test, as the next lines follow the pointer if the sample has a
    // gradient.
    ASSERT_EQ(after.fill.gradient == nullptr, before.fill.gradient == nullptr) << i;
    if (before.fill.gradient) {
      EXPECT_EQ(after.fill.gradient->stops, before.fill.gradient->stops) << i;
    }
  }
  ASSERT_EQ(back.texts.size(), 2u);
  for (std::size_t i = 0; i < 2; ++i) {
    EXPECT_EQ(back.texts[i].characters, sample.texts[i].characters);
    EXPECT_EQ(back.texts[i].family, sample.texts[i].family);
    EXPECT_EQ(back.texts[i].style, sample.texts[i].style);
    EXPECT_NEAR(back.texts[i].size, sample.texts[i].size, 5);
    EXPECT_NEAR(back.texts[i].matrix.f, sample.texts[i].matrix.f, 5);
  }
  ASSERT_EQ(back.pictures.size(), 2u);
  EXPECT_EQ(back.pictures[1].image->colourAt({2, 1}), sample.pictures[1].image->colourAt({2, 1}));
  EXPECT_EQ(back.pictures[1].image->alpha()->row(0)[2], 170);
  ASSERT_EQ(back.groups.size(), 3u);
  EXPECT_EQ(back.groups[0].clip->points, sample.groups[0].clip->points);
  EXPECT_EQ(back.groups[1].mergeMode, fills::MergeMode::multiply);
  EXPECT_EQ(back.groups[2].fading->stops, sample.groups[2].fading->stops);
}

TEST(Pdf, TextsThatRunLeftComeBackAsTheyAreRead) {
  for (const char* characters : {"שלום", "שלום עולם", "سلام"}) {
    const auto writer = makePdfWriter();
    writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
    Text text;
    text.characters = characters;
    text.family = "Noto Sans";
    text.size = 5 * mm;
    text.fill.colour = colour::Colour::black();
    // The Hebrew letters begin with the byte D7 in UTF-8, and the other text here is Arabic. One
    // letter is enough to find a font that has the script.
    const char32_t letter = characters[0] == '\xD7' ? U'ש' : U'س';
    text.family = fonts::Library::installed().findFor(letter, "Noto Sans", {})->family();
    writer->text(text);
    writer->endPage();
    Recorder back;
    ASSERT_TRUE(readPdf(fileOf(*writer), back).ok());
    ASSERT_EQ(back.texts.size(), 1u) << characters;
    EXPECT_EQ(back.texts[0].characters, characters);
  }
  // First the letters as they stand on the page from left to right, then as they are read. Only
  // the words that run left are turned: in the second pair they also change sides, while 12.5
  // between them keeps its digits in order.
  for (const auto& [seen, read] :
       {std::pair("M8 םולש x", "M8 שלום x"),
        {"רשי 12.5 הדימ", "מידה 12.5 ישר"},
        // With a mark, as the number would come to stand before the word.
        {"םולש .1", "שלום .\u200E1"}}) {
    Text text{.characters = seen};
    putInReadingOrder(text);
    EXPECT_EQ(text.characters, read);
  }
}

TEST(Pdf, LettersThatAreDrawnFromRightToLeftAreOneText) {
  Recorder back;
  // The composer is told that letters come from left to right, which these do not: they go from -2
  // to -8 mm in the order in which they are read.
  Composer composer(back, LetterOrder::fromLeftToRight);
  double x = 0;
  for (const char* letter : {"ש", "ל", "ו", "ם"}) {
    x -= 2 * mm;
    composer.text({.characters = letter,
                   .size = 5 * mm,
                   .matrix = Matrix::translation(x, 0),
                   .width = 2 * mm},
                  {}, {}, mm);
  }
  // What was gathered reaches the recorder at the latest here, so nothing may be checked before.
  composer.finish();
  ASSERT_EQ(back.texts.size(), 1u);
  EXPECT_EQ(back.texts[0].characters, "שלום");
  // The text starts at its left end, which is the place of the letter that came last.
  EXPECT_EQ(back.texts[0].matrix.c, x);
}

TEST(Letters, AreJoinedBesideWordsThatRunTheOtherWay) {
  const auto widthOf = [](const char* characters) {
    return withLetters({.characters = characters, .family = "DejaVu Sans", .size = 5. * mm}).width;
  };
  // Arabic letters change their shape and width when they are joined. If the Latin words before
  // them kept them apart, the whole would not be as wide as its parts.
  EXPECT_NEAR(widthOf("M8 السلام"), widthOf("M8 ") + widthOf("السلام"), 1);
}

TEST(Composing, NumbersStayOnTheirSideOfWordsThatRunLeft) {
  Recorder back;
  Composer composer(back);
  // The word ends at 8 mm, just where the number begins. Joined into one text, the number would be
  // shown on the other side of the word.
  for (const auto& [characters, x] : {std::pair("שלום", 0), {" .1", 8}}) {
    composer.text({.characters = characters,
                   .size = 5 * mm,
                   .matrix = Matrix::translation(x * mm, 0),
                   .width = 8 * mm},
                  {}, {}, mm);
  }
  composer.finish();
  EXPECT_EQ(back.texts.size(), 2u);
}

// Adds the page to the file and returns the bytes of the whole. Each call adds to the same file
// and does not start a new one, so a test that calls it again should not count on an exact number
// of texts.
std::string bytesWith(QPDFObjectHandle page, QPDF& file) {
  QPDFPageDocumentHelper(file).addPage(page, false);
  QPDFWriter writer(file);
  writer.setOutputMemory();
  writer.write();
  // The buffer belongs to the caller, so the pointer frees it once the string has its copy.
  const std::unique_ptr<Buffer> bytes(writer.getBuffer());
  return {reinterpret_cast<const char*>(bytes->getBuffer()), bytes->getSize()};
}

TEST(Pdf, AFormThatDrawsItselfIsDrawnOnceEachTime) {
  QPDF file;
  file.emptyPDF();
  // The form calls itself twice after its square. It has no resources of its own, so /F is looked
  // up in those of the page.
  QPDFObjectHandle form = QPDFObjectHandle::newStream(&file, "0 0 9 9 re f /F Do /F Do");
  form.replaceDict(QPDFObjectHandle::parse("<</Subtype/Form/BBox[0 0 50 50]>>"));
  QPDFObjectHandle page = file.makeIndirectObject(
      QPDFObjectHandle::parse("<</Type/Page/MediaBox[0 0 100 100]/Resources<</XObject<<>>>>>>"));
  // The handles point to shared objects, so the change reaches the page though it is made by way
  // of getKey.
  page.getKey("/Resources").getKey("/XObject").replaceKey("/F", form);
  page.replaceKey("/Contents", QPDFObjectHandle::newStream(&file, "/F Do 1 0 0 1 20 0 cm /F Do"));
  Recorder drawing;
  ASSERT_TRUE(readPdf(bytesWith(page, file), drawing).ok());
  // One square for each call from the page. The calls from within must draw nothing, or they would
  // go on without end.
  EXPECT_EQ(drawing.shapes.size(), 2u);
}

TEST(Pdf, WhatIsFilledIntoAFormIsReadThoughNobodyHasDrawnIt) {
  QPDF file;
  file.emptyPDF();
  file.getRoot().replaceKey(
      "/AcroForm",
      QPDFObjectHandle::parse("<</NeedAppearances true/DA(/F 9 Tf 0 g)/DR<</Font<</F"
                              "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>>>>>>>"));
  // There is no /AP, so no look is stored. The reader has to set the value itself, with the font
  // /F that the form's own resources name.
  QPDFObjectHandle field = file.makeIndirectObject(QPDFObjectHandle::parse(
      "<</Subtype/Widget/FT/Tx/T(name)/V(Flange)/DA(/F 9 Tf 0 g)/Rect[10 10 90 30]/F 4>>"));
  file.getRoot().getKey("/AcroForm").replaceKey("/Fields", QPDFObjectHandle::newArray({field}));
  QPDFObjectHandle page = file.makeIndirectObject(
      QPDFObjectHandle::parse("<</Type/Page/MediaBox[0 0 100 100]/Resources<<>>>>"));
  // The field stands both in the form and on the page. It is one indirect object, so the changes
  // made further down are seen in both places.
  page.replaceKey("/Annots", QPDFObjectHandle::newArray({field}));
  Recorder drawing;
  ASSERT_TRUE(readPdf(bytesWith(page, file), drawing).ok());
  ASSERT_EQ(drawing.texts.size(), 1u);
  EXPECT_EQ(drawing.texts[0].characters, "Flange");

  // The thirteenth bit of the flags lets a field have several lines.
  constexpr int hasLines = 1 << 12;
  field.replaceKey("/Ff", QPDFObjectHandle::newInteger(hasLines));
  field.replaceKey("/V", QPDFObjectHandle::newUnicodeString("Flange\rDN 80"));
  Recorder address;
  ASSERT_TRUE(readPdf(bytesWith(page, file), address).ok());
  ASSERT_GT(address.texts.size(), 1u);
  // The break in the value starts a new line, which comes as a text of its own.
  EXPECT_EQ(address.texts[1].characters, "DN 80");

  field.replaceKey("/V", QPDFObjectHandle::newUnicodeString("DN 100"));
  // This look still shows the former value. As the form asks for new looks by NeedAppearances, the
  // value has to win.
  QPDFObjectHandle old = QPDFObjectHandle::newStream(&file, "BT /F 9 Tf (DN 80) Tj ET");
  old.replaceDict("<</Subtype/Form/BBox[0 0 80 20]>>"_qpdf);
  field.replaceKey("/AP", QPDFObjectHandle::newDictionary({{"/N", old}}));
  Recorder changed;
  ASSERT_TRUE(readPdf(bytesWith(page, file), changed).ok());
  ASSERT_FALSE(changed.texts.empty());
  EXPECT_EQ(changed.texts[0].characters, "DN 100");
}

TEST(Pdf, RemarksAreDrawnThoughTheirProgramLeftThatToOthers) {
  QPDF file;
  file.emptyPDF();
  // None of the five has a look of its own. The fourth is left out for its title and the fifth for
  // its flag 2, which means hidden; the square, the marking and the free text remain.
  QPDFObjectHandle page = file.makeIndirectObject(QPDFObjectHandle::parse(
      "<</Type/Page/MediaBox[0 0 100 100]/Annots["
      "<</Subtype/Square/Rect[10 10 40 30]/C[1 0 0]/Border[0 0 2]/Contents(Too long)>>"
      "<</Subtype/Highlight/Rect[10 50 40 60]/QuadPoints[10 60 40 60 10 50 40 50]>>"
      "<</Subtype/FreeText/Rect[10 70 90 90]/DA(0 0 1 rg /Any 9 Tf)/Contents(62, not 60)>>"
      "<</Subtype/Square/Rect[0 0 9 9]/T(AutoCAD SHX Text)/Contents(drawn as lines)>>"
      "<</Subtype/Ink/F 2/Rect[0 0 9 9]/InkList[[0 0 9 9]]>>]>>"));
  Recorder drawing;
  ASSERT_TRUE(readPdf(bytesWith(page, file), drawing).ok());
  ASSERT_EQ(drawing.shapes.size(), 2u) << "hidden ones and those for searches are left out";
  EXPECT_EQ(drawing.shapes[0].line.colour, colour::Colour::rgb(255, 0, 0));
  EXPECT_NEAR(drawing.shapes[0].line.pen.width, 2 * unitsPerInch / 72., 1);
  // The marking names no colour, and yellow is what it gets then.
  EXPECT_EQ(drawing.shapes[1].fill.colour, colour::Colour::rgb(255, 255, 0));
  ASSERT_EQ(drawing.texts.size(), 1u);
  EXPECT_EQ(drawing.texts[0].characters, "62, not 60");
  ASSERT_FALSE(drawing.groups.empty());
  // The words of a remark that is drawn as a shape are kept as the name of its group.
  EXPECT_EQ(drawing.groups[0].name, "Too long");
}

TEST(Pdf, NoPageIsLargerThanItsPaper) {
  QPDF file;
  file.emptyPDF();
  // The two boxes share 72 to 144 across and 36 to 72 up, which is one inch by a half. The crop
  // box alone would be 999 points wide.
  const QPDFObjectHandle page = file.makeIndirectObject(
      QPDFObjectHandle::parse("<</Type/Page/MediaBox[72 0 144 72]/CropBox[0 36 999 999]>>"));
  Recorder drawing;
  ASSERT_TRUE(readPdf(bytesWith(page, file), drawing).ok());
  const Rect& area = drawing.pages.front().area;
  EXPECT_EQ(area.width(), unitsPerInch);
  EXPECT_EQ(area.height(), unitsPerInch / 2);
}

TEST(Pdf, WhereAllLayersAreHiddenOnlyThoseThatAreNamedAreSeen) {
  QPDF file;
  file.emptyPDF();
  QPDFObjectHandle page = file.makeIndirectObject(
      QPDFObjectHandle::parse("<</Type/Page/MediaBox[0 0 100 100]/Resources<</Properties<<>>>>>>"));
  QPDFObjectHandle all = QPDFObjectHandle::newArray(), shown = QPDFObjectHandle::newArray();
  for (const char* const name : {"/A", "/B"}) {
    // Both layers have the same name, so they can only be told apart by their objects.
    const auto layer =
        file.makeIndirectObject(QPDFObjectHandle::parse("<</Type/OCG/Name(layer)>>"));
    page.getKey("/Resources").getKey("/Properties").replaceKey(name, layer);
    all.appendItem(layer);
  }
  // The second is /B, the only one that is switched on.
  shown.appendItem(all.getArrayItem(1));
  QPDFObjectHandle usual = QPDFObjectHandle::parse("<</BaseState/OFF>>");
  usual.replaceKey("/ON", shown);
  QPDFObjectHandle layers = QPDFObjectHandle::newDictionary();
  layers.replaceKey("/OCGs", all);
  layers.replaceKey("/D", usual);
  file.getRoot().replaceKey("/OCProperties", layers);
  page.replaceKey(
      "/Contents",
      QPDFObjectHandle::newStream(
          &file, "/OC /B BDC 0 0 9 9 re f /OC /A BDC 0 0 9 9 re f EMC 5 5 9 9 re f EMC"));
  Recorder drawing;
  ASSERT_TRUE(readPdf(bytesWith(page, file), drawing).ok());
  std::vector<bool> areVisible;
  for (const Layer& layer : drawing.layers) areVisible.push_back(layer.isVisible);
  EXPECT_EQ(areVisible, (std::vector<bool>{true, false, true})) << "also within one that is seen";
}

TEST(Pdf, LettersThatAreToldWronglyKeepTheirLook) {
  const auto writer = makePdfWriter();
  writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
  Text text = withLetters({.characters = "ABCD", .family = "DejaVu Sans", .size = 5. * mm});
  text.fill.colour = colour::Colour::black();
  writer->text(text);
  writer->endPage();
  const std::string bytes = fileOf(*writer);
  // For "A": a picture of the font, a sign that nobody sees, and what Ghostscript takes others for.
  const std::pair<const char*, std::string> cases[] = {
      {"F013", "BCD"}, {"0019", "BCD"}, {"0033", "BCD"}, {"0430", ""}};
  // Each letter whose sign cannot be right is drawn as a shape, and the others stay text. In the
  // last case a Cyrillic letter stands for "A", which makes all four doubtful.
  for (const auto& [told, words] : cases) {
    QPDF file;
    file.processMemoryFile("letters", bytes.data(), bytes.size());
    for (QPDFObjectHandle font : file.getAllObjects()) {
      if (!font.isDictionary() || !font.hasKey("/ToUnicode")) continue;
      QPDFObjectHandle map = font.getKey("/ToUnicode");
      const auto data = map.getStreamData(qpdf_dl_all);
      std::string characters(reinterpret_cast<const char*>(data->getBuffer()), data->getSize());
      // Takes the last place where A is told, and puts in as many digits as it takes out.
      characters.replace(characters.rfind("0041"), 4, told);
      // The new data is not compressed, so the filter and its parameters have to go.
      map.replaceStreamData(characters, QPDFObjectHandle::newNull(), QPDFObjectHandle::newNull());
    }
    // The producer is set in each case, as the last one depends on it.
    file.getTrailer().replaceKey("/Info",
                                 QPDFObjectHandle::parse("<</Producer(GPL Ghostscript 10.00.0)>>"));
    QPDFWriter changed(file);
    changed.setOutputMemory();
    changed.write();
    const std::unique_ptr<Buffer> result(changed.getBuffer());
    Recorder drawing;
    ASSERT_TRUE(
        readPdf({reinterpret_cast<const char*>(result->getBuffer()), result->getSize()}, drawing)
            .ok());
    EXPECT_EQ(drawing.texts.empty() ? "" : drawing.texts[0].characters, words) << told;
    // No letter is lost: what is missing in the words has to be there as shapes, one for each
    // letter.
    EXPECT_EQ(drawing.shapes.size(), 4 - words.size()) << told;
  }
}

/// A page with words in a font that is only named.
Recorder written(const std::string& font, const std::string& words) {
  // The font is not in the file, so the reader has to know from its name alone what the bytes
  // stand for. The words are given as operators, which lets a test set modes and gaps too.
  QPDF file;
  file.emptyPDF();
  const std::string fonts = "<</S<</Type/Font/Subtype/Type1/BaseFont/" + font + ">>>>";
  QPDFObjectHandle page = file.makeIndirectObject(QPDFObjectHandle::parse(
      "<</Type/Page/MediaBox[0 0 200 100]/Resources<</Font" + fonts + ">>>>"));
  page.replaceKey("/Contents", QPDFObjectHandle::newStream(&file, "BT /S 9 Tf " + words + " ET"));
  Recorder drawing;
  EXPECT_TRUE(readPdf(bytesWith(page, file), drawing).ok());
  return drawing;
}

TEST(Pdf, SignsAreToldInAnyFont) {
  // In this font the byte of an m shows the Greek letter mu.
  const Recorder drawing = written("Symbol", "(m) Tj");
  EXPECT_EQ(drawing.texts.at(0).characters, "µ");
  EXPECT_NE(drawing.texts[0].family, "Symbol") << "which may number its signs in another way";
}

TEST(Pdf, WordsOfJustifiedLinesStandOneBlankApart) {
  // The numbers are in thousandths of the font's size, and negative ones move to the right: -300
  // is 2.7 points at 9. Each gap lies beside a blank that is written and must not add another, but
  // the two blanks behind "so" are both written and both stay.
  const Recorder drawing =
      written("Helvetica", "[(ten )-300(mm)-300( or)-20( )-300(so  )-20(far )-900(off)] TJ");
  EXPECT_EQ(drawing.texts.at(0).characters, "ten mm or so  far off");
}

TEST(Pdf, OnlyLettersThatHaveAnOutlineGetIt) {
  // Mode 2 fills and strokes letters, mode 0 only fills them. The words follow each other on one
  // line, yet they have to become two texts, as a text has one outline for all its letters.
  const Recorder drawing = written("Helvetica", "2 Tr (high) Tj 0 Tr ( voltage) Tj");
  ASSERT_EQ(drawing.texts.size(), 2u);
  EXPECT_FALSE(drawing.texts[0].line.isNone());
  EXPECT_TRUE(drawing.texts[1].line.isNone());
}

TEST(Pdf, LigaturesOfFontsThatAreOnlyNamedAreTheirLetters) {
  // The backslashes reach the PDF, where they start octal numbers: 256 is the ligature fi and 257
  // is fl in the standard encoding.
  const Recorder drawing = written("Helvetica", "(pro\\256le \\257ow) Tj");
  EXPECT_EQ(drawing.texts.at(0).characters, "profile flow");
}

TEST(Pdf, LettersMayBeToldAsRanges) {
  QPDF file;
  file.emptyPDF();
  QPDFObjectHandle page = file.makeIndirectObject(QPDFObjectHandle::parse(
      "<</Type/Page/MediaBox[0 0 100 100]/Resources<</Font<</F<</Type/Font/Subtype/Type0"
      "/Encoding/Identity-H/DescendantFonts[<</Type/Font/Subtype/CIDFontType2>>]>>>>>>>>"));
  page.getKey("/Resources")
      .getKey("/Font")
      .getKey("/F")
      .replaceKey("/ToUnicode", QPDFObjectHandle::newStream(
                                    &file,
                                    "/CIDSystemInfo <</Registry(Adobe)>> def 1 beginbfchar "
                                    "<0001><006D> endbfchar 2 beginbfrange <0002><0003><0064> "
                                    "<0004><0005>[<0069><0078>] endbfrange"));
  // The first range counts on from its start, so 2 is d and 3 is e; the second lists its letters,
  // so 4 is i and 5 is x. With 1 for m, the codes 1, 4, 5, 3, 2 spell the word.
  page.replaceKey("/Contents",
                  QPDFObjectHandle::newStream(&file, "BT /F 9 Tf <00010004000500030002> Tj ET"));
  Recorder drawing;
  ASSERT_TRUE(readPdf(bytesWith(page, file), drawing).ok());
  EXPECT_EQ(drawing.texts.at(0).characters, "mixed");
}

/// A page with a photograph of 8 by 4 pixels.
Recorder withPicture(const std::string& colours, const std::string& jpeg) {
  // The entries in colours are put into the image's dictionary as they are. The JPEG goes in
  // unchanged, as DCTDecode is the filter for such data.
  QPDF file;
  file.emptyPDF();
  QPDFObjectHandle photograph = QPDFObjectHandle::newStream(&file, jpeg);
  photograph.replaceDict(QPDFObjectHandle::parse(
      "<</Subtype/Image/Width 8/Height 4/BitsPerComponent 8/Filter/DCTDecode" + colours + ">>"));
  QPDFObjectHandle page = file.makeIndirectObject(
      QPDFObjectHandle::parse("<</Type/Page/MediaBox[0 0 100 100]/Resources<</XObject<<>>>>>>"));
  page.getKey("/Resources").getKey("/XObject").replaceKey("/I", photograph);
  page.replaceKey("/Contents", QPDFObjectHandle::newStream(&file, "80 0 0 40 0 0 cm /I Do"));
  Recorder drawing;
  EXPECT_TRUE(readPdf(bytesWith(page, file), drawing).ok());
  return drawing;
}

TEST(Pdf, PhotographsInOneInkAreNoNegatives) {
  // As much ink as there is.
  auto builder = raster::Builder::make(raster::Kind::grey, {8, 4});
  // In a space with one ink 255 means all of it, while as plain grey it would be white. The
  // picture has to come out nearly black.
  for (int y = 0; y < 4; ++y) std::fill_n(builder->row(y), 8, std::uint8_t(255));
  const std::string jpeg =
      *raster::toBytes(*builder->finish(), raster::FileFormat::jpeg, *colour::Conversion::plain());
  // Both functions tell the same ink, once by light that falls from 1 to 0 and once by black that
  // rises from 0 to 1. Each text ends with the bracket that the colour space opens below.
  for (const char* const look : {"DeviceGray<</FunctionType 2/Domain[0 1]/N 1/C0[1]/C1[0]>>]",
                                 "DeviceCMYK<</FunctionType 2/Domain[0 1]/N 1/C0[0 0 0 0]"
                                 "/C1[0 0 0 1]>>]"}) {
    const Recorder drawing =
        withPicture("/ColorSpace[/Separation/Black/" + std::string(look), jpeg);
    ASSERT_EQ(drawing.pictures.size(), 1u);
    const raster::Image& image = *drawing.pictures[0].image;
    // Red, green and blue would be printed with all inks.
    ASSERT_EQ(image.kind(), raster::Kind::grey);
    EXPECT_LT(image.row(0)[0], 9);
  }
  // Shapes are painted in black until something else is chosen.
  const Recorder shape = withPicture("/ImageMask true", jpeg);
  ASSERT_EQ(shape.pictures.size(), 1u);
  EXPECT_EQ(shape.pictures[0].image->kind(), raster::Kind::grey);
}

TEST(Pdf, PhotographsForThePressAreCompressedToo) {
  // The picture has one colour throughout, so the loss of the JPEG stays within the 3 steps that
  // are allowed below.
  auto builder = raster::Builder::make(raster::Kind::cmyk, {64, 64});
  builder->fill({0, 0, 64, 64}, colour::Colour::cmyk(80, 40, 20, 0), *colour::Conversion::plain());
  const raster::ImagePtr photograph = builder->finish();
  PdfOptions options;
  options.model = colour::Model::cmyk;
  options.jpegQuality = 90;
  const auto writer = makePdfWriter(options);
  writer->beginPage({{0, 100 * mm, 100 * mm, 0}});
  writer->picture({photograph, {10 * mm, 0, 0, 0, 10 * mm, 0}, false});
  writer->endPage();
  const std::string bytes = fileOf(*writer);
  EXPECT_NE(bytes.find("/DCTDecode"), std::string::npos);
  Recorder drawing;
  ASSERT_TRUE(readPdf(bytes, drawing).ok());
  ASSERT_EQ(drawing.pictures.size(), 1u);
  const raster::Image& read = *drawing.pictures[0].image;
  ASSERT_EQ(read.kind(), raster::Kind::cmyk);
  // Compares the four inks of the first pixel in the tenth row. Inks that were turned into their
  // negative would be far off.
  for (int i = 0; i < 4; ++i) EXPECT_NEAR(read.row(9)[i], photograph->row(9)[i], 3);
}

TEST(Pdf, PhotographsLieAsTheFileHasLaidThem) {
  std::string jpeg = *raster::toBytes(*raster::Builder::make(raster::Kind::rgb, {8, 4})->finish(),
                                      raster::FileFormat::jpeg, *colour::Conversion::plain());
  // The camera was held upright.
  jpeg.insert(2, std::string("\xFF\xE1\x00\x22"
                             "Exif\0\0MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\x06\0\0"
                             "\0\0\0\0",
                             36));
  const Recorder drawing = withPicture("/ColorSpace/DeviceRGB", jpeg);
  ASSERT_EQ(drawing.pictures.size(), 1u);
  // A reader of photographs that obeyed the note about the camera would make this 4 by 8. The
  // matrix on the page is meant for the pixels as they are stored.
  EXPECT_EQ(drawing.pictures[0].image->size(), (PixelSize{8, 4}));
}

TEST(Pdf, DashesAreStretchedWithTheirLine) {
  QPDF file;
  file.emptyPDF();
  QPDFObjectHandle page =
      file.makeIndirectObject(QPDFObjectHandle::parse("<</Type/Page/MediaBox[0 0 100 100]>>"));
  // The page is stretched by 4 across and not at all upwards before the line is drawn, so the pen
  // and its dashes are stretched in the same way.
  page.replaceKey("/Contents", QPDFObjectHandle::newStream(
                                   &file, "4 0 0 1 8 8 cm [2 1] 0 d 0 0 m 0 9 l 9 9 l S"));
  Recorder drawing;
  ASSERT_TRUE(readPdf(bytesWith(page, file), drawing).ok());
  ASSERT_EQ(drawing.shapes.size(), 1u);
  const Shape& shape = drawing.shapes.front();
  // One pen cannot have two widths. The path therefore keeps its own coordinates, and the matrix
  // stretches the line together with it.
  EXPECT_TRUE(shape.line.isDrawnWithPath);
  const double point = 25.4 * unitsPerMillimetre / 72;
  // Along y two points of the page, along x eight.
  const double dash = shape.line.pen.dashes.front();
  EXPECT_NEAR(dash * shape.matrix.e, 2 * point, 1);
  EXPECT_NEAR(dash * shape.matrix.a, 8 * point, 1);
  // A copy, as transform changes the path in place and the recorded one should stay as it is. Its
  // 9 units across become 36 points.
  geometry::Path onPage = *shape.path;
  onPage.transform(shape.matrix);
  EXPECT_NEAR(onPage.pointBox().width(), 36 * point, 2);
}

/// A page whose content may paint with the pattern /P, which is repeated every 5 points.
Recorder patterned(const char* tile, const std::string& content) {
  QPDF file;
  file.emptyPDF();
  // With PaintType 2 the tile has no colour of its own: it takes the red that stands before /P in
  // the content.
  QPDFObjectHandle pattern = QPDFObjectHandle::newStream(&file, tile);
  pattern.replaceDict(QPDFObjectHandle::parse(
      "<</PatternType 1/PaintType 2/BBox[0 0 5 10]/XStep 5/YStep 10/Resources<<>>>>"));
  QPDFObjectHandle page = file.makeIndirectObject(
      QPDFObjectHandle::parse("<</Type/Page/MediaBox[0 0 999 999]/Resources<</Pattern<<>>"
                              "/ColorSpace<</C[/Pattern/DeviceRGB]>>>>>>"));
  page.getKey("/Resources").getKey("/Pattern").replaceKey("/P", pattern);
  // The colour and the pattern are set before the content, so a test only has to give what is to
  // be filled.
  page.replaceKey("/Contents", QPDFObjectHandle::newStream(&file, "/C cs 1 0 0 /P scn " + content));
  Recorder drawing;
  EXPECT_TRUE(readPdf(bytesWith(page, file), drawing).ok());
  EXPECT_EQ(drawing.open, 0);
  return drawing;
}

TEST(Pdf, PatternsAreRepeatedWithinTheirShape) {
  const Recorder drawing = patterned("0 0 2 2 re f", "0 0 20 20 re f 1 0 0 RG 0 0 m 9 9 l S");
  // The area of 20 by 20 holds four tiles across and two up, each with one square, and the line
  // makes the ninth shape.
  ASSERT_EQ(drawing.shapes.size(), 9u);
  EXPECT_EQ(drawing.shapes[0].fill.colour, colour::Colour::rgb(255, 0, 0));
}

TEST(Pdf, LinesOfManyTilesAreAHatch) {
  const Recorder drawing =
      patterned("1 w 0 5 m 2.5 10 l 2.5 0 m 5 5 l S [1 4] 0 d 0 3 m 5 3 l S", "0 0 900 900 re f");
  EXPECT_TRUE(drawing.losses.empty());
  ASSERT_EQ(drawing.shapes.size(), 1u);
  const std::vector<HatchLines>& hatch = drawing.shapes[0].fill.hatch;
  ASSERT_EQ(hatch.size(), 2u) << "the diagonal goes on in the next tile";
  EXPECT_TRUE(hatch[0].line.pen.dashes.empty());
  EXPECT_NEAR(hatch[0].degrees, std::atan(2) * 180 / std::numbers::pi, 0.01);
  // The cross product with a direction of length 1 is the distance between neighbouring lines. A
  // tile covers 50 square points, and its piece of the diagonal is as long as (5, 10), which
  // leaves about 4.47 points between them.
  EXPECT_NEAR(std::abs(cross(Matrix::rotation(hatch[0].degrees).mapVector({1, 0}), hatch[0].step)),
              50 / std::hypot(5, 10) * unitsPerInch / 72, 2);
  EXPECT_EQ(hatch[1].line.pen.dashes.size(), 2u);
  EXPECT_EQ(hatch[1].line.colour, colour::Colour::rgb(255, 0, 0));
}

/// Without compression, so that damage reaches what the pages draw.
std::string uncompressed(std::string_view bytes) {
  QPDF file;
  file.processMemoryFile("sample", bytes.data(), bytes.size());
  QPDFWriter writer(file);
  writer.setOutputMemory();
  writer.setStreamDataMode(qpdf_s_uncompress);
  writer.write();
  const std::unique_ptr<Buffer> buffer(writer.getBuffer());
  return {reinterpret_cast<const char*>(buffer->getBuffer()), buffer->getSize()};
}

TEST(Pdf, NumbersAreReadUpToTheirLastDigit) {
  const struct {
    const char* text;
    double number;
    const char* rest;
  } cases[] = {{"12.5 m", 12.5, " m"},
               {"-.002/", -.002, "/"},
               {"+7.[", 7, "["},
               {"14138.92 7416.15 m", 14138.92, " 7416.15 m"},
               {"-.25/Name 1 scn", -.25, "/Name 1 scn"},
               {"84327668.5 0.25 l", 84327668.5, " 0.25 l"},
               {"1.5e5 0.25 0.5 l", 1.5, "e5 0.25 0.5 l"},
               {"4.5.25", 4.5, ".25"},
               {"0.1234567890123456789", 0.1234567890123456789, ""},
               {"123456789012345", 123456789012345, ""},
               {"1234567890123456789.5 l", 1234567890123456789.5, " l"},
               {"3e5", 3, "e5"},
               {"--5 w", 0, " w"},
               {"- 5", 0, " 5"}};
  for (const auto& [text, number, rest] : cases) {
    pdf::Lexer lexer(text);
    pdf::Token token;
    ASSERT_TRUE(lexer.next(token)) << text;
    // Compared exactly, so the lexer has to reach the very double that the compiler makes of the
    // same digits.
    EXPECT_EQ(token.number, number) << text;
    EXPECT_EQ(lexer.rest(), rest) << text;
  }
}

static std::string packed(const std::string& content) {
  // The bound is enough for content that does not shrink at all. Then compress sets size to what
  // it has used, and the rest is cut off.
  uLongf size = compressBound(content.size());
  std::string packed(size, '\0');
  compress(reinterpret_cast<Bytef*>(packed.data()), &size,
           reinterpret_cast<const Bytef*>(content.data()), content.size());
  packed.resize(size);
  return packed;
}

// They are read where they lie in the file, if they lie there as they are.
TEST(Pdf, LargePagesAreReadFromEachKindOfFile) {
  // The fixed seed gives the same page in every run.
  std::mt19937 random(5);
  const auto writer = makePdfWriter({});
  writer->beginPage({{0, 200 * mm, 200 * mm, 0}});
  constexpr std::size_t count = 40'000;
  const auto side = [&random] { return int(random() % 99) + 1; };
  for (std::size_t i = 0; i < count; ++i) {
    auto path = std::make_shared<geometry::Path>(*box(side(), side(), side(), side()));
    // Far spread places make numbers that compress badly, which keeps the packed content large.
    for (Point& point : path->points) point.x += int(random() % 9999);
    writer->shape({.path = path, .fill = {.colour = colour::Colour::black()}});
  }
  writer->endPage();
  const std::string plain = fileOf(*writer);

  QPDF file;
  file.processMemoryFile("plain", plain.data(), plain.size());
  QPDFObjectHandle page = file.getAllPages().at(0);
  const int packed = page.getKey("/Contents").getDict().getKey("/Length").getIntValueAsInt();
  // Makes sure that the content is beyond 256 KiB even when packed, as a small page would not try
  // what this test is for.
  ASSERT_GT(packed, 1 << 18);
  QPDFWriter locked(file);
  locked.setOutputMemory();
  // In this file the content lies enciphered, so it cannot be read from its place as it is.
  locked.setR6EncryptionParameters("", "owner", true, true, true, true, true, true, qpdf_r3p_full,
                                   true);
  locked.write();
  const std::unique_ptr<Buffer> buffer(locked.getBuffer());
  const std::string enciphered(reinterpret_cast<const char*>(buffer->getBuffer()),
                               buffer->getSize());
  std::string wrongLength = plain;
  const std::size_t digits = wrongLength.find(std::to_string(packed));
  ASSERT_NE(digits, std::string::npos);
  // Lowers the first digit of the length, so that 300000 would become 200000. The file keeps its
  // size, and the places of its objects stay right.
  --wrongLength[digits];

  for (const std::string& bytes : {plain, enciphered, wrongLength}) {
    Recorder recorder;
    ASSERT_TRUE(readPdf(bytes, recorder));
    // Also with the wrong length no shape may be missing, so the reader must not stop where the
    // length says.
    EXPECT_EQ(recorder.shapes.size(), count);
  }
}

// Large contents come in pieces, and words don't end where these do.
TEST(Pdf, WordsAreTheSameWhileTheyAreUnpacked) {
  std::string content;
  for (int i = 0; content.size() < 3 << 20; ++i) {
    content += std::to_string(i * 0.37) + (i % 7 == 0 ? " /Name" : " re\n");
    // Four of these come before the content is full. Each is a single token of 100,000 letters,
    // which gives the pieces a good chance to end within one.
    if (i % 50'000 == 0) content += '(' + std::string(100'000, char('a' + i / 50'000)) + ')';
  }
  // Once whole, and once cut off after 500,000 bytes. Both ways of reading have to make the same
  // of the part that is left.
  for (const std::string& bytes : {packed(content), packed(content).substr(0, 500'000)}) {
    const std::string whole = unpacked(bytes);
    ASSERT_GT(whole.size(), 1u << 20);
    // One lexer has all the content before it and is the measure; the other gets it bit by bit
    // from the unpacking.
    pdf::Lexer expected(whole);
    Unpacking pieces(bytes);
    pdf::Lexer lexer(pieces);
    pdf::Token token, same;
    while (expected.next(token)) {
      ASSERT_TRUE(lexer.next(same));
      ASSERT_EQ(int(same.kind), int(token.kind));
      ASSERT_EQ(same.number, token.number);
      ASSERT_EQ(same.text, token.text);
      // Well into the last third the two also have to agree on all that is still to come, whatever
      // has been unpacked by then. One such comparison is enough, so the loop ends with it.
      if (token.text == "Name" && expected.rest().size() < whole.size() / 3) {
        ASSERT_EQ(lexer.rest(), expected.rest());
        break;
      }
    }
  }
}

TEST(Pdf, ContentsAreUnpackedAsFarAsTheyCanBeRead) {
  std::string content(1 << 20, ' ');
  for (std::size_t i = 0; i < content.size(); i += 1000) content[i] = char('a' + i / 1000 % 26);
  // The name of this string hides the function, which is why the call needs its namespace.
  const std::string packed = foreign::packed(content);
  EXPECT_EQ(unpacked(packed), content);
  // Bytes behind the end of the packed data are no reason to give up what was read.
  EXPECT_EQ(unpacked(packed + "\nbehind it"), content);
  // Half of the packed bytes has to give a fair part of the content, and that part must be right
  // from its first byte on.
  const std::string part = unpacked(std::string_view(packed).substr(0, packed.size() / 2));
  EXPECT_GT(part.size(), content.size() / 4);
  EXPECT_TRUE(content.starts_with(part));
}

TEST(Pdf, DamagedFilesNeitherCrashNorHang) {
  const auto writer = makePdfWriter();
  drawSample(*writer);
  const std::string whole = uncompressed(fileOf(*writer));
  // Nothing, a bare header and a file that breaks off after 3000 bytes: all three have to be told
  // as failures.
  for (const std::string& bytes : {std::string(), std::string("%PDF-1.7"), whole.substr(0, 3000)}) {
    Recorder recorder;
    EXPECT_FALSE(readPdf(bytes, recorder).ok());
  }
  // With a fixed seed, a round that crashes will crash again in the next run.
  std::mt19937 random(1);
  for (int i = 0; i < 200; ++i) {
    std::string bytes = whole;
    // Up to 20 bytes anywhere in the file are replaced. Such a file may still be readable, so the
    // result is not checked and the reader only has to come back.
    for (int k = 0; k < 20; ++k) bytes[random() % bytes.size()] = static_cast<char>(random());
    Recorder recorder;
    (void)readPdf(bytes, recorder);
  }
}

TEST(Pdf, AFullDiskIsAFailure) {
  const auto writer = makePdfWriter();
  drawSample(*writer);
  // The file goes out through this function, and its failure has to come back with the reason
  // unchanged, not as a success.
  const Result written =
      writer->finish([](std::string_view) { return Result::failure("The disk is full."); });
  EXPECT_EQ(written.reason(), "The disk is full.");
}

}  // namespace foreign

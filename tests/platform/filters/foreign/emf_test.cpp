/*
 * Writes small drawings as EMF, reads them back into a Recorder and compares what arrives, so
 * these checks cover writer and reader together. The later tests feed the reader files that are
 * put together number by number, in 32-bit fields for EMF and in 16-bit words for the older
 * metafile. What would look wrong as a text or a line is expected to come back as a shape that is
 * filled.
 */
#include <gtest/gtest.h>

#include "base/LittleEndian.h"
#include "base/Text.h"
#include "filters/foreign/EmfReader.h"
#include "filters/foreign/EmfWriter.h"
#include "fonts/Library.h"
#include "geometry/Hits.h"
#include "platform/filters/foreign/Recorder.h"
#include "platform/filters/foreign/Samples.h"

namespace foreign {

TEST(Emf, TextsThatNoFontCouldLeanLikeAreCurves) {
  // The first matrix sends (1, 0) to (0.87, -0.5) but leaves (0, 1) upright: the baseline falls by
  // 30 degrees while the letters stand, which no turn can give. A plain turn keeps the right angle
  // between the two, so that text stays a text.
  for (const auto& [matrix, isText] :
       {std::pair(Matrix{0.87, 0, 0, -0.5, 1, 0}, false), {Matrix::rotation(30), true}}) {
    const auto writer = makeEmfWriter();
    writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
    Text text{.characters = "slant", .family = "Noto Sans", .size = 5. * mm, .matrix = matrix};
    text.fill.colour = colour::Colour::black();
    writer->text(text);
    writer->endPage();
    Recorder back;
    ASSERT_TRUE(readEmf(fileOf(*writer), back).ok());
    EXPECT_EQ(back.texts.size(), isText ? 1u : 0u);
    EXPECT_EQ(back.shapes.size(), isText ? 0u : 1u);
  }
}

TEST(Emf, EachLetterHasItsRoomWhicheverWayItIsRead) {
  for (const char* const characters : {"ooooo", "םםםםם"}) {
    const auto writer = makeEmfWriter();
    writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
    Text text{.characters = characters, .size = 5. * mm};
    // All letters of a string are the same, so a font that has the first has them all.
    const char32_t letter = toUtf32(characters)[0];
    text.family = fonts::Library::installed().findFor(letter, "Noto Sans", {})->family();
    text.fill.colour = colour::Colour::black();
    writer->text(text);
    writer->endPage();
    Recorder back;
    ASSERT_TRUE(readEmf(fileOf(*writer), back).ok());
    ASSERT_EQ(back.texts.size(), 1u) << characters;
    // Five equal letters share the width, so the last one begins after four of them, whether the
    // text runs right or left.
    EXPECT_NEAR(back.texts[0].lastLetter, back.texts[0].width * 4 / 5, mm / 10.) << characters;
  }
}

TEST(Emf, SharpCornersReachAsFarAsInTheDrawing) {
  const auto writer = makeEmfWriter();
  writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
  // The corner opens by 22.6 degrees, twice atan(2 / 10). With a line of 1 mm, a full mitre
  // reaches 0.5 / sin(11.3 degrees), about 2.55 mm, beyond the point at 10 mm.
  auto corner = std::make_shared<geometry::Path>();
  corner->moveTo({0, 2 * mm});
  corner->lineTo({10 * mm, 0});
  corner->lineTo({0, -2 * mm});
  Shape shape{.path = corner, .line = {{.width = mm}, colour::Colour::black()}};
  // The corner's 22.6 degrees lie between these two limits: the first shape loses its tip, the
  // second keeps it.
  for (const double sharpest : {29., 10.}) {
    shape.line.pen.sharpestMitre = sharpest;
    writer->shape(shape);
  }
  // The limit of 10 stays from the loop, and the shape only gets flatter: 2 mm become 1.2, which
  // closes the corner to 13.7 degrees.
  shape.matrix = Matrix::scaling(1, 0.6);
  writer->shape(shape);
  shape.line.pen.width = mm / 4.;
  writer->shape(shape);
  writer->endPage();
  const std::string file = fileOf(*writer);
  // A record begins with its type and its length in bytes, both little-endian. The count of 8 is
  // needed, as the string would otherwise end at its first zero.
  EXPECT_EQ(file.find(std::string("\x3A\0\0\0\x0C\0\0\0", 8)), std::string::npos)
      << "some programs show no lines whose corners have a limit of their own";
  Recorder back;
  ASSERT_TRUE(readEmf(file, back).ok());
  ASSERT_EQ(back.shapes.size(), 4u);
  EXPECT_LT(back.shapes[0].path->pointBox().right, 11 * mm);
  EXPECT_FALSE(back.shapes[1].line.isNone());
  EXPECT_TRUE(back.shapes[2].line.isNone()) << "office programs cut off the tip";
  // This point lies 0.2 mm before the corner, where both legs of the line cover it.
  EXPECT_TRUE(geometry::isInFill(*back.shapes[2].path, {9.8 * mm, 0}))
      << "they leave holes where parts overlap";
  EXPECT_FALSE(back.shapes[3].line.isNone()) << "areas as thin as that have gaps on screens";
}

TEST(Emf, TurnedPicturesStandUpright) {
  for (const double degrees : {90., 30.}) {
    const auto writer = makeEmfWriter();
    writer->beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}});
    writer->picture({colouredSquares(false),
                     then(Matrix::scaling(20 * mm, 20 * mm), Matrix::rotation(degrees))});
    writer->endPage();
    Recorder back;
    ASSERT_TRUE(readEmf(fileOf(*writer), back).ok());
    ASSERT_EQ(back.pictures.size(), 1u);
    // These are the two terms that turn or lean a picture. At 90 degrees the pixels themselves are
    // turned; at 30 the upright picture is larger than what is seen of it, so a group has to clip
    // it.
    EXPECT_EQ(back.pictures[0].matrix.b, 0);
    EXPECT_EQ(back.pictures[0].matrix.d, 0);
    EXPECT_EQ(back.groups.size(), degrees == 90 ? 0u : 1u)
        << "what lies beyond its edges is cut off";
    if (degrees == 90)
      EXPECT_EQ(back.pictures[0].image->colourAt({0, 0}), colour::Colour::rgb(255, 0, 200));
  }
}

TEST(Emf, ADrawingOfTheNewerKindAloneIsRefusedButAnEmptyOneIsNot) {
  // The two files differ in one field only. Each record tells its own length in bytes, so a field
  // added to the list changes that number too: 22 fields make the 88 of the first record, 7 the 28
  // of the second.
  for (const auto& [kind, isRead] : {std::pair(0x4001, true), {0x400A, false}}) {
    std::string file;
    for (const int field :
         {1,  88,         0,    0,  99, 99, 0,   0,   10000, 10000, 0x464D4520, 0x10000,
          0,  0,          3,    0,  0,  0,  100, 100, 100,   100,   70,         28,
          16, 0x2B464D45, kind, 12, 0,  14, 20,  0,   0,     0})
      appendNumber(file, std::uint32_t(field));
    Recorder drawing;
    EXPECT_EQ(readEmf(file, drawing).ok(), isRead) << kind;
  }
}

TEST(Emf, OldFramesAndTextsInPathsAreRead) {
  std::string file;
  // The frame is empty, and 100 pixels of 1 mm are drawn. Then comes a text of one byte, the euro,
  // as a path that is filled by the first brush, which is white.
  for (const int field :
       {1,   88,  0,   0,  100, 100,  0,  0, 0,  0,  0x464D4520, 0x10000, 0, 0, 9,  0,  0, 0,  100,
        100, 100, 100, 59, 8,   83,   80, 0, 0,  0,  0,          1,       0, 0, 0,  0,  1, 76, 0,
        0,   0,   0,   0,  0,   0x80, 60, 8, 62, 24, 0,          0,       0, 0, 14, 20, 0, 0,  0})
    appendNumber(file, std::uint32_t(field));
  Recorder drawing;
  ASSERT_TRUE(readEmf(file, drawing).ok());
  EXPECT_EQ(drawing.pages.at(0).area.width(), 100 * mm);
  // The text's record says that its letters start at byte 76, which is behind 19 fields of four
  // bytes.
  EXPECT_EQ(drawing.texts.at(0).characters, "€");
  EXPECT_EQ(drawing.texts.at(0).fill.colour, colour::Colour::rgb(255, 255, 255));
}

TEST(WindowsMetafile, TellsItsTextsInTheCharactersOfItsFonts) {
  // Without a size of its own: the longer side becomes six inches.
  std::string file;
  // The first number of a record is its length in words, itself included, so a longer list needs a
  // larger number there.
  const auto put = [&](std::initializer_list<int> words) {
    for (const int word : words) appendNumber(file, std::uint16_t(word));
  };
  put({1, 9, 0x300, 0, 0, 2, 0, 0, 0});
  // The height comes before the width: 1000 units across become six inches, 500 down become three,
  // and the font of 100 units becomes 0.6 inches.
  put({5, 0, 0x20C, 500, 1000});
  // A font of Russian letters, whose name is "Noto".
  put({15, 0, 0x2FB, -100, 0, 0, 0, 700, 0, 0xCC00, 0, 0, 0x6F4E, 0x6F74, 0});
  put({4, 0, 0x12D, 0});
  // Two letters share a word, and the lower byte is read first: 0xC0, then 0xEB.
  put({7, 0, 0x521, 2, 0xEBC0, 50, 30});
  put({3, 0, 0});
  Recorder drawing;
  ASSERT_TRUE(readEmf(file, drawing).ok());
  EXPECT_NEAR(drawing.pages.at(0).area.width(), 6 * unitsPerInch, mm);
  EXPECT_NEAR(drawing.pages.at(0).area.height(), 3 * unitsPerInch, mm);
  const Text& text = drawing.texts.at(0);
  EXPECT_EQ(text.characters, "Ал");
  EXPECT_EQ(text.family, "Noto");
  EXPECT_EQ(text.style.weight, 700);
  EXPECT_NEAR(text.size, 0.6 * unitsPerInch, mm / 10);
}

TEST(WindowsMetafile, OnlyThinPensHaveDashes) {
  // The files differ in the width of the pen alone. Windows draws such a pen without dashes once
  // it is wider than one, and the reader has to follow.
  for (const auto& [width, isDashed] : {std::pair(1, true), {5, false}}) {
    std::string file;
    const auto put = [&](std::initializer_list<int> words) {
      for (const int word : words) appendNumber(file, std::uint16_t(word));
    };
    put({1, 9, 0x300, 0, 0, 1, 0, 0, 0});
    put({5, 0, 0x20C, 500, 1000});
    put({8, 0, 0x2FA, 1, width, 0, 0, 0});
    put({4, 0, 0x12D, 0});
    put({8, 0, 0x325, 2, 0, 0, 900, 0});
    put({3, 0, 0});
    Recorder drawing;
    ASSERT_TRUE(readEmf(file, drawing).ok());
    EXPECT_EQ(!drawing.shapes.at(0).line.pen.dashes.empty(), isDashed) << width;
  }
}

}  // namespace foreign

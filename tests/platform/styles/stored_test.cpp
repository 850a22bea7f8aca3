/*
 * Stores text attributes, single formats and whole style lists as bytes and reads them back. The
 * records are filled so that every field differs from a fresh one; a field lost on the way then
 * shows, as it would read back as the default. Lists are also read from bytes with additions, with
 * the end cut off and with single bytes altered.
 */
#include "styles/StoredText.h"

#include <gtest/gtest.h>

#include "styles/WStyleList.h"
#include "text/EachField.h"

using text::Field;

namespace {

/// Every field with a value that no new record has.
TXT_Attributes everythingSet() {
  TXT_Attributes a;
  // Each of the types gets the same values, so one that is not stored is noticed whichever it is.
  for (text::Type& type : a.character.types) {
    type = {"Noto Sans",
            12345,
            {700, true},
            text::LineKind::thick,
            text::LineKind::thinWords,
            text::LineKind::doubled,
            text::Elevation::subscript,
            text::Capitals::small};
  }
  a.character.language = "ja";
  a.character.fill = std::make_shared<fills::Fill>(colour::Colour::grey(7));
  a.character.outline = std::make_shared<fills::Outline>(42);
  a.character.kerning = -5;
  a.character.horizontalShift = 6;
  a.character.verticalShift = 7;
  a.character.angle = -8;
  a.character.link = "https://example.org";
  a.character.field = "Name";
  text::ParagraphFormat& p = a.paragraph;
  p.alignment = text::Alignment::forced;
  p.isRightToLeft = true;
  p.spacing = {1, 2, text::SpacingUnit::length, 3, 4, 5, 6, 7, 8};
  p.indents = {1, 2, 3, 4};
  p.hyphenation = {true, true, 7, 4, 4, 9};
  p.tabs = {{{10, text::TabAlignment::decimal, true}, {20, {}, false}}, U'-', 2};
  p.bullet = {true, "Symbols", {900, false}, U'→', 3, -4};
  p.dropCap = {true, true, 5, 6};
  p.style = "Body";
  a.columns = {{{100, 10}, {200, 0}}, false};
  a.verticalAlignment = text::VerticalAlignment::bottom;
  a.isVertical = true;
  auto rules = std::make_shared<text::LineBreakRules>();
  rules->of("ja")->notAtStart = U"、。";
  a.rules = rules;
  // All fields are marked as set, so that none is left out as not belonging to the record.
  a.set = text::Fields::all();
  return a;
}

WStyleList sampleStyles() {
  WStyleList list;
  // Stored before the style that it is based on.
  EXPECT_TRUE(list.add(styles::Kind::artisticText, "Label", everythingSet()));
  EXPECT_TRUE(list.add(styles::Kind::artisticText, "Base", {}));
  // The base can only be set once both styles exist. Reading meets Label first and has to join it
  // to Base later.
  EXPECT_TRUE(list.setBase("Label", "Base"));
  EXPECT_TRUE(list.setHotKey("Label", '7'));
  list.setLineOfNew(NoteLine::callout, std::make_shared<const fills::Outline>(7000));
  text::CharacterFormat letters;
  letters.types[0].size = 700;
  list.setLettersOfNew(NoteLine::dimension, std::make_shared<const text::CharacterFormat>(letters));
  return list;
}

}  // namespace

TEST(StoredText, TypesThatAreTooSmallOrTooLargeToSeeReadBack) {
  // The expected size is the nearest one allowed: 0 becomes the smallest, twice the largest
  // becomes the largest.
  for (const std::int32_t size : {0, 1, 2 * text::largestSize}) {
    text::CharacterFormat format;
    format.types[0].size = size;
    wire::Writer out;
    styles::write(out, 1, format);
    wire::Reader in(out.bytes());
    ASSERT_TRUE(in.next());
    // This reads into the record that was written, which still has the size out of range. A size
    // that reading left alone would fail below.
    styles::read(in, format);
    EXPECT_TRUE(in.ok());
    EXPECT_EQ(format.types[0].size, std::clamp(size, text::smallestSize, text::largestSize));
  }
}

TEST(StoredText, EveryFieldReadsBack) {
  const TXT_Attributes written = everythingSet();
  wire::Writer out;
  // The formats are written once as part of the attributes and once on their own, since each can
  // be stored by itself.
  styles::write(out, 1, written);
  styles::write(out, 2, written.character);
  styles::write(out, 3, written.paragraph);

  TXT_Attributes read;
  text::CharacterFormat character;
  text::ParagraphFormat paragraph;
  std::string unknown;
  wire::Reader in(out.bytes());
  ASSERT_TRUE(in.next());
  styles::read(in, read, &unknown);
  ASSERT_TRUE(in.next());
  styles::read(in, character);
  ASSERT_TRUE(in.next());
  styles::read(in, paragraph);
  ASSERT_TRUE(in.ok());

  // Whatever the reader does not recognise is collected here. Nothing may be, or writing and
  // reading would disagree about a field.
  EXPECT_TRUE(unknown.empty());
  EXPECT_EQ(read.set, written.set);
  const TXT_Attributes plain;
  // The access that is passed in picks the same field out of any record it is given, so one body
  // compares all fields.
  text::eachField([&](Field field, auto access) {
    EXPECT_TRUE(text::isSame(access(read), access(written))) << int(field);
    // This guards the sample itself: a field added later but not filled in everythingSet equals
    // its default and fails here.
    EXPECT_FALSE(text::isSame(access(plain), access(written))) << int(field);
  });
  text::eachCharacterField([&](Field field, auto access) {
    EXPECT_TRUE(text::isSame(access(character), access(written.character))) << int(field);
  });
  EXPECT_EQ(paragraph, written.paragraph);
}

TEST(StoredStyles, ReadBackEqualAndKeepWhatANewerVersionHasAdded) {
  const WStyleList list = sampleStyles();
  const auto read = styleListFrom(toBytes(list));
  ASSERT_TRUE(read);
  EXPECT_EQ(*read, list);

  // A list written by hand, with one style whose field 5 holds an unknown field 500. The name and
  // the base come before field 1, so reading must not rely on ascending numbers.
  wire::Writer out;
  out.message(1, [&] {
    out.message(1, [&] {
      out.text(2, "New");
      out.text(3, list.defaultOf(styles::Kind::graphic)->GetName());
      out.integer(1, 2);
      out.message(5, [&] { out.text(500, "glow"); });
    });
  });
  const auto newer = styleListFrom(out.bytes());
  ASSERT_TRUE(newer);
  // The unknown field has to survive being read and written again, else opening and saving would
  // lose it.
  EXPECT_NE(toBytes(*newer).find("glow"), std::string::npos);
}

TEST(StoredStyles, DamagedBytesGiveAFailureOrWholeStyles) {
  const std::string whole = toBytes(sampleStyles());
  // At each position the bytes are first cut off, which must fail, and then kept whole with one
  // byte altered: its lowest bit, its highest bit, or all eight.
  for (std::size_t i = 0; i < whole.size(); ++i) {
    EXPECT_FALSE(styleListFrom(whole.substr(0, i)));
    for (const int flip : {0x01, 0x80, 0xFF}) {
      std::string damaged = whole;
      damaged[i] = static_cast<char>(damaged[i] ^ flip);
      // An altered byte may still give a valid list, for example with another letter in a name.
      // Such a list has to be whole enough to be stored and read again.
      if (const auto read = styleListFrom(damaged)) {
        EXPECT_TRUE(styleListFrom(toBytes(*read)));
      }
    }
  }
}

/*
 * Checks a list of named text and graphic styles in which each style sets some fields and takes
 * the others from its base, down to the default style of its kind. The tests change, remove,
 * rename and merge styles and look at the resulting properties, so they see a change arrive
 * through the chain. The last test covers the flag words that say which attributes a style sets.
 */
#include "styles/WStyleList.h"

#include <gtest/gtest.h>

using styles::Attribute;
using styles::Kind;
using text::Field;

namespace {

// Only a field named in set counts as the style's own. Without that line the size would be ignored
// and taken from the base.
TXT_Attributes sized(std::int32_t size) {
  TXT_Attributes attributes;
  attributes.character.types[0].size = size;
  attributes.set = {Field::size};
  return attributes;
}

TXT_Attributes aligned(text::Alignment alignment) {
  TXT_Attributes attributes;
  attributes.paragraph.alignment = alignment;
  attributes.set = {Field::alignment};
  return attributes;
}

// The properties are the resolved ones, with what comes from the base filled in. The name must
// exist, since GetStyle gives null for an unknown one.
const text::Type& typeOf(const WStyleList& list, const char* name) {
  return list.GetStyle(name)->GetProperties().character.types[0];
}

text::Alignment alignmentOf(const WStyleList& list, const char* name) {
  return list.GetStyle(name)->GetProperties().paragraph.alignment;
}

/// Body, and Quote based on it.
WStyleList sample() {
  WStyleList list;
  EXPECT_TRUE(list.add(Kind::paragraphText, "Body", sized(100)));
  EXPECT_TRUE(list.add(Kind::paragraphText, "Quote", aligned(text::Alignment::right), "Body"));
  return list;
}

}  // namespace

TEST(Styles, TakeFromThoseBelowWhatTheyDoNotSet) {
  WStyleList list = sample();
  const WStyleList before = list;
  EXPECT_EQ(typeOf(list, "Quote").size, 100);

  // Quote has no size of its own and follows Body to 200, but keeps the alignment that it sets
  // itself.
  ASSERT_TRUE(list.update("Body", sized(200)));
  EXPECT_EQ(typeOf(list, "Quote").size, 200);
  EXPECT_EQ(alignmentOf(list, "Quote"), text::Alignment::right);

  TXT_Attributes underlined;
  underlined.character.types[0].underline = text::LineKind::thin;
  underlined.set = {Field::underline};
  // The default lies below Body, so the underline reaches Quote through two steps. The size set by
  // Body still hides that of the default.
  list.changeDefaults(changesParagraphText, underlined);
  EXPECT_EQ(typeOf(list, "Quote").underline, text::LineKind::thin);
  EXPECT_EQ(typeOf(list, "Quote").size, 200);

  // The list as it was before is still what it was.
  EXPECT_EQ(typeOf(before, "Quote").size, 100);
  EXPECT_EQ(before, sample());
}

TEST(Styles, KeepTheirLookWhenTheOneBelowIsRemoved) {
  WStyleList list = sample();
  // Quote took its size from Body. On removal the 100 is written into Quote, which then rests on
  // the default style.
  ASSERT_TRUE(list.remove("Body"));
  EXPECT_EQ(list.GetStyle("Body"), nullptr);
  EXPECT_EQ(typeOf(list, "Quote").size, 100);
  EXPECT_TRUE(list.GetStyle("Quote")->base()->IsDefault());
}

TEST(Styles, RefuseWhatCannotBe) {
  WStyleList list = sample();
  const std::string standard = list.defaultOf(Kind::graphic)->GetName();
  // Names are shared by all kinds, so a graphic style cannot be called Body while a paragraph
  // style is. A base, though, has to be of the same kind.
  EXPECT_FALSE(list.add(Kind::graphic, "Body", {}));
  EXPECT_FALSE(list.add(Kind::graphic, "", {}));
  EXPECT_FALSE(list.add(Kind::graphic, "Frame", {}, "Body"));
  EXPECT_FALSE(list.rename("Quote", "Body"));
  EXPECT_FALSE(list.rename(standard, "Mine"));
  // Quote is based on Body already, so this would close a circle and looking up a field would not
  // end.
  EXPECT_FALSE(list.setBase("Body", "Quote"));
  EXPECT_FALSE(list.setHotKey("Body", 'a'));
  // Removing a default style answers true, yet the list still equals a fresh sample, as the next
  // line shows.
  EXPECT_TRUE(list.remove(standard));
  EXPECT_EQ(list, sample());
}

TEST(Styles, HotKeysBelongToOneStyle) {
  WStyleList list = sample();
  ASSERT_TRUE(list.setHotKey("Body", '3'));
  // Giving the key to Quote takes it from Body.
  ASSERT_TRUE(list.setHotKey("Quote", '3'));
  EXPECT_EQ(list.ofHotKey('3')->GetName(), "Quote");
  EXPECT_EQ(list.GetStyle("Body")->hotKey(), 0);
  // 0 means no key. Asking for it must not find the first style that has none.
  EXPECT_EQ(list.ofHotKey(0), nullptr);
}

TEST(Styles, MergeKeepsOrTakesThoseOfTheSameName) {
  WStyleList other;
  ASSERT_TRUE(other.add(Kind::paragraphText, "Body", sized(500)));
  ASSERT_TRUE(other.add(Kind::paragraphText, "Note", {}, "Body"));
  ASSERT_TRUE(other.add(Kind::graphic, "Quote", {}));
  ASSERT_TRUE(other.setHotKey("Body", '3'));
  const auto line = std::make_shared<const fills::Outline>(500);
  other.setLineOfNew(NoteLine::dimension, line);

  WStyleList kept = sample();
  // Body keeps its 100, and the added Note rests on this Body, not on the one it came with. The
  // graphic Quote is no counterpart of the paragraph style Quote and is added under a free name.
  // Lines and hot keys of the other list are left behind.
  kept.merge(other, WStyleList::Clash::keepsOwn);
  EXPECT_EQ(typeOf(kept, "Body").size, 100);
  EXPECT_EQ(typeOf(kept, "Note").size, 100);
  EXPECT_EQ(kept.GetStyle("Quote (1)")->kind(), Kind::graphic);
  EXPECT_EQ(kept.lineOfNew(NoteLine::dimension), nullptr);
  EXPECT_EQ(kept.ofHotKey('3'), nullptr);

  WStyleList taken = sample();
  // Now Body is replaced, and Quote, which was here before, follows it to 500. The line is the
  // very object of the other list, not a copy.
  taken.merge(other, WStyleList::Clash::takesOther);
  EXPECT_EQ(typeOf(taken, "Quote").size, 500);
  EXPECT_EQ(taken.lineOfNew(NoteLine::dimension), line);
  EXPECT_EQ(taken.ofHotKey('3'), taken.GetStyle("Body"));
}

TEST(StyleFlags, StandWhereTheyAreStored) {
  STYLEFLAGS flags;
  // One attribute can own bits in two words: here 0x800 in words 1 and 5, counted from 0. Clearing
  // it has to clear both, or the comparison after the bullet is set would find a bit left over.
  flags.set(int(Attribute::underline) + 2, true);
  EXPECT_EQ(flags.words(), (STYLEFLAGS::Words{0, 0x800, 0, 0, 0, 0x800, 0}));
  flags.set(int(Attribute::underline) + 2, false);
  flags.set(int(Attribute::bullet), true);
  EXPECT_EQ(flags.words(), (STYLEFLAGS::Words{0, 0x2000, 0x8, 0, 0, 0, 0}));

  // Each attribute has a place and members of its own.
  for (int i = 0; i < STYLEFLAGS::attributes; ++i) {
    STYLEFLAGS one;
    one.set(i, true);
    // Flags become fields and fields become flags again. If two attributes shared a member, both
    // bits would come back and the comparison would fail.
    EXPECT_EQ(STYLEFLAGS::of(one.fields()), one) << i;
    EXPECT_FALSE(one.fields().isEmpty()) << i;
  }
}

/*
 * Checks conversion between Unicode encodings, the filling of numbered places, and comparison as
 * users expect it.
 */
#include "base/Text.h"

#include <gtest/gtest.h>

TEST(Text, BrokenSurrogatesBecomeReplacementCharacters) {
  EXPECT_EQ(toUtf8(u"a\xD800z"), "a\xEF\xBF\xBDz");
  EXPECT_EQ(toUtf8(toUtf16("Maß ⌀ 𝄞")), "Maß ⌀ 𝄞");
  EXPECT_EQ(toUtf8(std::u32string{U'𝄞', 0xD800, 0x110000}), "𝄞\xEF\xBF\xBD\xEF\xBF\xBD");
  EXPECT_EQ(toUtf32("⌀𝄞").size(), 2u);
}

TEST(Text, ByteOrderMarksChangeNoCharacter) {
  EXPECT_EQ(toUtf8(u"\uFEFF\uFEFFa"), "a");
  // 0xFFFE is a mark with its bytes swapped, but here it is kept as a character.
  EXPECT_EQ(toUtf8(u"\xFFFE!"), "\xEF\xBF\xBE!");
}

TEST(Text, ArgumentsThatLookLikePlacesAreLeftAlone) {
  // The %2 that is put in for %1 is not filled in turn.
  EXPECT_EQ(filled("%2: %1, 100 %", {"%2", "x"}), "x: %2, 100 %");
  EXPECT_EQ(filled("%1 %3", {"a"}), "a %3");
}

TEST(Text, UsersExpectPart2BeforePart10) {
  EXPECT_LT(compareForUser("Part 2", "part 10"), 0);
  EXPECT_TRUE(equalsIgnoringCase("ÄRGER.PLX", "ärger.plx"));
}

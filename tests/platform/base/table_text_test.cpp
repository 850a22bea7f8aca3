/*
 * Turns tables into separated text and DIF and back, and reads ragged, hand-written and empty
 * input.
 */
#include "base/TableText.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(TableText, ComesBackWhateverStandsInIt) {
  const TextTable table{{"Flange", "a\tb, c", "3 \"\"", ""}, {"", "two\nlines", "ö", "\"x\""}};
  for (const char separator : {'\t', ',', ';'}) {
    EXPECT_EQ(fromSeparatedText(toSeparatedText(table, separator), separator), table);
  }
  EXPECT_EQ(fromDif(toDif(table, "DATA \"1\"")), table);
  // Ragged, and with the line ends of other systems.
  EXPECT_THAT(fromSeparatedText("a\tb\n\nc"),
              ElementsAre(ElementsAre("a", "b"), ElementsAre(""), ElementsAre("c")));
  EXPECT_THAT(fromSeparatedText("a, \"b, c\",", ','), ElementsAre(ElementsAre("a", "b, c", "")));
  // -1,0 with BOT starts a row, 0,12.5 is a number, and 1,0 announces a text on the next line,
  // here without quotes and with no EOD to end the data.
  EXPECT_THAT(fromDif("TABLE\n0,1\n\"\"\nDATA\n0,0\n\"\"\n-1,0\nBOT\n0,12.5\nV\n1,0\nx\n"),
              ElementsAre(ElementsAre("12.5", "x")));
  EXPECT_THAT(fromDif("no table"), ElementsAre());
}

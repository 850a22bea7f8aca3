// What is done with the words of a story: case, search, counts, sizes.
#include <gtest/gtest.h>

#include "names/commands.h"
#include "platform/text/support.h"
#include "text/Case.h"
#include "text/Commands.h"
#include "text/LanguageNumbers.h"
#include "text/Search.h"
#include "text/Sizes.h"
#include "text/Spacing.h"
#include "text/Survey.h"
#include "text/WebText.h"

namespace text {

namespace {

TEST(Words, ChangeTheirCase) {
  const struct {
    const char* text;
    Range range;
    Case wanted;
    const char* expected;
    const char* language = "en-US";
  } cases[] = {
      {"THE PUMP. IT RUNS!", {0, 18}, Case::sentences, "The pump. It runs!"},
      {"don't stop the o-ring", {0, 21}, Case::words, "Don't Stop The O-Ring"},
      {"Pump\nValve", {2, 8}, Case::upper, "PuMP\nVALve"},
      // A range that begins within a word has no capital there.
      {"the pump", {1, 8}, Case::words, "the Pump"},
      {"Straße", {0, 6}, Case::upper, "STRASSE"},
      {"ΟΔΟΣ", {0, 4}, Case::lower, "οδος"},
      {"izmir", {0, 5}, Case::upper, "İZMİR", "tr"},
      {"aB3 é", {0, 5}, Case::swapped, "Ab3 É"},
  };
  for (const auto& c : cases) {
    CharacterFormat format = noto();
    format.language = c.language;
    const Edit edit = changeCase(*Story::of(c.text, format), c.range, c.wanted);
    EXPECT_EQ(edit.story->text(), c.expected);
  }
}

TEST(Words, KeepTheirFormatsWhenTheCaseMakesThemLonger) {
  const auto story = with(Story::of("Maß ab", noto()), {3, 6}, {Field::angle},
                          [](TXT_SetAttributes& change) { change.character.angle = 5; });
  const auto upper = changeCase(*story, {0, 6}, Case::upper).story;
  ASSERT_EQ(upper->text(), "MASS AB");
  EXPECT_EQ(upper->paragraph(0).formatAt(3)->angle, 0);
  EXPECT_EQ(upper->paragraph(0).formatAt(4)->angle, 5);
}

TEST(Words, AreFoundOverTheEndsOfParagraphs) {
  const auto story = Story::of("Turn the shaft\nturn it again", noto());
  EXPECT_EQ(find(*story, "TURN", 0), (Range{0, 4}));
  EXPECT_EQ(find(*story, "turn", 1), (Range{15, 19}));
  EXPECT_EQ(find(*story, "Turn", 1, true), std::nullopt);
  EXPECT_EQ(find(*story, "shaft\nturn", 0), (Range{9, 19}));
  EXPECT_EQ(find(*story, "again\n", 0), std::nullopt);
  EXPECT_EQ(find(*story, "", 0), std::nullopt);

  // What nobody sees is no reason to miss words, unless it is asked for.
  const auto divided = Story::of("10 mm, 10\u00A0mm main\u00ADtenance");
  EXPECT_EQ(find(*divided, "10 mm", 1), (Range{7, 12}));
  EXPECT_EQ(find(*divided, "\u00A0", 0), (Range{9, 10}));
  EXPECT_EQ(find(*divided, "maintenance", 0), (Range{13, 25}));
  EXPECT_EQ(find(*divided, "\u00AD", 0), (Range{17, 18}));
}

TEST(Words, AreCounted) {
  const auto layout =
      Layout::of(Story::of("Lift it off. Don't turn!\n\n日本", noto()), {box(800000, 400000)});
  const TXT_Statistics counts = statisticsOf(*layout);
  EXPECT_EQ(counts.paragraphs, 3);
  EXPECT_EQ(counts.lines, 3);
  EXPECT_EQ(counts.sentences, 3);
  EXPECT_EQ(counts.words, 6);
  EXPECT_EQ(counts.characters, 26);
  EXPECT_FALSE(counts.overflows);
}

TEST(Words, TellTheFontsThatTheyNeed) {
  CharacterFormat format = noto();
  format.type(ScriptGroup::eastAsian).family = "Mincho";
  format.type(ScriptGroup::rightToLeft).family = "Naskh";
  const auto story =
      with(Story::of("ab 日本", format), {0, 1}, {Field::weight},
           [](TXT_SetAttributes& change) { change.character.types[0].style.weight = 700; });
  const auto fonts = fontsOf(*story);
  ASSERT_EQ(fonts.size(), 2u);
  EXPECT_TRUE(fonts.at("Noto Sans").has({400}) && fonts.at("Noto Sans").has({700}));
  EXPECT_TRUE(fonts.contains("Mincho"));
}

TEST(Commands, TurnWhatTheTextHasAndGoOnWhereItDiffers) {
  const auto plain = Story::of("lift it", noto());
  const auto run = [](const std::shared_ptr<const Story>& story, int command) {
    TXT_SetAttributes change;
    EXPECT_TRUE(HandleTXTCmd(command, story->attributes({0, 7}), change));
    return story->apply({0, 7}, change).story;
  };
  const auto isOn = [](const std::shared_ptr<const Story>& story, int command) {
    bool isChecked = false;
    EXPECT_TRUE(HandleTXTUpdateUI(story->attributes({0, 7}), command, isChecked));
    return isChecked;
  };
  for (const int command : {cmd::bold, cmd::editorItalic, cmd::underline, cmd::strikethrough,
                            cmd::superscript, cmd::subscript, cmd::bulletedList, cmd::dropCap}) {
    const auto on = run(plain, command);
    EXPECT_TRUE(isOn(on, command)) << command;
    EXPECT_EQ(*run(on, command), *plain) << command;
  }
  const auto half = with(plain, {0, 4}, {Field::weight}, [](TXT_SetAttributes& change) {
    change.character.types[0].style.weight = 700;
  });
  EXPECT_FALSE(isOn(half, cmd::bold));
  EXPECT_TRUE(isOn(run(half, cmd::bold), cmd::bold));
  // Turning the weight leaves the slant of each letter as it is.
  const auto italic = with(plain, {0, 4}, {Field::slant}, [](TXT_SetAttributes& change) {
    change.character.types[0].style.italic = true;
  });
  EXPECT_TRUE(run(italic, cmd::bold)->typingFormat(1)->types[0].style.italic);
  EXPECT_FALSE(run(italic, cmd::bold)->typingFormat(6)->types[0].style.italic);

  EXPECT_EQ(*run(run(plain, cmd::increaseIndent), cmd::decreaseIndent), *plain);
  const auto indents = [](const auto& story) { return story->paragraph(0).format->indents; };
  const auto list = run(plain, cmd::bulletedList);
  EXPECT_TRUE(isHangingIndent(list->attributes({0, 7})));
  EXPECT_EQ(indents(run(list, cmd::decreaseIndent)), indents(list));
  EXPECT_EQ(indents(run(list, cmd::increaseIndent)),
            indents(run(run(plain, cmd::increaseIndent), cmd::bulletedList)));
  TXT_SetAttributes none;
  EXPECT_FALSE(HandleTXTCmd(12345, plain->attributes({0, 7}), none));
}

TEST(Commands, HangBulletsBeforeTheirText) {
  TXT_Attributes attributes;
  attributes.character = noto();
  attributes.paragraph.bullet.isOn = true;
  for (const bool isHanging : {true, false}) {
    fitIndentsToBullet(attributes, isHanging);
    EXPECT_EQ(isHangingIndent(attributes), isHanging);
    const auto story = Story::of("Lift the cover off and turn it", noto(), attributes.paragraph);
    const auto lines = Layout::of(story, {box(350000, 900000)})->lines(0);
    ASSERT_GT(lines.size(), 1u);
    EXPECT_GT(lines[0].start.x, 50000);
    EXPECT_EQ(std::abs(lines[1].start.x - lines[0].start.x) < 1, isHanging);
    // One that needs more room than it has does not push the first line alone aside.
    attributes.paragraph.bullet.size = fromPoints(60);
    const auto wide = Story::of(story->text(), noto(), attributes.paragraph);
    const auto pushed = Layout::of(wide, {box(350000, 900000)})->lines(0);
    ASSERT_GT(pushed.size(), 1u);
    EXPECT_GT(pushed[0].start.x, lines[0].start.x);
    EXPECT_EQ(std::abs(pushed[1].start.x - pushed[0].start.x) < 1, isHanging);
    attributes.paragraph.bullet.size = 0;
  }
}

TEST(Spreading, MakesATextAsWideAndAsHighAsItIsDragged) {
  const auto story = Story::of("Remove the four screws from the cover\nand lift it off", noto());
  const auto sizeOf = [](const Edit& edit) {
    const Rect box = Layout::of(edit.story, {Frame{}})->inkBox(0);
    return std::pair{double(box.width()), double(box.height())};
  };
  const auto [width, height] = sizeOf({story, {}, {}});
  EXPECT_NEAR(sizeOf(spread(*story, Spread::letters, 1.5)).first / width, 1.5, 0.12);
  EXPECT_GT(sizeOf(spread(*story, Spread::words, 1.5)).first, width * 1.03);
  EXPECT_GT(sizeOf(spread(*story, Spread::lines, 2)).second, height * 1.5);
  EXPECT_EQ(*spread(*story, Spread::lettersAndWords, 1).story, *story);
}

TEST(WebText, KeepsWhatPagesCanShow) {
  TXT_SetAttributes change;
  change.character = noto();
  change.character.types[0].underline = LineKind::doubledWords;
  change.character.types[0].style.weight = 700;
  change.character.kerning = whole;
  change.paragraph.alignment = Alignment::forced;
  change.paragraph.dropCap.isOn = true;
  change.set = {Field::underline, Field::weight, Field::kerning, Field::alignment, Field::dropCap};
  TXT_SetAttributes web;
  keepWebAttributes(change, web);
  EXPECT_EQ(web.set, (Fields{Field::underline, Field::weight, Field::alignment}));

  const auto story = Story::of("lift it", noto());
  const auto all = Range{0, 7};
  EXPECT_EQ(*forWeb(*story->apply(all, change).story).story, *story->apply(all, web).story);

  ParagraphFormat hebrew;
  hebrew.isRightToLeft = true;
  const Edit kept = forWeb(*Story::of("\u05D0\u05D1", noto(), hebrew));
  EXPECT_EQ(kept.story->paragraph(0).format->alignment, Alignment::right);
}

TEST(Sizes, GoUpAndDown) {
  EXPECT_EQ(nextListedSize(fromPoints(12), true), fromPoints(14));
  EXPECT_EQ(nextListedSize(fromPoints(12.5), false), fromPoints(12));
  EXPECT_EQ(nextListedSize(fromPoints(2000), true), fromPoints(2000));
  EXPECT_EQ(steppedSize(fromPoints(2999.5), 3528), 10583333);
  EXPECT_EQ(steppedSize(3528, -3528), 3528);
  const Matrix twice = then(Matrix::scaling(3, 2), Matrix::rotation(30));
  EXPECT_EQ(sizeUnder(twice, 1000, true), 2000);
  EXPECT_EQ(sizeUnder(twice, 2000, false), 1000);
  EXPECT_EQ(sizeUnder(Matrix::scaling(0, 0), 1000, true), 1000);
}

}  // namespace

TEST(Languages, AreThoseOfMostPeopleInACountry) {
  const std::pair<const char*, const char*> all[] = {
      {"us", "en-US"}, {"at", "de-AT"}, {"il", "he-IL"}, {"cz", "cs-CZ"}, {"epo", ""}, {"", ""}};
  for (const auto& [country, language] : all) EXPECT_EQ(languageOfCountry(country), language);
}

}  // namespace text

#include "text/Story.h"

#include <gtest/gtest.h>

#include <random>

#include "fonts/Library.h"
#include "text/Rewording.h"

using namespace text;

namespace {

TXT_SetAttributes size(int points) {
  TXT_SetAttributes change;
  for (Type& type : change.character.types) type.size = fromPoints(points);
  change.set = Fields::ofAllScripts(Field::size);
  return change;
}

TXT_SetAttributes aligned(Alignment alignment) {
  TXT_SetAttributes change;
  change.paragraph.alignment = alignment;
  change.set = {Field::alignment};
  return change;
}

int sizeAt(const Story& story, int position) {
  const Place place = story.place(position);
  return story.paragraph(place.paragraph).formatAt(place.offset)->types[0].size;
}

TEST(Story, ParagraphsKeepTheirLookWhenOthersComeAndGo) {
  auto story = Story::of("Title\none\n\nNext\ntwo\nthree");
  for (const int title : {0, 3}) {
    const int start = story->position({title, 0});
    story = story->apply({start, start + 4}, size(30)).story;
  }
  const std::vector<std::u32string> versions[] = {
      {U"Title", U"one", U"new", U"", U"Next", U"two", U"three!"},
      {U"Title", U"Next", U"tree"},
      {U"Next", U"two", U"more"},
      {U"New", U"Title", U"", U"Next"}};
  for (const auto& words : versions) {
    const auto now = reworded(story, words);
    ASSERT_EQ(now->paragraphCount(), int(words.size()));
    for (int i = 0; i < now->paragraphCount(); ++i) {
      EXPECT_EQ(now->paragraph(i).characters, words[std::size_t(i)]);
      const bool isTitle = words[std::size_t(i)] == U"Title" || words[std::size_t(i)] == U"Next";
      if (!words[std::size_t(i)].empty() && words[std::size_t(i)] != U"New")
        EXPECT_EQ(sizeAt(*now, now->position({i, 0})) == fromPoints(30), isTitle) << i;
    }
  }
}

TEST(Story, CorrectedParagraphsKeepTheirLookWhenOthersComeBetweenThem) {
  auto story = Story::of("Fit the wheel\nTurn it twice\nOil the axle");
  story = story->apply({14, 20}, size(30)).story;
  const auto now =
      reworded(story, {U"Fit the small wheel", U"Wait", U"Turn it thrice", U"Oil the whole axle"});
  ASSERT_EQ(now->paragraphCount(), 4);
  EXPECT_EQ(sizeAt(*now, now->position({2, 0})), fromPoints(30));
  EXPECT_NE(sizeAt(*now, now->position({3, 0})), fromPoints(30));
}

}  // namespace

// A plain model, a letter and a size for each position, must agree with the story after any edit,
// and each older story must stay as it was.
TEST(Story, AgreesWithAPlainModelThroughRandomEdits) {
  struct Letter {
    char character;
    int size;
  };
  std::mt19937 random(7);
  const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
  std::vector<Letter> model;
  auto story = std::make_shared<const Story>();
  std::vector<std::pair<std::shared_ptr<const Story>, std::string>> history;

  for (int step = 0; step < 4000; ++step) {
    const auto before = story;
    const int begin = below(int(model.size()) + 1);
    const int most = below(20) == 0 ? 400 : 12;
    const int end = std::min(int(model.size()), begin + below(most));
    const int points = 5 + below(4);
    if (below(3) == 0) {
      story = story->apply({begin, end}, size(points)).story;
      for (int i = begin; i < end; ++i) model[i].size = fromPoints(points);
    } else {
      std::string text;
      for (int i = below(most); i > 0; --i) text += below(4) ? char('a' + below(26)) : '\n';
      CharacterFormat format;
      for (Type& type : format.types) type.size = fromPoints(points);
      const Edit edit =
          story->replace({begin, end}, text, std::make_shared<const CharacterFormat>(format));
      EXPECT_EQ(edit.replaced, (Range{begin, end}));
      EXPECT_EQ(edit.inserted, (Range{begin, begin + int(text.size())}));
      story = edit.story;
      std::vector<Letter> letters;
      for (char c : text) letters.push_back({c, fromPoints(points)});
      model.erase(model.begin() + begin, model.begin() + end);
      model.insert(model.begin() + begin, letters.begin(), letters.end());
    }
    ASSERT_EQ(story->length(), int(model.size()));
    const Rewording change = rewording(*before, *story);
    ASSERT_EQ(before->replace(change.replaced, story->text(change.inserted)).story->text(),
              story->text());
    if (step % 40 == 0) {
      std::string text;
      for (int i = 0; i < int(model.size()); ++i) {
        text += model[i].character;
        ASSERT_EQ(story->position(story->place(i)), i);
        if (model[i].character != '\n') {
          ASSERT_EQ(sizeAt(*story, i), model[i].size) << step << ' ' << i;
        }
      }
      ASSERT_EQ(story->text(), text);
      history.emplace_back(story, text);
    }
  }
  for (const auto& [old, text] : history) EXPECT_EQ(old->text(), text);
}

TEST(Story, TakesAnyTextFromOutside) {
  using namespace std::string_literals;
  const std::pair<std::string, std::string> cases[] = {
      {"one\r\ntwo\rthree\nfour", "one\ntwo\nthree\nfour"},
      {"a\0b\x1B[31mc\x7F"s, "ab[31mc"},
      {"tab\tstays", "tab\tstays"},
      {"broken \xC3( and \xF0\x9D\x84 cut", "broken \uFFFD( and \uFFFD cut"},
      {"\xED\xA0\xBD half a pair", "\uFFFD\uFFFD\uFFFD half a pair"},
      {"\uFEFFmark \uFFFE\U0001FFFF", "mark "},
      {"next\u0085line\u2029end", "next\nline\nend"}};
  for (const auto& [outside, inside] : cases) EXPECT_EQ(Story::of(outside)->text(), inside);

  const auto clef = Story::of("𝄞𝄞");
  EXPECT_EQ(clef->length(), 2);
  EXPECT_EQ(clef->erase({0, 1}).story->text(), "𝄞");

  std::string megabytes;
  for (int i = 0; i < 200000; ++i) megabytes += "\x01 many words without an end \xFF\r\n";
  const auto large = Story::of(megabytes);
  EXPECT_EQ(large->paragraphCount(), 200001);
  EXPECT_EQ(large->erase({10, large->length()}).story->text(), " many word");
}

TEST(Story, KeepsLinesInOneParagraphWhereAsked) {
  const auto story = Story().replace({}, "one\r\ntwo", {}, true).story;
  EXPECT_EQ(story->paragraphCount(), 1);
  EXPECT_EQ(story->characterAt(3), lineBreak);
  EXPECT_EQ(story->text(), "one\ntwo");
}

TEST(Story, TellsWhatAStretchHasInCommon) {
  auto story = Story::of("small LARGE\ncentred");
  story = story->apply({6, 11}, size(20)).story;
  story = story->apply({12, 12}, aligned(Alignment::centre)).story;
  const auto common = [&](Range range) { return story->attributes(range); };

  EXPECT_TRUE(common({0, 6}).has(Field::size));
  EXPECT_EQ(common({6, 11}).character.types[0].size, fromPoints(20));
  EXPECT_FALSE(common({0, 11}).has(Field::size));
  EXPECT_TRUE(common({0, 11}).has(Field::family));
  EXPECT_TRUE(common({0, 12}).has(Field::alignment)) << "the next paragraph is not touched";
  EXPECT_FALSE(common({0, 13}).has(Field::alignment));
  EXPECT_EQ(common({11, 11}).character.types[0].size, fromPoints(20)) << "what is typed there";

  TXT_SetAttributes usual;
  usual.character.types[0].family = fonts::Library::installed().defaultFamily();
  usual.set = {Field::family};
  story = story->apply({0, 5}, usual).story;
  EXPECT_TRUE(common({0, 11}).has(Field::family)) << "the others have it without saying so";
}

TEST(Story, ChangesOnlyWhatIsSet) {
  auto story = Story::of("bold text");
  TXT_SetAttributes bold;
  bold.character.types[0].style.weight = 700;
  bold.set = {Field::weight};
  TXT_SetAttributes italic;
  italic.character.types[0].style.italic = true;
  italic.set = {Field::slant};
  story = story->apply({0, 4}, bold).story->apply({0, 9}, italic).story;
  EXPECT_EQ(story->paragraph(0).formatAt(0)->types[0].style, (fonts::Style{700, true}));
  EXPECT_EQ(story->paragraph(0).formatAt(5)->types[0].style, (fonts::Style{400, true}));
  EXPECT_EQ(story->paragraph(0).formatAt(0)->types[1].style, fonts::Style{});
}

TEST(Story, KeepsSpacesThatCountInAnotherUnitThanTheOneThatIsSet) {
  auto story = Story::of("own\nimported");
  story = story
              ->reformatParagraphs({4, 4},
                                   [](ParagraphFormat& format) {
                                     format.spacing.unit = SpacingUnit::length;
                                     // As the font says.
                                     format.spacing.line = format.spacing.after =
                                         fromPoints(12 * 1.362);
                                     format.spacing.before = 0;
                                   })
              .story;
  TXT_SetAttributes change;
  change.paragraph.spacing.line = 2 * whole;
  change.set = {Field::spacingUnit, Field::lineSpacing};
  story = story->apply({0, story->length()}, size(12)).story->apply({0, 5}, change).story;
  const Spacing& imported = story->paragraph(1).format->spacing;
  EXPECT_EQ(imported.unit, SpacingUnit::characterHeight);
  EXPECT_EQ(imported.line, 2 * whole);
  EXPECT_EQ(imported.before, whole);
  EXPECT_NEAR(imported.after, whole, 100);
  EXPECT_EQ(story->paragraph(0).format->spacing.after, 0);
}

TEST(Story, JoinsAndSplitsParagraphsAsUsersExpect) {
  auto story = Story::of("title\n\nbody");
  story = story->apply({0, 0}, aligned(Alignment::centre)).story;
  story = story->apply({7, 7}, aligned(Alignment::right)).story;
  const auto alignments = [](const Story& of) {
    std::vector<Alignment> found;
    for (int i = 0; i < of.paragraphCount(); ++i)
      found.push_back(of.paragraph(i).format->alignment);
    return found;
  };
  using enum Alignment;
  EXPECT_EQ(alignments(*story->replace({5, 5}, "\n").story),
            (std::vector{centre, centre, none, right}));
  EXPECT_EQ(alignments(*story->erase({6, 7}).story), (std::vector{centre, right}))
      << "an empty paragraph leaves nothing behind";
  EXPECT_EQ(alignments(*story->erase({3, 9}).story), (std::vector{centre}));

  // Typing goes on in the look of what was deleted.
  story = story->apply({7, 11}, size(30)).story->erase({7, 11}).story;
  story = story->replace({7, 7}, "new").story;
  EXPECT_EQ(sizeAt(*story, 7), fromPoints(30));
}

TEST(Story, PastesWithFormats) {
  auto source = Story::of("one\ntwo\nthree");
  source = source->apply({0, 3}, size(20)).story->apply({4, 4}, aligned(Alignment::centre)).story;
  const Fragment fragment = source->copy({1, 10});
  const auto target = Story::of("[]")->replace({1, 1}, fragment).story;
  EXPECT_EQ(target->text(), "[ne\ntwo\nth]");
  EXPECT_EQ(sizeAt(*target, 1), fromPoints(20));
  EXPECT_EQ(sizeAt(*target, 0), fromPoints(12));
  EXPECT_EQ(target->paragraph(1).format->alignment, Alignment::centre);
  EXPECT_EQ(*Story().replace({}, source->copy({0, 13})).story, *source);
}

TEST(Story, SharesWhatStayed) {
  std::string text;
  for (int i = 0; i < 1000; ++i) text += "paragraph\n";
  const auto story = Story::of(text);
  const auto edited = story->replace({5003, 5005}, "x\ny").story;
  const auto shared = edited->paragraphs().sharedWith(story->paragraphs());
  EXPECT_EQ(shared.atStart, 500);
  EXPECT_EQ(shared.atEnd, 500);
  EXPECT_EQ(edited->paragraphs().sharedWith(edited->paragraphs()).atStart, 1002);
}

TEST(Story, MendsRunsFromFiles) {
  const auto format = std::make_shared<const CharacterFormat>();
  Paragraph broken{U"letters", {{-4, format}, {3, nullptr}, {2, format}, {900, format}}, nullptr};
  const auto story = Story::of({broken, Paragraph{}});
  EXPECT_EQ(story->text(), "letters\n");
  EXPECT_EQ(story->paragraph(0).runs.back().end, 7);
  EXPECT_TRUE(story->attributes({0, 8}).has(Field::size));
}

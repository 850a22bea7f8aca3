/*
 * Runs the spelling checker over short stories and compares the words it reports, then asks the
 * dictionaries and the thesaurus directly. A word is judged by the language set on its own
 * letters, so the same text can be right in one place and wrong in another. The last test covers
 * the tables that turn numeric language ids into short codes and back.
 */
#include "spelling/Checking.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "spelling/Dictionary.h"
#include "spelling/Languages.h"
#include "spelling/Thesaurus.h"

namespace spelling {
namespace {

std::vector<std::string> errorsOf(const text::Story& story) {
  std::vector<std::string> errors;
  // Each search starts at the end of the last error, so a found word is not found again and the
  // loop ends when nothing is left.
  for (auto found = nextError(story, 0, story.length()); found;
       found = nextError(story, found->end, story.length())) {
    errors.push_back(story.text(*found));
  }
  return errors;
}

TEST(Spelling, MarksWordsButNotPartNumbersAddressesAndAbbreviations) {
  using Words = std::vector<std::string>;
  // Compounds are checked part by part, so only "konwn" of "well-konwn" is reported. A soft hyphen
  // inside "tighten" is passed over, and both kinds of apostrophe are accepted in "don't". A line
  // break ends a word like a space does.
  const std::pair<const char*, Words> cases[] = {
      {"Turn teh bolt, then tighen the nut.", {"teh", "tighen"}},
      {"M8x1.25 DIN 933-A2 x17y", {}},
      {"See https://exmaple.com/teh or mail jhon@exmaple.com", {}},
      {"Don\u2019t tight\u00ADen it; don't.", {}},
      {"well-konwn", {"konwn"}},
      {"TIGHEN THE NUT", {"TIGHEN"}},
      {"First\nsecnd\nthird", {"secnd"}}};
  for (const auto& [words, errors] : cases) {
    EXPECT_EQ(errorsOf(*text::Story::of(words)), errors) << words;
  }
}

TEST(Spelling, GoesByTheLanguageOfEachWord) {
  // In the language a new story starts with, the word is unknown both times.
  const auto story = text::Story::of("Schraube Schraube");
  EXPECT_EQ(errorsOf(*story).size(), 2u);
  TXT_SetAttributes change;
  // Nobody knows this one, and a name from a file must not lead out of the folder.
  for (const char* language : {"tlh", "../../etc/x"}) {
    change.character.language = language;
    change.set = {text::Field::language};
    // The range covers the 8 letters of the first word. With no dictionary for its language that
    // word counts as unchecked, not as wrong, so only the second one is still reported.
    const auto edit = story->apply({0, 8}, change);
    EXPECT_EQ(errorsOf(*edit.story), std::vector<std::string>{"Schraube"});
    EXPECT_FALSE(Dictionary::of(language));
  }
  // British text is checked by what there is of English.
  EXPECT_TRUE(Dictionary::of("en-GB"));
}

TEST(Spelling, SuggestsWordsAndKnowsOthersLikeThem) {
  EXPECT_EQ(Dictionary::of("en-US")->suggest("tighen").front(), "tighten");
  const auto contains = [](const std::vector<Meaning>& meanings, const std::string& word) {
    return std::ranges::any_of(meanings, [&](const Meaning& meaning) {
      return std::ranges::count(meaning.words, word) > 0;
    });
  };
  EXPECT_TRUE(contains(meaningsOf("quick", "en-US"), "speedy"));
  // The answers take on the capital of the word that was asked for.
  EXPECT_TRUE(contains(meaningsOf("Quick", "en-US"), "Speedy"));
  // An inflected word gets answers in the same form: "examined", not "examine".
  EXPECT_TRUE(contains(meaningsOf("inspected", "en-US"), "examined"));
  EXPECT_TRUE(meaningsOf("qwzx", "en-US").empty());
}

TEST(Languages, AreFoundByTheirVeryCountryFirst) {
  // The low 10 bits of an id are the language and the bits above them the country. 0x1409 is
  // English (0x09) of a country without an entry of its own, so it falls back to "US"; an unknown
  // language such as 0x03FF gives "XX".
  const std::pair<int, const char*> cases[] = {
      {0x0809, "UK"}, {0x0409, "US"}, {0x0C0C, "CF"}, {0x040C, "FR"}, {0x0807, "SD"},
      {0x0804, "CS"}, {0x0416, "BR"}, {0x0816, "PO"}, {0x1409, "US"}, {0x03FF, "XX"}};
  for (const auto& [langId, code] : cases) EXPECT_EQ(LangIdToLanguageCode(langId), code) << langId;
  EXPECT_EQ(LanguageCodeToLangId("UK"), 0x0809);
  EXPECT_EQ(LanguageCodeToLangId("NO"), 0x0814);
  EXPECT_EQ(DialectToLanguage("CF"), "FR");
  EXPECT_EQ(languageOf(0x0407), "de-DE");
}

}  // namespace
}  // namespace spelling

#include "filters/exchange/Fitting.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

#include "base/Text.h"
#include "filters/foreign/Letters.h"
#include "fonts/Library.h"

namespace filters {
namespace {

using foreign::Text;

/// So much of a blank may be taken away.
constexpr double mostTaken = 0.5;
constexpr std::array<const char*, 4> kinds{"sans-serif", "serif", "monospace", "cursive"};

/// Files write the names of fonts without their blanks, or with too many.
bool isWanted(const fonts::Found& found, const std::string& family) {
  const auto bare = [](std::string name) {
    std::erase(name, ' ');
    return toLower(name);
  };
  return found.face && bare(found.face->family()) == bare(family);
}

/// The family whose letters are seen: another one stands in for those that a font lacks.
std::string seenFamily(const Text& run, const ChosenFont& font) {
  for (const char32_t character : toUtf32(run.characters)) {
    if (character == U' ') continue;
    if (!font.face || font.face->has(character)) break;
    const auto other = fonts::Library::installed().findFor(character, font.family, run.style);
    return other ? other->family() : font.family;
  }
  return font.family;
}

/// The letters of a run from one blank to the next.
struct Word {
  double wanted = 0;   ///< how long the file has it
  double natural = 0;  ///< and the font
  int letters = 0;
  /// Of the blanks behind it, in the font.
  double blank = 0;
  int blanks = 0;
};

/// How much room all characters before each place take, whichever way they run.
std::vector<double> roomsBefore(const Text& natural) {
  std::vector<double> rooms(natural.characters.size() + 1);
  for (std::size_t i = 0; i < natural.letters.size(); ++i) {
    const foreign::Letter& letter = natural.letters[i];
    const double next = i + 1 < natural.letters.size() ? natural.letters[i + 1].x : natural.width;
    rooms[std::min<std::size_t>(letter.character, rooms.size() - 2) + 1] += next - letter.x;
  }
  std::partial_sum(rooms.begin(), rooms.end(), rooms.begin());
  return rooms;
}

/// Of the last character, or its part of a letter that stands for several.
double roomOfLast(const Text& natural, const std::vector<double>& rooms) {
  std::size_t last = 0;
  for (const foreign::Letter& letter : natural.letters)
    last = std::max(last, std::size_t(letter.character));
  const std::size_t count = toUtf32(std::string_view(natural.characters).substr(last)).size();
  return (rooms.back() - rooms[last]) / double(std::max<std::size_t>(count, 1));
}

std::vector<Word> wordsOf(const Text& run, double width, const std::vector<double>& rooms) {
  const std::string& characters = run.characters;
  std::vector<Word> words;
  for (std::size_t begin = 0; begin < characters.size();) {
    const std::size_t end = std::min(characters.find(' ', begin), characters.size());
    const std::size_t next = std::min(characters.find_first_not_of(' ', end), characters.size());
    const std::size_t number = words.size();
    const double from = number == 0                   ? 0
                        : number <= run.blanks.size() ? run.blanks[number - 1].to
                                                      : width;
    const double blank = rooms[next] - rooms[end];
    // The width holds those at the end, too.
    const double to = number < run.blanks.size() ? run.blanks[number].from : width - blank;
    words.push_back(
        {.wanted = to - from,
         .natural = rooms[end] - rooms[begin],
         .letters = int(toUtf32(std::string_view(characters).substr(begin, end - begin)).size()),
         .blank = blank,
         .blanks = int(next - end)});
    begin = next;
  }
  return words;
}

/// What the file adds to each of a run's blanks: one number for all that stand together.
std::vector<double> spacesBetweenWords(const Text& run) {
  std::vector<double> spaces;
  const std::string& characters = run.characters;
  for (std::size_t end = 0; run.wordSpace != 0;) {
    const std::size_t begin = characters.find(' ', end);
    end = characters.find_first_not_of(' ', begin);
    if (end == characters.npos) break;
    spaces.push_back(run.wordSpace * double(end - begin));
  }
  return spaces;
}

/// How much wider the file has most of its words. A single sign that the fonts have in very
/// different widths doesn't count.
double usualStretch(std::vector<Word> words) {
  std::ranges::sort(words, {},
                    [](const Word& word) { return word.wanted / std::max(word.natural, 1e-9); });
  double whole = 0;
  for (const Word& word : words) whole += word.natural;
  double passed = 0;
  for (const Word& word : words) {
    passed += word.natural;
    if (passed > 0 && 2 * passed >= whole) return std::clamp(word.wanted / word.natural, 0.5, 2.0);
  }
  return 1;
}

}  // namespace

ChosenFont fontFor(const Text& run) {
  const fonts::Library& library = fonts::Library::installed();
  const auto faceOf = [&](const std::string& family) {
    return library.find(family, run.style).face;
  };
  std::vector<std::string> families{run.family};
  for (const std::string& other : split(run.likeness, ',')) {
    if (!trimmed(other).empty()) families.emplace_back(trimmed(other));
  }
  for (std::size_t i = 0; i < families.size(); ++i) {
    const std::string& family = families[i];
    const fonts::Found found = library.find(family, run.style);
    if (!found.face) return {run.family, nullptr, true, false};
    if (isWanted(found, family)) return {found.face->family(), found.face, i > 0, false};
    if (family.empty() || std::ranges::count(kinds, family) > 0) {
      // A name stays where that changes no letter: other machines may have the font.
      const bool keepsName = i > 0 && run.width <= 0 && faceOf(run.family) == found.face;
      return {keepsName ? run.family : found.face->family(), found.face, true, i > 0};
    }
    // Some fonts have a stand-in whose letters are just as wide. What looks like all unknown ones
    // is none.
    const bool isUsual =
        std::ranges::any_of(kinds, [&](const char* kind) { return faceOf(kind) == found.face; });
    if (!isUsual) return {family, found.face, true, false};
  }
  return {run.family, faceOf(run.family), true, true};
}

Fitting fittingOf(const Text& run, const ChosenFont& font, bool mayStretch) {
  if (run.width <= 0) return {.letterSpace = run.letterSpace, .blanks = spacesBetweenWords(run)};
  Text natural = run;
  natural.width = 0;
  natural.family = seenFamily(run, font);
  natural.anchor = Text::Anchor::start;
  natural = foreign::withLetters(natural);
  if (run.capitalHeight > 0 && !natural.letters.empty())
    natural.width -=
        foreign::roomBehind(*natural.face, natural.letters.back().glyph) * run.size / fonts::em;
  const std::vector<double> rooms = roomsBefore(natural);
  const double width = run.lastLetter > 0 ? run.lastLetter + roomOfLast(natural, rooms) : run.width;
  std::vector<Word> words = wordsOf(run, width, rooms);
  if (run.blanks.empty() || words.size() != run.blanks.size() + 1) {
    // Its length is all that is known, and how much of that lies between its words.
    const double spaces = run.wordSpace * double(std::ranges::count(run.characters, ' '));
    words = {{.wanted = width - spaces,
              .natural = natural.width,
              .letters = int(toUtf32(run.characters).size())}};
  }
  if (run.fit != Text::Fit::spaced && mayStretch && natural.width > 0)
    return {.stretch = std::clamp(width / natural.width, 0.01, 100.0)};
  double wanted = 0;
  double usual = 0;
  int gaps = 0;
  for (const Word& word : words) {
    wanted += word.wanted;
    usual += word.natural;
    gaps += word.letters - 1;
  }
  Fitting fitting;
  // Another font runs wider or narrower: the text keeps its length, so that it fits where it
  // stands. Files know the end of their last letter only roughly.
  constexpr double widestFont = 1.35;
  if (font.isSubstitute && mayStretch && usual > 0) {
    fitting.stretch = std::min(usualStretch(words), widestFont);
    // Letters that are still farther from each other stand apart.
    if (fitting.stretch == widestFont && gaps > 0)
      fitting.letterSpace = (wanted / widestFont - usual) / gaps;
  } else if (gaps > 0 && std::abs(wanted - usual) >= run.size * std::clamp(0.03 * gaps, 0.1, 0.5)) {
    fitting.letterSpace = (wanted - usual) / gaps;
  } else {
    fitting.letterSpace = run.letterSpace;
  }

  if (words.size() == 1) {
    fitting.blanks = spacesBetweenWords(run);
    for (double& blank : fitting.blanks) blank /= fitting.stretch;
    return fitting;
  }

  // Each word begins where it began, or else the errors would add up. Those of whole pixels do.
  const double tolerance = run.size / (run.lastLetter > 0 ? 15 : 30);
  double place = 0;
  bool isRight = true;
  for (std::size_t i = 0; i + 1 < words.size(); ++i) {
    const Word& word = words[i];
    place += word.natural + fitting.letterSpace * (word.letters + word.blanks) + word.blank;
    // Words never run into each other.
    const double extra =
        std::max(run.blanks[i].to / fitting.stretch - place, -word.blank * mostTaken);
    const bool isNear = std::abs(extra) < tolerance;
    fitting.blanks.push_back(isNear ? 0 : extra);
    if (!isNear) place += extra;
    isRight = isRight && isNear;
  }
  if (isRight) fitting.blanks.clear();
  return fitting;
}

}  // namespace filters

// How a criteria file tells of the look of letters.

#include <algorithm>
#include <limits>

#include "module/finding/CriteriaBlocks.h"

namespace finding {

namespace {

/// The words in which all versions tell how letters look, by their places of today.
using LetterWords = std::array<std::int64_t, 24>;
constexpr std::size_t fontWord = 12;
constexpr std::size_t sizeWord = 15;
constexpr std::size_t lookWord = 18;
constexpr std::size_t alignmentWord = 21;

template <class Value>
struct LookBits {
  Condition<Value> LetterTest::*member;
  int flagWord;
  int shift;
  int count;
};

template <class Visit>
void eachLookBits(Visit&& visit) {
  visit(LookBits<text::LineKind>{&LetterTest::underline, 2, 18, 7});
  visit(LookBits<text::LineKind>{&LetterTest::strikeout, 3, 21, 7});
  visit(LookBits<text::LineKind>{&LetterTest::overline, 4, 24, 7});
  visit(LookBits<text::Capitals>{&LetterTest::capitals, 5, 27, 3});
  visit(LookBits<text::Elevation>{&LetterTest::elevation, 6, 29, 3});
}

LetterWords wordsOf(const LetterTest& test) {
  LetterWords words{};
  words[0] = test.family.isOn;
  words[1] = test.style.isOn;
  words[7] = test.size.isOn;
  words[8] = test.alignment.isOn;
  // Fonts have names: see the end of the file.
  words[fontWord] = -1;
  words[sizeWord] = test.size.value;
  words[lookWord] = fonts::StyleSet(test.style.value).bits();
  eachLookBits([&](const auto& bits) {
    words[bits.flagWord] = (test.*bits.member).isOn;
    words[lookWord] |= std::int64_t((test.*bits.member).value) << bits.shift;
  });
  words[alignmentWord] = std::int64_t(test.alignment.value);
  return words;
}

void take(const LetterWords& words, LetterTest& test, CriteriaBlock& block) {
  test.family.isOn = words[0] != 0 && !block.isBefore(Format::now);
  test.style.isOn = words[1] != 0;
  test.size.value = std::int32_t(words[sizeWord]);
  test.size.isOn = words[7] != 0;
  test.alignment.isOn = words[8] != 0;
  const auto isWithin = [](std::int64_t value, std::int64_t lowest, std::int64_t highest) {
    return value >= lowest && value <= highest;
  };
  if (!isWithin(words[alignmentWord], 0, 5) ||
      (test.size.isOn && !isWithin(words[sizeWord], text::smallestSize, text::largestSize))) {
    return block.fail();
  }
  test.alignment.value = text::Alignment(words[alignmentWord]);
  test.style.value = fonts::StyleSet(std::uint32_t(words[lookWord])).nearest({});
  eachLookBits([&]<class Value>(const LookBits<Value>& bits) {
    const std::int64_t value = words[lookWord] >> bits.shift & (bits.count > 4 ? 7 : 3);
    if (value >= bits.count) return block.fail();
    test.*bits.member = {Value(value), words[bits.flagWord] != 0};
  });
}

void readOldWords(CriteriaBlock& block, LetterWords& words) {
  constexpr std::int64_t least = std::numeric_limits<std::int32_t>::min();
  constexpr std::int64_t most = std::numeric_limits<std::int32_t>::max();
  std::array<std::int64_t, 20> old{};
  for (std::int64_t& word : old) block.number(word, least, most);
  if (!block.isBefore(Format::v8)) {
    std::copy_n(old.begin(), 9, words.begin());
    std::copy_n(old.begin() + 9, 10, words.begin() + 11);
    words[alignmentWord] = old[19];
    return;
  }
  std::size_t word = 0;
  for (const int bit : {2, 3, 4, 5, 6, 7, 8, 10, 14}) words[word++] = old[0] >> bit & 1;
  std::copy_n(old.begin() + 4, 5, words.begin() + 11);
  std::copy_n(old.begin() + 9, 3, words.begin() + 18);
  words[alignmentWord] = old[15];
  constexpr std::size_t oldestWords = 1'312;
  block.gap(oldestWords - 4 * old.size());
}

}  // namespace

void storeLetters(CriteriaBlock& block, LetterTest& test) {
  const std::size_t size = block.isBefore(Format::v8)    ? 1'584
                           : block.isBefore(Format::v10) ? 352
                                                         : 624;
  block.item(size, [&] {
    block.flag(test.words.isOn);
    block.flag(test.matchesCase);
    storeUnit(block, test.size.unit);
    block.gap(4);
    LetterWords words = wordsOf(test);
    if (block.isBefore(Format::v10)) {
      words = {};
      readOldWords(block, words);
    } else {
      for (std::int64_t& word : words) {
        block.number(word, std::numeric_limits<std::int32_t>::min(),
                     std::numeric_limits<std::int32_t>::max());
      }
    }
    if (block.isReading()) take(words, test, block);
    block.text(test.words.value, 256);
  });
}

}  // namespace finding

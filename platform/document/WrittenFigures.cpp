#include "document/WrittenFigures.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "base/Units.h"
#include "document/Links.h"
#include "document/Masters.h"
#include "document/NumberedProperties.h"
#include "document/Recipe.h"
#include "document/TextFrames.h"
#include "document/TextPlace.h"
#include "text/Story.h"

namespace document {

namespace {

constexpr std::string_view digits = "0123456789";

/// Whether these are words around a number, and no digits that make another one of it.
bool areAroundNumber(std::string_view left, std::string_view right) {
  constexpr std::string_view signs = ".,/";
  const std::size_t last = left.find_last_not_of(signs), next = right.find_first_not_of(signs);
  return (last == left.npos || digits.find(left[last]) == digits.npos) &&
         (next == right.npos || digits.find(right[next]) == digits.npos);
}

/// Whether they end in what tells a diameter, a radius or a thread.
bool endInSign(std::string_view words) {
  static constexpr std::string_view signs[] = {"⌀", "Ø", "ø", "∅", "R", "M"};
  return std::ranges::any_of(signs, [&](std::string_view sign) { return words.ends_with(sign); });
}

/// Whether they are the measure and the letter of a fit, whose grade follows: "8 h" in "8 h8", and
/// "6 H7/m" in "6 H7/m6".
bool endInFit(std::string_view words, const std::string& measure) {
  constexpr std::string_view letters = "ABCDEFGHJKMNPRSTUVZabcdefghjkmnprstuvz";
  const std::size_t last = words.find_last_not_of(letters);
  if (last == words.npos || last + 1 == words.size()) return false;
  words = words.substr(0, last + 1);
  if (words.ends_with('/')) {
    words.remove_suffix(1);
    return endInFit(words.substr(0, words.find_last_not_of(digits) + 1), measure);
  }
  if (words.ends_with(' ')) words.remove_suffix(1);
  return words.ends_with(measure);
}

/// Where a measure stands among words, if it does so once: 20 in "20 +0.20", the first 8 in "8 h8",
/// the second 4 in "4x ⌀4".
std::size_t placeOf(const std::string& measure, const std::string& words) {
  std::vector<std::size_t> found, signedOnes;
  for (std::size_t place = words.find(measure); !measure.empty() && place != words.npos;
       place = words.find(measure, place + 1)) {
    const std::string before = words.substr(0, place);
    if (!areAroundNumber(before, words.substr(place + measure.size()))) continue;
    if (endInFit(before, measure)) continue;
    found.push_back(place);
    if (endInSign(before)) signedOnes.push_back(place);
  }
  if (found.size() > 1) found = signedOnes;
  return found.size() == 1 ? found.front() : words.npos;
}

/// What it says without words around the measure.
std::string measureOf(Draft& draft, NodeId dimension, DimensionRecipe recipe, NodeId text) {
  recipe.isDynamic = true;
  recipe.prefix.clear();
  recipe.suffix.clear();
  setMeasures(draft, dimension, recipe);
  rebuild(draft, dimension);
  return draft.find(text)->details->story->text();
}

/// Such as 12,50 and .5 in "12,50 +.5".
std::vector<std::string_view> numbersIn(std::string_view words) {
  constexpr std::string_view signs = "0123456789.,";
  std::vector<std::string_view> numbers;
  while (words.find_first_of(signs) != words.npos) {
    words.remove_prefix(words.find_first_of(signs));
    const std::string_view number = words.substr(0, words.find_first_not_of(signs));
    words.remove_prefix(number.size());
    // A sign behind the last digit belongs to the sentence.
    numbers.push_back(number.substr(0, number.find_last_of(digits) + 1));
  }
  return numbers;
}

bool showsZeros(std::string_view number) {
  return number.ends_with('0') && number.find_first_not_of(digits) != number.npos;
}

/// Lets a dimension tell its measure as a number is written: with the same decimal sign, whatever
/// the user's country writes, with or without a zero before it, and with zeros that nobody needs.
void writeAs(Draft& draft, NodeId dimension, DimensionRecipe& recipe, std::string_view number) {
  const std::size_t sign = number.find_first_not_of(digits);
  const bool hasDecimals = sign != number.npos;
  if (hasDecimals) recipe.showsLeadingZero = sign > 0;
  if (showsZeros(number)) recipe.precision = int(number.size() - sign - 1);
  draft.changeDetails(dimension, [&](Details& details) {
    setTextProperty(details, decimalSignProperty,
                    hasDecimals ? std::string(1, number[sign]) : std::string());
    details.properties.erase(allDecimalsProperty);
    if (showsZeros(number)) details.properties[allDecimalsProperty] = std::int64_t(1);
  });
}

/// Null for what measures nothing, such as a callout.
const DimensionRecipe* measuresAround(const Version& version, const Node& text) {
  const Node* const around = version.parent(text);
  const Recipe* const recipe = around && around->details ? around->details->recipe.get() : nullptr;
  const auto* const dimension = recipe ? recipe->as<DimensionRecipe>() : nullptr;
  return dimension && dimension->kind != DimensionRecipe::Kind::leader ? dimension : nullptr;
}

}  // namespace

bool replaceMeasure(const Version& version, const Node& text, const std::string& words) {
  const DimensionRecipe* const dimension = measuresAround(version, text);
  if (!dimension || !dimension->isDynamic) return false;
  const std::string now = text.details->story->text();
  const std::size_t around = dimension->prefix.size() + dimension->suffix.size();
  return now.size() > around &&
         placeOf(now.substr(dimension->prefix.size(), now.size() - around), words) == words.npos;
}

void keepWritten(Draft& draft, NodeId text, const text::Story& before) {
  const Node* const node = draft.find(text);
  const DimensionRecipe* const dimension = node ? measuresAround(draft.version(), *node) : nullptr;
  const std::shared_ptr<const text::Story> story = node ? node->details->story : nullptr;
  if (!dimension || story->text() == before.text()) return;
  const Node* const around = draft.version().parent(*node);
  const NodeId id = around->id;
  DimensionRecipe written = *dimension;
  const std::string words = story->text();
  // One whose zeros are taken away is as exact as any other.
  if (around->details->properties.contains(allDecimalsProperty))
    written.precision = std::max(written.precision, DimensionRecipe().precision);
  const DimensionRecipe asBefore = written;
  // Zeros that nobody needs tell which number is meant, such as 8.0 in "8.0 h8" and "8x 8.0".
  std::vector<std::string_view> numbers = numbersIn(words);
  const auto others = std::ranges::stable_partition(numbers, showsZeros);
  numbers.insert(others.begin(), std::string_view());  // as it is written by itself
  std::string measure;
  std::size_t place = words.npos;
  for (const std::string_view number : numbers) {
    written = asBefore;
    // The unit may have made way for a tolerance.
    if (!number.empty()) written.showsUnits = false;
    writeAs(draft, id, written, number);
    measure = measureOf(draft, id, written, text);
    if (!measure.starts_with(number)) continue;
    place = placeOf(measure, words);
    if (place != words.npos) break;
  }
  setStory(draft, text, story);
  if (place == words.npos) {
    written = asBefore;
    writeAs(draft, id, written, {});
    written.isDynamic = false;
  } else {
    written.isDynamic = true;
    written.prefix = words.substr(0, place);
    written.suffix = words.substr(place + measure.size());
  }
  setMeasures(draft, id, written);
}

void rewrite(Draft& draft, NodeId text, std::shared_ptr<const text::Story> story) {
  const Node before = *draft.find(text);
  setStory(draft, text, std::move(story));
  keepWritten(draft, text, *before.details->story);
  stayInPlace(draft, before);
}

DimensionRecipe withUnitInUse(const DimensionRecipe& before, DimensionRecipe now) {
  const auto unitOf = [](const DimensionRecipe& each) {
    return units::isLength(Unit(each.units)) ? Unit(each.units) : Unit::millimetre;
  };
  const std::string& words = now.suffix;
  const std::size_t first = words.find_first_not_of(' ');
  if (unitOf(now) == unitOf(before) || before.showsUnits || first == words.npos) return now;
  const std::size_t end = std::min(words.find(' ', first), words.size());
  const auto one = units::parse("1" + words.substr(first, end - first), unitOf(now));
  if (!one || std::abs(*one - units::toBase(1, unitOf(before))) > 0.5) return now;
  now.suffix.erase(0, end);
  now.showsUnits = true;
  return now;
}

void changeAffixes(Draft& draft, NodeId dimension, const DimensionRecipe& before,
                   DimensionRecipe& now) {
  const Node* text = nullptr;
  draft.version().forEachChild(*draft.find(dimension), [&](const Node& member) {
    if (isText(member)) text = &member;
  });
  if (!text || now.isDynamic || text->details->story->length() == 0) return;
  std::shared_ptr<const text::Story> story = text->details->story;
  const auto lengthOf = [](const std::string& words) { return int(toUtf32(words).size()); };
  if (!before.isDynamic && now.prefix != before.prefix) {
    const bool isThere = story->text().starts_with(before.prefix);
    story = story->replace({0, isThere ? lengthOf(before.prefix) : 0}, now.prefix).story;
  }
  if (!before.isDynamic && now.suffix != before.suffix) {
    const int end = story->length();
    const bool isThere = story->text().ends_with(before.suffix);
    story = story->replace({end - (isThere ? lengthOf(before.suffix) : 0), end}, now.suffix).story;
  }
  if (story != text->details->story) setStory(draft, text->id, story);
  if (!story->text().starts_with(now.prefix)) now.prefix.clear();
  if (!story->text().ends_with(now.suffix)) now.suffix.clear();
}

}  // namespace document

#include "document/WrittenFigures.h"

#include <algorithm>
#include <cmath>

#include "base/Units.h"
#include "document/Links.h"
#include "document/Masters.h"
#include "document/NumberedProperties.h"
#include "document/Recipe.h"
#include "document/TextFrames.h"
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

/// Where a measure stands among words, if it does so once: 20 in "20 +0.20", the second 4 in
/// "4x ⌀4".
std::size_t placeOf(const std::string& measure, const std::string& words) {
  std::vector<std::size_t> found, signedOnes;
  for (std::size_t place = words.find(measure); !measure.empty() && place != words.npos;
       place = words.find(measure, place + 1)) {
    const std::string before = words.substr(0, place);
    if (!areAroundNumber(before, words.substr(place + measure.size()))) continue;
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

/// Whether it tells zeros that nobody needs, as in 12.50.
void showAllDecimals(Draft& draft, NodeId dimension, bool shows) {
  draft.changeDetails(dimension, [shows](Details& details) {
    details.properties.erase(allDecimalsProperty);
    if (shows) details.properties[allDecimalsProperty] = std::int64_t(1);
  });
}

/// Whether it tells 12,5 or 12.5, whatever the user's country writes; without a sign as that does.
void showDecimalSign(Draft& draft, NodeId dimension, const char* sign) {
  draft.changeDetails(
      dimension, [sign](Details& details) { setTextProperty(details, decimalSignProperty, sign); });
}

/// The number as it stands among words that tell it with more zeros, as 12.50 for 12.5; from then
/// on there are as many decimals. Else it is as before.
std::string measureWithZeros(Draft& draft, NodeId dimension, DimensionRecipe& recipe, NodeId text,
                             const std::string& words) {
  constexpr int most = 6;
  const std::string shortest = measureOf(draft, dimension, recipe, text);
  const std::string number = shortest.substr(0, shortest.find_last_of(digits) + 1);
  if (placeOf(shortest, words) != words.npos || words.find(number) == words.npos) return shortest;
  const int precision = recipe.precision;
  showAllDecimals(draft, dimension, true);
  for (recipe.precision = 1; recipe.precision <= most; ++recipe.precision) {
    std::string measure = measureOf(draft, dimension, recipe, text);
    if (measure.starts_with(number) && placeOf(measure, words) != words.npos) return measure;
  }
  showAllDecimals(draft, dimension, false);
  recipe.precision = precision;
  return shortest;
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
  if (around->details->properties.contains(allDecimalsProperty)) {
    written.precision = std::max(written.precision, DimensionRecipe().precision);
    showAllDecimals(draft, id, false);
  }
  showDecimalSign(draft, id, "");
  std::string measure = measureOf(draft, id, written, text);
  std::size_t place = placeOf(measure, words);
  // The unit may have made way for a tolerance, .5 is 0.5, and 12,5 is 12.5.
  const DimensionRecipe asBefore = written;
  for (const char* sign : {"", ",", "."}) {
    if (place != words.npos) break;
    showDecimalSign(draft, id, sign);
    for (const bool changesZero : {false, true}) {
      if (place != words.npos) break;
      written.showsUnits = false;
      written.showsLeadingZero = asBefore.showsLeadingZero != changesZero;
      measure = measureWithZeros(draft, id, written, text, words);
      place = placeOf(measure, words);
    }
  }
  setStory(draft, text, story);
  if (place == words.npos) {
    showDecimalSign(draft, id, "");
    written = asBefore;
    written.isDynamic = false;
  } else {
    written.isDynamic = true;
    written.prefix = words.substr(0, place);
    written.suffix = words.substr(place + measure.size());
  }
  setMeasures(draft, id, written);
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

}  // namespace document

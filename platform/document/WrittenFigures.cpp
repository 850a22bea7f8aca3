#include "document/WrittenFigures.h"

#include "document/Links.h"
#include "document/Masters.h"
#include "document/Recipe.h"
#include "document/TextFrames.h"
#include "text/Story.h"

namespace document {

namespace {

/// Whether these are words around a number, and no digits that make another one of it.
bool areAroundNumber(std::string_view left, std::string_view right) {
  constexpr std::string_view digits = "0123456789", signs = ".,/";
  const std::size_t last = left.find_last_not_of(signs), next = right.find_first_not_of(signs);
  return (last == left.npos || digits.find(left[last]) == digits.npos) &&
         (next == right.npos || digits.find(right[next]) == digits.npos);
}

/// Where a measure stands among words, if it does so once: 20 in "20 +0.20".
std::size_t placeOf(const std::string& measure, const std::string& words) {
  std::size_t found = words.npos;
  for (std::size_t place = words.find(measure); !measure.empty() && place != words.npos;
       place = words.find(measure, place + 1)) {
    if (!areAroundNumber(words.substr(0, place), words.substr(place + measure.size()))) continue;
    if (found != words.npos) return words.npos;
    found = place;
  }
  return found;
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

}  // namespace

void keepWritten(Draft& draft, NodeId text, const text::Story& before) {
  const Node* const node = draft.find(text);
  const Node* const around = node ? draft.version().parent(*node) : nullptr;
  const Recipe* const recipe = around && around->details ? around->details->recipe.get() : nullptr;
  const auto* const dimension = recipe ? recipe->as<DimensionRecipe>() : nullptr;
  const std::shared_ptr<const text::Story> story = node ? node->details->story : nullptr;
  if (!dimension || dimension->kind == DimensionRecipe::Kind::leader ||
      story->text() == before.text())
    return;
  const NodeId id = around->id;
  DimensionRecipe written = *dimension;
  const std::string words = story->text();
  std::string measure = measureOf(draft, id, written, text);
  std::size_t place = placeOf(measure, words);
  // The unit may have made way for a tolerance.
  const bool showedUnit = written.showsUnits;
  if (place == words.npos && showedUnit) {
    written.showsUnits = false;
    measure = measureOf(draft, id, written, text);
    place = placeOf(measure, words);
  }
  setStory(draft, text, story);
  written.isDynamic = place != words.npos;
  if (written.isDynamic) {
    written.prefix = words.substr(0, place);
    written.suffix = words.substr(place + measure.size());
  } else {
    written.showsUnits = showedUnit;
  }
  setMeasures(draft, id, written);
}

}  // namespace document

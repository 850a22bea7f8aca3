#include "module/movies/ActionKinds.h"

#include <algorithm>

#include "base/Strings.h"
#include "names/texts/movies.h"

namespace movies {

namespace {

using Item = BEHAVIORITEM;

const std::vector<ActionFields>& allFields() {
  using enum Content;
  static const std::vector<ActionFields::Way> places{
      {.name = texts::actionOnLevel, .number = level},
      {.name = texts::actionInSymbol, .text2 = symbol}};
  static const std::vector<ActionFields> fields{
      {.kind = Item::play, .name = texts::actionPlay, .hasTarget = true},
      {.kind = Item::stop, .name = texts::actionStop, .hasTarget = true},
      {.kind = Item::goTo,
       .name = texts::actionGoTo,
       .hasTarget = true,
       .ways = {{.name = texts::actionByLabel, .text = label},
                {.name = texts::actionByFrame, .number = frame},
                {.name = texts::actionBySteps, .number = steps}}},
      {.kind = Item::loadMovie, .name = texts::actionLoadMovie, .ways = places, .text = movie},
      {.kind = Item::unloadMovie, .name = texts::actionUnloadMovie, .ways = places},
      {.kind = Item::stopSounds, .name = texts::actionStopSounds},
      {.kind = Item::switchQuality, .name = texts::actionQuality},
      {.kind = Item::showSymbol, .name = texts::actionShow, .text = symbol},
      {.kind = Item::hideSymbol, .name = texts::actionHide, .text = symbol},
      {.kind = Item::link,
       .name = texts::actionLink,
       .text = address,
       .text2 = browserFrame,
       .isSingle = true},
      {.kind = Item::waitForLoad,
       .name = texts::actionWait,
       .ways = {{.name = texts::actionByLabel, .text = label},
                {.name = texts::actionByFrame, .number = frame},
                {.name = texts::actionBySymbol, .text = symbol}}},
      {.kind = Item::sound, .name = texts::actionSound, .text = soundFile, .isSingle = true}};
  return fields;
}

std::string quoted(const std::string& text) {
  return '\'' + text + '\'';
}

}  // namespace

TextId captionOf(Content content) {
  constexpr TextId captions[] = {{},
                                 texts::actionLabel,
                                 texts::actionFrame,
                                 texts::actionSteps,
                                 texts::actionLevel,
                                 texts::actionSymbol,
                                 texts::actionMovie,
                                 texts::actionAddress,
                                 texts::actionTargetFrame,
                                 texts::actionSoundFile};
  return captions[int(content)];
}

const ActionFields* fieldsOf(std::uint32_t kind) {
  const auto found = std::ranges::find(allFields(), kind, &ActionFields::kind);
  return found == allFields().end() ? nullptr : &*found;
}

std::vector<Item::Kind> kindsFor(Owner owner, bool hasSound) {
  if (owner == Owner::object) return {Item::link};
  std::vector<Item::Kind> kinds;
  for (const ActionFields& each : allFields()) {
    const bool isOffered = each.kind == Item::waitForLoad ? owner == Owner::frame
                           : each.kind == Item::sound     ? hasSound
                                                          : true;
    if (isOffered) kinds.push_back(each.kind);
  }
  return kinds;
}

ActionFields::Way wayOf(const Item& action) {
  const ActionFields* const fields = fieldsOf(action.kind);
  if (!fields) return {};
  ActionFields::Way way;
  if (action.mode < fields->ways.size()) way = fields->ways[action.mode];
  if (fields->text != Content::none) way.text = fields->text;
  if (fields->text2 != Content::none) way.text2 = fields->text2;
  return way;
}

bool isComplete(const Item& action) {
  const ActionFields* const fields = fieldsOf(action.kind);
  if (!fields || action.mode >= std::max<std::size_t>(fields->ways.size(), 1)) return false;
  const ActionFields::Way way = wayOf(action);
  // A link opens in the frame of its page where none is named.
  const bool needsSecond = way.text2 != Content::none && way.text2 != Content::browserFrame;
  const bool isJump = action.kind == Item::goTo && way.number != Content::none;
  return (way.text == Content::none || !action.text.empty()) &&
         (!needsSecond || !action.text2.empty()) && (!isJump || action.number != 0);
}

std::string summaryOf(const Item& action) {
  const ActionFields* const fields = fieldsOf(action.kind);
  if (!fields) return {};
  std::string summary = loadString(fields->name);
  const ActionFields::Way way = wayOf(action);
  const auto add = [&summary](const std::string& text) { summary += "; " + text; };
  if (fields->hasTarget && !action.target.empty()) {
    fields->ways.empty() ? add(quoted(action.target))
                         : void(summary += ' ' + quoted(action.target));
  }
  if (way.text == Content::label) {
    add(loadString(texts::actionLabelWord) + ' ' + quoted(action.text));
  } else if (way.text != Content::none) {
    add(quoted(action.text));
  }
  if (way.number != Content::none) {
    const bool isOnward = way.number == Content::steps && action.number > 0;
    add(loadString(way.number == Content::level ? texts::actionLevelWord : texts::actionFrameWord) +
        (isOnward ? " +" : " ") + std::to_string(action.number));
  }
  if (way.text2 == Content::symbol) add(quoted(action.text2));
  return summary;
}

}  // namespace movies

#include "module/selection/text/LinkColour.h"

#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/Step.h"
#include "document/TextFrames.h"
#include "fills/Fill.h"
#include "module/docview/WVGDoc.h"

std::optional<colour::Colour> linkColourOf(const WPrefsDoc& preferences) {
  return preferences.GetSetNormalLinkColor() ? std::optional(preferences.GetNormalLinkColor())
                                             : std::nullopt;
}

Result followLinkColour(WVGDoc& document, const std::optional<colour::Colour>& before) {
  const document::Version& version = document.version();
  const std::optional<colour::Colour> now = linkColourOf(version.preferences());
  if (now == before) return {};
  const fills::FillPtr fill = now ? std::make_shared<const fills::Fill>(*now) : nullptr;
  const auto change = [&](text::CharacterFormat& letters) {
    const auto* const own = letters.fill ? letters.fill->as<fills::Uniform>() : nullptr;
    if (!letters.link.empty() && (now || (own && own->colour == *before))) letters.fill = fill;
  };
  std::map<document::NodeId, std::shared_ptr<const text::Story>> stories;
  for (const document::Node* const text : everyText(version)) {
    const auto& story = text->details->story;
    const auto changed = story->reformat({0, story->length()}, change).story;
    if (changed != story && isFree(version, *text, document::toChange))
      stories.emplace(text->id, changed);
  }
  if (stories.empty()) return {};
  return changeDrawing(document, document::Operation::replaceObject, [&](document::Draft& draft) {
    for (const auto& [text, story] : stories) document::setStory(draft, text, story);
    return Result();
  });
}

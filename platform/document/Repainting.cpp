#include "document/Repainting.h"

#include "document/TextFrames.h"

namespace document {

bool repaint(Draft& draft, NodeId id, const Repainting& repainting) {
  bool isChanged = false;
  const auto change = [&isChanged](auto& paint, const auto& next) {
    if (!paint) return;
    auto after = next(paint);
    isChanged = isChanged || after != paint;
    paint = std::move(after);
  };
  const Node& object = *draft.find(id);
  fills::FillPtr fill = object.fill;
  fills::OutlinePtr outline = object.outline;
  change(fill, repainting.fill);
  change(outline, repainting.outline);
  if (isChanged) {
    draft.change(id, [&](Node& node) {
      node.fill = fill;
      node.outline = outline;
    });
  }
  // The frames of one story share it.
  const Node& text = *draft.find(id);
  if (!isText(text) || text.details->frame != 0) return isChanged;
  const bool isObjectChanged = std::exchange(isChanged, false);
  const text::Story& story = *text.details->story;
  const auto changed = story.reformat({0, story.length()}, [&](text::CharacterFormat& format) {
    change(format.fill, repainting.fill);
    change(format.outline, repainting.outline);
  });
  if (isChanged) setStory(draft, id, changed.story);
  return isChanged || isObjectChanged;
}

}  // namespace document

/*
 * Builds and examines chains of text frames. All frames of a chain hold the same story and the
 * same layout, and each knows its index in it and links to the next. Taking objects out of a chain
 * rests on finding the stories that only partly come along.
 */
#include "document/FrameChains.h"

#include <algorithm>
#include <map>

#include "document/Reach.h"
#include "document/TextFrames.h"

namespace document {

void show(Draft& draft, const std::vector<NodeId>& frames,
          const std::shared_ptr<const text::Layout>& layout) {
  for (std::size_t i = 0; i < frames.size(); ++i) {
    draft.changeDetails(frames[i], [&](Details& details) {
      details.story = layout->story();
      details.layout = layout;
      details.frame = int(i);
    });
    // Only the link to the next frame is replaced. For frames 7 and 9, 7 gets index 0 and a link
    // to 9, while 9 gets index 1 and none.
    std::vector<Link> links = draft.find(frames[i])->details->links.to;
    std::erase_if(links, [](const Link& link) { return link.role == LinkRole::nextFrame; });
    if (i + 1 < frames.size()) links.push_back({LinkRole::nextFrame, frames[i + 1]});
    draft.link(frames[i], std::move(links));
  }
}

std::vector<text::Frame> shapesOf(const Version& version, const std::vector<NodeId>& frames) {
  std::vector<text::Frame> shapes;
  for (const NodeId id : frames) shapes.push_back(frameOf(*version.find(id)));
  return shapes;
}

std::vector<NodeId> framesBesideOthers(const Version& version, const std::vector<NodeId>& texts) {
  std::map<NodeId, std::vector<NodeId>> stories;
  // The first frame stands for the whole story, so frames of one story meet under one key.
  for (const NodeId id : texts) stories[framesOf(version, *version.find(id)).front()].push_back(id);
  std::vector<NodeId> found;
  for (const auto& [first, frames] : stories) {
    // Of a story with three frames, two listed ones are both found; if all three are listed, none
    // is. Each frame may be listed only once, as only numbers are compared.
    if (framesOf(version, *version.find(first)).size() > frames.size())
      found.insert(found.end(), frames.begin(), frames.end());
  }
  return found;
}

void takeWordsAlong(Draft& draft, const std::vector<NodeId>& objects, bool areForPicture) {
  const auto hasUnseenWords = [](const Node& text) {
    const text::Layout& layout = *text.details->layout;
    // Words without room are missing after the last frame, so only that one is held back from a
    // picture.
    return layout.overflows() && text.details->frame + 1 == int(layout.frames().size());
  };
  std::vector<NodeId> texts;
  for (const Node* const node : everythingIn(draft.version(), objects))
    if (isText(*node) && !(areForPicture && hasUnseenWords(*node))) texts.push_back(node->id);
  separateFrames(draft, framesBesideOthers(draft.version(), texts));
}

}  // namespace document

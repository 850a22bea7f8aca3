#include "document/RolloverFrames.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/operations/Containers.h"
#include "document/operations/Rollovers.h"

namespace document {

NodeId rolloverToFit(const Version& earlier, const Node* before, const Version& version,
                     const Node& after) {
  if (stateOfGroup(after) == MouseState::none) return noNode;
  const Node* const now = containerOf(version, after);
  const Node* const old = now ? earlier.find(now->id) : nullptr;
  if (!old || shownStateOf(*now) == MouseState::none || old->path != now->path ||
      !(old->transformation == now->transformation) ||
      std::ranges::count(version.data().openContainers, now->id) > 0)
    return noNode;
  const Rect room = before ? earlier.paintedBox(*before) : Rect();
  return room == version.paintedBox(after) ? noNode : now->id;
}

void fitRollover(Draft& draft, NodeId rollover) {
  const MouseState shown = shownStateOf(*draft.find(rollover));
  finishRollover(draft, rollover);
  const Node* const left = draft.find(rollover);
  if (left && stateOf(draft.version(), *left, shown)) showState(draft, rollover, shown);
}

}  // namespace document

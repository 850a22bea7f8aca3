/*
 * Makes a follower anew from what it is linked to, choosing the way by what kind of node it is.
 * Effect groups, clones, symbol instances and laid out text have fixed ways; other nodes use the
 * function that setRebuild entered for their path type, and stay as they are without one.
 */
#include "document/Links.h"

#include <array>

#include "document/Clones.h"
#include "document/EffectGroups.h"
#include "document/Symbols.h"
#include "document/TextShapes.h"

namespace document {

namespace {

std::array<Rebuild, 256>& table() {
  static std::array<Rebuild, 256> table{};
  return table;
}

}  // namespace

void setRebuild(PathType kind, Rebuild rebuild) {
  table()[std::uint8_t(kind)] = rebuild;
}

void rebuild(Draft& draft, NodeId follower) {
  const Node& node = *draft.find(follower);
  // A connector may be tied to nothing.
  if (!node.details) return;
  if (isEffectGroup(node)) return rebuildEffect(draft, follower);
  const auto isClone = [&] {
    return std::ranges::count(draft.find(follower)->details->links.to, LinkRole::master,
                              &Link::role) > 0;
  };
  if (isClone()) rebuildClone(draft, follower);
  if (draft.find(follower)->treeNodeType == TreeNodeType::symbolInstance)
    return rebuildSymbol(draft, follower);
  // A clone, too, may run along an object of its own.
  const Node& now = *draft.find(follower);
  // Looked up again, since rebuildClone may have changed the node. A clone never reaches the
  // table.
  if (isClone() || now.details->layout) {
    settleText(draft, follower);
  } else if (const Rebuild own = table()[std::uint8_t(now.pathType)]) {
    own(draft, follower);
  }
}

}  // namespace document

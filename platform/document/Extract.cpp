/*
 * Cuts a copy of a drawing down to chosen pages and objects. Stories are split while all their
 * frames are still there; then pages go, effects lose their ties to what won't stay, and the tree
 * is pruned from its roots. Symbols come last, since which ones are shown depends on what is left.
 * Questions about what was chosen go to the untouched drawing, changes to the draft.
 */
#include "document/Extract.h"

#include <algorithm>
#include <unordered_set>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Reach.h"
#include "document/SymbolCopies.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"

namespace document {
namespace {

/// Effects in a node that are made from others than the wanted objects stay as they look.
void leaveControls(Draft& draft, NodeId id, const std::unordered_set<NodeId>& wanted) {
  const Node& node = *draft.find(id);
  if (isEffectGroup(node)) {
    const auto isWanted = [&](NodeId control) {
      // A control counts as wanted when it or anything that holds it is wanted; one that has
      // already gone with its page does not.
      const Node* at = draft.find(control);
      while (at && !wanted.contains(at->id)) at = draft.version().parent(*at);
      return at != nullptr;
    };
    if (!std::ranges::all_of(controlsOf(node), isWanted)) dissolveEffect(draft, id);
    return;
  }
  // Held by value, as the recursion may dissolve members and so change this node.
  const Children members = node.children;
  members.fromBack([&](NodeId member) { leaveControls(draft, member, wanted); });
}

/// What stays of a story that runs through other frames, too, shows the same words as before.
template <class Stays>
void splitStories(Draft& draft, const Stays& stays) {
  // A copy, so that the walk and its pointers don't depend on the draft that is being split.
  const Version before = draft.version();
  for (const Node* const text : everything(before)) {
    if (!isText(*text)) continue;
    const Node* const next = before.find(text->details->links.find(LinkRole::nextFrame));
    // Of frames A, B and C where only B goes, both B and C begin a story of their own.
    if (next && stays(*text) != stays(*next)) splitStory(draft, next->id);
  }
}

void keepOnly(Draft& draft, NodeId parent, const std::unordered_set<NodeId>& wanted,
              const std::unordered_set<NodeId>& around) {
  // Listed first, because removing changes the children that would be walked.
  std::vector<NodeId> children;
  draft.find(parent)->children.fromBack([&](NodeId id) { children.push_back(id); });
  for (const NodeId id : children) {
    // Effects go together with what they are made from.
    const Node* const child = draft.find(id);
    if (!child || wanted.contains(id)) continue;
    // Structural nodes are searched but stay even when nothing is left in them.
    if (isStructural(child->treeNodeType) || around.contains(id)) {
      keepOnly(draft, id, wanted, around);
    } else {
      draft.remove(id);
    }
  }
}

/// Parts of a symbol that is being edited come without it.
void leaveOpenSymbols(Draft& draft) {
  const std::vector<NodeId> open = draft.version().data().openContainers;
  for (const NodeId id : open) {
    const Node* const place = draft.find(id);
    // Other containers stay open if they are still there; those that have gone are struck from the
    // list below.
    if (place && place->treeNodeType != TreeNodeType::symbolInstance) continue;
    if (place) dissolveSymbol(draft, id);
    std::erase(draft.data().openContainers, id);
  }
}

}  // namespace

Drawing extracted(const Drawing& drawing, const std::vector<NodeId>& pages,
                  const std::vector<NodeId>& objects) {
  Drawing part = drawing;
  Draft draft(part.version, part.lastId);
  const std::unordered_set<NodeId> wanted(objects.begin(), objects.end());
  const auto isWanted = [&](const Node& page) {
    return pages.empty() || std::ranges::count(pages, page.id) > 0;
  };
  splitStories(draft, [&](const Node& text) {
    const Node* const page = drawing.version.pageOf(text);
    // A text that lies on no page, or on the master page, can't go with a page.
    if (page && page->id != masterPage && !isWanted(*page)) return false;
    const Node* chosen = wanted.empty() ? nullptr : &text;
    while (chosen && !wanted.contains(chosen->id)) chosen = drawing.version.parent(*chosen);
    return wanted.empty() || chosen;
  });
  for (const Node* page : drawing.version.pages())
    if (!isWanted(*page)) draft.remove(page->id);
  if (!objects.empty()) {
    // All that holds an object, up to the root: pruning has to descend there instead of removing
    // it.
    std::unordered_set<NodeId> around;
    for (const NodeId id : objects) {
      const Node* node = drawing.version.find(id);
      while (node && (node = drawing.version.parent(*node))) around.insert(node->id);
    }
    for (const NodeId id : objects)
      if (draft.find(id)) leaveControls(draft, id, wanted);
    for (const NodeId root : {pagesRoot, masterRoot}) keepOnly(draft, root, wanted, around);
    leaveOpenSymbols(draft);
    // Only when objects were chosen; whole pages keep every symbol definition.
    const std::vector<NodeId> shown = symbolsShownBy(draft.version(), objects);
    draft.version().find(symbolRoot)->children.fromBack([&](NodeId id) {
      if (std::ranges::count(shown, id) == 0) draft.remove(id);
    });
  }
  (void)draft.settle();
  part.version = draft.version();
  return part;
}

}  // namespace document

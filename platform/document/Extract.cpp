#include "document/Extract.h"

#include <algorithm>
#include <unordered_set>

#include "document/SymbolCopies.h"

namespace document {
namespace {

void keepOnly(Draft& draft, NodeId parent, const std::unordered_set<NodeId>& wanted,
              const std::unordered_set<NodeId>& around) {
  std::vector<NodeId> children;
  draft.find(parent)->children.fromBack([&](NodeId id) { children.push_back(id); });
  for (const NodeId id : children) {
    if (wanted.contains(id)) continue;
    if (isStructural(draft.find(id)->treeNodeType) || around.contains(id)) {
      keepOnly(draft, id, wanted, around);
    } else {
      draft.remove(id);
    }
  }
}

}  // namespace

Drawing extracted(const Drawing& drawing, const std::vector<NodeId>& pages,
                  const std::vector<NodeId>& objects) {
  Drawing part = drawing;
  Draft draft(part.version, part.lastId);
  for (const Node* page : drawing.version.pages()) {
    if (!pages.empty() && std::ranges::find(pages, page->id) == pages.end()) draft.remove(page->id);
  }
  if (!objects.empty()) {
    const std::unordered_set<NodeId> wanted(objects.begin(), objects.end());
    std::unordered_set<NodeId> around;
    for (const NodeId id : objects) {
      const Node* node = drawing.version.find(id);
      while (node && (node = drawing.version.parent(*node))) around.insert(node->id);
    }
    for (const NodeId root : {pagesRoot, masterRoot}) keepOnly(draft, root, wanted, around);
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

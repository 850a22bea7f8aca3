// What the user sees as one object is selected as one: its measures are those of the object, and a
// shadow does not count.
#pragma once

#include "document/EffectGroups.h"
#include "document/Selection.h"
#include "document/TextShapes.h"

namespace document {

/// Without effects that are made of nothing but one other selected object. They go along with it.
inline Selection seenAsOne(const Version& version, Selection selection) {
  for (const NodeId id : selection.ids()) {
    const Node* const node = version.find(id);
    if (!node || !isEffectGroup(*node)) continue;
    const std::vector<NodeId> controls = controlsOf(*node);
    if (controls.size() == 1 && selection.contains(controls.front())) selection.remove(id);
  }
  return selection;
}

/// The one object that siblings are seen as, with the words in it; null for several.
inline const Node* onlyObject(const Version& version, std::vector<NodeId> nodes) {
  const std::unordered_set<NodeId> words = wordsInOthers(version, nodes);
  std::erase_if(nodes, [&](NodeId id) { return words.contains(id); });
  const Selection seen = seenAsOne(version, Selection(nodes));
  return seen.size() == 1 ? version.find(seen.first()) : nullptr;
}
/// The same of what lies in a group.
inline const Node* onlyObjectIn(const Version& version, const Node& group) {
  std::vector<NodeId> members;
  group.children.fromBack([&](NodeId id) { members.push_back(id); });
  return onlyObject(version, members);
}

}  // namespace document

/*
 * Finds the objects that a statement has to name. The constructor counts how many reached members
 * belong to each given object, and `standingFor` names that object only if the statement is for
 * just as many of them.
 */
#include "module/recording/AlikeObjects.h"

using document::Node;
using document::NodeId;

GivenObjects::GivenObjects(const Done& done, const Objects& reached)
    : done_(done), given_(done.objects.begin(), done.objects.end()), reached_(reached.size()) {
  for (const NodeId member : reached) ++reachedIn_[above(member)];
}

// Climbs from the member to the nearest object that was given; a member without one stands for
// itself.
NodeId GivenObjects::above(NodeId member) const {
  const Node* node = done_.before.find(member);
  while (node && !given_.contains(node->id)) node = done_.before.parent(*node);
  return node ? node->id : member;
}

Objects GivenObjects::standingFor(const Objects& members) const {
  std::unordered_map<NodeId, std::size_t> meantIn;
  for (const NodeId member : members) ++meantIn[above(member)];
  Objects names;
  for (const NodeId member : members) {
    const NodeId node = above(member);
    // Of a group with three reached members, a statement for all three names the group, and one
    // for two names those two.
    const NodeId name = meantIn.at(node) == reachedIn_.at(node) ? node : member;
    // Macros see a dimension as one object.
    if (done_.before.parent(*done_.before.find(name))->pathType == document::PathType::dimension)
      throw Unrecordable();
    // Members of a group follow each other.
    if (names.empty() || names.back() != name) names.push_back(name);
  }
  return members.size() == reached_ ? done_.objects : names;
}

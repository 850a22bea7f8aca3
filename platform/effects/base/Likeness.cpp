/*
 * Copies what is visible of a node and of all within it into a list of new nodes that an effect
 * can own. add() goes down the tree and appends each parent before its children, who refer to it
 * by its place in the list; text goes to addText() instead and becomes curves. These are
 * remembered as long as the Likeness lives, so one of them should serve for repeated copies of a
 * text.
 */
#include "effects/base/Likeness.h"

#include "document/EffectGroups.h"
#include "document/TimeLine.h"

namespace effects {

using document::Details;
using document::Node;
using document::NodeId;
using document::TreeNodeType;

namespace {

/// What the eye, and who looks for it by name, find of a node. Null for most.
std::shared_ptr<const Details> detailsLike(const Node& node) {
  if (!node.details) return nullptr;
  const Details& its = *node.details;
  const auto timeLine = timeLineOf(node);
  const bool isGroup = node.treeNodeType != TreeNodeType::object;
  // A name alone is reason enough to keep details for a group, but not for an object.
  if (!its.transparency && !its.lens && !its.image && !timeLine && (!isGroup || its.name.empty()))
    return nullptr;
  auto details = std::make_shared<Details>();
  if (isGroup) details->name = its.name;
  details->transparency = its.transparency;
  details->lens = its.lens;
  details->image = its.image;
  details->imageBox = its.imageBox;
  setTimeLine(*details, timeLine);
  return details;
}

}  // namespace

void Likeness::add(const document::Version& version, const Node& node, std::vector<Node>& parts,
                   NodeId within) {
  if (!node.flags.isVisibleItself) return;
  Node part;
  part.parent = within;
  part.flags.isPrintableItself = node.flags.isPrintableItself;
  part.flags.isLockedByProgram = true;
  part.details = detailsLike(node);
  if (isText(node)) return addText(node, std::move(part), parts);
  if (node.treeNodeType == TreeNodeType::object) {
    part.pathType = part.details && part.details->image ? document::PathType::bitmap
                                                        : document::PathType::curve;
    part.transformation = node.transformation;
    part.path = node.path;
    part.fill = node.fill;
    part.outline = node.outline;
  } else {
    part.treeNodeType = TreeNodeType::group;
    part.flags.showsBody = node.flags.showsBody || document::isBody(node);
    part.transformation = node.transformation;
  }
  parts.push_back(std::move(part));
  // Taken after the append, so parts are numbered from 1 and this is the one just added.
  const NodeId place = parts.size();
  version.forEachChild(node, [&](const Node& child) { add(version, child, parts, place); });
}

void Likeness::addText(const Node& text, Node part, std::vector<Node>& parts) {
  const Details& its = *text.details;
  // The key holds on to layout and bends and compares their addresses, so these can't be reused
  // for others while the entry exists.
  const auto [known, isNew] =
      letters_.try_emplace({its.layout, its.frame, text.fill, text.outline, its.bends});
  if (isNew) known->second = lettersOf(text);
  NodeId within = part.parent;
  // Several sets of letters go into a group that takes the details, so that a transparency lies on
  // the text as a whole and not on each set again.
  if (known->second.size() > 1) {
    Node group = part;
    group.treeNodeType = TreeNodeType::group;
    group.transformation = text.transformation;
    parts.push_back(std::move(group));
    within = parts.size();
    part.details = nullptr;
  }
  for (const document::Letters& letters : known->second) {
    Node curves = part;
    curves.parent = within;
    curves.pathType = document::PathType::curve;
    curves.transformation = text.transformation;
    curves.path = std::make_shared<const geometry::Path>(letters.path);
    curves.fill = letters.fill;
    curves.outline = letters.outline;
    parts.push_back(std::move(curves));
  }
}

}  // namespace effects

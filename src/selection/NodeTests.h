// What a single node is to the others of its drawing.
#pragma once

#include "document/Recipe.h"
#include "document/Version.h"
#include "document/operations/Properties.h"

namespace selection {

/// Null without a node, and for one that was made otherwise.
template <class Content>
const Content* recipeOf(const document::Node* node) {
  return node && node->details && node->details->recipe ? node->details->recipe->as<Content>()
                                                        : nullptr;
}

/// Of a kind that a newer version has made, or left by a filter.
bool isUnknown(const document::Node& node);
bool isClone(const document::Node& node);
bool isCloneMaster(const document::Version& version, const document::Node& node);
/// Whether an effect or a text is made from it, or runs along it.
bool isControl(const document::Version& version, const document::Node& node);
bool isFittedText(const document::Node& node);
/// Whether a text runs along it.
bool carriesText(const document::Version& version, const document::Node& node);
/// A connector with an end that is tied to an object.
bool isTiedConnector(const document::Node& node);
bool isConnectedToDimension(const document::Version& version, const document::Node& node);
bool isDimensionText(const document::Version& version, const document::Node& node);

/// The link group of a kind that the node is, or that is made from it; null when there is none.
const document::Node* effectOf(const document::Version& version, const document::Node& node,
                               document::PathType kind);
/// What the node follows in a role; null for nothing.
const document::Node* followed(const document::Version& version, const document::Node& node,
                               document::LinkRole role);

/// Whether it is a member of a group or link group. What lies right in a container is none.
bool isInGroup(const document::Version& version, const document::Node& node);
/// Whether it lies in a container other than the one that is being edited.
bool isInClosedContainer(const document::Version& version, const document::Node& node);
/// Whether clones can be made of it.
bool isPlainEditableObject(const document::Version& version, const document::Node& node);
/// Whether it is a bitmap whose outline hides a part of the image.
bool isCroppable(const document::Node& node);
bool isBlackAndWhite(const document::Node& node);
using document::showsOutline;

/// What stands for a node where the user goes through the drawing: a symbol on a page for what its
/// definition holds, a rollover for its other states, and else the node itself. Null for what no
/// page shows.
const document::Node* seenAs(const document::Version& version, const document::Node& node);

bool hasPrintableContent(const document::Version& version);
/// What holds the objects that the user can edit now, the foremost first: layers, or the contents
/// of a container.
std::vector<const document::Node*> editedHolders(const document::Version& version);

}  // namespace selection

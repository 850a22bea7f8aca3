/*
 * Reads and writes what objects carry for web pages beside their address, and looks after the
 * layer for web content. Names of objects are kept unique within the drawing, and a new name is
 * carried into the links that used the old one. The web layer is looked up on the master page, and
 * the layers of the other pages are found from it. It has to be created before objects can be
 * moved onto it.
 */
#include "document/operations/WebObjects.h"

#include "document/KeyFrames.h"
#include "document/LinkPlaces.h"
#include "document/Log.h"
#include "document/NumberedProperties.h"
#include "document/PageTree.h"
#include "document/TransactionTable.h"
#include "document/WHTMLAttrList.h"
#include "document/operations/WebAddresses.h"
#include "names/texts/operations.h"

using document::Subject;

Result LogTargetFrameUpdate(const Subject& objects, IDrawTargetFrameUpdateData change) {
  return document::log(objects, document::Operation::targetFrame, change);
}

Result LogAnchorNameUpdate(const Subject& object, std::string name) {
  IDrawAnchorNameUpdateData data{std::move(name)};
  return document::log(object, document::Operation::bookmark, data);
}

Outcome<WNodeHandle> LogLayerCreateHtml(const Subject& document, std::string name,
                                        const colour::Colour& colour) {
  // The answer comes back in the request: `createWebLayer` fills in `layer`, which is only read
  // once the log has succeeded.
  IDrawLayerCreateData data{.name = std::move(name), .colour = colour};
  if (Result made = document::log(document, document::Operation::createWebLayer, data); !made)
    return made;
  return data.layer;
}

Result LogMoveOnHtml(const Subject& objects) {
  return document::log(objects, document::Operation::moveToWebLayer);
}

namespace document {

TARGETFRAMEINFO targetFrameOf(const Node& node) {
  return {propertyOf<std::string>(node, targetFrameProperty),
          propertyOf<std::string>(node, linkCommentProperty)};
}

FORMOBJECTINFO formObjectOf(const Node& node) {
  const auto* const kind = findProperty<std::int64_t>(node, formKindProperty);
  // Both the type of the node and a stored kind are needed; otherwise the answer is the default
  // one, with kind 0 and empty texts.
  if (node.pathType != PathType::formObject || !kind) return {};
  const WHTMLAttrList list = WHTMLAttrList::LoadFromNode(node, webAttributesProperty);
  return {.kind = int(*kind), .name = list.GetAttr("NAME"), .value = list.GetAttr("VALUE")};
}

// Looks only at the direct children of the page. Should there be several such layers, the last one
// visited is the answer.
const Node* webLayerOf(const Version& version, const Node& page) {
  const Node* found = nullptr;
  version.forEachChild(page, [&](const Node& layer) {
    if (layer.pathType == PathType::webLayer) found = &layer;
  });
  return found;
}

std::vector<const Node*> anchorsOf(const Version& version) {
  std::vector<const Node*> anchors;
  // The lambda gets itself as an argument, since it can't call itself by name. A node is entered
  // before its children, so a group with a name comes ahead of what it holds.
  const auto look = [&](const auto& self, const Node& node) -> void {
    if (findProperty<std::string>(node, anchorNameProperty)) anchors.push_back(&node);
    node.children.fromFront([&](NodeId id) { self(self, *version.find(id)); });
  };
  look(look, version.masterPage());
  for (const Node* page : version.pages()) look(look, *page);
  return anchors;
}

namespace operations {

Result updateTargetFrame(Work& work, IDrawTargetFrameUpdateData& data) {
  for (const NodeId id : withKeyFrames(work.version(), work.nodes)) {
    work.draft.changeDetails(id, [&](Details& details) {
      // An empty text counts as set and is written; only a missing optional leaves the property
      // alone.
      if (data.frame) setTextProperty(details, targetFrameProperty, *data.frame);
      if (data.comment) setTextProperty(details, linkCommentProperty, *data.comment);
    });
  }
  return {};
}

Result updateAnchorName(Work& work, IDrawAnchorNameUpdateData& data) {
  // The name is kept at the main key frame alone, so that links find one object and not each of
  // its frames. At least one object must be given.
  const NodeId object = mainKeyFrame(work.version(), work.node(work.nodes.front()));
  if (!data.name.empty()) {
    for (const Node* other : anchorsOf(work.version())) {
      // The object itself is passed over, so giving it the name that it already has isn't refused.
      // Taking a name away needs no search.
      if (other->id != object && bookmarkOf(*other) == data.name)
        return refused(texts::operationAnchorTaken);
    }
  }
  // Read before the change, because the links below are found by the old name.
  const std::string before = bookmarkOf(work.node(object));
  work.draft.changeDetails(
      object, [&](Details& details) { setTextProperty(details, anchorNameProperty, data.name); });
  // Links need renewing only when one name replaces another. When a name is taken away, the links
  // to it keep their text.
  if (before.empty() || data.name.empty() || before == data.name) return {};
  // Only an address that matches as a whole is changed: from "old" to "new", "#old" becomes
  // "#new", while "#older" and "page.html#old" stay.
  renewAddresses(work.draft, work.version(), [&](const std::string& address) {
    return address == bookmarkSign + before ? bookmarkSign + data.name : address;
  });
  return {};
}

Result createWebLayer(Work& work, IDrawLayerCreateData& data) {
  // A layer that is already there is given back as it is; the name and colour asked for are then
  // not used.
  const Node* const present = webLayerOf(work.version(), work.version().masterPage());
  const NodeId layer = present
                           ? present->id
                           : addLayer(work.draft, {.name = freeLayerName(work.version(), data.name),
                                                   .colour = data.colour,
                                                   .flags = {},
                                                   .kind = PathType::webLayer});
  data.layer = work.document.handle(layer);
  return {};
}

Result moveToWebLayer(Work& work) {
  const Node* const known = webLayerOf(work.version(), work.version().masterPage());
  if (!known) return refused(texts::operationNoLayer);
  // The id is kept rather than the pointer, because the loop changes the draft and asks for the
  // version anew at each step.
  const NodeId onMasterPage = known->id;
  for (const NodeId id : work.stacked()) {
    const Node& page = *work.version().pageOf(work.node(id));
    // Each object goes to the front of the web layer on its own page, so those moved later lie
    // before those moved earlier. The order of `stacked` thus decides how they overlap.
    work.draft.move(id, Spot::frontOf(layerOnPage(work.version(), page, onMasterPage)->id));
  }
  return {};
}

}  // namespace operations
}  // namespace document

// Pages and their layers: the tree's upper levels, which stay in step with each other.
//
// Every page, the master page among them, has one node for each layer of the document, all in the
// same order.
#pragma once

#include <string>
#include <vector>

#include "document/Draft.h"
#include "document/LayerData.h"
#include "document/PageData.h"
#include "document/preferences/WPrefsDoc.h"

namespace document {

constexpr int mostPages = 999;

/// A new drawing: one page with one layer, and the layers that every document has.
Drawing newDrawing(const WPrefsDoc& preferences = {});

/// What pages get that are added without another word; the preferences say the same.
void setNewPage(Draft& draft, const PageData& data);

/// A page like the others, with all their layers. `before` null puts it behind the last one.
NodeId addPage(Draft& draft, const PageData& data, const Node* before = nullptr);

/// Says the same of a new page as of another one, such as where its form sends the answers and what
/// macros have noted. Their names, and those of their files, are their own.
void describeLike(Draft& draft, NodeId page, const Node& other);

struct NewLayer {
  std::string name;
  colour::Colour colour;
  NodeFlags flags;
  PathType kind = PathType::none;
};

/// A layer on every page, at a spot on the master page. Answers its node there.
NodeId addLayer(Draft& draft, const NewLayer& layer, const Spot& spot = Spot::frontOf(masterPage));

/// The node that takes what is drawn on a layer: for a master layer the master page's.
NodeId holderOf(const Node& layer);
/// What a page shows on one of its layers, the hindmost first: its own objects and, where the layer
/// is on every page, those that all pages share.
std::vector<const Node*> objectsOfLayer(const Version& version, const Node& layer);
/// Whether there are any.
bool hasObjectsOnLayer(const Version& version, const Node& layer);

/// Where the user works: in the container that is being edited, or on the active layer.
NodeId placeInUse(const Version& version);
/// New objects go there, too. Fails while the layer is locked or hidden, so that nothing can be put
/// on it. Macros may fill a layer before they show it.
Outcome<NodeId> placeOfNewObjects(const Version& version);

/// Layers that the user has made, and can delete; not the grid, the guidelines and the desktop.
bool isOrdinaryLayer(const Node& layer);

/// A layer of a page by its exact name.
const Node* layerNamed(const Version& version, const Node& page, std::string_view name);
/// The name itself, or with the first free number behind it.
std::string freeLayerName(const Version& version, std::string_view name);

/// "Layer 2", or the first number after it that no layer has.
std::string GetUniqueLayerName(const Version& version);
/// Fails when the layer can't be given this name.
Result checkLayerName(const Version& version, const Node& layer, std::string_view name);

/// The nodes of one layer on all pages; the master page's is the first.
std::vector<NodeId> nodesOfLayer(const Version& version, const Node& layer);

/// The node on a page of the layer that the master page's node stands for; null when there is none.
const Node* layerOnPage(const Version& version, const Node& page, NodeId onMasterPage);

}  // namespace document

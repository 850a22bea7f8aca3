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

namespace document {

constexpr int mostPages = 999;

/// A new drawing: one page with one layer, and the layers that every document has.
Drawing newDrawing();

/// A page like the others, with all their layers. `before` null puts it behind the last one.
NodeId addPage(Draft& draft, const PageData& data, const Node* before = nullptr);

struct NewLayer {
  std::string name;
  colour::Colour colour;
  NodeFlags flags;
  PathType kind = PathType::none;
};

/// A layer on every page, in front of a given one of the master page's, or of all ordinary ones.
/// Answers its node on the master page.
NodeId addLayer(Draft& draft, const NewLayer& layer, const Node* behindIt = nullptr);

/// The nodes of one layer on all pages; the master page's is the first.
std::vector<NodeId> nodesOfLayer(const Version& version, const Node& layer);

/// The node on a page of the layer that the master page's node stands for; null when there is none.
const Node* layerOnPage(const Version& version, const Node& page, NodeId onMasterPage);

}  // namespace document

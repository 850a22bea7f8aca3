// What a layer has beside its name and flags.
#pragma once

#include <string>

#include "colour/Colour.h"
#include "document/NodeTypes.h"

namespace document {

/// Every page has a node for each layer of the document, in the same order, so that a layer can be
/// hidden or locked on one page alone. What lies on a master layer lies on the master page, and
/// shows on the others where their node of that layer stands.
struct LayerData {
  /// The master page's node of this layer.
  NodeId onMasterPage = noNode;
  /// Of its objects in the wireframe view, and in the others when it overrides theirs.
  colour::Colour colour;
  bool overridesColours = false;
  /// What a newer version has stored with it.
  std::string unknown = {};
};

}  // namespace document

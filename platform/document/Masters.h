// What ties clones and cloned effects to their masters.
#pragma once

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "document/Draft.h"

namespace document {

struct DimensionRecipe;

/// It stays as it is from now on, and follows only what else it is tied to.
inline void leaveMaster(Draft& draft, NodeId clone) {
  std::vector<Link> links = draft.find(clone)->details->links.to;
  std::erase_if(links, [](const Link& link) { return link.role == LinkRole::master; });
  draft.link(clone, std::move(links));
}

/// The way for all that don't follow something else to change what a dimension measures, or what it
/// is tied to: a clone measures for itself from now on.
void setMeasures(Draft& draft, NodeId dimension, const DimensionRecipe& recipe);

/// Clones of dimensions that were turned or scaled together with these: by what matrix is told for
/// each. Before anything is drawn anew.
void takeClonesAlong(Draft& draft, const std::unordered_map<NodeId, Matrix>& transformed);

/// As rebuildClone(). What was deleted in the clone itself comes back, too.
void revertClone(Draft& draft, NodeId clone);

}  // namespace document

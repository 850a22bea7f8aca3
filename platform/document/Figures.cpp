#include "document/Figures.h"

#include "document/Reach.h"
#include "document/preferences/WPrefsDoc.h"

namespace document {

bool measureAlike(const WPrefsDoc& one, const WPrefsDoc& other) {
  return one.GetWorldScale() == other.GetWorldScale() &&
         one.GetHPixelResolution() == other.GetHPixelResolution();
}

bool followScale(Draft& draft, const WPrefsDoc& before) {
  if (measureAlike(draft.version().preferences(), before)) return false;
  std::vector<NodeId> dimensions;
  for (const Node* const node : everything(draft.version()))
    if (node->pathType == PathType::dimension) dimensions.push_back(node->id);
  for (const NodeId dimension : dimensions) rebuild(draft, dimension);
  return !dimensions.empty();
}

}  // namespace document

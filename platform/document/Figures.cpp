#include "document/Figures.h"

#include "document/Reach.h"
#include "document/preferences/WPrefsDoc.h"

namespace document {

bool followScale(Draft& draft, const WPrefsDoc& before) {
  const WPrefsDoc& now = draft.version().preferences();
  if (now.GetWorldScale() == before.GetWorldScale() &&
      now.GetHPixelResolution() == before.GetHPixelResolution())
    return false;
  std::vector<NodeId> dimensions;
  for (const Node* const node : everything(draft.version()))
    if (node->pathType == PathType::dimension) dimensions.push_back(node->id);
  for (const NodeId dimension : dimensions) rebuild(draft, dimension);
  return !dimensions.empty();
}

}  // namespace document

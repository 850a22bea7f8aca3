#include "document/Figures.h"

#include "document/Reach.h"
#include "document/preferences/WPrefsDoc.h"

namespace document {

bool measureAlike(const WPrefsDoc& one, const WPrefsDoc& other) {
  return one.GetWorldScale() == other.GetWorldScale() &&
         one.GetHPixelResolution() == other.GetHPixelResolution();
}

bool followPreferences(Draft& draft, const WPrefsDoc& before) {
  const WPrefsDoc& now = draft.version().preferences();
  const bool isMeasured = !measureAlike(now, before);
  const bool flows = now.GetMinCharsToBreak() != before.GetMinCharsToBreak();
  const bool isFilled = now.GetFillOpenCurve() != before.GetFillOpenCurve();
  if (!isMeasured && !flows && !isFilled) return false;
  std::vector<NodeId> followers;
  for (const Node* const node : everything(draft.version())) {
    if ((isMeasured && node->pathType == PathType::dimension) ||
        (flows && node->pathType == PathType::paragraphText) ||
        (isFilled && node->pathType == PathType::dropShadow))
      followers.push_back(node->id);
  }
  for (const NodeId follower : followers) rebuild(draft, follower);
  return !followers.empty();
}

}  // namespace document

/*
 * Compares the preferences with those from before, gathers the objects that depend on a value that
 * differs, and brings them up to date. Each kind of object is bound to its own preference, so a
 * new frame rate leaves dimensions alone.
 */
#include "document/Figures.h"

#include "document/Reach.h"
#include "document/operations/Sounds.h"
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
  const bool isPlayed = now.GetFrameRate() != before.GetFrameRate();
  if (!isMeasured && !flows && !isFilled && !isPlayed) return false;
  // Ids are gathered before anything is rebuilt, because that changes the version being walked.
  std::vector<NodeId> followers;
  for (const Node* const node : everything(draft.version())) {
    if ((isMeasured && node->pathType == PathType::dimension) ||
        (flows && node->pathType == PathType::paragraphText) ||
        (isFilled && node->pathType == PathType::dropShadow) || (isPlayed && soundRecipeOf(*node)))
      followers.push_back(node->id);
  }
  // Sounds get a new length in frames; the others are made anew.
  for (const NodeId follower : followers)
    soundRecipeOf(*draft.find(follower)) ? lastAsHeard(draft, follower) : rebuild(draft, follower);
  // Also false when a preference differs but no object depends on it.
  return !followers.empty();
}

}  // namespace document

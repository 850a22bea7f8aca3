// The drawing profiles that the user can choose from: his own, and those that come with the
// program.
#pragma once

#include <filesystem>
#include <vector>

#include "document/CDrawingProfile.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"

namespace technical {

struct KnownProfile {
  DrawingProfileParams profile;
  std::filesystem::path file;
  /// The user's own can be deleted.
  bool isOwn = false;
};

/// Read anew when a folder has changed. Files that cannot be read are passed over.
const std::vector<KnownProfile>& knownProfiles();
std::filesystem::path ownProfiles();

/// As one step; none when the drawing has this profile already.
Result useProfile(WVGDoc& document, const DrawingProfileParams& profile);

/// "Isometric (30°, 90°, 30°)"
std::string describe(const DrawingProfileParams& profile);

/// Among the presets.
void offerProfiles();
/// For the bars.
void registerProfileField(WCmnUI_FrameWrkMgr& frame);

}  // namespace technical

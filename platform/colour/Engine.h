// Handles of Little CMS that close themselves: for this room's .cpp files only.
#pragma once

#include <lcms2.h>

#include <memory>

#include "colour/Conversion.h"

namespace colour::engine {

struct CloseProfile {
  void operator()(void* profile) const { cmsCloseProfile(profile); }
};
struct DeleteTransform {
  void operator()(void* transform) const { cmsDeleteTransform(transform); }
};

using OpenProfile = std::unique_ptr<void, CloseProfile>;
using Transform = std::unique_ptr<void, DeleteTransform>;

/// Null for bytes that are no profile.
inline OpenProfile open(const std::vector<std::uint8_t>& bytes) {
  return OpenProfile(
      cmsOpenProfileFromMem(bytes.data(), static_cast<cmsUInt32Number>(bytes.size())));
}

inline OpenProfile openLab() {
  return OpenProfile(cmsCreateLab4Profile(nullptr));
}

/// Null where the profiles have no way from one to the other.
inline Transform transform(const OpenProfile& from, cmsUInt32Number fromFormat,
                           const OpenProfile& to, cmsUInt32Number toFormat,
                           const WorkingSpace& space, cmsUInt32Number flags = 0) {
  if (space.matchesBlack) flags |= cmsFLAGS_BLACKPOINTCOMPENSATION;
  return Transform(cmsCreateTransform(from.get(), fromFormat, to.get(), toFormat,
                                      static_cast<cmsUInt32Number>(space.intent), flags));
}

}  // namespace colour::engine

/*
 * Takes the user's profile settings once, on his thread, and carries them as a value that a
 * reading thread can then apply to pictures.
 */
#include "module/filters/ImportedProfiles.h"

#include "colour/ProfileNames.h"
#include "colour/WAppColorInfo.h"
#include "module/app/WVGApp.h"
#include "raster/Profiles.h"

ImportedProfiles ImportedProfiles::chosen() {
  const colour::ColourSettings& settings = g_pVGApp->GetAppColorInfo().settings();
  ImportedProfiles profiles;
  profiles.count_ = settings.importsProfiles;
  profiles.standIn_ = colour::profileNamed(settings.importProfiles[0]);
  profiles.target_ = colour::profileNamed(settings.importProfiles[1]);
  profiles.colours_ = g_pVGApp->GetAppColorInfo().conversion();
  return profiles;
}

Outcome<raster::ImagePtr> ImportedProfiles::applied(raster::ImagePtr image) const {
  if (!count_) return labelled(image, nullptr);
  const bool lacksOne = image->kind() == raster::Kind::rgb && !image->properties().profile;
  if (standIn_ && lacksOne) image = labelled(image, standIn_);
  return target_ ? toldBy(image, target_) : image;
}

// Drawing profiles as small files that users keep and pass on, named after the profile.
#pragma once

#include <filesystem>

#include "document/CDrawingProfile.h"

/// The profile gets the file's name.
Outcome<DrawingProfileParams> LoadDrawingProfilePreset(const std::filesystem::path& path);
Result SaveDrawingProfilePreset(const std::filesystem::path& path,
                                const DrawingProfileParams& profile);

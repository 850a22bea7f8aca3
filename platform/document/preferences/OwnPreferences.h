// Preferences that only one part of the program understands. Others keep and save them as texts.
#pragma once

#include <string>

#include "document/preferences/PreferenceSet.h"

namespace document {

/// Of a drawing: see SavedViews.h.
constexpr const char* savedViewsPreference = "SavedViews";
/// Of the program: what the user has measured on his screen.
constexpr const char* screenResolutionPreference = "DisplayPixelsPerMeter";

std::string ownPreference(const PreferenceSet& set, const char* name);
void setOwnPreference(PreferenceSet& set, const char* name, const std::string& text);

}  // namespace document

// Preferences that only one part of the program understands. Others keep and save them as texts.
#pragma once

#include <string>

#include "document/preferences/PreferenceSet.h"

namespace document {

/// Of a drawing: see SavedViews.h.
constexpr const char* savedViewsPreference = "SavedViews";
/// See LabelSheet.h.
constexpr const char* labelSheetPreference = "LabelSheet";
/// "1" when the grid of its preset guides is told by how many lines there are to a unit.
constexpr const char* presetGridPreference = "GuidelinesUseFrequency";
/// How it is printed.
constexpr const char* printSettingsPreference = "PrintSettings";
/// Of the program: what the user has measured on his screen.
constexpr const char* screenResolutionPreference = "DisplayPixelsPerMeter";
/// Folders for pixels that find no room in memory.
constexpr const char* firstDiskPreference = "TileMgrPrimeDisk";
constexpr const char* secondDiskPreference = "TileMgrSecDisk";
/// Numbers of formats that the user doesn't want to see, with blanks between them.
constexpr const char* formatsLeftOutPreference = "FormatsLeftOut";
/// Paths of plug-ins that don't start, each on a line.
constexpr const char* pluginsLeftOutPreference = "PluginsLeftOut";
/// Measuring units that the user has defined. Also of a drawing: see CustomUnits.h.
constexpr const char* customUnitsPreference = "CustomUnits";

/// Whether the user doesn't want a plug-in, by its path.
bool isPluginLeftOut(const PreferenceSet& set, const std::string& library);

std::string ownPreference(const PreferenceSet& set, const char* name);
void setOwnPreference(PreferenceSet& set, const char* name, const std::string& text);

}  // namespace document

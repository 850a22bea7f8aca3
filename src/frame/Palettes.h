// What the palettes of the main window do to the drawing.
#pragma once

#include "colour/Palette.h"
#include "document/Version.h"
#include "framework/Docker.h"

class CMainFrame;
namespace panels {
class ColourUser;
}

constexpr GUID paletteDocker = "a2f385ec-72c6-4364-bead-4cd09e6dda93"_guid;

void registerPaletteDocker(CMainFrame& frame);
/// Colours what is meant, or the object onto which the colour was dragged.
std::unique_ptr<panels::ColourUser> makeColourUser();
/// Each colour of fills, outlines and letters in these nodes once, in the order of the drawing.
std::vector<colour::PaletteEntry> coloursBelow(const document::Version& version,
                                               const std::vector<document::NodeId>& nodes);
/// Everything shows its colours anew.
void OnColorManagementChanged();

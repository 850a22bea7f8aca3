// Settings for web pages that the user keeps under a name. They belong to the dialog that is open.
#pragma once

#include "module/web/WebExport.h"

namespace web {

constexpr int exportPresetType = 10;

/// What presets are taken from and applied to; null when the dialog has closed. One that was
/// applied meanwhile counts for the next.
void setOpenExport(WebExport* choice);
/// One with which the user finds back, unless it is there. Where the pages go it leaves open.
void addUsualPreset();
void installExportPresets();

}  // namespace web

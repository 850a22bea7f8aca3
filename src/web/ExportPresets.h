// Settings for web pages that the user keeps under a name. They belong to the dialog that is open.
#pragma once

#include "module/web/WebExport.h"

namespace web {

constexpr int exportPresetType = 10;

/// What presets are taken from and applied to; null when the dialog has closed.
void setOpenExport(WebExport* choice);
void installExportPresets();

}  // namespace web

// All settings of the selected blend, contour or extrusion, or of the one that the tool in use will
// make.
#pragma once

#include "module/docview/DocumentCommands.h"

void addEffectSettings(DocumentCommands& map);
/// Of a shadow, a distortion or a transparency; false when the selection has none.
bool showSettingsOfLook(WVGDoc& document);

// All settings of the selected blend, contour or extrusion, or of the one that the tool in use will
// make.
#pragma once

#include "module/docview/DocumentCommands.h"

void addEffectSettings(DocumentCommands& map);

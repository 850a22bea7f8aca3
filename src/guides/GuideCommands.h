// Guides, and how rulers and grid are set up.
#pragma once

#include "module/docview/ViewCommands.h"

void addCurveGuideCommands(ViewCommands& map);
void addRulerCommands(ViewCommands& map);
void addSnapKeyCommands(ViewCommands& map);
/// Of the options.
void registerGuidePages();

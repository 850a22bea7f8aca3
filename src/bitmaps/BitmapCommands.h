#pragma once

#include "module/docview/ViewCommands.h"

void addBitmapCommands(ViewCommands& map);
void addEffectCommands(ViewCommands& map);
void addMakingCommands(ViewCommands& map);
void registerBitmapSection();

/// Null unless one bitmap alone is selected.
const document::Node* selectedBitmap(const WVGView& view);

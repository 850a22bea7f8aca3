// What the selection, and the place where the user works, allow. These rules only ever forbid: a
// command that passes them is enabled when it has a handler and its own update handler agrees.
#pragma once

#include "module/docview/DocumentCommands.h"

/// True for commands that have no rule.
bool isAllowedBySelection(const WVGDoc& document, UINT command);

/// After all commands of the document, whose update handlers it wraps.
void addSelectionRules(DocumentCommands& map);

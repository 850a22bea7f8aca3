// Commands that need another object than the selected ones: the user clicks it.
#pragma once

#include "base/TextId.h"
#include "module/docview/DocumentCommands.h"

void addTargetCommands(DocumentCommands& map);
/// One of a feature, from its install(). The prompt tells what to click, where that is no object of
/// any kind.
void addTargetCommand(UINT command, Result (*run)(WVGDoc& document, const WNodeHandle& target),
                      TextId prompt = {});
/// The same for a panel that takes something over from any object: a selected one too, and a member
/// of a group.
void addTargetCommandOfPanel(UINT command,
                             Result (*run)(WVGDoc& document, const WNodeHandle& target));
bool IsTargetWanted();
/// For a panel in which the user has clicked an object: answers whether a command has waited for
/// it.
bool GiveTarget(const WNodeHandle& object);
/// Once, before any view is made.
void initializeTargetPicking();

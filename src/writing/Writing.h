// The parts of this feature.
#pragma once

#include "module/app/AppCommands.h"
#include "module/docview/DocumentCommands.h"

void addSpellingCommands(DocumentCommands& map);
void addFindTextCommands(DocumentCommands& map);
void addMergeCommands(DocumentCommands& map);
void addEncodingCommand(DocumentCommands& map);
void addWebTextCommand(DocumentCommands& map);
void addAutoCorrectCommand(AppCommands& map);
void addSpellingOptionsCommand(AppCommands& map);
void registerSpellingPage();
void registerLineBreakPage();
/// Marks misspelt words in idle turns.
void markSpelling();

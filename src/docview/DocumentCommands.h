// The commands of a drawing, a group in each file. WVGDoc's message map is made of these and of
// what features add.
#pragma once

#include "module/app/CommandMap.h"
#include "module/docview/WVGDoc.h"

using DocumentCommands = CommandMap<WVGDoc>;

void addArrangeCommands(DocumentCommands& map);
void addCloneCommands(DocumentCommands& map);
void addEditCommands(DocumentCommands& map);
void addEditStates(DocumentCommands& map);
void addPropertyBarCommands(DocumentCommands& map);
void addHistoryCommands(DocumentCommands& map);
void addLayerCommands(DocumentCommands& map);
void addObjectCommands(DocumentCommands& map);
void addOverprintCommands(DocumentCommands& map);
void addPageCommands(DocumentCommands& map);
void addPreferenceCommands(DocumentCommands& map);
void addShapingCommands(DocumentCommands& map);
void addToolSettingCommands(DocumentCommands& map);
void addTransformCommands(DocumentCommands& map);

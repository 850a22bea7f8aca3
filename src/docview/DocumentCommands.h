// The commands of a drawing. Each group stands in the folder of its subject; WVGDoc's message map
// is made of all groups, so a new one needs its line here and there.
#pragma once

#include "module/app/CommandMap.h"
#include "module/docview/WVGDoc.h"

using DocumentCommands = CommandMap<WVGDoc>;

void addArrangeCommands(DocumentCommands& map);
void addClipboardCommands(DocumentCommands& map);
void addCloneCommands(DocumentCommands& map);
void addEditCommands(DocumentCommands& map);
void addEditStates(DocumentCommands& map);
void addPropertyBarCommands(DocumentCommands& map);
void addExportCommands(DocumentCommands& map);
void addFileCommands(DocumentCommands& map);
void addHistoryCommands(DocumentCommands& map);
void addImportCommands(DocumentCommands& map);
void addLayerCommands(DocumentCommands& map);
void addObjectCommands(DocumentCommands& map);
void addOverprintCommands(DocumentCommands& map);
void addPageCommands(DocumentCommands& map);
void addPreferenceCommands(DocumentCommands& map);
void addPrintCommands(DocumentCommands& map);
void addShapingCommands(DocumentCommands& map);
void addToolSettingCommands(DocumentCommands& map);
void addTransformCommands(DocumentCommands& map);
void addTextFormatCommands(DocumentCommands& map);
void addTextObjectCommands(DocumentCommands& map);

#pragma once

#include "module/docview/DocumentCommands.h"

struct PrintDescription;

void addPrintCommands(DocumentCommands& map);

/// Pages that stand in no drawing, such as a table: the user says where and how.
void AskAndPrintPages(WVGDoc& document, const PrintDescription& pages);

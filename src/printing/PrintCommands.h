#pragma once

#include "module/docview/DocumentCommands.h"

struct PrintDescription;

void addPrintCommands(DocumentCommands& map);

/// The user says where and how. False when he gives it up.
bool AskAndPrint(WVGDoc& document, const PrintDescription& description);

/// Pages that stand in no drawing, such as a table: the user says where and how.
void AskAndPrintPages(WVGDoc& document, const PrintDescription& pages);
/// The same for those that have nothing to do with any drawing. With `waits` it returns when they
/// are printed. Cancelled when the user wants none.
Result AskAndPrintPages(const PrintDescription& pages, bool waits);

// The commands that mean the chosen pages while the page sorter is open.
#pragma once

#include "document/WNodeHandle.h"
#include "module/docview/WVGDoc.h"

struct SorterCommand {
  UINT command;
  bool (*isPossible)(const WVGDoc& document, const document::Nodes& chosen);
  /// Answers the pages that it has made.
  document::Nodes (*run)(WVGDoc& document, const document::Nodes& chosen);
};

/// Null for all others.
const SorterCommand* sorterCommand(UINT command);

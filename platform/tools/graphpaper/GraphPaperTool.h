// Draws grids of cells into a box.
#pragma once

#include "document/Draft.h"
#include "tools/base/BoxTool.h"

namespace tools {

/// A group of rectangles beside each other. Fails when there would be too many.
Outcome<document::NodeId> addGraphPaper(document::Draft& draft, const Frame& frame, int columns,
                                        int rows, const document::Spot& spot);

}  // namespace tools

/// Makes the tool known. Once, before any view is made.
void InitializeGraphPaperTool();

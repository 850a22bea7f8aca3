// Draws grids of cells into a box.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeGraphPaperTool();

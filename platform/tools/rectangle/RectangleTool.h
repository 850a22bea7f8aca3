// Draws rectangles.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeRectangleTool();

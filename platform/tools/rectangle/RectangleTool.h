// Draws rectangles: from corner to corner, with Control as squares, with Shift around a centre.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeRectangleTool();

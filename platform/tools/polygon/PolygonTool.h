// Draws polygons and stars.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializePolygonTool();

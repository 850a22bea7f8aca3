// Measures distances and angles, and leads from a text to what it tells about.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeDimensionTool();

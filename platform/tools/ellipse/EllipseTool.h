// Draws ellipses and circles.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeEllipseTool();

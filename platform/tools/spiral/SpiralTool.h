// Draws spirals into a box.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeSpiralTool();

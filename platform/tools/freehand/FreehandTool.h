// Draws by hand: a drag leaves a smooth curve, two clicks a straight line.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeFreehandTool();

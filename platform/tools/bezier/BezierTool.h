// Draws curves node by node: a click makes a corner, a drag pulls the handles of a smooth node.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeBezierTool();

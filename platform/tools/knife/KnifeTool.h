// Cuts shapes and lines in two.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeKnifeTool();

// Rubs parts of objects out.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeEraserTool();

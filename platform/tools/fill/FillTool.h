// Lays colours that run into each other over an object.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeFillTool();

// Selects objects and moves them: the tool that every view begins with.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializePickTool();

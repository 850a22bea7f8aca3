// Makes objects partly clear, from one place to another.
#pragma once

/// Makes the tool and its operations known. Once, before any view is made.
void InitializeTransparencyTool();

// Takes over the look of one object and gives it to others.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeEyedropperTool();

// Connects objects by lines that follow them.
#pragma once

/// Makes the tool known. Once, before any view is made.
void InitializeConnectorTool();

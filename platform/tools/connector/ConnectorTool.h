// Connects objects by lines that follow them.
#pragma once

#include "document/Draft.h"

namespace tools {

/// Bends twice instead of running straight.
bool isAngledConnector(const document::Node& connector);
/// Nothing happens to other objects.
void setConnectorAngled(document::Draft& draft, document::NodeId connector, bool isAngled);

}  // namespace tools

/// Makes the tool known. Once, before any view is made.
void InitializeConnectorTool();

// Connects objects by lines that follow them.
#pragma once

#include "document/Draft.h"
#include "tools/base/Ties.h"

namespace tools {

/// Bends twice instead of running straight.
bool isAngledConnector(const document::Node& connector);
/// Nothing happens to other objects.
void setConnectorAngled(document::Draft& draft, document::NodeId connector, bool isAngled);

/// Each end goes with the object that it is tied to. An angled one has legs along the axes.
document::NodeId addConnector(document::Draft& draft, const End& from, const End& to, bool isAngled,
                              const document::Spot& spot);

}  // namespace tools

/// Makes the tool known. Once, before any view is made.
void InitializeConnectorTool();

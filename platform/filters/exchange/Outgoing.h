// A drawing as it goes to printers and other programs. The user's own is not touched by this.
#pragma once

#include "document/Draft.h"

namespace filters {

/// What was put from the desktop onto the paper belongs to the active page and to no other, and a
/// grid that is printed has become lines.
document::Drawing outgoing(document::Drawing drawing);

/// Whether any page shows anything that is printed and exported.
bool hasOutgoingContent(const document::Version& version);

}  // namespace filters

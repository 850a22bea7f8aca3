// Takes the user to objects, on whichever page they lie.
#pragma once

#include "module/docview/WVGDoc.h"

/// What lies on every page, or on none, is seen on the active one.
document::NodeId pageWhereSeen(const document::Version& version, const document::Node& node);

/// Fails while a container is open, which keeps the user on its page.
Result goToPageOf(WVGDoc& document, document::NodeId node);

/// Selects objects of the active page, and scrolls to them.
void selectAndShow(WVGDoc& document, const document::Nodes& objects);

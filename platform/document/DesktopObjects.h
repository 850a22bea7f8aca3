// The desktop around the paper, which all pages share.
#pragma once

#include "document/Draft.h"

namespace document {

/// What lies beside a page, off the paper, waits on the desktop; what the user had put from there
/// onto the paper belongs to the page.
void sortDesktop(Draft& draft, NodeId page);

}  // namespace document

// Questions about where the keys go.
#pragma once

namespace native {

/// Whether the focus is in a field that takes characters.
bool isTextBeingTyped();

}  // namespace native

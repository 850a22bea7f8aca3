// Memory for nodes. A change of a large drawing makes them by the hundred thousand, while another
// thread frees those of forgotten steps: in the general heap the two would wait for each other.
#pragma once

#include <cstddef>

namespace document::nodePool {

void* take();
/// In any thread.
void giveBack(void* memory);

/// What waits to be taken again, by any thread.
std::size_t idleBytes();

}  // namespace document::nodePool

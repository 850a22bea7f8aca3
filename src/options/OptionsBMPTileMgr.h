// How much memory the pixels of bitmaps may take, and on which disks they lie beyond that.
#pragma once

namespace options {

/// As the user has set it.
void usePixelMemory();

}  // namespace options

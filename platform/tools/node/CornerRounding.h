// Handles inside the corners of a selected rectangle, beside the frame of the pick tool. Pulling at
// one rounds all corners, or with Shift only that one.
#pragma once

namespace tools {

void registerCornerRounding();

}  // namespace tools

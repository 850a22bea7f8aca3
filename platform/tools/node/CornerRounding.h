// Handles inside the corners of a selected rectangle, beside the frame of the pick tool. Pulling at
// one rounds all corners, or with Shift only that one. A polygon has one that makes it a star.
#pragma once

namespace tools {

void registerCornerRounding();

}  // namespace tools

// Handles inside the corners of a selected rectangle, beside the frame of the pick tool. Pulling at
// one rounds all corners, or with Shift only that one. A polygon has one that makes it a star, and
// a live shape a diamond for each point that its outline follows, also while one draws.
#pragma once

namespace tools {

void registerCornerRounding();

}  // namespace tools

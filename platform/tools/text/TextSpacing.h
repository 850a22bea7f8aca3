// Spreads the lines or the letters of a text by a handle: state 20. The pick tool shows these
// handles at the frame that is selected.
#pragma once

namespace tools {

void registerTextSpacing();

}  // namespace tools

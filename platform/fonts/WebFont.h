// Fonts as web pages carry them.
#pragma once

#include <string>

#include "fonts/Face.h"

namespace fonts {

/// A WOFF2 file with the letters that are wanted. Fails where the maker of the font forbids that.
/// One who forbids parts of his font gets the whole of it there.
Outcome<std::string> webFont(const Face& face, const std::u32string& letters);

}  // namespace fonts

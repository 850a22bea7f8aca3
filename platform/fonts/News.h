// Fonts that come and go while the program runs.
#pragma once

namespace fonts {

/// Whether the installed fonts are still those that Library::installed() has, or would begin with.
/// Quick: it reads none for that.
bool areUpToDate();

}  // namespace fonts

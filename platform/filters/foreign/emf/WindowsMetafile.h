// Windows metafiles, the older kind: their records say the same as those of enhanced ones, in
// numbers of 16 bits.
#pragma once

#include <string>
#include <string_view>

namespace foreign::emf {

bool isWindowsMetafile(std::string_view file);

/// The same picture as an enhanced metafile, which ends where the file is damaged. A file that does
/// not tell its size gets one of 6 inches.
std::string enhanced(std::string_view file);

}  // namespace foreign::emf

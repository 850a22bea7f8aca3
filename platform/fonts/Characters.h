// Which characters a face has.
#pragma once

#include <string>

#include "fonts/Face.h"

namespace fonts {

/// In the order of their codes, without those that control something.
std::u32string charactersOf(const Face& face);

}  // namespace fonts

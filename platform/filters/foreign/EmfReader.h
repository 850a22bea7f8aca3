// Reads enhanced metafiles, the pictures that office programs exchange, and the older Windows
// metafiles.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

Result readEmf(std::string_view file, Port& port);

}  // namespace foreign

// Writes texts for text processors.
#pragma once

#include "colour/Conversion.h"
#include "filters/foreign/Port.h"

namespace foreign {

std::string rtfOf(const Flow& flow, const colour::Conversion& colours);

}  // namespace foreign

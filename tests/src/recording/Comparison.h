// Whether a macro has made what the user did, as far as its numbers tell.
#pragma once

#include <string>

#include "document/Version.h"

/// Where two drawings differ first; empty when they don't. Factors are written with six decimals
/// and work on one another: places may lie a tenth of a millimetre apart.
std::string difference(const document::Version& a, const document::Version& b,
                       double tolerance = 1000);

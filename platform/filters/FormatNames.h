// What users call the formats.
#pragma once

#include <string>

#include "filters/Filter.h"

namespace filters {

std::string nameOf(const Format& format);

}  // namespace filters

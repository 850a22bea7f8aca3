// Files that keep the inks and curves of a duotone, or those of a single ink.
#pragma once

#include <string>
#include <string_view>

#include "base/Result.h"
#include "raster/Duotone.h"

namespace raster {

/// Whether the inks' overprints are used is not kept in files, and comes from `before`.
Outcome<Duotone> readDuotone(std::string_view bytes, const Duotone& before = {});
std::string toBytes(const Duotone& duotone);

Outcome<Duotone::Ink> readInk(std::string_view bytes);
std::string toBytes(const Duotone::Ink& ink);

}  // namespace raster

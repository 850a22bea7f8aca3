// The page in which a browser shows a movie.
#pragma once

#include <filesystem>
#include <string>

#include "base/Geometry.h"

namespace movies {

/// Browsers without a player for it show the drawing that stands in the page. `note` is read below
/// it; empty for none.
std::string moviePage(const std::filesystem::path& movie, PixelSize size, std::string drawing,
                      const std::string& note);

}  // namespace movies

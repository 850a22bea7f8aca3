// The page in which a browser shows a movie.
#pragma once

#include <filesystem>
#include <string>

#include "base/Geometry.h"

namespace movies {

/// Browsers without a player for it show the drawing that stands in the page.
std::string moviePage(const std::filesystem::path& movie, PixelSize size, std::string drawing);

}  // namespace movies

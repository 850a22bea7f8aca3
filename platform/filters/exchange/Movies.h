// Drawings as movies: each frame is played into a writer, with the buttons,
// sounds and actions that the drawing has.
#pragma once

#include "filters/Filter.h"
#include "filters/foreign/MovieWriter.h"

namespace filters {

/// Of the first page that is asked for, or of the active one.
Result writeMovie(const WriteRequest& request, foreign::MovieWriter& writer, const Sink& sink,
                  Progress& progress);
foreign::MovieOptions movieOptionsOf(const WriteRequest& request);

/// Writes a movie for players and, beside it, the page that shows it in every browser.
std::unique_ptr<const Filter> movieFilter();
/// That page: it is named after the movie, but never takes the place of another one.
std::filesystem::path pageOfMovie(const std::filesystem::path& movie);

}  // namespace filters

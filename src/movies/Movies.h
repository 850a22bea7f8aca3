// What users do with actions, sounds and movies.
#pragma once

#include <filesystem>

#include "base/Result.h"

class WVGDoc;

namespace movies {

/// A page that shows the drawing as a movie, and the movie beside it. Answers the page.
Outcome<std::filesystem::path> writeMoviePreview(WVGDoc& document,
                                                 const std::filesystem::path& folder);
/// The same, in the web browser.
void previewMovie(WVGDoc& document);

/// Lets sounds be imported.
void importSounds();
/// Lets sounds be heard while a drawing plays, and its frames do what they are told.
void followFrames();
/// What is done to a sound, among its properties.
void registerSoundSection();

}  // namespace movies

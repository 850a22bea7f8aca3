// The media libraries of this user: made beside his work, and read when he wants to search.
#pragma once

#include "base/Event.h"
#include "medialibrary/Libraries.h"

namespace mediasearch {

/// Makes a library of all pictures and drawings in a folder, or makes it anew. The user works on
/// meanwhile, and is told of its end.
void makeLibraryOf(const std::filesystem::path& folder);

/// Whether a folder has been made one. The disc is not asked.
bool isLibrary(const std::filesystem::path& folder);
/// The folder itself stays as it is.
void forgetLibraryOf(const std::filesystem::path& folder);
/// One of the user's, whose folder may be gone or have another name by now.
void forgetLibrary(const std::string& id, const std::string& title);

/// In the user's thread, when one has been made or forgotten.
Event<>& librariesChanged();

/// Reads those that are registered, and finds their discs. The first time, the program's own
/// templates are made one. For a thread that nobody waits for.
medialibrary::Libraries loadLibraries(const std::filesystem::path& settings,
                                      const medialibrary::Libraries& before,
                                      const std::vector<std::filesystem::path>& searchPaths,
                                      Progress& progress);

}  // namespace mediasearch

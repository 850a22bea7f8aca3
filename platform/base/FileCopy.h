// Copying what is in a file.
#pragma once

#include <filesystem>

#include "base/Files.h"
#include "base/Threads.h"

/// All bytes, one piece after the other. Ends early when nobody wants them any more.
Result readInPieces(const InputFile& file, const Sink& sink, const Progress& progress);

/// Whole or not at all: see replaceFile().
Result copyFile(const std::filesystem::path& from, const std::filesystem::path& to,
                const Progress& progress);

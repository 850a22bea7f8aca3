// Reads files of other programs in a process that can do nothing but read this one file: it has
// limits on time and memory, and no way to other files, programs or the network. Whatever a file
// does to its reader, the program goes on.
#pragma once

#include "base/Files.h"
#include "base/Threads.h"
#include "filters/foreign/Readers.h"

namespace foreign {

/// What was drawn before a failure is in the port all the same.
Result readApart(Format format, const InputFile& file, Port& port, Progress& progress,
                 Wanted wanted = {});

/// A picture that is part of another file.
Result readPictureApart(std::string_view bytes, Port& port, Progress& progress, Wanted wanted = {});

}  // namespace foreign

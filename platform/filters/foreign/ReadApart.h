// Reads files of other programs in a process that can do nothing but read this one file: it has
// limits on time and memory, and no way to other files, programs or the network. Whatever a file
// does to its reader, the program goes on.
#pragma once

#include <functional>
#include <memory>

#include "base/Files.h"
#include "base/Threads.h"
#include "filters/foreign/Readers.h"

namespace foreign {

/// For what writes records (apart/Records.h) into a file: plays them into the port until the last
/// one. `start` begins it and gives what ends it when that goes; null when it has not begun.
Result playRecords(const std::function<std::shared_ptr<void>(int output)>& start, Port& port,
                   Progress& progress);

/// What was drawn before a failure is in the port all the same.
Result readApart(Format format, const InputFile& file, Port& port, Progress& progress,
                 Wanted wanted = {});

/// A picture that is part of another file.
Result readPictureApart(std::string_view bytes, Port& port, Progress& progress, Wanted wanted = {});

}  // namespace foreign

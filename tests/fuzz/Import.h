// What the fuzzers of other programs' formats share.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "filters/foreign/Readers.h"

namespace fuzz {

/// The files in the folder `examples` that end so, or all others.
std::vector<std::string> exampleFiles(bool arePostScript);

/// The whole way of a file: through its reader and the records into a drawing, which is painted.
void importFile(foreign::Format format, std::string_view file);
/// The same from the records on: a reader that a file has taken over can send any.
void importRecords(std::string_view records);

}  // namespace fuzz

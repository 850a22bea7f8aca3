// What a fuzzed reader brings: examples, and a function that must stand every input.
//
// Each reader has a file beside this one and a line in CMakeLists.txt. `./test` fuzzes it for some
// seconds, or reads its examples; for as long as one likes:
//
//   build/release/bin/fuzz_drawings 3600 FOLDER
//
// FOLDER keeps what led to new ground. An input that breaks the reader is written to a file, whose
// name is told; given in place of the seconds it is read once.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace fuzz {

std::vector<std::string> examples();

/// Reads the input. A broken promise ends the program, as the sanitizers do.
void read(std::string_view input);

}  // namespace fuzz

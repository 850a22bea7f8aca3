// Other programs that macros start.
#pragma once

#include <string>
#include <vector>

namespace macros::library {

constexpr int stillRunning = 259;

/// The number of the process. Nobody has to wait for its end.
int startProgram(const std::vector<std::string>& words);
/// `stillRunning` until it ends; 0 for one that no macro has started.
int exitCodeOf(int process);

}  // namespace macros::library

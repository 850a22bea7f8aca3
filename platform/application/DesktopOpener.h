// Hands things to the desktop, which knows the user's programs for them.
#pragma once

#include <string>
#include <vector>

#include "base/Result.h"

/// Runs one of the desktop's helpers, such as "xdg-open", with its arguments. What it starts goes
/// on when this program ends. Waits a moment to hear of a failure; for any thread.
enum class Handed { yes, notInstalled, failed };
Handed handToDesktop(const std::vector<std::string>& command);

/// Opens a web address or a file in the user's program for it.
Result openWithDesktop(const std::string& target);

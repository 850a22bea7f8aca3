// Other programs of this machine.
#pragma once

#include <string>

/// Whether a program can be started by its name alone.
bool isInstalled(const std::string& program);

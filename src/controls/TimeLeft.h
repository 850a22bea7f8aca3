#pragma once

#include <chrono>
#include <string>

/// As in "02 min, 05 sec left".
std::string timeLeftText(std::chrono::seconds left);

// Times and sizes, written as the user's language has it.
#pragma once

#include <chrono>
#include <cstdint>
#include <string>

/// Day and time of day.
std::string timeText(std::chrono::system_clock::time_point time);
/// "14:05"
std::string clockText(std::chrono::system_clock::time_point time);
std::string dateText(std::chrono::system_clock::time_point time);
/// As in "1.4 MB".
std::string fileSizeText(std::uint64_t bytes);

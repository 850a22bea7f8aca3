// A small log in the user's state folder, for finding out afterwards what went wrong.
#pragma once

#include <filesystem>
#include <string_view>

enum class LogLevel { information, warning, error };

/// Adds a line with the time. From any thread. Passwords in addresses are masked; other secrets
/// must not be handed over.
void log(LogLevel level, std::string_view text);
inline void logInformation(std::string_view text) {
  log(LogLevel::information, text);
}
inline void logWarning(std::string_view text) {
  log(LogLevel::warning, text);
}
inline void logError(std::string_view text) {
  log(LogLevel::error, text);
}

/// Sends the log elsewhere. An empty path is the standard place.
void setLogFile(std::filesystem::path path);

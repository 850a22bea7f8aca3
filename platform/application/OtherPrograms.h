// The programs for graphics that the desktop knows.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"

struct OtherProgram {
  std::string name;
  /// The file to run, and its arguments.
  std::vector<std::string> command;
};

/// By their names. `except` is the name of this program's own entry, without its ending.
std::vector<OtherProgram> otherPrograms(std::string_view except);
/// To which the user's file managers send files, by their names; their commands send this one.
std::vector<OtherProgram> programsToSendTo(const std::filesystem::path& file);
/// As the desktop's entry for it says, in the user's language; empty where there is no such entry.
std::string nameOfProgram(const std::filesystem::path& entry);
/// It goes on when this program ends.
Result start(const OtherProgram& program);

// What is wrong with the start, the machine or the program itself, in words for the user.
#pragma once

#include <exception>
#include <filesystem>
#include <string>
#include <vector>

#include "module/app/CommandLine.h"
#include "windows/Message.h"

class Troubles {
 public:
  /// Before the settings are read. Nothing is said until there is a window to say it in.
  void checkStart(const CommandLine& line, const std::filesystem::path& settings);
  void tellOfStart();

  /// Warns once each time that memory runs short.
  void CheckLowMemory();

  /// Says that what the user has asked for did not happen. Messages that come by themselves would
  /// bring the box back for ever: of those nothing is said.
  void tellOfFailure(const std::exception& error, UINT message);

 private:
  std::vector<std::string> ofStart_;
  bool hasWarnedOfMemory_ = false;
};

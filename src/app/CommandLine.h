// What the user asked for when the program was started.
#pragma once

#include <optional>
#include <string>
#include <vector>

/// A switch is a whole argument that begins with '-' or '/'; everything else is a file. So files
/// may have any name, also one with "-p" in it. After "--" all arguments are files.
struct CommandLine {
  bool dde = false;
  bool minimised = false;
  bool noSplash = false;
  /// The program begins with its manual.
  bool help = false;
  /// These are answered in the terminal, and nothing begins.
  bool usage = false;
  bool version = false;
  bool print = false;
  bool factoryWorkspace = false;
  bool noMacros = false;
  bool embedding = false;
  bool automation = false;
  std::vector<std::string> files;
  /// Switches that nobody knows.
  std::vector<std::string> unknown;

  static CommandLine read(const std::vector<std::string>& arguments);
};

/// What needs neither a window nor a screen is done at once, and answers the exit code. Two dashes
/// are typed in a terminal, where a slip ends a command; others may stand in an old shortcut.
std::optional<int> answerInTerminal(const CommandLine& line);

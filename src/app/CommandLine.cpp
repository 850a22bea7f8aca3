/*
 * Sorts the arguments of the program into switches, files and unknown switches, and answers those
 * that need no window. read never fails: what it does not know goes into `unknown`, and
 * answerInTerminal decides whether that matters. An empty answer means that the program is to
 * start, a number is its exit code.
 */
#include "module/app/CommandLine.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/start.h"

namespace {

constexpr struct {
  const char* name;
  bool CommandLine::*flag;
} switches[] = {
    {"DDE", &CommandLine::dde},
    {"MIN", &CommandLine::minimised},
    {"NOSPLASH", &CommandLine::noSplash},
    {"?", &CommandLine::help},
    {"H", &CommandLine::help},
    {"help", &CommandLine::usage},
    {"version", &CommandLine::version},
    {"Print", &CommandLine::print},
    {"P", &CommandLine::print},
    {"FACTORY", &CommandLine::factoryWorkspace},
    {"NOVBA", &CommandLine::noMacros},
    {"Embedding", &CommandLine::embedding},
    {"Automation", &CommandLine::automation},
};

// An absolute path also begins with '/': it is one when it has a second part or is there.
bool isPath(const std::string& argument) {
  // So "/P" is a switch unless such a file exists, while "/home/a" is a path even if nothing is
  // there.
  return argument[0] == '/' && (argument.find('/', 1) != std::string::npos ||
                                std::filesystem::exists(std::filesystem::path(argument)));
}

bool isSwitch(const std::string& argument) {
  // A lone "-" is too short for a switch and counts as a file.
  return argument.size() > 1 && (argument[0] == '-' || argument[0] == '/') && !isPath(argument);
}

}  // namespace

CommandLine CommandLine::read(const std::vector<std::string>& arguments) {
  CommandLine line;
  bool onlyFiles = false;
  for (const std::string& argument : arguments) {
    if (argument.empty()) continue;
    if (onlyFiles || !isSwitch(argument)) {
      line.files.push_back(argument);
    } else if (argument == "--") {
      // From here on even "-P" is a file.
      onlyFiles = true;
    } else {
      // "-help", "/help" and "--help" all give "help", and case does not matter below.
      const std::string name = argument.substr(argument.starts_with("--") ? 2 : 1);
      bool known = false;
      for (const auto& each : switches) {
        if (!equalsIgnoringCase(name, each.name)) continue;
        line.*each.flag = true;
        known = true;
      }
      if (!known) line.unknown.push_back(argument);
    }
  }
  return line;
}

std::optional<int> answerInTerminal(const CommandLine& line) {
  if (line.usage || line.version) {
    std::puts(loadString(line.usage ? texts::startUsage : texts::programWithVersion).c_str());
    return 0;
  }
  // Only an unknown switch with two dashes stops the start. One such as "-x" stays in `unknown`,
  // and the program begins.
  const auto slip = std::ranges::find_if(
      line.unknown, [](const std::string& unknown) { return unknown.starts_with("--"); });
  if (slip == line.unknown.end()) return std::nullopt;
  constexpr int wrongUsage = 2;
  std::fprintf(stderr, "%s\n", filled(loadString(texts::startWrongSwitch), {*slip}).c_str());
  return wrongUsage;
}

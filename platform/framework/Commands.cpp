#include "framework/Commands.h"

#include <charconv>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Text.h"
#include "windows/Keys.h"

namespace framework {

namespace {

Outcome<Command::Kind> kindOf(std::string_view word) {
  using Kind = Command::Kind;
  if (word == "do") return Kind::action;
  if (word == "toggle") return Kind::toggle;
  if (word == "flyout") return Kind::flyout;
  if (word == "box") return Kind::box;
  if (word.starts_with("choice:")) return Kind::choice;
  return Result::failure("\"" + std::string(word) + "\" is no kind of command.");
}

std::optional<int> keyNamed(std::string_view name) {
  static const std::unordered_map<std::string_view, int> named{
      {"Left", VK_LEFT},     {"Right", VK_RIGHT},   {"Up", VK_UP},          {"Down", VK_DOWN},
      {"Home", VK_HOME},     {"End", VK_END},       {"PageUp", VK_PRIOR},   {"PageDown", VK_NEXT},
      {"Insert", VK_INSERT}, {"Delete", VK_DELETE}, {"Backspace", VK_BACK}, {"Return", VK_RETURN},
      {"Tab", VK_TAB},       {"Space", VK_SPACE},   {"Escape", VK_ESCAPE},  {"+", VK_OEM_PLUS},
      {"-", VK_OEM_MINUS},   {",", VK_OEM_COMMA},   {".", VK_OEM_PERIOD},   {";", VK_OEM_1},
      {"'", VK_OEM_7},       {"[", VK_OEM_4},       {"]", VK_OEM_6}};
  if (const auto found = named.find(name); found != named.end()) return found->second;
  if (name.size() == 1 && std::isalnum(static_cast<unsigned char>(name[0]))) {
    return std::toupper(static_cast<unsigned char>(name[0]));
  }
  int number = 0;
  if (name.size() < 2 || name[0] != 'F') return {};
  const auto [end, error] = std::from_chars(name.data() + 1, name.data() + name.size(), number);
  if (error != std::errc() || end != name.data() + name.size()) return {};
  return number >= 1 && number <= 12 ? std::optional(VK_F1 + number - 1) : std::nullopt;
}

}  // namespace

std::optional<Accelerator> acceleratorOf(std::string_view keys, UINT command) {
  Accelerator result;
  result.command = command;
  const auto take = [&keys](std::string_view modifier) {
    if (!keys.starts_with(modifier)) return false;
    keys.remove_prefix(modifier.size());
    return true;
  };
  result.control = take("Ctrl+");
  result.alt = take("Alt+");
  result.shift = take("Shift+");
  const auto key = keyNamed(keys);
  if (!key) return {};
  result.key = *key;
  const bool isFunctionKey = *key >= VK_F1 && *key <= VK_F12;
  result.onlyOutsideText = !result.control && !result.alt && !isFunctionKey;
  return result;
}

Outcome<Commands> Commands::read(std::string_view table) {
  Commands result;
  size_t number = 0;
  for (const std::string& line : split(table, '\n')) {
    if (++number == 1 || line.empty()) continue;  // the first names the columns
    const auto wrong = [&](const std::string& what) {
      return Result::failure("Line " + std::to_string(number) + " of the commands: " + what);
    };
    const std::vector<std::string> fields = split(line, '\t');
    if (fields.size() < 6) return wrong("there must be id, kind, caption, keys, icon and tip.");
    Command command;
    const char* const end = fields[0].data() + fields[0].size();
    if (std::from_chars(fields[0].data(), end, command.id).ptr != end || command.id == 0) {
      return wrong("\"" + fields[0] + "\" is no number.");
    }
    const auto kind = kindOf(fields[1]);
    if (!kind) return wrong(kind.reason());
    command.kind = *kind;
    command.caption = fields[2];
    command.keys = fields[3];
    command.icon = fields[4];
    command.tip = fields[5];
    if (!command.keys.empty() && !acceleratorOf(command.keys, command.id)) {
      return wrong("there is no key \"" + command.keys + "\".");
    }
    if (!result.places_.emplace(command.id, result.list_.size()).second) {
      return wrong(fields[0] + " stands there twice.");
    }
    result.list_.push_back(std::move(command));
  }
  return result;
}

const Commands& Commands::all() {
  static const Commands commands = [] {
    const auto table = readFile(folders::program() / "commands.tsv", 16 << 20);
    auto read = table ? Commands::read(*table) : Outcome<Commands>(table.result());
    if (read) return std::move(*read);
    logError(read.reason());
    return Commands();
  }();
  return commands;
}

const Command* Commands::find(UINT id) const {
  const auto found = places_.find(id);
  return found == places_.end() ? nullptr : &list_[found->second];
}

std::vector<Accelerator> Commands::accelerators() const {
  std::vector<Accelerator> result;
  for (const Command& command : list_) {
    if (const auto each = acceleratorOf(command.keys, command.id)) result.push_back(*each);
  }
  return result;
}

}  // namespace framework

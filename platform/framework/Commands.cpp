#include "framework/Commands.h"

#include <cassert>
#include <charconv>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Text.h"
#include "names/commands.h"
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

constexpr std::size_t mostOffered = 1024;

constexpr std::pair<std::string_view, int> namedKeys[]{
    {"Left", VK_LEFT},     {"Right", VK_RIGHT},   {"Up", VK_UP},          {"Down", VK_DOWN},
    {"Home", VK_HOME},     {"End", VK_END},       {"PageUp", VK_PRIOR},   {"PageDown", VK_NEXT},
    {"Insert", VK_INSERT}, {"Delete", VK_DELETE}, {"Backspace", VK_BACK}, {"Return", VK_RETURN},
    {"Tab", VK_TAB},       {"Space", VK_SPACE},   {"Escape", VK_ESCAPE},  {"+", VK_OEM_PLUS},
    {"-", VK_OEM_MINUS},   {",", VK_OEM_COMMA},   {".", VK_OEM_PERIOD},   {";", VK_OEM_1},
    {"'", VK_OEM_7},       {"[", VK_OEM_4},       {"]", VK_OEM_6},        {"`", VK_OEM_3}};

bool isLetterOrDigit(int key) {
  return (key >= 'A' && key <= 'Z') || (key >= '0' && key <= '9');
}
bool isFunctionKey(int key) {
  return key >= VK_F1 && key <= VK_F12;
}

std::string nameOf(int key) {
  if (isLetterOrDigit(key)) return {static_cast<char>(key)};
  if (isFunctionKey(key)) return "F" + std::to_string(key - VK_F1 + 1);
  for (const auto& [name, code] : namedKeys) {
    if (code == key) return std::string(name);
  }
  return {};
}

std::optional<int> keyNamed(std::string_view name) {
  for (const auto& [each, code] : namedKeys) {
    if (each == name) return code;
  }
  for (int key = 1; key < 256; ++key) {
    if ((isLetterOrDigit(key) || isFunctionKey(key)) && nameOf(key) == name) return key;
  }
  return {};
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
  result.onlyOutsideText = !result.control && !result.alt && !isFunctionKey(*key);
  return result;
}

std::string textOf(const Accelerator& accelerator) {
  const std::string key = nameOf(accelerator.key);
  if (key.empty()) return {};
  return std::string(accelerator.control ? "Ctrl+" : "") + (accelerator.alt ? "Alt+" : "") +
         (accelerator.shift ? "Shift+" : "") + key;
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
    if (fields.size() > 2 && fields[2] == "inner") continue;
    if (fields.size() < 7) {
      return wrong("there must be id, name, kind, caption, keys, icon and tip.");
    }
    Command command;
    const char* const end = fields[0].data() + fields[0].size();
    if (std::from_chars(fields[0].data(), end, command.id).ptr != end || command.id == 0) {
      return wrong("\"" + fields[0] + "\" is no number.");
    }
    const auto kind = kindOf(fields[2]);
    if (!kind) return wrong(kind.reason());
    command.kind = *kind;
    command.caption = fields[3];
    command.keys = fields[4];
    command.icon = fields[5];
    command.tip = fields[6];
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

Commands& Commands::program() {
  static Commands commands = [] {
    const auto table = readFile(folders::program() / "commands.tsv", 16 << 20);
    auto read = table ? Commands::read(*table) : Outcome<Commands>(table.result());
    if (read) {
      // Bars keep places in the list, so it must not move when commands are offered.
      read->list_.reserve(read->list_.size() + mostOffered);
      return std::move(*read);
    }
    logError(read.reason());
    return Commands();
  }();
  return commands;
}

void Commands::setKeys(const std::map<UINT, std::string>& keys) {
  const auto give = [this](UINT id, const std::string& text) -> std::string {
    const auto place = places_.find(id);
    return place == places_.end() ? text : std::exchange(list_[place->second].keys, text);
  };
  for (const auto& [id, text] : std::exchange(factoryKeys_, {})) give(id, text);
  for (const auto& [id, text] : keys) factoryKeys_[id] = give(id, text);
  givenKeys_ = keys;
}

const std::string& Commands::factoryKeysOf(const Command& command) const {
  const auto changed = factoryKeys_.find(command.id);
  return changed == factoryKeys_.end() ? command.keys : changed->second;
}

void Commands::offer(Command command) {
  Commands& all = program();
  const auto [place, isNew] = all.places_.emplace(command.id, all.list_.size());
  if (isNew) {
    assert(all.list_.size() < all.list_.capacity());
    if (const auto keys = all.givenKeys_.find(command.id); keys != all.givenKeys_.end()) {
      all.factoryKeys_[command.id] = std::exchange(command.keys, keys->second);
    }
    all.list_.push_back(std::move(command));
    return;
  }
  Command& known = all.list_[place->second];
  command.keys = known.keys;
  known = std::move(command);
}

void Commands::withdraw(UINT id) {
  Commands& all = program();
  const auto place = all.places_.find(id);
  if (place == all.places_.end()) return;
  all.list_.erase(all.list_.begin() + std::ptrdiff_t(place->second));
  for (auto& [other, where] : all.places_) where -= where > place->second;
  all.places_.erase(place);
  all.factoryKeys_.erase(id);
}

const Command* Commands::find(UINT id) const {
  const auto found = places_.find(id);
  return found == places_.end() ? nullptr : &list_[found->second];
}

std::vector<const Command*> Commands::named(std::string_view words) const {
  const std::string wanted = toLower(words);
  std::vector<const Command*> found;
  for (const Command& command : list_) {
    if (toLower(command.caption).find(wanted) != std::string::npos) found.push_back(&command);
  }
  std::sort(found.begin(), found.end(), [](const Command* a, const Command* b) {
    return compareForUser(a->caption, b->caption) < 0;
  });
  return found;
}

std::vector<Accelerator> Commands::accelerators() const {
  std::vector<Accelerator> result;
  for (const Command& command : list_) {
    if (command.keys.empty()) continue;
    if (const auto each = acceleratorOf(command.keys, command.id)) result.push_back(*each);
  }
  // Other programs know it by this key, too. Here it is free for whatever the user gives it to.
  constexpr std::string_view otherRedo = "Ctrl+Y";
  if (std::ranges::find(list_, otherRedo, &Command::keys) == list_.end() && find(cmd::redo))
    result.push_back(*acceleratorOf(otherRedo, cmd::redo));
  return result;
}

}  // namespace framework

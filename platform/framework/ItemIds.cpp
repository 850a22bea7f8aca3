/*
 * Translates between item identifiers and command numbers with a table that is read once and kept.
 * commandOfItem uses a map built from all lines at its first call, while itemOfCommand searches
 * the text directly. Ranges of named commands are a separate list, filled by registration.
 */
#include "framework/ItemIds.h"

#include <algorithm>
#include <charconv>
#include <unordered_map>
#include <vector>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Text.h"

namespace framework {

namespace {

/// A line for each: the number of its command, a tab, the item.
const std::string& table() {
  static const std::string text = [] {
    const auto read = readFile(folders::program() / "items.tsv", 1 << 20);
    // The program goes on with an empty table, in which no item and no command is found.
    if (!read) logError(read.reason());
    return read ? *read : std::string();
  }();
  return text;
}

std::unordered_map<GUID, UINT> readItems() {
  std::unordered_map<GUID, UINT> items;
  for (const std::string& line : split(table(), '\n')) {
    UINT command = 0;
    const char* const end = line.data() + line.size();
    const auto [rest, error] = std::from_chars(line.data(), end, command);
    const std::optional<GUID> item = parseGuid(trimmed({rest, end}));
    // Lines without a number or a readable identifier are passed over. If an item occurs twice,
    // its first line holds.
    if (error == std::errc() && item) items.emplace(*item, command);
  }
  return items;
}

const std::unordered_map<GUID, UINT>& allItems() {
  static const std::unordered_map<GUID, UINT> items = readItems();
  return items;
}

std::vector<NamedCommands>& allNamedCommands() {
  static std::vector<NamedCommands> all;
  return all;
}

}  // namespace

void registerNamedCommands(const NamedCommands& commands) {
  allNamedCommands().push_back(commands);
}

const NamedCommands* findNamedCommands(UINT command) {
  const auto found = std::ranges::find_if(allNamedCommands(), [command](const NamedCommands& each) {
    return command >= each.first && command <= each.last;
  });
  // Points into the list, which a later registration may move in memory.
  return found == allNamedCommands().end() ? nullptr : &*found;
}

std::optional<UINT> commandOfItem(const GUID& item) {
  const auto found = allItems().find(item);
  return found == allItems().end() ? std::nullopt : std::optional(found->second);
}

std::optional<GUID> itemOfCommand(UINT command) {
  // Each start asks for that of one tool, and has no use for all others.
  const std::string begin = '\n' + std::to_string(command) + '\t';
  // The line break and the tab keep 12 from being found in 112 or 120. 0 marks items that start
  // nothing, so it leads to none.
  const std::size_t line = command == 0 ? std::string::npos : table().find(begin);
  if (line == std::string::npos) return std::nullopt;
  const std::string_view rest = std::string_view(table()).substr(line + begin.size());
  return parseGuid(trimmed(rest.substr(0, rest.find('\n'))));
}

}  // namespace framework

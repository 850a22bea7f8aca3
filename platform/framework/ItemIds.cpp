#include "framework/ItemIds.h"

#include <algorithm>
#include <charconv>
#include <unordered_map>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Text.h"

namespace framework {

namespace {

std::unordered_map<GUID, UINT> readItems() {
  std::unordered_map<GUID, UINT> items;
  const auto table = readFile(folders::program() / "items.tsv", 1 << 20);
  if (!table) {
    logError(table.reason());
    return items;
  }
  for (const std::string& line : split(*table, '\n')) {
    UINT command = 0;
    const char* const end = line.data() + line.size();
    const auto [rest, error] = std::from_chars(line.data(), end, command);
    const std::optional<GUID> item = parseGuid(trimmed({rest, end}));
    if (error == std::errc() && item) items.emplace(*item, command);
  }
  return items;
}

const std::unordered_map<GUID, UINT>& allItems() {
  static const std::unordered_map<GUID, UINT> items = readItems();
  return items;
}

}  // namespace

std::optional<UINT> commandOfItem(const GUID& item) {
  const auto found = allItems().find(item);
  return found == allItems().end() ? std::nullopt : std::optional(found->second);
}

std::optional<GUID> itemOfCommand(UINT command) {
  const auto found = std::ranges::find(allItems(), command, &std::pair<const GUID, UINT>::second);
  return command == 0 || found == allItems().end() ? std::nullopt : std::optional(found->first);
}

}  // namespace framework

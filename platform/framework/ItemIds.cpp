#include "framework/ItemIds.h"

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

}  // namespace

std::optional<UINT> commandOfItem(const GUID& item) {
  static const std::unordered_map<GUID, UINT> items = readItems();
  const auto found = items.find(item);
  return found == items.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace framework

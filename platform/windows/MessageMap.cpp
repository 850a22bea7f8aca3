#include "windows/MessageMap.h"

namespace {

template <class Table, class Ranges>
auto* findIn(const Table& table, const Ranges& ranges, UINT id) {
  using Handler = const typename Table::mapped_type;
  if (const auto found = table.find(id); found != table.end())
    return static_cast<Handler*>(&found->second);
  for (const auto& range : ranges) {
    if (id >= range.first && id <= range.last) return static_cast<Handler*>(&range.handler);
  }
  return static_cast<Handler*>(nullptr);
}

}  // namespace

const MessageMap::MessageHandler* MessageMap::findMessage(UINT message) const {
  for (const MessageMap* map = this; map; map = map->base_) {
    if (const auto found = map->messages_.find(message); found != map->messages_.end()) {
      return &found->second;
    }
  }
  return nullptr;
}

const MessageMap::CommandHandler* MessageMap::findCommand(UINT id) const {
  for (const MessageMap* map = this; map; map = map->base_) {
    if (const auto* found = findIn(map->commands_, map->commandRanges_, id)) return found;
  }
  return nullptr;
}

const MessageMap::UpdateHandler* MessageMap::findUpdate(UINT id) const {
  for (const MessageMap* map = this; map; map = map->base_) {
    if (const auto* found = findIn(map->updates_, map->updateRanges_, id)) return found;
  }
  return nullptr;
}

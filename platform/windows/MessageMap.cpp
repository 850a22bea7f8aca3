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

template <class Table>
const typename Table::mapped_type* MessageMap::findInChain(
    Table MessageMap::*table, const typename Table::key_type& key) const {
  for (const MessageMap* map = this; map; map = map->base_) {
    const Table& here = map->*table;
    if (const auto found = here.find(key); found != here.end()) return &found->second;
  }
  return nullptr;
}

const MessageMap::MessageHandler* MessageMap::findMessage(UINT message) const {
  return findInChain(&MessageMap::messages_, message);
}

const MessageMap::CommandHandler* MessageMap::findControl(UINT id, int code) const {
  return findInChain(&MessageMap::controls_, placeOf(id, code));
}

const MessageMap::MessageHandler* MessageMap::findNotify(UINT id, int code) const {
  return findInChain(&MessageMap::notifications_, placeOf(id, code));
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

#include "tools/base/StateRegistry.h"

namespace {

std::unordered_map<GUID, StateFactory>& factories() {
  static std::unordered_map<GUID, StateFactory> all;
  return all;
}

std::unordered_map<UINT, GUID>& tools() {
  static std::unordered_map<UINT, GUID> all;
  return all;
}

}  // namespace

void RegisterStateFactory(const GUID& state, StateFactory factory) {
  factories()[state] = std::move(factory);
}

const StateFactory* LookupStateFactory(const GUID& state) {
  const auto found = factories().find(state);
  return found == factories().end() ? nullptr : &found->second;
}

void registerTool(UINT command, const GUID& state, StateFactory factory) {
  RegisterStateFactory(state, std::move(factory));
  tools()[command] = state;
}

const GUID* toolOfCommand(UINT command) {
  const auto found = tools().find(command);
  return found == tools().end() ? nullptr : &found->second;
}

std::vector<UINT> commandsOfTools() {
  std::vector<UINT> commands;
  for (const auto& [command, state] : tools()) commands.push_back(command);
  return commands;
}

IDrawState* CStatePool::GetState(const GUID& state) {
  auto& pooled = states_[state];
  if (!pooled) {
    if (const StateFactory* make = LookupStateFactory(state)) pooled = (*make)();
    if (pooled) pooled->machine_ = &machine_;
  }
  return pooled.get();
}

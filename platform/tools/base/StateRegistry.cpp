#include "tools/base/StateRegistry.h"

#include <stdexcept>

namespace {

std::unordered_map<GUID, StateFactory>& factories() {
  static std::unordered_map<GUID, StateFactory> all;
  return all;
}

std::vector<tools::ToolId>& known() {
  static std::vector<tools::ToolId> all;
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

void tools::registerTool(const ToolId& id, StateFactory factory) {
  // In tests the program starts more than once.
  const ToolId* const before = findTool(id.command);
  const auto isOther = [&](const ToolId& other) {
    return other.number == id.number && other.state() != id.state();
  };
  if (std::ranges::any_of(known(), isOther) || (before && before->number != id.number))
    throw std::logic_error("Two tools have the number " + std::to_string(id.number));
  RegisterStateFactory(id.state(), std::move(factory));
  if (!before) known().push_back(id);
}

const tools::ToolId* tools::findTool(UINT command) {
  const auto found = std::ranges::find(known(), command, &ToolId::command);
  return found == known().end() ? nullptr : &*found;
}

const std::vector<tools::ToolId>& tools::allTools() {
  return known();
}

IDrawState* CStatePool::GetState(const GUID& state) {
  auto& pooled = states_[state];
  if (!pooled) {
    if (const StateFactory* make = LookupStateFactory(state)) pooled = (*make)();
    if (pooled) pooled->machine_ = &machine_;
  }
  return pooled.get();
}

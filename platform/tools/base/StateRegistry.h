// Which states there are. Tools and the program register a factory for each of theirs at start-up.
#pragma once

#include <functional>
#include <memory>
#include <unordered_map>

#include "tools/base/IDrawState.h"

using StateFactory = std::function<std::unique_ptr<IDrawState>()>;

/// A second factory for the same class replaces the first.
void RegisterStateFactory(const GUID& state, StateFactory factory);
/// Null when there is none.
const StateFactory* LookupStateFactory(const GUID& state);

/// The same for a tool of the toolbox, which a command chooses.
void registerTool(UINT command, const GUID& state, StateFactory factory);
/// Null when the command chooses no tool.
const GUID* toolOfCommand(UINT command);
std::vector<UINT> commandsOfTools();

/// The states that one view has used so far. They live as long as the pool.
class CStatePool {
 public:
  explicit CStatePool(IDrawStateMachine& machine) : machine_(machine) {}

  /// The view's own state of that class, made on first use; null when nobody knows the class.
  IDrawState* GetState(const GUID& state);

 private:
  IDrawStateMachine& machine_;
  std::unordered_map<GUID, std::unique_ptr<IDrawState>> states_;
};

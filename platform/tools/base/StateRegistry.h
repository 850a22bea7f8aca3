// Which states there are. Tools and the program register a factory for each of theirs at start-up.
#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "base/TextId.h"
#include "tools/base/IDrawState.h"

using StateFactory = std::function<std::unique_ptr<IDrawState>()>;

/// A second factory for the same class replaces the first.
void RegisterStateFactory(const GUID& state, StateFactory factory);
/// Null when there is none.
const StateFactory* LookupStateFactory(const GUID& state);

namespace tools {

/// All that the program knows of a tool of the toolbox before somebody uses it.
struct ToolId {
  /// Under which macros and the manual know it. No other tool has it.
  int number;
  /// The byte by which the state's class id differs from the others.
  std::uint8_t distinct = 0;
  /// Chooses the tool.
  UINT command;
  Cursor cursor = Cursor::cross;
  /// The command of the toolbox's button that it shares with others; 0 for a button of its own. The
  /// first of a group stands on the button until another is used.
  UINT group = 0;
  /// The property bar that comes with it, by its name in the workspace, and what stands on that;
  /// without one the selection decides.
  const char* bar = nullptr;
  TextId barName = {};
  /// It has nothing to set as long as nothing is selected.
  bool hasBarForSelectionOnly = false;
  /// It shows the selection, and so goes on when all is selected.
  bool staysWhenAllIsSelected = false;
  /// For those that have one of their own, whatever `distinct` says.
  GUID ownState = {};

  constexpr GUID state() const { return ownState == GUID() ? stateClass(distinct) : ownState; }
};

/// Makes a tool known. A number or a command that another one has is a mistake in the program.
void registerTool(const ToolId& id, StateFactory factory);
/// Null when the command chooses no tool.
const ToolId* findTool(UINT command);
/// In the order in which they were registered.
const std::vector<ToolId>& allTools();

}  // namespace tools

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

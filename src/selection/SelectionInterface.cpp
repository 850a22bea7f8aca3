// The selection as the tool in use wants it.

#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/WSelectionInfo.h"
#include "tools/base/StateMachine.h"

using document::Node;
using document::NodeId;
using document::PathType;

namespace {

// Null stands for two cases alike: no tool has an active state machine, or the base state of the
// active one does not implement the filter.
const IDrawStateObjectFilter* GetActiveStateObjectFilter() {
  IDrawStateMachine* machine = SMGetActiveStateMachine();
  return machine ? dynamic_cast<const IDrawStateObjectFilter*>(machine->GetBaseState()) : nullptr;
}

}  // namespace

bool WSelectionInfo::isClosed() const {
  return key_.document() == nullptr;
}

// The answer is preset to accepted, so it stays true for a null node and for a tool without a
// filter; the return value tells these two apart. The caller may pass null when it wants nothing
// but the return value.
HRESULT WSelectionInfo::QueryActiveStateItf(WNodeHandle node, bool* isAccepted) const {
  if (isAccepted) *isAccepted = true;
  if (!node) return S_OK;
  const IDrawStateObjectFilter* filter = GetActiveStateObjectFilter();
  if (!filter) return E_NOINTERFACE;
  if (isAccepted) *isAccepted = filter->AcceptObject(node);
  return S_OK;
}

HRESULT WSelectionInfo::PickSelectableObjectsItf() const {
  if (isClosed()) return E_FAIL;
  const IDrawStateObjectFilter* filter = GetActiveStateObjectFilter();
  document::Selection chosen;
  // Without a filter, all that objectsToSelect offers is chosen.
  for (const Node* const node : selection::objectsToSelect(version()))
    if (!filter || filter->AcceptObject(handleOf(node))) chosen.add(node->id);
  document_.TreeMgr()->restore(chosen);
  return S_OK;
}

HRESULT WSelectionInfo::DeselectUnacceptedObjectsItf() const {
  if (isClosed()) return E_FAIL;
  if (document_.selection().isEmpty()) return S_OK;
  const IDrawStateObjectFilter* filter = GetActiveStateObjectFilter();
  // A missing filter counts as failure here, but an empty selection has already returned S_OK by
  // then.
  if (!filter) return E_FAIL;
  std::vector<NodeId> kept = document_.selection().ids();
  const auto refused =
      std::erase_if(kept, [&](NodeId id) { return !filter->AcceptObject(document_.handle(id)); });
  // When nothing was refused, the selection is left as it is rather than replaced by an equal one.
  if (refused > 0) document_.TreeMgr()->restore(document::Selection(kept));
  return S_OK;
}

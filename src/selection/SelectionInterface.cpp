// WSelectionInfo as tools and components see it.

#include "module/docview/WVGDoc.h"
#include "module/selection/NodeTests.h"
#include "module/selection/WSelectionInfo.h"
#include "tools/base/StateMachine.h"

using document::Node;
using document::NodeId;
using document::PathType;

namespace {

const IDrawStateObjectFilter* GetActiveStateObjectFilter() {
  IDrawStateMachine* machine = SMGetActiveStateMachine();
  return machine ? dynamic_cast<const IDrawStateObjectFilter*>(machine->GetBaseState()) : nullptr;
}

bool isPickable(const Node& node) {
  return node.flags.visible && !node.flags.locked && !node.flags.internallyLocked &&
         node.pathType != PathType::guideline && node.pathType != PathType::sound;
}

}  // namespace

bool WSelectionInfo::isClosed() const {
  return key_.document() == nullptr;
}

template <class Value, class Ask>
HRESULT WSelectionInfo::answer(Value* out, Ask ask) const {
  if (!out) return E_INVALIDARG;
  if (isClosed()) return E_FAIL;
  *out = (this->*ask)();
  return S_OK;
}

HRESULT WSelectionInfo::GetSelectionSerialItf(std::uint64_t* serial) const {
  return answer(serial, &WSelectionInfo::GetSelectionSerial);
}

HRESULT WSelectionInfo::GetNumSelectedItf(std::size_t* count) const {
  return answer(count, &WSelectionInfo::GetNumSelected);
}

HRESULT WSelectionInfo::GetFirstSelectedItf(WNodeHandle* node) const {
  return answer(node, &WSelectionInfo::GetFirstSelected);
}

HRESULT WSelectionInfo::GetSecondSelectedItf(WNodeHandle* node) const {
  return answer(node, &WSelectionInfo::GetSecondSelected);
}

HRESULT WSelectionInfo::GetPrimaryPathTypeItf(PathType* type) const {
  return answer(type, &WSelectionInfo::GetPrimaryPathType);
}

HRESULT WSelectionInfo::GetSelectionBBoxItf(Rect* box) const {
  return answer(box, &WSelectionInfo::GetSelectionBBox);
}

HRESULT WSelectionInfo::GetSelectionCentreItf(Point* centre) const {
  return answer(centre, &WSelectionInfo::GetSelectionCentre);
}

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
  for (const Node* holder : selection::editedHolders(version())) {
    holder->children.fromFront([&](NodeId id) {
      if (!isPickable(*version().find(id))) return;
      if (!filter || filter->AcceptObject(document_.handle(id))) chosen.add(id);
    });
  }
  document_.TreeMgr()->restore(chosen);
  return S_OK;
}

HRESULT WSelectionInfo::DeselectUnacceptedObjectsItf() const {
  if (isClosed()) return E_FAIL;
  if (document_.selection().isEmpty()) return S_OK;
  const IDrawStateObjectFilter* filter = GetActiveStateObjectFilter();
  if (!filter) return E_FAIL;
  std::vector<NodeId> kept = document_.selection().ids();
  std::erase_if(kept, [&](NodeId id) { return !filter->AcceptObject(document_.handle(id)); });
  document_.TreeMgr()->restore(document::Selection(kept));
  return S_OK;
}

#include "module/docview/WTransactionManagerUser.h"

#include <algorithm>

#include "document/TransactionTable.h"
#include "module/app/WVGApp.h"
#include "module/docview/NudgeSettings.h"
#include "module/docview/PresetGuidelines.h"
#include "module/docview/WVGDoc.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"

void WTransactionManagerUser::SetDocument(ZAdadTransDoc* document) {
  document_ = dynamic_cast<WVGDoc*>(document);
}

void WTransactionManagerUser::CheckMemory() {
  g_pVGApp->CheckLowMemory();
}

void WTransactionManagerUser::NotifyStateBefore(int type) {
  tellTool(SM_BEFORE_CHANGE, type);
}

void WTransactionManagerUser::OnTransactionDone(document::Phase, int type, const document::Nodes&) {
  constexpr int nudgeSettings = 314;
  if (document_ && type == nudgeSettings) shareNudgeSettings(*document_);
}

void WTransactionManagerUser::CheckPresetGuidelines(int type) {
  // New pages, and those of another size.
  constexpr int ofPageSizes[] = {160, 162, 288, 289};
  if (document_ && std::ranges::count(ofPageSizes, type) > 0) {
    tools::report(ApplyPresetGuidelines(*document_));
  }
}

void WTransactionManagerUser::NotifyStateAfter(int type) {
  tellTool(SM_AFTER_CHANGE, type);
}

void WTransactionManagerUser::RefreshUIForTransaction(int id) {
  using enum document::Refresh;
  const document::Refresh concerned = document::refreshFor(id);
  if (concerned == layers || concerned == severalLayers || concerned == layerState ||
      concerned == masterLayer) {
    tellTool(SM_LOOK_AGAIN);
  }
}

void WTransactionManagerUser::RefreshObjectInfo() {
  tellTool(SM_STEP_DONE);
}

void WTransactionManagerUser::tellTool(UINT message, int value) const {
  if (document_ && document_ == GetActiveVGDoc()) SMDispatchMessage(message, value);
}

#include "module/docview/WTransactionManagerUser.h"

#include <algorithm>

#include "com/Turn.h"
#include "document/TransactionTable.h"
#include "module/app/WVGApp.h"
#include "module/docview/NudgeSettings.h"
#include "module/docview/PresetGuidelines.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"

void WTransactionManagerUser::SetDocument(ZAdadTransDoc* document) {
  document_ = dynamic_cast<WVGDoc*>(document);
  if (!document_) return stepHeard_.reset();
  stepHeard_ = document_->stepDone.listen([this](const document::StepNews&) {
    // Guides lead through places of what may have gone.
    for (CView* const each : document_->views())
      if (auto* const view = dynamic_cast<WVGView*>(each))
        view->GetSnappingMgr().ResetSnappingData();
    // Tools that work in another drawing hear nothing.
    if (document_ == GetActiveVGDoc()) SMDispatchMessage(SM_STEP_DONE);
  });
}

void WTransactionManagerUser::CheckMemory() {
  // Nobody would hear the warning, which comes only once.
  if (!com::MacrosTurn::now()) g_pVGApp->CheckLowMemory();
}

void WTransactionManagerUser::OnTransactionDone(document::Phase, document::Operation operation,
                                                const document::Nodes&) {
  if (document_ && operation == document::Operation::nudgeDistance) shareNudgeSettings(*document_);
}

void WTransactionManagerUser::CheckPresetGuidelines(document::Operation operation) {
  using enum document::Operation;
  // New pages, those of another size, and other units.
  constexpr document::Operation ofMeasures[] = {createPages, setUpPages, turnPage, resizePage,
                                                changeSettings};
  if (document_ && std::ranges::count(ofMeasures, operation) > 0) {
    tools::report(
        ApplyPresetGuidelines(*document_, document_->GetTransactionMgr()->previousVersion()));
  }
}

// What the program does around every change of a drawing, and its undo. Windows need no word from
// here: they look at the drawing whenever the program comes to rest.
#pragma once

#include "base/Event.h"
#include "document/CTransactionMgr.h"
#include "windows/Message.h"

/// What the tool in use is told after each step, undo and redo: what it works on may be gone.
constexpr UINT SM_STEP_DONE = 16396;

class WVGDoc;

class WTransactionManagerUser : public ITransactionMgrUser {
 public:
  void SetDocument(ZAdadTransDoc* document) override;
  void CheckMemory() override;
  void OnTransactionDone(document::Phase, document::Operation operation,
                         const document::Nodes&) override;
  void CheckPresetGuidelines(document::Operation operation) override;

 private:
  WVGDoc* document_ = nullptr;
  Subscription stepHeard_;
};

// What the program does around every change of a drawing, and its undo. Windows need no word from
// here: they look at the drawing whenever the program comes to rest.
#pragma once

#include "document/CTransactionMgr.h"
#include "windows/Message.h"

// What the tool in use is told.
constexpr UINT SM_BEFORE_CHANGE = 33198;  ///< wParam: the type of the operation
constexpr UINT SM_AFTER_CHANGE = 33199;
constexpr UINT SM_STEP_DONE = 16396;
/// Pages or layers have changed, or objects have come that it has not made.
constexpr UINT SM_LOOK_AGAIN = 16402;

class WVGDoc;

class WTransactionManagerUser : public ITransactionMgrUser {
 public:
  void SetDocument(ZAdadTransDoc* document) override;
  void CheckMemory() override;
  void NotifyStateBefore(int type) override;
  void OnTransactionDone(document::Phase, int type, const document::Nodes&) override;
  void CheckPresetGuidelines(int type) override;
  void NotifyStateAfter(int type) override;
  void RefreshUIForTransaction(int id) override;
  void RefreshObjectInfo() override;

 private:
  /// Tools that work in another drawing hear nothing.
  void tellTool(UINT message, int value = 0) const;

  WVGDoc* document_ = nullptr;
};

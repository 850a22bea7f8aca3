// Undo, redo and repeat.

#include "base/Strings.h"
#include "base/Text.h"
#include "module/docview/DocumentCommands.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"

namespace {

/// A tool that is in the middle of something gives it up first.
void undo(WVGDoc& document) {
  SMDispatchMessage(WM_CANCELMODE);
  tools::report(document.GetTransactionMgr()->Undo());
}

void redo(WVGDoc& document) {
  SMDispatchMessage(WM_CANCELMODE);
  tools::report(document.GetTransactionMgr()->Redo());
}

void repeat(WVGDoc& document) {
  tools::report(document.GetTransactionMgr()->Repeat());
}

/// "Undo Move", or the plain caption when there is nothing to undo.
void update(CCmdUI& ui, bool isPossible, const char* text, const std::string& name) {
  ui.Enable(isPossible);
  if (isPossible && !name.empty()) ui.SetText(filled(loadString(text), {name}));
}

void updateUndo(WVGDoc& document, CCmdUI& ui) {
  const CTransactionMgr& history = *document.GetTransactionMgr();
  update(ui, history.CanUndoTransaction() != 0, "history.undo", history.GetUndoName());
}

void updateRedo(WVGDoc& document, CCmdUI& ui) {
  const CTransactionMgr& history = *document.GetTransactionMgr();
  update(ui, history.CanRedoTransaction() != 0, "history.redo", history.GetRedoName());
}

}  // namespace

void addHistoryCommands(DocumentCommands& map) {
  map.command(33548, &undo)
      .command(33549, &redo)
      .command(33550, &repeat)
      .update(33548, &updateUndo)
      .update(33549, &updateRedo);
  // The buttons with a list of steps.
  map.command(34234, &undo)
      .command(34235, &redo)
      .update(34234, &updateUndo)
      .update(34235, &updateRedo);
}

/*
 * Shows the history of the active drawing in a panel and moves the drawing to the row that is
 * chosen. The list draws its rows from HistoryRows, so Refresh has only to let it read them again,
 * mark the present row and enable the controls. OnChoose and OnClear change the history and then
 * call Refresh themselves. rows_ is set in OnInitDialog, which has to come before either.
 */
#include "module/history/WUndoRedoDocker.h"

#include "base/Strings.h"
#include "document/UnderWay.h"
#include "module/app/Messages.h"
#include "module/docview/WVGDoc.h"
#include "module/history/Steps.h"
#include "names/commands.h"
#include "names/dialogs/UndoHistory.h"
#include "names/texts/history.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CRowsCtrl.h"

using enum dialogs::UndoHistory::Control;

WUndoRedoDocker::WUndoRedoDocker() : WDrawDockPPage(dialogs::undoHistory) {}

const MessageMap& WUndoRedoDocker::GetMessageMap() const {
  static const auto map =
      MessageMapOf<WUndoRedoDocker>(WDrawDockPPage::GetMessageMap())
          .notify(RWN_SELCHANGED, steps, &WUndoRedoDocker::OnChoose)
          .command(record,
                   [](WUndoRedoDocker&) {
                     AfxGetMainWnd()->SendMessage(WM_COMMAND, cmd::recordHistory);
                   })
          .command(clear, &WUndoRedoDocker::OnClear);
  return map;
}

bool WUndoRedoDocker::OnInitDialog() {
  GetDlgItem<CButton>(record)->SetIcon("media-record");
  GetDlgItem<CButton>(clear)->SetIcon("edit-clear-history");
  rows_ = GetDlgItem<CRowsCtrl>(steps);
  rows_->SetColumns({{"", 0}});
  rows_->SetModel(std::make_shared<HistoryRows>());
  return WDrawDockPPage::OnInitDialog();
}

void WUndoRedoDocker::Refresh() {
  rows_->Refresh();
  const RowId present = HistoryRows::present();
  // Without a drawing there is no present row to mark.
  if (present != topRow) {
    rows_->SelectRows({present});
    rows_->EnsureVisible(present);
  }
  // Asks the main window for the state of a command, so that the panel needs no rules of its own
  // for it.
  const auto stateOf = [](UINT command) {
    CCmdUI state(command);
    state.DoUpdate(*AfxGetMainWnd());
    return state;
  };
  // Who tries the rollovers of a drawing doesn't change it.
  WVGDoc* const document =
      stateOf(cmd::previewRollovers).check() > 0 ? nullptr : GetActiveVGDocIfIdle();
  const CTransactionMgr* const history = document ? document->GetTransactionMgr() : nullptr;
  enableItem(clear, history && (history->CanUndoTransaction() || history->CanRedoTransaction()));
  enableItem(steps, document != nullptr);
  enableItem(record, document && stateOf(cmd::recordHistory).isEnabled());
}

void WUndoRedoDocker::OnChoose() {
  // The drawing is at one step, however many were marked with Shift.
  const RowId present = HistoryRows::present();
  if (rows_->selectedRows().empty() || present == topRow) return;
  // Positive goes back: from row 5, row 2 gives 3 undos and row 7 gives -2, two redos. Both are
  // cast first, so that the difference can be negative.
  GoInHistory(int(present) - int(rows_->currentRow()));
  // GoInHistory may stop early; the mark has to return to where the drawing really is.
  Refresh();
}

void WUndoRedoDocker::OnClear() {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document || AppMessageBox({.text = loadString(texts::historyClearQuestion),
                                  .type = MB_YESNO | MB_ICONQUESTION}) != IDYES) {
    return;
  }
  // What is under way could not be taken back any more.
  document::leave(*document, document::Ground::version, document::Cause::history);
  document->GetTransactionMgr()->Init();
  Refresh();
}

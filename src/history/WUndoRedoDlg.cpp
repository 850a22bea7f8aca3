/*
 * Shows the steps that can be undone or redone in a list under a button, and then takes as many as
 * were marked. showSteps creates the dialog, lets it run until isDone(), and only then hands the
 * count to GoInHistory, positive for undo and negative for redo. Meanwhile OnPoint marks entries
 * from the top down, and OnOK counts the marks.
 */
#include "module/history/WUndoRedoDlg.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "module/docview/ViewExtras.h"
#include "module/docview/WVGDoc.h"
#include "module/history/Steps.h"
#include "names/texts/history.h"
#include "windows/controls/CListBox.h"
#include "windows/dialogs/PopUp.h"

namespace {

using enum dialogs::Steps::Control;

template <bool isUndo>
void showSteps(CWnd& frame, const PixelRect& button) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return;
  WUndoRedoDlg list(*document, isUndo);
  if (!list.Create(WUndoRedoDlg::layout, &frame)) return;
  trackPopUp(list, button, [&list] { return list.isDone(); });
  // After a cancel chosen() is still 0, and GoInHistory does nothing.
  GoInHistory(isUndo ? list.chosen() : -list.chosen());
}

}  // namespace

const MessageMap& WUndoRedoDlg::GetMessageMap() const {
  static const auto map = MessageMapOf<WUndoRedoDlg>(CDialog::GetMessageMap())
                              .control(LBN_SELCHANGE, steps, &WUndoRedoDlg::OnPoint)
                              .control(LBN_CLICKED, steps, &WUndoRedoDlg::OnOK);
  return map;
}

bool WUndoRedoDlg::OnInitDialog() {
  FillList();
  ShowStatus(-1);
  return CDialog::OnInitDialog();
}

void WUndoRedoDlg::FillList() {
  CListBox& list = *GetDlgItem<CListBox>(steps);
  const CTransactionMgr& history = *document_.GetTransactionMgr();
  const std::size_t count = stepsWithinReach(document_, isUndo_);
  for (std::size_t i = 0; i < count; ++i) {
    // Entry 0 is the step that comes next, so entry i stands for i + 1 steps.
    list.AddString(isUndo_ ? history.GetUndoName(i) : history.GetRedoName(i));
  }
}

void WUndoRedoDlg::ShowStatus(int place) {
  if (place < 0) return SetDlgItemText(status, loadString(texts::historyNone));
  if (place == 0) {
    return SetDlgItemText(status,
                          loadString(isUndo_ ? texts::historyUndoOne : texts::historyRedoOne));
  }
  // Places count from 0: place 3 is told as 4 steps.
  SetDlgItemText(status,
                 filled(loadString(isUndo_ ? texts::historyUndoSeveral : texts::historyRedoSeveral),
                        {std::to_string(place + 1)}));
}

/// All down to the one that is pointed at go together.
void WUndoRedoDlg::OnPoint() {
  CListBox& list = *GetDlgItem<CListBox>(steps);
  const int place = list.GetCurSel();
  for (int i = 0; i < place; ++i) list.SetSel(i);
  ShowStatus(place);
}

void WUndoRedoDlg::OnOK() {
  chosen_ = int(GetDlgItem<CListBox>(steps)->GetSelItems().size());
  // Nothing is closed here; trackPopUp watches this flag through the function it was given.
  isDone_ = true;
}

void showUndoSteps(CWnd& frame, const PixelRect& button) {
  showSteps<true>(frame, button);
}

void showRedoSteps(CWnd& frame, const PixelRect& button) {
  showSteps<false>(frame, button);
}

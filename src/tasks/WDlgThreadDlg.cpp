/*
 * Lists the background tasks of the documents and lets the user steer the selected one. The rows
 * hold no tasks, only their numbers; each cell and each button looks the task up again in
 * WDocThreadInfo::all(), so a task may end at any moment. A timer and every button lead to
 * refresh(), which renews the list, the selection and the buttons in that order.
 */
#include "module/tasks/WDlgThreadDlg.h"

#include <algorithm>

#include "base/Strings.h"
#include "names/dialogs/BackgroundTasks.h"
#include "names/texts/tasks.h"

using enum dialogs::BackgroundTasks::Control;

namespace {

constexpr int timer = 1;
// In milliseconds, so the progress is renewed twice a second.
constexpr int period = 500;

// The order has to match that of SetColumns in OnInitDialog, since cell() gets the column as a
// number.
enum Column { drawing, task, state, done };

}  // namespace

class WDlgThreadDlg::Rows : public RowModel {
 public:
  std::vector<RowId> rowsIn(RowId parent) const override {
    std::vector<RowId> rows;
    // The list is flat: only the top has rows, and a task has none below it.
    if (parent == topRow) {
      for (const auto& each : WDocThreadInfo::all()) rows.push_back(each->number());
    }
    return rows;
  }
  RowCell cell(RowId row, int column) const override {
    const auto found = find(row);
    // The task can have ended since rowsIn() gave out its number; its cells are then empty until
    // the next refresh.
    if (!found) return {};
    switch (column) {
      case drawing:
        return {found->GetOwnerTitle()};
      case task:
        return {found->GetName()};
      case state:
        // A paused task shows that it is paused in place of its priority.
        return {loadString(found->IsPaused() ? texts::taskPaused : found->GetPriorityTextId())};
      default:
        return {std::to_string(found->GetProgressStep()) + " %"};
    }
  }
  // The shared pointer keeps the object alive while the caller works with it, even if the task
  // leaves the list meanwhile.
  static std::shared_ptr<WDocThreadInfo> find(RowId row) {
    const auto all = WDocThreadInfo::all();
    const auto found = std::ranges::find(all, row, [](const auto& each) { return each->number(); });
    return found == all.end() ? nullptr : *found;
  }
};

CDialog& ShowDocThreadDialog(CWnd& parent) {
  // One dialog for the whole program. It is created when it has no window, and later calls just
  // activate it, whatever parent they name.
  static WDlgThreadDlg dialog;
  if (!dialog) dialog.Create(dialogs::backgroundTasks, &parent);
  dialog.SetActiveWindow();
  return dialog;
}

WDlgThreadDlg::WDlgThreadDlg()
    : WProdDialog(dialogs::backgroundTasks), rows_(std::make_shared<Rows>()) {}

const MessageMap& WDlgThreadDlg::GetMessageMap() const {
  static const auto map =
      MessageMapOf<WDlgThreadDlg>(WProdDialog::GetMessageMap())
          .message(WM_TIMER, &WDlgThreadDlg::refresh)
          .notify(RWN_SELCHANGED, tasks, [](WDlgThreadDlg& dialog) { dialog.updateButtons(); })
          .command(stop, &WDlgThreadDlg::OnSteer<&WDocThreadInfo::RequestInterrupt>)
          .command(pauseTask, &WDlgThreadDlg::OnPause)
          .command(raisePriority, &WDlgThreadDlg::OnSteer<&WDocThreadInfo::RaisePriority>)
          .command(lowerPriority, &WDlgThreadDlg::OnSteer<&WDocThreadInfo::LowerPriority>);
  return map;
}

CRowsCtrl& WDlgThreadDlg::list() {
  return *GetDlgItem<CRowsCtrl>(tasks);
}

bool WDlgThreadDlg::OnInitDialog() {
  list().SetColumns({{loadString(texts::taskDrawing), 120},
                     {loadString(texts::taskName), 0},
                     {loadString(texts::taskState), 120},
                     {loadString(texts::taskDone), 56}});
  // The model is set before the first refresh(), which already selects a row.
  list().SetModel(rows_);
  const bool answer = WProdDialog::OnInitDialog();
  refresh();
  SetTimer(timer, period);
  return answer;
}

std::shared_ptr<WDocThreadInfo> WDlgThreadDlg::chosen() {
  const std::vector<RowId> rows = list().selectedRows();
  return rows.empty() ? nullptr : Rows::find(rows.front());
}

void WDlgThreadDlg::refresh() {
  list().Refresh();
  const std::vector<RowId> rows = rows_->rowsIn(topRow);
  // Applies at the start and when the selected task has ended: the first row takes over, so the
  // buttons have a target as long as there are tasks.
  if (!chosen() && !rows.empty()) list().SelectRows({rows.front()});
  updateButtons();
}

void WDlgThreadDlg::updateButtons() {
  const auto task = chosen();
  // The priority can be changed only while a task runs. Stopping and pausing stay possible for a
  // paused one, where the pause button says resume.
  const bool isRunning = task && !task->IsPaused();
  enableItem(stop, task != nullptr);
  enableItem(pauseTask, task != nullptr);
  enableItem(raisePriority, isRunning && task->CanRaisePriority());
  enableItem(lowerPriority, isRunning && task->CanLowerPriority());
  SetDlgItemText(pauseTask,
                 loadString(task && task->IsPaused() ? texts::taskResume : texts::taskPause));
}

void WDlgThreadDlg::OnPause() {
  if (const auto task = chosen()) task->IsPaused() ? task->Resume() : task->Suspend();
  // Shows the new state at once instead of at the next tick of the timer.
  refresh();
}

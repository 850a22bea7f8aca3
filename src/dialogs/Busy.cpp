/*
 * Runs work in a `Task` and keeps the caller waiting until it is done. Short work ends behind a
 * wait cursor; for longer work a modal dialog polls the task by timer, shows its progress and can
 * ask it to stop.
 */
#include "module/dialogs/Busy.h"

#include <cmath>
#include <thread>

#include "windows/CWaitCursor.h"
#include "windows/controls/CProgressCtrl.h"
#include "windows/dialogs/CDialog.h"

namespace {

constexpr int whatLabel = 100;
constexpr int bar = 101;
constexpr int steps = 1000;

class BusyDialog : public CDialog {
 public:
  BusyDialog(std::string what, Task<bool>& task)
      : CDialog(9103), what_(std::move(what)), task_(task) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<BusyDialog>(CDialog::GetMessageMap())
                                .message(WM_TIMER, [](BusyDialog& dialog) { dialog.look(); });
    return map;
  }
  bool OnInitDialog() override {
    SetDlgItemText(whatLabel, what_);
    SetTimer(1, 50);
    return CDialog::OnInitDialog();
  }
  /// The work leaves things as they were, and then the dialog goes.
  void OnCancel() override { task_.progress().cancel(); }

 private:
  void look() {
    // Only here is the dialog closed, so even after a cancel it stays until the task is done.
    if (task_.isDone()) return EndDialog(IDOK);
    const double done = task_.progress().fraction();
    auto& progress = *GetDlgItem<CProgressCtrl>(bar);
    progress.SetRange(0, done > 0 ? steps : 0);
    // A fraction of 0.25 puts the bar at 250 of 1000.
    progress.SetPos(int(std::lround(done * steps)));
  }

  std::string what_;
  Task<bool>& task_;
};

}  // namespace

void runStoppable(const std::string& what, const std::function<void(Progress&)>& work) {
  Task<bool> task([&work](Progress& progress) {
    work(progress);
    return true;
  });
  {
    const CWaitCursor wait;
    using namespace std::chrono_literals;
    // At most 50 waits of 10 ms: work done within about half a second shows no dialog.
    for (int i = 0; i < 50 && !task.isDone(); ++i) std::this_thread::sleep_for(10ms);
  }
  if (!task.isDone()) BusyDialog(what, task).DoModal();
  task.take();
}

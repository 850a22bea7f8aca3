/*
 * Lets a caller wait for long work, first under a wait cursor and then in a modal dialog that can
 * stop it. The dialog learns of the work by polling: a timer asks isDone and reads the Progress
 * object, through which a cancel also travels back. Cancelling does not close the dialog; only the
 * end of the work does, so the caller goes on when nothing is running any more.
 */
#include "module/controls/Busy.h"

#include <cmath>
#include <thread>

#include "base/SignalStack.h"
#include "module/controls/TimeLeft.h"
#include "names/dialogs/Busy.h"
#include "windows/CWaitCursor.h"
#include "windows/CWinApp.h"
#include "windows/controls/CProgressCtrl.h"
#include "windows/dialogs/CDialog.h"
#include "windows/dialogs/DialogTurn.h"

namespace {

using enum dialogs::Busy::Control;
// The resolution of the bar: a fraction of 0.25 stands at 250.
constexpr int steps = 1000;

class BusyDialog : public CDialog {
 public:
  BusyDialog(std::string what, Progress& progress, std::function<bool()> isDone)
      : CDialog(dialogs::busy),
        what_(std::move(what)),
        progress_(progress),
        isDone_(std::move(isDone)) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<BusyDialog>(CDialog::GetMessageMap())
                                .message(WM_TIMER, [](BusyDialog& dialog) { dialog.look(); })
                                .message(WM_NOBODYANSWERS, [](BusyDialog&) { return true; });
    return map;
  }
  bool OnInitDialog() override {
    SetWindowText(AfxGetApp()->m_pszAppName);
    SetDlgItemText(whatLabel, what_);
    SetTimer(1, 50);
    return CDialog::OnInitDialog();
  }
  /// The work leaves things as they were, and then the dialog goes.
  void OnCancel() override { progress_.cancel(); }

 private:
  void look() {
    if (isDone_()) return EndDialog(IDOK);
    const double done = progress_.fraction();
    auto& progress = *GetDlgItem<CProgressCtrl>(bar);
    progress.SetRange(0, done > 0 ? steps : 0);
    progress.SetPos(int(std::lround(done * steps)));
    tellTimeLeft(done);
  }

  /// Once that can be foreseen.
  void tellTimeLeft(double done) {
    using namespace std::chrono;
    const duration<double> taken = steady_clock::now() - begin_;
    // Too early, the estimate would jump about, and a fraction of zero would divide by zero.
    if (done < 0.01 || taken < 2s) return;
    // Assumes an even pace: 3 seconds for a fraction of 0.25 make 12 in all, of which 9 are left.
    const auto left = duration_cast<seconds>(taken / done * (1 - done));
    SetDlgItemText(leftLabel, std::to_string(int(done * 100)) + " % - " + timeLeftText(left));
  }

  std::string what_;
  Progress& progress_;
  std::function<bool()> isDone_;
  std::chrono::steady_clock::time_point begin_ = std::chrono::steady_clock::now();
};

}  // namespace

bool isDoneSoon(const std::function<bool()>& isDone) {
  const CWaitCursor wait;
  using namespace std::chrono_literals;
  const auto end = std::chrono::steady_clock::now() + 500ms;
  while (!isDone() && std::chrono::steady_clock::now() < end) std::this_thread::sleep_for(1ms);
  // Asked once more, so that work which ended during the last sleep still counts as done.
  return isDone();
}

void waitStoppable(const std::string& what, Progress& progress,
                   const std::function<bool()>& isDone) {
  if (!isDoneSoon(isDone)) BusyDialog(what, progress, isDone).DoModal();
}

void runStoppable(const std::string& what, const std::function<void(Progress&)>& work) {
  // Capturing work by reference is possible because this function waits for the task before it
  // returns.
  Task<bool> task([&work](Progress& progress) {
    const SignalStack signalStack;
    work(progress);
    return true;
  });
  waitStoppable(what, task.progress(), [&task] { return task.isDone(); });
  task.take();
}

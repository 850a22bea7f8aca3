#include "module/sites/UserQuestion.h"

#include <atomic>
#include <chrono>
#include <memory>
#include <thread>

#include "module/app/Moments.h"
#include "windows/CWinApp.h"
#include "windows/CWnd.h"
#include "windows/dialogs/DialogTurn.h"

namespace sites {

namespace {

struct Question {
  std::function<void()> ask;
  std::atomic<bool> isWanted = true;
  std::atomic<bool> isAnswered = false;
  /// For the user's thread alone.
  bool waitsForRest = false;
  bool isBegun = false;
};

/// Where questions go; nowhere before the program has its window, and after that.
std::atomic<HWND> place{};

/// It lives as long as the main window.
class Listener : public CWnd {
 public:
  static constexpr MessageWith<std::shared_ptr<Question>> asked{0x0470};

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<Listener>(CWnd::GetMessageMap())
                                .message(asked, &Listener::OnAsked)
                                .message(WM_DESTROY, [](Listener& listener) {
                                  place = HWND{};
                                  return listener.Default();
                                });
    return map;
  }

 private:
  /// A dialog that is open may be waiting for this very work: then nobody comes to rest before.
  void OnAsked(const std::shared_ptr<Question>& question) {
    const auto answer = [question] {
      if (std::exchange(question->isBegun, true)) return;
      if (question->isWanted) question->ask();
      question->isAnswered = true;
    };
    if (DialogTurn::isAny()) return answer();
    if (!std::exchange(question->waitsForRest, true)) whenAtRest(answer);
  }
};

Listener& listener() {
  static Listener window;
  return window;
}

}  // namespace

void listenToQuestions() {
  listener().Create(AfxGetMainWnd(), {0, 0, 1, 1});
  place = listener().GetSafeHwnd();
}

void inUserThread(std::function<void()> work) {
  const auto question = std::make_shared<Question>();
  question->ask = std::move(work);
  ::PostMessage(place, Listener::asked, std::shared_ptr(question));
}

bool askUser(std::function<void()> question, const Progress& progress) {
  const auto asked = std::make_shared<Question>();
  asked->ask = std::move(question);
  for (int times = 0; !asked->isAnswered; ++times) {
    // Again and again: a dialog may have opened since.
    if (times % 25 == 0) ::PostMessage(place, Listener::asked, std::shared_ptr(asked));
    if (progress.isCancelled() || place == HWND{}) {
      asked->isWanted = false;
      return false;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  return true;
}

}  // namespace sites

#include "module/sites/UserQuestion.h"

#include <atomic>
#include <chrono>
#include <memory>
#include <thread>

#include "windows/CWinApp.h"
#include "windows/CWnd.h"

namespace sites {

namespace {

struct Question {
  std::function<void()> ask;
  std::atomic<bool> isWanted = true;
  std::atomic<bool> isAnswered = false;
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
  void OnAsked(const std::shared_ptr<Question>& question) {
    if (question->isWanted) question->ask();
    question->isAnswered = true;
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
  ::PostMessage(place, Listener::asked, std::shared_ptr(asked));
  while (!asked->isAnswered) {
    if (progress.isCancelled() || place == HWND{}) {
      asked->isWanted = false;
      return false;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  return true;
}

}  // namespace sites
